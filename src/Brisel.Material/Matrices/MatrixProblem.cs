namespace Brisel.Material;

/// <summary>
/// Nine cells of which the last is empty, and eight figures of which one belongs there. In writing, a problem is a line: its name,
/// the number of the right alternative from 1, the eight cells row by row, and the alternatives.
/// </summary>
/// <param name="Answer">The right alternative, from 0.</param>
public sealed record MatrixProblem(string Name, int Answer, IReadOnlyList<MatrixCell> Cells, IReadOnlyList<MatrixCell> Alternatives)
{
    public const string Examples = "Examples";

    /// <summary>The name of its set. Those of the test have one letter, with which their problems' names begin.</summary>
    public string Set => Name.Split('.')[0] is { Length: 1 } form ? $"MSet{form}" : Name.Split('.')[0];

    public static MatrixProblem Parse(string line)
    {
        var words = line.Split(' ');
        MatrixCell[] cells = [.. words[2..].Select(MatrixCell.Parse)];
        return new(words[0], int.Parse(words[1]) - 1, cells[..8], cells[8..]);
    }

    public override string ToString() => string.Join(' ', [Name, Answer + 1, .. Cells, .. Alternatives]);
}

/// <summary>What stands in a cell: one large figure, or small ones in places of their own.</summary>
public sealed record MatrixCell(IReadOnlyList<MatrixFigure> Figures)
{
    private const string Empty = "-";

    public static MatrixCell Parse(string text) =>
        new([.. text == Empty ? [] : text.Chunk(MatrixFigure.Letters).Select(MatrixFigure.Parse)]);

    public override string ToString() => Figures.Count == 0 ? Empty : string.Concat(Figures);
}

/// <param name="Size">From 1 to 5.</param>
/// <param name="Turn">By how many eighths of a circle it is turned clockwise.</param>
/// <param name="Place">0 for the whole cell; else one of its nine parts, row by row from 1.</param>
public readonly record struct MatrixFigure(MatrixShape Shape, int Size, MatrixFill Fill, int Turn, int Place)
{
    internal const int Letters = 5;

    internal static MatrixFigure Parse(char[] text) =>
        new((MatrixShape)(text[0] - 'A'), text[1] - '0', (MatrixFill)(text[2] - 'a'), text[3] - '0', text[4] - '0');

    public override string ToString() => $"{(char)('A' + (int)Shape)}{Size}{(char)('a' + (int)Fill)}{Turn}{Place}";
}

/// <summary>The first ones look the same when they are turned by a quarter, or nearly so. The last five never do.</summary>
public enum MatrixShape { Circle, Square, Triangle, Star, Cross, Diamond, Arrow, Angle, HalfDisc, Drop, Tee }

/// <summary>Each is darker than the one before, so that nobody needs to see colours: five colours, then three shades of grey.</summary>
public enum MatrixFill { Yellow, Sky, Green, Red, Navy, Light, Middle, Dark }
