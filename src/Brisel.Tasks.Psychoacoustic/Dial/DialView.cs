/*
 * Builds the screen of the dial task in its constructor and wires it up. The side buttons only
 * report to the TaskDial that they are pressed or released, and the dial does the turning. The
 * panel reads the step from Dial and waits for the participant through Answers.
 */
using Brisel.Shell;
using Quarl.Host;
using SkiaSharp;

namespace Brisel.Tasks.Psychoacoustic;

/// <summary>What a participant sees: a dial, a button on either side that turns it, and one that says that the sound is right.</summary>
internal sealed class DialView
{
    private const float DialSize = 760;
    private const float ButtonSize = 230;

    public DialView(Node room, IDialTaskParameters task)
    {
        room.Add("Title").Anchor(new(0, 1), new(1, 1), new(0, -170), default)
            .Add(new Label { Text = task.TitleText == "" ? "Turn the dial until the sound is right." : task.TitleText, Size = 72, Bold = true, Alignment = Align.Center });
        Dial = room.Add("Dial").At(Align.Center, new(0, 20), new(DialSize)).Add<TaskDial>();
        AddRotator(room, DialButton.Left, task.DecreaseText);
        AddRotator(room, DialButton.Right, task.IncreaseText);

        Answers = room.Add<Answers<int>>();
        // The only answer, so its value 0 says nothing about the dial. DialPanel returns the step
        // that was heard last instead.
        Answers.Add(room, "Submit", 0, ButtonStyle.Primary).Large().Node.At(Align.LowerCenter, new(0, Theme.LargeControlHeight / 2), new(640, Theme.LargeControlHeight));
    }

    public TaskDial Dial { get; }

    public Answers<int> Answers { get; }

    private void AddRotator(Node room, DialButton side, string text)
    {
        var sign = side == DialButton.Right ? 1 : -1;
        // Half the dial, a gap and half the button: 380 + 80 + 115 = 575 from the middle, negative
        // on the left.
        var place = sign * (DialSize / 2 + 80 + ButtonSize / 2);
        var button = room.Button($"Turn {side.ToString().ToLower()}");
        button.Text = "";
        button.Node.At(Align.Center, new(place, 20), new(ButtonSize));
        ((Box)button.Face!).Corner = ButtonSize / 2;
        button.Picture = button.Node.Add("Picture").Fill(50).Add(new TurningArrow { CatchesPointer = false, Tint = Theme.Text });
        // A width scale of -1 mirrors the arrow, so one drawing serves both sides.
        button.Picture.Node.Scale = new(sign, 1);
        button.Pressed += _ => Dial.HoldButton(side, true);
        // Needed as much as the press: the dial turns until it hears of the release, and only then
        // can it tell a tap from a hold.
        button.Released += _ => Dial.HoldButton(side, false);
        room.Add("Label").At(Align.Center, new(place, 20 - ButtonSize / 2 - 90), new(420, 140))
            .Add(new Label { Text = text, Size = Theme.HeadingSize, Alignment = Align.UpperCenter, CatchesPointer = false });
    }

    /// <summary>An arrow that turns to the right.</summary>
    private sealed class TurningArrow : Graphic
    {
        private readonly SKPaint paint = new() { IsAntialias = true, StrokeCap = SKStrokeCap.Round, StrokeWidth = 10 };

        protected override void Draw(SKCanvas canvas, SKSize size, float opacity)
        {
            // From here on the picture is 100 units wide, whatever its real size.
            canvas.Scale(size.Width / 100);
            paint.ColorF = Tint.Faded(opacity);
            paint.IsStroke = true;
            // Angles run clockwise from the right, so the arc starts at the lower left, passes
            // over the top and ends 20 degrees below the right, at about (86, 63), where the head
            // covers its end.
            canvas.DrawArc(new(12, 12, 88, 88), -200, 220, false, paint);
            paint.IsStroke = false;
            using var head = SKPath.ParseSvgPathData("M66,58 L106,58 L86,86 Z");
            canvas.DrawPath(head, paint);
        }
    }
}
