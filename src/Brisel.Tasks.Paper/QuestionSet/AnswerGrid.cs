using System.Numerics;
using Brisel.Shell;
using Quarl.Host;

namespace Brisel.Tasks.Paper;

/// <summary>
/// A row for each question, and a column for each answer. Rows that need more room than there is scroll; what the answers mean stays
/// in sight above them. Where the names of the answers are too wide for their columns, they stand upright.
/// </summary>
internal sealed class AnswerGrid : Component, ISized, IArranger
{
    /// <summary>Several questions can be seen in it.</summary>
    private const float LeastHeight = 660;

    /// <summary>The share of its place that a cell takes up.</summary>
    private const float Cell = 0.9f;

    private const float HighestRow = 0.2f;

    /// <summary>Where the questions end and the answers begin. Many answers take room from the questions.</summary>
    private const float Middle = 0.32f;

    private const float LeastMiddle = 0.22f;
    private const float HighestHeader = 0.35f;
    private const float SmallestText = 24;

    /// <summary>The edge of a button around its name.</summary>
    private const float Edge = 8;

    private readonly Node header;
    private readonly Node view;
    private readonly Node rows;
    private readonly List<Label> meanings = [];
    private readonly List<Label> names = [];
    private float middle = Middle;
    private bool isUpright;

    /// <param name="answers">What stands on the buttons of each, and above them.</param>
    /// <param name="chosen">Told the place of the question and of its answer.</param>
    public AnswerGrid(Node node, string[] questions, (string Title, string Text)[] answers, Action<int, int> chosen)
    {
        header = node.Add("Header");
        view = node.Add("Rows");
        rows = view.Scroll(spacing: 0);
        var (headerSize, buttonSize) = (new LabelGroup(), new LabelGroup());
        foreach (var (place, answer) in answers.Index())
        {
            var meaning = AddCell(header, place).Text(answer.Text, Theme.SmallSize);
            meaning.Group = headerSize;
            Fit(meaning, edge: 0);
            meanings.Add(meaning);
        }

        foreach (var (question, text) in questions.Index())
        {
            var row = rows.Add("Question");
            var label = row.Text(text);
            var places = row.Add("Answers");
            var buttons = new List<Button>();
            foreach (var (answer, (title, _)) in answers.Index())
            {
                var button = AddCell(places, answer).Button(title, () =>
                {
                    foreach (var (other, one) in buttons.Index()) one.SetButtonState(other == answer);
                    chosen(question, answer);
                });
                button.Node.Fill();
                button.Label!.Group = buttonSize;
                Fit(button.Label, Edge);
                buttons.Add(button);
            }
            if (question == 0) names.AddRange(buttons.Select(button => button.Label!));
            row.Add(new Row { Grid = this, Share = Math.Min(1f / questions.Length, HighestRow), Question = label, Answers = places });
        }

        Node AddCell(Node row, int answer) =>
            row.Add("Cell").Anchor(new((float)answer / answers.Length, 0), new((answer + Cell) / answers.Length, 1), default, default);

        void Fit(Label name, float edge)
        {
            name.SmallestSize = SmallestText;
            name.Node.Add(new Name { Grid = this, Edge = edge, Label = name });
        }
    }

    /// <summary>The height that a button needs for its name.</summary>
    private float NameHeight => 2 * Edge + (isUpright
        ? Math.Min(names.Max(name => name.Wish(Axis.X)!.Value.Preferred * SmallestText / name.Size), 1.5f * Theme.ControlHeight)
        : names.Max(name => name.Wish(Axis.Y)!.Value.Minimum));

    public AxisSize? Wish(Axis axis) => axis == Axis.X ? null : new(LeastHeight, LeastHeight, 1);

    public void Arrange(Axis axis)
    {
        if (axis == Axis.X)
        {
            // The widest word decides.
            var widest = Math.Max(meanings.Max(WidthOf), names.Max(WidthOf) + 2 * Edge);
            var share = widest / Cell * meanings.Count / Math.Max(1, rows.Width);
            isUpright = share > 1 - LeastMiddle;
            middle = isUpright ? Middle : Math.Min(1 - share, Middle);
        }
        var wanted = meanings.Max(meaning => meaning.Wish(isUpright ? Axis.X : Axis.Y)!.Value.Preferred);
        var height = Math.Min(wanted, HighestHeader * Node.Height);
        // Rows that scroll leave room for the bar beside them.
        header.Anchor(Align.UpperLeft, Align.UpperLeft, new(middle * rows.Width, -height), new(rows.Width, 0));
        view.Fill(0, 0, 0, height + Theme.SmallGap);

        static float WidthOf(Label name) => name.Wish(Axis.X)!.Value.Minimum;
    }

    /// <summary>Each question has its share of the grid, or as much as it takes to be read and answered.</summary>
    private sealed class Row : Component, ISized, IArranger
    {
        public required AnswerGrid Grid { get; init; }

        public required float Share { get; init; }

        public required Label Question { get; init; }

        public required Node Answers { get; init; }

        public AxisSize? Wish(Axis axis) => axis == Axis.X
            ? null
            : AxisSize.Fixed(Math.Max(
                Share * Grid.view.Height,
                Math.Max(Math.Max(Theme.ControlHeight, Grid.NameHeight), Question.Wish(axis)!.Value.Preferred) / Cell));

        public void Arrange(Axis axis)
        {
            Question.Node.Anchor(new(0, 1 - Cell), new(Grid.middle, 1), default, new(-Theme.Gap, 0));
            Answers.Anchor(new(Grid.middle, 1 - Cell), Vector2.One, default, default);
        }
    }

    /// <summary>Keeps the name of an answer within its cell, lying or standing.</summary>
    private sealed class Name : Component, IArranger
    {
        public required AnswerGrid Grid { get; init; }

        public required float Edge { get; init; }

        public required Label Label { get; init; }

        public void Arrange(Axis axis)
        {
            var room = Node.Parent!.Size - new Vector2(2 * Edge);
            Node.At(Align.Center, default, Grid.isUpright ? new(room.Y, room.X) : room);
            Node.Rotation = Grid.isUpright ? 90 : 0;
            Label.Alignment = Edge > 0 ? Align.Center : Grid.isUpright ? Align.MiddleLeft : Align.LowerCenter;
        }
    }
}
