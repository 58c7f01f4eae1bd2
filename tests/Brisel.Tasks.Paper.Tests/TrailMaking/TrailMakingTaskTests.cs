/*
 * Runs the trail making stages in a headless host and checks what the participant sees, what the
 * logs hold and what a replay shows. A test begins a stage, moves a simulated hand over the
 * circles, lets time pass, presses Continue and reads the records once the battery has stopped.
 * The hand and the test share one host, so drawing also moves the clock on by a frame for each
 * step. Circles are given by index from 0, while the screen and the logs show their labels.
 */
using System.Numerics;
using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Testing;
using Quarl.Host;

namespace Brisel.Tasks.Paper.Tests;

public sealed class TrailMakingTaskTests : IDisposable
{
    /// <summary>
    /// Serves both as the name under which the records are fetched and as the part of the file name
    /// that finds the log on disk.
    /// </summary>
    private const string Events = "TrailMakingTaskEvents";

    /// <summary>
    /// Not readonly, because one test replaces it to change the window size. xUnit makes a new
    /// instance of the class for each case, so no host is carried over from one case to the next.
    /// </summary>
    private TaskHost task = NewHost(1280, 800);

    private HeadlessHost Host => task.Host;

    public void Dispose() => task.Dispose();

    /// <summary>A hand draws, errs twice, is helped, and is asked in between whether to stop.</summary>
    [Theory]
    [InlineData("Part A")]
    [InlineData("Part B")]
    public void Its_log_and_its_replay_tell_what_the_hand_did_at_any_window_size(string grid)
    {
        JsonNode? circles = null;
        foreach (var (width, height) in ((int, int)[])[(1280, 800), (1920, 1080)])
        {
            // The host from the field or from the previous pass has to go before another takes its
            // place.
            task.Dispose();
            task = NewHost(width, height);
            task.Begin(new TrailMakingTaskStageInfo { GridType = grid });
            var hand = new TrailMakingParticipant(Host);
            hand.Touch(0);
            var begun = Time.Now;
            hand.DrawTo(Enumerable.Range(1, 4));
            // Err also notes the wrong circle in the diary and lifts the pen, so the hand must
            // touch circle 4 again before it can go on.
            hand.Err(4);
            hand.Touch(4);
            hand.DrawTo(Enumerable.Range(5, 5));
            hand.Lift();

            Host.Press("Quit");
            Host.Run(100);
            Host.Press("No, go on");
            Host.Run(0.5);

            hand.Touch(9);
            hand.DrawTo(Enumerable.Range(10, 10));
            hand.Err(19);
            hand.Touch(19);
            hand.DrawTo(Enumerable.Range(20, 5));
            // Taken before the lift, which steps one more frame.
            var seconds = Time.Now - begun;
            hand.Lift();
            Assert.True(Host.Shows("Complete"));
            Host.Press("Continue");
            Host.RunUntil(() => !BatteryManager.IsRunning);

            var events = TaskHost.Records(Events);
            // The diary holds the wrong circles and the second touches of 4, 9 and 19 too, so the
            // log must have an entry for each of them, in the same order.
            Assert.Equal(hand.Diary, events.Where(record => (string?)record!["Event"] == "EnterCircle").Select(record => (string?)record!["label"]));
            var summary = TaskHost.Records("BatteryLog")[0]!["FinalSummary"]!;
            // Circles touched again are not counted again: the trail has 25, and 25 are correct in
            // spite of three second touches.
            Assert.Equal((25, 2, 2), ((int)summary["CorrectCount"]!, (int)summary["ErrorCount"]!, (int)summary["HelpCount"]!));
            Assert.Equal(seconds, (double)summary["DrawSpeedTime"]!, tolerance: 0.9);
            // The first pass stores a copy and compares the record with it; the second compares
            // the circles logged at 1920 x 1080 with those from 1280 x 800. They must not depend
            // on the window.
            Assert.True(JsonNode.DeepEquals(circles ??= events[0]!["CircleInfo"]!["Circles"]!.DeepClone(), events[0]!["CircleInfo"]!["Circles"]));

            Replay();
            // The replay gets as long as the drawing took and five seconds more, so that it has
            // reached its end when the totals are read.
            Host.Run(seconds + 5);
            Assert.True(Host.Shows("25 of 25 circles\nErrors: 2\nHelps: 2"), string.Join(" | ", Host.Texts()));
            Assert.Empty(Host.Problems);
        }
    }

    [Theory]
    [InlineData("Part A - SAMPLE", "", "Draw a line to 2,")]
    [InlineData("Part B", "", "Draw a line to A,")]
    [InlineData("Part B", "Auf die Plätze!", "Auf die Plätze!")]
    public void It_says_what_to_do_unless_the_laboratory_does(string grid, string instructions, string shown)
    {
        Begin(new() { GridType = grid, Instructions = instructions });
        Assert.True(Host.Shows(shown));
        // The laboratory's text replaces all of the built-in text, not just the sentence about the
        // next circle.
        Assert.Equal(instructions == "", Host.Shows("Start at 1."));
    }

    [Fact]
    public void When_the_time_is_up_the_participant_may_finish()
    {
        // With SoftContinueTime at 0, Continue is not offered for mere waiting, so its appearance
        // below is due to the time limit alone.
        var hand = Begin(new()
        {
            GridType = "Part A - SAMPLE", SoftContinueTime = 0,
            TrailMakingErrorBehavior = new TrailMakingErrorBehaviorStop { MaximumSeconds = 20 },
        });
        // The clock starts at the first circle.
        Host.Run(30);
        hand.Touch(0);
        hand.DrawTo(1, 2);
        // The 18 seconds and the short drawing before them stay under the limit of 20; the 3
        // seconds that follow go past it.
        Host.Run(18);
        Assert.False(Host.Shows("Continue"));
        Host.Run(3);
        Assert.True(Host.Shows("Time's up") && Host.Shows("Continue"));
        // Going on after the limit still counts, and reaching another circle does not take
        // Continue away, as it does when Continue was offered for waiting.
        hand.DrawTo(3);
        Assert.True(Host.Shows("Continue"));
        hand.DrawTo(Enumerable.Range(4, 4));
        hand.Lift();
        Assert.True(Host.Shows("Time's up"));
        Finish();

        Assert.Single(EventsCalled("TimeUp"));
        var end = TaskHost.Records("BatteryLog")[0]!;
        Assert.Equal(8, (int)end["FinalSummary"]!["CorrectCount"]!);
        Assert.InRange((double)end["EndDrawTime"]! - (double)end["StartDrawTime"]!, 20_000, 40_000);
        // The space at the end remains because an absent NotMeasured is interpolated as nothing:
        // this trail was finished, so its times are valid.
        Assert.Equal("LastCircle ", $"{end["EndedBy"]} {end["NotMeasured"]}");
    }

    [Fact]
    public void Who_may_finish_after_the_time_is_up_learns_where_to_go_on_however_many_errors_there_are()
    {
        var hand = Begin(new()
        {
            GridType = "Part A - SAMPLE",
            TrailMakingErrorBehavior = new TrailMakingErrorBehaviorStop { MaximumSeconds = 20, MaximumErrors = 1 },
        });
        hand.Touch(0);
        hand.DrawTo(1);
        Host.Run(21);
        Assert.True(Host.Shows("Time's up") && !Host.Shows("Restart"));
        // This single error reaches MaximumErrors, yet the hint must still come, because the time
        // limit has already ended the measured part.
        hand.Err(1);
        Host.Run(0.2);
        Assert.True(Host.Shows("Restart"));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Too_many_errors_end_the_drawing_unless_the_stop_is_soft(bool isSoft)
    {
        var hand = Begin(new()
        {
            GridType = "Part A", TrailMakingErrorBehavior = new TrailMakingErrorBehaviorStop { MaximumErrors = 2, SoftStop = isSoft },
        });
        // Each error lifts the pen, so each round starts with a new touch of the first circle.
        for (var i = 0; i < 2; i++)
        {
            hand.Touch(0);
            hand.Err(0);
        }
        Assert.True(Host.Shows("That's fine") && Host.Shows("Continue"));
        // Drawing on after the limit tells the two cases apart: circle 1 is added to the count
        // only if the stop is soft.
        hand.Touch(0);
        hand.DrawTo(1);
        hand.Lift();
        Finish();

        var end = TaskHost.Records("BatteryLog")[0]!;
        Assert.Equal(isSoft ? 2 : 1, (int)end["FinalSummary"]!["CorrectCount"]!);
        // A soft stop keeps a separate summary from the moment of the limit, with only the first
        // circle in it. After a hard stop the key is missing, and the cast gives null.
        Assert.Equal(isSoft ? 1 : null, (int?)end["Summary"]!["CorrectCount"]);
        // The time until then says nothing about how long the trail takes.
        Assert.Equal("""TooManyErrors ["EndDrawTime","TimeCompleted"]""", $"{end["EndedBy"]} {end["NotMeasured"]!.ToJsonString()}");
        Assert.Equal(isSoft ? 2 : 1, Directory.GetFiles(Folders.Data, "*_Screenshot_*.png", SearchOption.AllDirectories).Length);
    }

    [Fact]
    public void Who_finds_no_further_circle_may_go_on_after_a_while_and_who_begins_anew_begins_from_nothing()
    {
        var hand = Begin(new() { GridType = "Part A - SAMPLE", SoftContinueTime = 10, PracticeMode = true });
        // Twice the SoftContinueTime passes without a touch, and still no Continue: the wait does
        // not begin before the first circle.
        Host.Run(20);
        Assert.False(Host.Shows("Continue"));
        hand.Touch(0);
        hand.DrawTo(Enumerable.Range(1, 7));
        hand.Lift();
        Assert.True(Host.Shows("Complete"));
        // Restart takes two presses, but only one Restart event is expected in the end.
        Host.Press("Restart");
        Host.PressAfter(0.1, "Restart");
        // These 15 seconds exceed the 10 of SoftContinueTime, so a Continue here would mean that
        // something of the first trail had outlived the restart.
        Host.Run(15);
        Assert.False(Host.Shows("Complete") || Host.Shows("Continue"));

        hand.Touch(0);
        hand.DrawTo(1);
        Host.Run(11);
        Assert.True(Host.Shows("Continue"));
        // A further circle is progress, which withdraws the offer until another 10 seconds have
        // passed.
        hand.DrawTo(2);
        Assert.False(Host.Shows("Continue"));
        hand.Lift();
        Host.Run(11);
        Finish();

        var end = TaskHost.Records("BatteryLog")[0]!;
        // Correct circles add up across the restart, 8 before and 3 after it, whereas the end time
        // of the first trail is dropped: the second was never completed, so it is 0.
        Assert.Equal((11, 1, 0), ((int)end["FinalSummary"]!["CorrectCount"]!, (int)end["FinalSummary"]!["ResetCount"]!, (int)end["EndDrawTime"]!));
        Assert.Equal("Participant", $"{end["EndedBy"]}");
        Assert.Single(EventsCalled("Restart"));
    }

    [Fact]
    public void Later_stages_learn_how_it_went_and_a_stage_without_circles_is_passed_over()
    {
        // The two stages with an empty GridType must be passed over without a press. The third
        // sets the variables, and the fourth is there to have a log that shows them.
        task.Begin(
            new TrailMakingTaskStageInfo { GridType = "" },
            new TrailMakingDemonstrationStageInfo { GridType = "" },
            new TrailMakingTaskStageInfo
            {
                SoftContinueTime = 1, HasCompletedKey = "complete", NumberOfErrorsKey = "errors", TimeCompletedKey = "time",
                TrailMakingErrorBehavior = new TrailMakingErrorBehaviorStop { MaximumErrors = 1, ErrorVariableKey = "stopped" },
            },
            new TrailMakingTaskStageInfo());
        Host.Run(1);
        var hand = new TrailMakingParticipant(Host);
        hand.Touch(0);
        hand.Err(0);
        Host.Press("Continue");
        Host.Run(1);
        Host.Press("Quit");
        Host.Press("Yes, quit");
        Host.RunUntil(() => !BatteryManager.IsRunning);

        // Paths are sorted as text, so the last one belongs to the latest stage only as long as
        // file names sort in the order of writing.
        var log = Directory.GetFiles(Folders.Data, $"*{Events}*.json", SearchOption.AllDirectories).Order().Last();
        var variables = JsonNode.Parse(File.ReadAllText(log))!["meta_data"]!["additional_headers"]!["ScriptContext"]!;
        // The variables are compared as strings, hence "False" and "1".
        Assert.Equal(["False", "1", "True"], ((string[])["complete", "errors", "stopped"]).Select(name => (string?)variables[name]));
    }

    /// <summary>A quick pen is in and out of a circle between two reports of the system.</summary>
    [Theory]
    [InlineData(15)]
    [InlineData(150)]
    public void Each_circle_counts_once_however_quick_the_pen_is(float speed)
    {
        // At 15 pixels a frame the pen is reported several times within a circle; at 150 one step
        // is longer than a circle is wide.
        task.Begin(new TrailMakingTaskStageInfo { GridType = "Part A - SAMPLE" });
        var hand = new TrailMakingParticipant(Host) { Speed = speed };
        hand.Touch(0);
        hand.DrawTo(Enumerable.Range(1, 7));
        hand.Lift();
        Host.Press("Continue");
        Host.RunUntil(() => !BatteryManager.IsRunning);
        // Eight circles are touched but seven stays are expected, at either speed.
        Assert.Equal(7, (int)TaskHost.Records("BatteryLog")[0]!["FinalSummary"]!["TimeInsideCirclesCount"]!);
    }

    [Fact]
    public void A_lift_lasts_until_the_line_goes_on()
    {
        var hand = Begin(new() { GridType = "Part A - SAMPLE", SoftContinueTime = 1 });
        hand.Touch(0);
        hand.DrawTo(1);
        hand.Lift();
        Host.Run(5);
        // Touching circle 6 must not begin a new lift, since the line has not gone on from circle
        // 1.
        hand.Touch(6); // far from the line, where it draws nothing
        hand.Lift();
        Host.Run(0.2);
        hand.Touch(1);
        hand.DrawTo(2);
        hand.Lift();
        Host.Run(2);
        Finish();
        var summary = TaskHost.Records("BatteryLog")[0]!["FinalSummary"]!;
        // Both readings, in milliseconds, start at the first lift: 5000 until the stray touch, and
        // 5233 until the line goes on, which adds the 200 of the short wait and about 33 for two
        // frames. The lift at the very end is not part of the average.
        Assert.Equal((5000 + 5233) / 2, (double)summary["LiftDurationAvg"]!, tolerance: 20);
    }

    [Fact]
    public void The_time_of_a_trail_leaves_out_how_long_it_waited()
    {
        var hand = Begin(new() { GridType = "Part A - SAMPLE" });
        hand.Touch(0);
        var begun = Time.Now;
        hand.DrawTo(1, 2);
        hand.Lift();
        Host.Press("Quit");
        Host.Run(20);
        Host.Press("No, go on");
        hand.Touch(2);
        hand.DrawTo(Enumerable.Range(3, 5));
        var seconds = Time.Now - begun;
        hand.Lift();
        Finish();

        var end = TaskHost.Records("BatteryLog")[0]!;
        // TimeCompleted is in milliseconds and Time.Now in seconds. The difference between start
        // and end below does include the 20 seconds of the open question.
        Assert.Equal(1000 * seconds, (double)end["TimeCompleted"]!, tolerance: 100);
        Assert.True((double)end["EndDrawTime"]! - (double)end["StartDrawTime"]! > 20_000);
        Assert.Equal(1, (int)end["Interruptions"]!);
    }

    [Fact]
    public void Centimetres_are_those_of_a_display_that_was_measured()
    {
        const float measured = 192;
        // Set before the stage begins, so that the circles are laid out and logged with the
        // measured value.
        Host.Engine.Screen.MeasuredDotsPerInch = measured;
        var hand = Begin(new() { GridType = "Part A - SAMPLE", SoftContinueTime = 1 });
        hand.Touch(0);
        var (begun, from) = (Time.Now, hand.PlaceOf(0));
        hand.DrawTo(1);
        // Scale turns virtual pixels into those of the display: 300 virtual pixels at scale 1 are
        // 300 / 192 = 1.56 inches, or 3.97 cm.
        var centimetres = Vector2.Distance(from, hand.PlaceOf(1)) * Host.Engine.Screen.Scale / measured * 2.54;
        var speed = centimetres / (Time.Now - begun);
        hand.Lift();
        Host.Run(2);
        Finish();
        Assert.Equal(speed, (double)TaskHost.Records("BatteryLog")[0]!["FinalSummary"]!["DrawSpeedAvg"]!, tolerance: speed / 20);
        // The log gives dots per virtual inch, so a scale of 2 would turn 192 into 96.
        Assert.Equal(measured / Host.Engine.Screen.Scale, (double)TaskHost.Records(Events)[0]!["CircleInfo"]!["ScreenDPI"]!, tolerance: 0.1);
    }

    [Theory]
    [InlineData("Part A")]
    [InlineData("Part B")]
    public void The_word_on_where_to_go_on_covers_no_circle(string grid)
    {
        var hand = Begin(new() { GridType = grid });
        hand.Touch(0);
        // Errs after every third circle, at 3, 6 and so on up to 21; each round draws from the
        // last stop to the next.
        for (var (at, next) = (0, 3); next < 24; (at, next) = (next, next + 3))
        {
            hand.DrawTo(Enumerable.Range(at + 1, next - at));
            hand.Err(next);
            Host.Run(0.3);
            var tag = Host.Find("Bouncing/Tag").WorldCorners();
            Assert.All(Host.Find("Canvas").Children.Where(node => node.Name == "Circle"), circle =>
            {
                var corners = circle.WorldCorners();
                var middle = (corners[0] + corners[2]) / 2;
                // Clamping the middle of the circle to the tag's rectangle gives the point of the
                // tag nearest to it. If that is at least a radius away, they do not overlap; one
                // pixel is allowed for rounding.
                var nearest = Vector2.Clamp(middle, Vector2.Min(tag[0], tag[2]), Vector2.Max(tag[0], tag[2]));
                Assert.True(Vector2.Distance(middle, nearest) > (corners[2].X - corners[0].X) / 2 - 1, $"{circle.GetAll<IText>().First().Text} at {next}");
            });
            hand.Touch(next);
        }
    }

    /// <summary>In part B, the way from 1 to A leads close by C.</summary>
    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 0)]
    public void A_wrong_circle_beside_the_way_may_be_forgiven(bool isForgiven, int errors)
    {
        // Part B alternates numbers and letters, 1, A, 2, B, 3, C, which puts C at index 5.
        const int c = 5;
        var hand = Begin(new()
        {
            GridType = "Part B", HelpOnErrorThreshold = 2, SoftContinueTime = 1,
            TrailMakingErrorBehavior = new TrailMakingErrorBehaviorStop { SafeArea = isForgiven },
        });
        hand.Touch(0);
        // Stops 20 pixels left of the centre, which is still inside the circle, then turns to A
        // without lifting.
        hand.DrawTo(hand.PlaceOf(c) - new Vector2(20, 0));
        hand.DrawTo(1);
        hand.Lift();
        Host.Run(2);
        Finish();

        Assert.Equal(errors, (int)TaskHost.Records("BatteryLog")[0]!["FinalSummary"]!["ErrorCount"]!);
        // Forgiving affects the count only: the log names C in both cases.
        Assert.Equal(["1", "C", "A"], EventsCalled("EnterCircle").Select(record => (string?)record!["label"]));
        Replay();
        Host.Run(5);
        Assert.True(Host.Shows($"2 of 25 circles\nErrors: {errors}"));
    }

    /// <summary>A trail may be drawn otherwise in a later version.</summary>
    [Fact]
    public void A_replay_shows_the_circles_where_they_were()
    {
        var hand = Begin(new() { GridType = "Part A v2", SoftContinueTime = 1 });
        hand.Touch(0);
        hand.Lift();
        Host.Run(2);
        Finish();

        var log = JsonNode.Parse(File.ReadAllText(EventsFile))!;
        var circles = log["data"]![0]!["CircleInfo"]!["Circles"]!;
        // A JsonNode can have only one parent, so the circle is cloned before it goes into a
        // second place.
        circles[8] = circles[7]!.DeepClone();
        File.WriteAllText(EventsFile, $"{log}");
        Replay();
        Host.Run(1);
        // The hand looks up circles on the canvas, which now belongs to the replay. They coincide
        // only if the replay takes positions from the log and not from the current trail.
        Assert.Equal(hand.PlaceOf(7), hand.PlaceOf(8));
    }

    [Fact]
    public void A_demonstration_shows_an_error_and_comes_again()
    {
        task.Begin(new TrailMakingDemonstrationStageInfo
        {
            GridType = "Part B - SAMPLE", DemonstrateError = true, DemoNodeCount = 4, TimeBetweenNodes = 1000, Loop = true, PlaySound = true,
        });
        // The times follow from TimeBetweenNodes, in milliseconds: the error shows early, is gone
        // by the second check, and must come back within 5 seconds of Continue, which proves the
        // loop.
        Host.Run(1.5);
        Assert.True(Host.Shows("Restart"));
        Assert.Contains(Host.PlayedWithin(1), sample => sample != 0);
        Host.Run(2.5);
        Assert.False(Host.Shows("Restart") || Host.Shows("Continue"));
        Host.Run(4);
        Assert.True(Host.Shows("Continue"));
        Host.RunUntil(() => Host.Shows("Restart"), limit: 5);
        Finish();
        Assert.True((double)TaskHost.Records("BatteryLog")[0]!["DemoEndTime"]! > 0);
    }

    /// <summary>
    /// Single throws unless there is exactly one log, so it suits tests with one stage, and a new
    /// host has to start with an empty data folder.
    /// </summary>
    private static string EventsFile => Directory.GetFiles(Folders.Data, $"*{Events}*.json", SearchOption.AllDirectories).Single();

    private static IEnumerable<JsonNode?> EventsCalled(string name) => TaskHost.Records(Events).Where(record => (string?)record!["Event"] == name);

    /// <summary>
    /// The returned hand rests at the origin, so a test has to call Touch before DrawTo, or the
    /// line would start there.
    /// </summary>
    private TrailMakingParticipant Begin(TrailMakingTaskStageInfo stage)
    {
        task.Begin(stage);
        return new(Host);
    }

    /// <summary>
    /// Needs the log on disk, so the stage must have been finished first.
    /// </summary>
    private void Replay() => TrailMakingReplay.Register(Host.Scenes).Open(EventsFile);

    /// <summary>
    /// Continue must already be on display, which is why tests that leave a trail incomplete first
    /// wait longer than SoftContinueTime.
    /// </summary>
    private void Finish()
    {
        Host.Press("Continue");
        Host.RunUntil(() => !BatteryManager.IsRunning);
        Assert.Empty(Host.Problems);
    }

    /// <summary>
    /// Pairs each kind of stage with the panel that shows it; a stage used in these tests must be
    /// registered here.
    /// </summary>
    private static TaskHost NewHost(int width, int height) => new TaskHost(width, height).Register(
        StageKind.Of<TrailMakingTaskStageInfo, TrailMakingPanel>(),
        StageKind.Of<TrailMakingDemonstrationStageInfo, TrailMakingDemonstrationPanel>());
}
