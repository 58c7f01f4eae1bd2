using System.Numerics;
using Brisel.Shell;
using Quarl.Host;

namespace Brisel.Tasks.Paper;

/// <summary>A row for each question, and a column for each answer.</summary>
internal sealed class AnswerGrid
{
    /// <summary>The share of its place that a cell takes up.</summary>
    private const float Cell = 0.9f;

    private const float HighestRow = 0.2f;

    /// <summary>Where the questions end and the answers begin.</summary>
    private const float Middle = 0.38f;

    private const float HeaderHeight = 200;

    /// <param name="answers">What stands on the buttons of each, and above them.</param>
    /// <param name="chosen">Told the place of the question and of its answer.</param>
    public AnswerGrid(Node node, string[] questions, (string Title, string Text)[] answers, Action<int, int> chosen)
    {
        var header = node.Add("Header").Anchor(new(Middle, 1), Vector2.One, new(0, -HeaderHeight), default);
        var rows = node.Add("Rows").Fill(0, 0, 0, HeaderHeight);
        var (headerSize, questionSize, buttonSize) = (new LabelGroup(), new LabelGroup(), new LabelGroup());
        var width = 1f / answers.Length;
        var height = Math.Min(1f / questions.Length, HighestRow);
        for (var a = 0; a < answers.Length; a++)
        {
            var text = Fitting(header, answers[a].Text, Align.LowerCenter, headerSize);
            text.Anchor(new(a * width, 0), new((a + Cell) * width, 1), new(0, Theme.SmallGap), default);
        }

        for (var q = 0; q < questions.Length; q++)
        {
            var (question, bottom, top) = (q, 1 - (q + Cell) * height, 1 - q * height);
            Fitting(rows, questions[q], Align.MiddleLeft, questionSize)
                .Anchor(new(0, bottom), new(Middle, top), default, new(-Theme.Gap, 0));
            var row = rows.Add("Answers").Anchor(new(Middle, bottom), new(1, top), default, default);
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
                button.Node.Anchor(new(a * width, 0), new((a + Cell) * width, 1), default, default);
                buttons.Add(button);
            }
        }
    }

    private static Node Fitting(Node parent, string text, Vector2 alignment, LabelGroup size)
    {
        var label = parent.Text(text, Theme.TextSize, alignment: alignment);
        (label.SmallestSize, label.Group) = (24, size);
        return label.Node;
    }
}
