/*
 * Builds the screen of a matrix problem once, in the constructor: the time in a corner, the
 * three-by-three matrix with text below it, eight alternatives in two columns, and a bottom row
 * with two buttons and a count. After that the Show methods change only texts, pictures and edges
 * of what is already there, and presses leave through the three actions given to the constructor.
 * ShowProblem replaces the pictures and empties the explanation, but marks stay until ShowChoice
 * or ShowSolution sets them anew. AddExample stands apart from this and needs no instance.
 */
using Brisel.Stimuli;
using Quarl.Host;

namespace Brisel.Tasks.Cognitive;

/// <summary>What a participant sees of a problem: the matrix, the alternatives to choose from, and the way to the other problems.</summary>
internal sealed class MatrixReasoningView
{
    private const float CellSize = 265;
    private const float CellSpacing = 20;
    /// <summary>
    /// The width of the left column, not of the grid: three cells and two gaps take only 3 × 265 +
    /// 2 × 20 = 835.
    /// </summary>
    private const float MatrixWidth = 1220;
    private const float ButtonWidth = 560;
    private const float MarkWidth = 14;
    private const float SmallestExplanation = 40;

    /// <summary>Below the matrix there is little room, and translations are longer.</summary>
    private const float SmallestBelowMatrix = 32;

    private const float ExampleHeight = 680;
    /// <summary>
    /// Width divided by height, so the example becomes 680 × 1.3348018, about 908 wide.
    /// </summary>
    private const float ExampleAspect = 1.3348018f;

    private static readonly Color Right = Color.Rgb(0x00A03C);

    /// <summary>Darker than other errors, so that those who can't tell red from green tell it from the right one.</summary>
    private static readonly Color Wrong = Color.Rgb(0x7A1010);

    /// <summary>
    /// The nine cells come first, then the eight alternatives. ShowProblem pairs them with the
    /// loaded pictures by position alone, so this order has to match the order of LoadPictures.
    /// </summary>
    private readonly Image[] pictures;
    /// <summary>
    /// Has the same order as the buttons, so the index given to the choose action also finds the
    /// mark.
    /// </summary>
    private readonly Box[] marks;
    private readonly Label time;
    private readonly Label count;
    private readonly Label explanation;
    private readonly Button back;
    private readonly Button on;

    /// <param name="top">Has room for the remaining time in its corner.</param>
    public MatrixReasoningView(Node room, Node top, Action<int> choose, Action goBack, Action goOn)
    {
        time = top.Add("Time").Anchor(default, new(0, 1), default, new(300, 0))
            .Add(new Label { Size = Theme.HeadingSize, Alignment = Align.MiddleLeft });

        var screen = room.Column("Problem", Theme.Gap).Fill().Stretched();
        var board = screen.Row("Board", Theme.Edge, alignment: Align.UpperCenter).Flexible();
        var left = board.Column("Left", Theme.Gap, alignment: Align.UpperCenter).Sized(width: MatrixWidth);
        var matrix = AddGrid(left, "Matrix", 3);
        Node[] cells = [.. Enumerable.Range(1, 9).Select(number => matrix.Add($"Cell {number}"))];
        explanation = left.Reading("", alignment: Align.UpperCenter);
        explanation.SmallestSize = SmallestBelowMatrix;
        explanation.Node.Flexible();

        var alternatives = AddGrid(board, "Alternatives", 2);
        // Names count from 1, but the action gets 0 to 7, which is also what ShowChoice and
        // ShowSolution expect.
        Button[] buttons = [.. Enumerable.Range(0, 8).Select(index => alternatives.Button($"Alternative {index + 1}", () => choose(index)))];
        foreach (var button in buttons)
        {
            button.Text = "";
            // The second press would take the choice back.
            button.TakesDoubleClickAsOne = true;
        }
        pictures = [.. cells.Concat(buttons.Select(button => button.Node)).Select(AddPicture)];
        // The negative margin of 14 / 2 = 7 lets the frame reach beyond the button on each side.
        // It starts out invisible and lets the pointer through, or it would keep presses from the
        // button below.
        marks = [.. buttons.Select(button => button.Node.Add("Mark").Fill(-MarkWidth / 2)
            .Add(new Box { Tint = Color.Clear, Edge = Color.Clear, EdgeWidth = MarkWidth, CatchesPointer = false }))];

        var bottom = screen.Row("Bottom", Theme.Gap, alignment: Align.Center);
        back = bottom.Button("Back", goBack);
        count = bottom.Text("", Theme.HeadingSize, alignment: Align.Center);
        on = bottom.Button("On", goOn, ButtonStyle.Primary);
        back.TakesDoubleClickAsOne = on.TakesDoubleClickAsOne = true;
        back.Node.Sized(ButtonWidth);
        count.Node.Sized(ButtonWidth / 2);
        on.Node.Sized(ButtonWidth);
    }

    /// <summary>Shows an example on a page of instructions, with headings over its two parts.</summary>
    public static void AddExample(Node page, Picture? picture, string leftHeading, string rightHeading, string title, string[] explanations)
    {
        var row = page.Row("Example", Theme.Gap * 1.5f, alignment: Align.UpperLeft);
        var image = row.Add("Picture").Sized(ExampleHeight * ExampleAspect, ExampleHeight);
        image.Add(new Image { Picture = picture, KeepAspect = true });
        AddHeading(leftHeading, 0, 0.6f);
        AddHeading(rightHeading, 0.6f, 1);

        var column = row.Column("Texts", Theme.Gap).Flexible().Stretched();
        column.Reading(title, isHeading: true);
        foreach (var explanation in explanations) column.Reading(explanation).SmallestSize = SmallestExplanation;

        // Takes the ends as shares of the picture's width: 0 to 0.6 for the left heading and 0.6
        // to 1 for the right one, in a band a tenth of the picture high.
        void AddHeading(string text, float from, float to) => image.Add(text).Anchor(new(from, 0.9f), new(to, 1), default, default)
            .Add(new Label { Text = text, Size = Theme.TextSize, SmallestSize = 10, Alignment = Align.Center });
    }

    public void ShowProblem(MatrixSet problems, int problem)
    {
        foreach (var image in pictures)
        {
            // This view disposes of the pictures it was given. Each is taken off its image first,
            // so that no image holds one that is already gone.
            var old = image.Picture;
            image.Picture = null;
            old?.Dispose();
        }
        // Zip stops at the shorter side, and an image that gets no picture stays empty and shows
        // the grey behind it.
        foreach (var (image, picture) in pictures.Zip(problems.LoadPictures(problem))) image.Picture = picture;
        explanation.Text = "";
    }

    /// <param name="count">How far the participant has come, or nothing.</param>
    public void ShowWays(string backText, bool mayGoBack, string count, string onText)
    {
        back.Text = backText;
        back.Interactable = mayGoBack;
        this.count.Text = count;
        on.Text = onText;
    }

    /// <param name="alternative">-1 for none.</param>
    public void ShowChoice(int alternative) => Mark((alternative, Theme.Text));

    /// <param name="wrong">What was chosen instead, or -1.</param>
    public void ShowSolution(int right, int wrong, string text)
    {
        // The right one is marked last, so its colour wins if both numbers are the same. With
        // right 2 and wrong 5 the third button turns green and the sixth dark red; with wrong -1
        // only the right one is marked.
        Mark((wrong, Wrong), (right, Right));
        explanation.Text = text;
    }

    /// <param name="seconds">Null: the time doesn't matter.</param>
    public void ShowTime(double? seconds) => time.Text = seconds is { } left ? $"{(int)left / 60:00}:{(int)left % 60:00}" : "";

    private static Node AddGrid(Node parent, string name, int columns)
    {
        var grid = parent.Add(name);
        grid.Add(new Grid { Cell = new(CellSize), Spacing = new(CellSpacing), Columns = columns });
        return grid;
    }

    /// <summary>Where a picture is missing, its place is grey.</summary>
    private static Image AddPicture(Node place)
    {
        // A button already has a box as its face, which only loses its edge; a second box is added
        // just for the plain cells.
        if (place.Get<Box>() is { } face) face.Edge = Color.Clear;
        else place.Add(new Box { Tint = Color.Gray(0.5f) });
        return place.Add("Picture").Fill().Add(new Image { CatchesPointer = false });
    }

    private void Mark(params ReadOnlySpan<(int Alternative, Color Color)> marked)
    {
        // Clearing comes first, so each call replaces the marks of the call before, and a call
        // with only -1 leaves none.
        foreach (var mark in marks) mark.Edge = Color.Clear;
        foreach (var (alternative, color) in marked)
        {
            if (alternative >= 0) marks[alternative].Edge = color;
        }
    }
}
