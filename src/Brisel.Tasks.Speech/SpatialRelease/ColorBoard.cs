using Brisel.Stimuli.SpatialRelease;
using Brisel.Tasks.Psychoacoustic;
using Quarl.Host;
using Quarl.Utility;

namespace Brisel.Tasks.Speech;

/// <summary>A row of numbers for each colour, one of which is to be pressed, and a button that asks for the next sentence.</summary>
public sealed class ColorBoard : IAnswerBoard
{
    private const int Numbers = 8;
    private const float LabelWidth = 300;

    /// <summary>Green is clearly lighter than red: to the colour-blind, nothing else tells them apart.</summary>
    private static readonly (Color Face, Color Text)[] Colors =
    [
        (Color.Rgb(0x2563B8), Color.White), (Color.Rgb(0xB8322B), Color.White), (Color.White, Theme.Text), (Color.Rgb(0x79CC7F), Theme.Text),
    ];

    private readonly List<(Button Button, SelectionColor Color, SelectionNumber Number)> choices = [];
    private readonly Button go;
    private readonly bool asksOnce;
    private bool open;

    /// <param name="top">How much of the room's upper end is taken.</param>
    /// <param name="colorNames">For whoever doesn't see the colours, in the order of the rows.</param>
    /// <param name="asksOnce">Whether the button for the next sentence is needed only once.</param>
    public ColorBoard(Node room, float top, IReadOnlyList<string> colorNames, string goText, bool asksOnce)
    {
        this.asksOnce = asksOnce;
        var rows = room.Column("Colors", Theme.Gap).Stretched().Fill(0, Theme.LargeControlHeight + 2 * Theme.Gap, 0, top);
        foreach (var (color, name) in colorNames.Index())
        {
            var row = rows.Row($"Row {(SelectionColor)color}", Theme.SmallGap).Stretched().Flexible();
            row.Text(name, Theme.HeadingSize, bold: true).Node.Sized(width: LabelWidth);
            for (var number = 0; number < Numbers; number++) AddButton(row, (SelectionColor)color, (SelectionNumber)number);
        }
        go = room.Button("Go", () => OfferNext(false), ButtonStyle.Primary).Large();
        go.Text = goText;
        go.Node.At(Align.LowerCenter, new(0, Theme.LargeControlHeight / 2), new(640, Theme.LargeControlHeight));
        OfferNext(false);
        Update();
    }

    public (SelectionColor Color, SelectionNumber Number)? Answer { get; private set; }

    /// <summary>When the answer was pressed, in milliseconds since 1970.</summary>
    public double ResponseTime { get; private set; }

    public bool IsAnswered => Answer is not null;

    /// <summary>Whether the button for the next sentence has been pressed since it was offered.</summary>
    public bool IsReady => !go.Interactable;

    public void OfferNext() => OfferNext(true);

    public void Clear()
    {
        Answer = null;
        Update();
    }

    public void SetOpen(bool open)
    {
        this.open = open;
        Update();
    }

    private void OfferNext(bool offered)
    {
        go.Interactable = offered;
        go.Node.Active = offered || !asksOnce;
    }

    private void AddButton(Node row, SelectionColor color, SelectionNumber number)
    {
        var button = row.Button($"{color} {number.ToInt()}", () => Press(color, number));
        button.Text = $"{number.ToInt()}";
        button.ActsOnPress = true;
        button.Label!.Size = 84;
        button.Node.Flexible();
        choices.Add((button, color, number));
    }

    private void Press(SelectionColor color, SelectionNumber number)
    {
        (Answer, ResponseTime) = ((color, number), Epoch.Time);
        Update();
    }

    private void Update()
    {
        foreach (var (button, color, number) in choices)
        {
            var (face, text) = Colors[(int)color];
            var isAnswer = Answer == (color, number);
            button.Interactable = open && !IsAnswered;
            button.Colors = ControlColors.Of(face).WithoutHover with { Disabled = isAnswer ? face : face.Towards(Theme.Background, 0.7f) };
            button.TextColors = new(text, text, text, isAnswer ? text : text.WithAlpha(0.6f));
        }
    }
}
