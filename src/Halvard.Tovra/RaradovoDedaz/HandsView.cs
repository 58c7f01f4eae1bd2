using Brisel.Shell;
using Quarl.Host;

namespace Halvard.Tovra.RaradovoDedaz;

/// <summary>Pictures around the board to tap for, a figure on it to trace, and the button below, on the side of the hand that taps.</summary>
internal sealed class HandsView
{
    private const float FigureSize = 520;

    /// <summary>The hand that traces leaves room for the other.</summary>
    private const float Aside = 260;

    private readonly CueRows cues;
    private readonly Label counter;

    public HandsView(PlayField field, Key key, bool byTouch)
    {
        var side = WritingHand.IsLeft ? -1 : 1;
        cues = field.Board.Add("Cues").Fill(Theme.SmallGap).Add(new CueRows { CatchesPointer = false });
        // Whoever traces may slip out of the square, so the whole board takes the finger.
        Board = field.Board.Add("Figure").At(Align.Center, new(-side * Aside, -CueRows.CueSize / 2), new(FigureSize))
            .Add(new TracingBoard { ByTouch = byTouch, Area = field.Board });
        counter = field.Board.Text("", Theme.HeadingSize, bold: true, alignment: Align.Center);
        counter.Node.Name = "Counter";
        counter.Tint = Color.White;
        counter.Node.At(Align.Center, new(side * Aside * 1.8f, 140), new(500, 120));
        field.PlaceMark(new(side * Aside * 1.8f, -60));

        Answers = field.Board.Add<Answers<bool>>();
        if (side > 0) field.Buttons.Add("Space").Flexible();
        Button = field.AddAnswer(Answers, "Tap", true, key);
        if (side < 0) field.Buttons.Add("Space").Flexible();
        PlayField.AddPicture(Button, Pictures.Patch, CueRows.Green);
    }

    /// <summary>One answer only: it is the green circle.</summary>
    public Answers<bool> Answers { get; }

    public Button Button { get; }

    public TracingBoard Board { get; }

    public Cue? Cue { set => cues.Cue = value; }

    /// <summary>How many figures are traced, or still to trace.</summary>
    public string Figures { set => counter.Text = value; }

    public void Clear()
    {
        Cue = null;
        Figures = "";
        Board.Clear();
    }
}
