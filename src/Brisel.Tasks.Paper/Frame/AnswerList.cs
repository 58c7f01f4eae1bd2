using Brisel.Shell;
using Quarl.Host;

namespace Brisel.Tasks.Paper;

/// <summary>Answers below each other, of which the participant chooses one. They can be marked as right and wrong.</summary>
internal sealed class AnswerList
{
    /// <summary>So much of a sheet is left below a question.</summary>
    private const float Room = 900;

    private readonly List<(Button Button, Label Mark)> answers = [];
    private readonly Group column;
    private int? chosen;

    /// <param name="chosen">Told the place of the answer that was chosen.</param>
    public AnswerList(Node parent, IReadOnlyCollection<string> texts, Action<int> chosen)
    {
        column = parent.Column("Answers", Theme.SmallGap).Stretched().Add<Group>();
        var height = Math.Clamp(Room / texts.Count - Theme.SmallGap, Theme.ControlHeight, Theme.LargeControlHeight);
        var size = new LabelGroup();
        foreach (var (place, text) in texts.Index())
        {
            var button = column.Node.Button(text, () =>
            {
                // The same answer again is no other answer.
                if (place == this.chosen) return;
                Choose(place);
                chosen(place);
            });
            button.Node.Add(new RowHeight { Least = height, Text = button.Label! });
            button.Label!.Size = Theme.SmallestReadingSize;
            // The mark comes beside the text.
            button.Label.Node.Fill(Theme.ControlHeight, 0, Theme.ControlHeight, 0);
            button.Label.Group = size;
            var mark = button.Node.Text("", Theme.TitleSize, bold: true, Align.Center);
            mark.Node.At(Align.MiddleRight, new(-Theme.ControlHeight / 2, 0), new(Theme.ControlHeight));
            mark.Node.Name = "Mark";
            mark.Tint = Theme.OnAccent;
            answers.Add((button, mark));
        }
    }

    /// <summary>Whether an answer can be chosen.</summary>
    public bool Interactable
    {
        set => column.Interactable = value;
    }

    public void Mark(int place, bool isRight)
    {
        var (button, mark) = answers[place];
        mark.Text = isRight ? "✓" : "✗";
        var face = isRight ? Theme.Success : Theme.Danger;
        button.Colors = ControlColors.Of(face) with { Disabled = face };
        button.TextColors = new(Theme.OnAccent, Theme.OnAccent, Theme.OnAccent, Theme.OnAccent);
        // Whoever has read on may have left it behind.
        button.Node.GetAbove<ScrollView>()?.Show(button.Node);
    }

    /// <summary>As high as the whole answer.</summary>
    private sealed class RowHeight : Component, ISized
    {
        public required float Least { get; init; }

        public required Label Text { get; init; }

        public AxisSize? Wish(Axis axis) =>
            axis == Axis.X ? null : AxisSize.Fixed(Math.Max(Least, Text.Wish(axis)!.Value.Preferred + Theme.Gap));
    }

    private void Choose(int chosen)
    {
        this.chosen = chosen;
        foreach (var (place, (button, mark)) in answers.Index())
        {
            button.SetButtonState(place == chosen);
            mark.Text = "";
        }
    }
}
