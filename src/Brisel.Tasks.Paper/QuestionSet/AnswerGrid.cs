using Brisel.Shell;
using Quarl.Host;

namespace Brisel.Tasks.Paper;

/// <summary>
/// A row for each question, and a column for each answer. Rows that need more room than there is scroll; what the answers mean stays
/// in sight above them.
/// </summary>
internal sealed class AnswerGrid : Component, IArranger
{
    /// <summary>The share of its place that a cell takes up.</summary>
    private const float Cell = 0.9f;

    private const float HighestRow = 0.2f;

    /// <summary>Where the questions end and the answers begin.</summary>
    private const float Middle = 0.32f;

    private const float HighestHeader = 0.35f;

    private readonly Node header;
    private readonly Node view;
    private readonly Node rows;
    private readonly List<Label> meanings = [];

    /// <param name="answers">What stands on the buttons of each, and above them.</param>
    /// <param name="chosen">Told the place of the question and of its answer.</param>
    public AnswerGrid(Node node, string[] questions, (string Title, string Text)[] answers, Action<int, int> chosen)
    {
        header = node.Add("Header");
        view = node.Add("Rows");
        rows = view.Scroll(spacing: 0);
        var (headerSize, buttonSize) = (new LabelGroup(), new LabelGroup());
        var width = 1f / answers.Length;
        for (var a = 0; a < answers.Length; a++)
        {
            var meaning = header.Text(answers[a].Text, Theme.SmallSize, alignment: Align.LowerCenter);
            (meaning.SmallestSize, meaning.Group) = (24, headerSize);
            meaning.Node.Anchor(new(a * width, 0), new((a + Cell) * width, 1), default, default);
            meanings.Add(meaning);
        }

        for (var q = 0; q < questions.Length; q++)
        {
            var question = q;
            var row = rows.Add("Question");
            var text = row.Text(questions[q]);
            text.Node.Anchor(new(0, 1 - Cell), new(Middle, 1), default, new(-Theme.Gap, 0));
            row.Add(new RowHeight { View = view, Share = Math.Min(1f / questions.Length, HighestRow), Question = text });
            var buttons = new List<Button>();
            for (var a = 0; a < answers.Length; a++)
            {
                var answer = a;
                var button = row.Button(answers[a].Title, () =>
                {
                    for (var other = 0; other < buttons.Count; other++) buttons[other].SetButtonState(other == answer);
                    chosen(question, answer);
                });
                button.Label!.Node.Fill(Theme.SmallGap);
                button.Label.Group = buttonSize;
                button.Node.Anchor(new(ColumnAt(a), 1 - Cell), new(ColumnAt(a + Cell), 1), default, default);
                buttons.Add(button);
            }
        }

        float ColumnAt(float answer) => Middle + (1 - Middle) * width * answer;
    }

    public void Arrange(Axis axis)
    {
        var height = Math.Min(meanings.Max(meaning => meaning.Wish(Axis.Y)!.Value.Preferred), HighestHeader * Node.Height);
        // Rows that scroll leave room for the bar beside them.
        header.Anchor(Align.UpperLeft, Align.UpperLeft, new(Middle * rows.Width, -height), new(rows.Width, 0));
        view.Fill(0, 0, 0, height + Theme.SmallGap);
    }

    /// <summary>Each question has its share of the grid, or as much as it takes to be read and answered.</summary>
    private sealed class RowHeight : Component, ISized
    {
        public required Node View { get; init; }

        public required float Share { get; init; }

        public required Label Question { get; init; }

        public AxisSize? Wish(Axis axis) => axis == Axis.X
            ? null
            : AxisSize.Fixed(Math.Max(Share * View.Height, Math.Max(Theme.ControlHeight, Question.Wish(axis)!.Value.Preferred) / Cell));
    }
}
