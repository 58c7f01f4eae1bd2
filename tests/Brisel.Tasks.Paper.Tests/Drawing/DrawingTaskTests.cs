/*
 * Plays the paper drawing tasks in a headless host, with strokes and button presses made by code,
 * and checks what the logs and picture files hold afterwards. A test starts stages with
 * task.Begin, draws with Draw in shares of the canvas, and leaves through Finish or by quitting.
 * Time passes only as the host runs its frames, so the expected durations are sums of strokes and
 * Host.Run calls. Drawings reads the battery log, which is why it comes after the battery has
 * ended.
 */
using System.Numerics;
using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Testing;
using Quarl.Data;
using Quarl.Host;

namespace Brisel.Tasks.Paper.Tests;

public sealed class DrawingTaskTests : IDisposable
{
    private readonly TaskHost task = new(
        StageKind.Of<DrawingInstructionsStageInfo, DrawingInstructionsPanel>(),
        StageKind.Of<DrawingCopyStageInfo, DrawingCopyPanel>(),
        StageKind.Of<DrawingFreehandStageInfo, DrawingFreehandPanel>());

    private HeadlessHost Host => task.Host;

    public void Dispose() => task.Dispose();

    /// <summary>
    /// Three drawings are expected: one submitted, one cleared, and one that is still on the canvas
    /// when "Continue" ends the stage. The last is of type "Submit" as well, though its event is
    /// "End".
    /// </summary>
    [Fact]
    public void The_log_keeps_every_drawing_with_how_it_was_drawn()
    {
        task.Begin(new DrawingFreehandStageInfo { AllowErase = true, ContinueButtonDelay = 10 });
        // Nothing is drawn yet, so this press must leave neither a drawing nor an event. The lists
        // below have room for one "Submit" before the "Clear".
        Host.Press("Submit");
        Draw((0.2f, 0.2f), (0.5f, 0.8f));
        // Two seconds with the pen up between two lines are the one lift counted below, with an
        // average of 2000 to 2100 ms.
        Host.Run(2);
        Draw((0.5f, 0.8f), (0.8f, 0.2f));
        Host.Press("Submit");
        Assert.Single(Host.Find("Submitted").GetAll<Image>());

        // The button that leads on comes 10 s after the first line, and after a clear it takes as long again.
        Draw((0.1f, 0.1f), (0.9f, 0.1f));
        Assert.False(Host.Shows("Continue"));
        Host.Run(10);
        Assert.True(Host.Shows("Continue"));
        Host.Press("Clear");
        // The first press only opens a card that asks. This one, on the card's own button, clears
        // the canvas.
        Host.Press("Card/Clear");
        Host.StepFrame();
        Assert.False(Host.Shows("Continue"));

        // The line runs from 0.1 to 0.9 and is rubbed out from 0.3 on, so a fifth of the canvas
        // width is left. That makes the third picture narrower than 300, while the cleared one,
        // with its full line, is wider than 700.
        Draw((0.1f, 0.5f), (0.9f, 0.5f));
        Host.Press("Erase");
        Draw((0.3f, 0.5f), (0.95f, 0.5f));
        Host.Run(10);
        Finish();

        var drawings = Drawings();
        Assert.Equal(["Submit", "Clear", "Submit"], drawings.Select(drawing => (string?)drawing!["Type"]));
        Assert.Equal(1, (int)drawings[0]!["Stats"]!["LiftDurationCount"]!);
        Assert.InRange((double)drawings[0]!["Stats"]!["LiftDurationAvg"]!, 2000, 2100);
        Assert.All(drawings, drawing => Assert.True((double)drawing!["DrawEndTime"]! > (double)drawing["DrawStartTime"]!));
        var widths = drawings.Select(drawing => Picture.Load(Directory.GetFiles(
            Folders.Data, (string)drawing!["Filename"]!, SearchOption.AllDirectories).Single()).Width).ToArray();
        Assert.True(widths[1] > 700 && widths[2] < 300, string.Join(" ", widths));
        Assert.Equal(
            ["Start", "Submit", "Clear", "End"],
            TaskHost.Records("DrawingTaskEvents").Select(record => (string?)record!["Event"]).Where(name => name is not ("Down" or "Drag" or "Up")));
    }

    /// <summary>
    /// The dot and its rubbing out, then 20 s of waiting, come before the only line that counts. If
    /// any of it leaked into the next drawing, the duration would be far above half a second or a
    /// lift would be counted.
    /// </summary>
    [Fact]
    public void A_drawing_that_was_rubbed_out_and_cleared_is_no_part_of_the_next()
    {
        task.Begin(new DrawingFreehandStageInfo { AllowErase = true, ContinueButtonDelay = 0 });
        Draw((0.5f, 0.5f), (0.5f, 0.5f));
        Host.Press("Erase");
        Draw((0.49f, 0.5f), (0.51f, 0.5f));
        Host.Press("Clear");
        Host.Press("Card/Clear");
        Host.Run(20);
        Host.Press("Draw");
        Draw((0.2f, 0.2f), (0.5f, 0.8f));
        Finish();
        var drawing = Assert.Single(Drawings())!;
        Assert.InRange((double)drawing["DrawDuration"]!, 400, 600);
        Assert.Equal(0, (int)drawing["Stats"]!["LiftDurationCount"]!);
    }

    [Fact]
    public void Whoever_stops_leaves_the_drawing_behind_and_nobody_has_more_time_than_the_limit()
    {
        task.Begin(new DrawingCopyStageInfo { TimeLimit = 20 });
        Draw((0.2f, 0.2f), (0.5f, 0.8f));
        Host.Press("Quit");
        // The question stays open for three times the limit, and the stage must still be there
        // afterwards.
        Host.Run(60);
        Host.Press("No, go on");
        Host.Run(5);
        Draw((0.5f, 0.8f), (0.8f, 0.2f));
        Host.Press("Quit");
        Host.Press("Yes, quit");
        Host.RunUntil(() => !BatteryManager.IsRunning);
        // Two lines, and 5 s between them. The question doesn't count.
        Assert.InRange((double)Assert.Single(Drawings())!["DrawDuration"]!, 6000, 6500);

        Host.Run(1);
        task.Begin(new DrawingCopyStageInfo { TimeLimit = 20 });
        // Begin has already run half a second, so the checks fall at about 19.5 s and 22.5 s, on
        // either side of the limit of 20 s.
        Host.Run(19);
        Assert.True(BatteryManager.IsRunning);
        Host.Run(3);
        Assert.False(BatteryManager.IsRunning);
        Assert.Empty(Host.Problems);
    }

    /// <summary>The hand that draws must not hide the figure.</summary>
    [Fact]
    public void On_a_sheet_on_its_side_the_figure_lies_away_from_the_hand_which_is_asked_for_once()
    {
        var options = new ConfigurationStageInfo { BatteryStageConfiguration = new DrawingCopyPanel.ConfigurationOptions { Landscape = true } };
        var copy = new DrawingCopyStageInfo { ContinueButtonDelay = 0, TimeLimit = 20 };
        task.Begin(options, copy, copy);
        // Nobody gets past the question about the hand without an answer. Waiting here for longer
        // than the limit must not use up the time for the copy.
        Host.Run(60);
        Assert.False(Host.Shows("Continue"));
        Host.Press("Left");
        Host.Press("Continue");
        Host.Run(1);
        Assert.True(Host.Find("Sheet/Figure").WorldPosition.X > Host.Find("Sheet/Copy").WorldPosition.X);
        Host.Press("Continue");
        // The second copy has to come up at once, without asking for the hand again, as the answer
        // is kept in PlayerData under "LeftHanded".
        Host.Run(1);
        Assert.True(Host.Shows("Copy Drawing"));
        Finish();
        Assert.True(PlayerData.GetBool("LeftHanded", false));
    }

    /// <summary>A press on "Submit" that reaches "Continue" would end the task after the first figure.</summary>
    [Theory]
    [InlineData(60, false)]
    [InlineData(60, true)]
    [InlineData(400, false)]
    public void However_much_there_is_to_read_each_button_beside_the_sheet_can_be_pressed(int words, bool hasArrow)
    {
        task.Begin(new DrawingFreehandStageInfo
        {
            Instructions = string.Join(' ', Enumerable.Repeat("Draw", words)),
            AllowErase = true,
            ContinueButtonDelay = 0,
            ShowContinueArrow = hasArrow,
        });
        // "Clear" opens its card and "Card/Cancel" closes it again, so that nothing covers
        // "Continue" when it is pressed next.
        foreach (var button in new[] { "Erase", "Draw", "Submit", "Clear", "Card/Cancel" }) Host.Press(button);
        Host.Press("Continue");
        Host.Run(1.5);
        // The first press shows what didn't fit.
        Assert.Equal(words > 60, BatteryManager.IsRunning);
    }

    /// <summary>
    /// Takes the first record of the log, so the drawing stage has to be the first that writes one.
    /// </summary>
    private static JsonArray Drawings() => TaskHost.Records("BatteryLog")[0]!["Drawings"]!.AsArray();

    /// <summary>
    /// For tests that leave by the button: a problem the host has noted on the way fails them, even
    /// if all their own checks hold.
    /// </summary>
    private void Finish()
    {
        Host.Press("Continue");
        Host.RunUntil(() => !BatteryManager.IsRunning);
        Assert.Empty(Host.Problems);
    }

    /// <summary>Draws a line within half a second.</summary>
    /// <param name="from">As a share of the canvas.</param>
    private void Draw((float X, float Y) from, (float X, float Y) to)
    {
        const int frames = 30;
        var corners = Host.Find("Canvas").WorldCorners();
        var (start, end) = (Place(from), Place(to));
        Host.PointerDown(start);
        for (var i = 1; i <= frames; i++)
        {
            // A frame passes before each move, and again before and after the pen is lifted. So
            // the press, every move and the lift are each seen in a frame of their own.
            Host.StepFrame();
            Host.PointerMove(Vector2.Lerp(start, end, (float)i / frames));
        }
        Host.StepFrame();
        Host.PointerUp(end);
        Host.StepFrame();

        // Corners 0 and 2 lie opposite each other. With corners at (100, 100) and (900, 700), the
        // share (0.5, 0.8) lands on (500, 580).
        Vector2 Place((float X, float Y) share) => corners[0] + new Vector2(share.X, share.Y) * (corners[2] - corners[0]);
    }
}
