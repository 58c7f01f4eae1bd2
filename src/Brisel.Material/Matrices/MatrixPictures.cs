/*
 * Turns the problems listed in the resource "Matrices.txt" into the files that the matrix task
 * reads: a text list for each set, a picture for each problem, and two pictures for each example.
 * Write names the files and hands the painting to PictureFiles, which runs it on several threads.
 * Paint and PaintExample therefore each work on a picture of their own and share nothing but
 * tables that stay unchanged. Both lay out the same cells with DrawMatrix and DrawCell, and
 * DrawFigure draws what stands in a cell.
 */
using Quarl.Host;
using SkiaSharp;

namespace Brisel.Material;

/// <summary>The problems of the matrix task, as the files from which it reads any laboratory's problems.</summary>
public static class MatrixPictures
{
    // In pixels, as the task cuts the pictures.
    private const int Side = 178;
    /// <summary>
    /// From one cell's edge to the next one's, which leaves a gap of 12 pixels.
    /// </summary>
    private const int Pitch = 190;
    /// <summary>
    /// Alternatives begin where a fourth column of the matrix would.
    /// </summary>
    private const int FirstAlternative = 3 * Pitch;

    /// <summary>Alternatives on the right stand a pixel nearer than the pitch has it.</summary>
    private const int SecondAlternative = 4 * Pitch - 1;

    private const float EdgeWidth = 3;
    private const float SmallScale = 0.31f;
    /// <summary>
    /// Small figures have their middles at 35, 89 and 143 of a cell's 178 pixels. The largest reach
    /// about 24 from there and so stay clear of the edge.
    /// </summary>
    private const float SmallPitch = 54;

    private static readonly SKColor Edge = new(0x9A, 0xA6, 0xB2);
    private static readonly SKColor Gap = new(0xDC, 0xE2, 0xE8);
    private static readonly SKColor Line = new(0x1E, 0x2A, 0x35);
    private static readonly SKColor Right = new(0x00, 0xA0, 0x3C);

    /// <summary>How far figures of each size reach from their middle, where a cell is 1 wide.</summary>
    private static readonly float[] Reach = [0, 0.165f, 0.21f, 0.27f, 0.345f, 0.43f];

    /// <summary>Each is clearly lighter than the next, so that the colour-blind tell them apart.</summary>
    private static readonly Dictionary<MatrixFill, SKColor> Colors = new()
    {
        [MatrixFill.Yellow] = new(0xFC, 0xE5, 0x66),
        [MatrixFill.Sky] = new(0x7C, 0xC8, 0xF2),
        [MatrixFill.Green] = new(0x48, 0xAF, 0x67),
        [MatrixFill.Red] = new(0xA8, 0x24, 0x30),
        [MatrixFill.Navy] = new(0x10, 0x1A, 0x4C),
        [MatrixFill.Light] = new(0xEC, 0xEF, 0xF2),
        [MatrixFill.Middle] = new(0x97, 0xA2, 0xAD),
        [MatrixFill.Dark] = new(0x38, 0x42, 0x4C),
    };

    /// <summary>Outlines that reach 100 from their middle, y downwards.</summary>
    private static readonly Dictionary<MatrixShape, string> Outlines = new()
    {
        [MatrixShape.Circle] = "M-92 0 A92 92 0 1 0 92 0 A92 92 0 1 0 -92 0 Z",
        [MatrixShape.Square] = "M-82 -82 H82 V82 H-82 Z",
        [MatrixShape.Triangle] = "M0 -96 L98 78 H-98 Z",
        [MatrixShape.Star] = "M0 -102 L26 -34 L97 -31 L41 12 L60 82 L0 42 L-60 82 L-41 12 L-97 -31 L-26 -34 Z",
        [MatrixShape.Cross] = "M-34 -96 H34 V-34 H96 V34 H34 V96 H-34 V34 H-96 V-34 H-34 Z",
        [MatrixShape.Diamond] = "M0 -104 L66 0 L0 104 L-66 0 Z",
        [MatrixShape.Arrow] = "M0 -98 L78 -8 H32 V92 H-32 V-8 H-78 Z",
        [MatrixShape.Angle] = "M-74 -92 H-14 V32 H74 V92 H-74 Z",
        [MatrixShape.HalfDisc] = "M-96 44 A96 96 0 0 1 96 44 Z",
        [MatrixShape.Drop] = "M0 -104 C20 -52 66 -18 66 32 A66 66 0 0 1 -66 32 C-66 -18 -20 -52 0 -104 Z",
        [MatrixShape.Tee] = "M-80 -92 H80 V-28 H30 V92 H-30 V-28 H-80 Z",
    };

    /// <summary>Every problem of the program.</summary>
    public static IReadOnlyList<MatrixProblem> Problems { get; } =
        [.. MaterialFiles.ReadLines("Matrices.txt").Select(MatrixProblem.Parse)];

    /// <summary>Draws the sets of problems into "MatrixReasoning", and the examples of the instructions into "MRTutorial".</summary>
    public static async Task Write(string folder, IProgress<float>? progress, CancellationToken abort)
    {
        // A lookup gives an empty sequence for a missing key, so a list without examples works as
        // well.
        var sets = Problems.ToLookup(problem => problem.Set);
        var lists = Directory.CreateDirectory(Path.Combine(folder, "MatrixReasoning")).FullName;
        foreach (var set in sets.Where(set => set.Key != MatrixProblem.Examples))
        {
            // Answer counts from 0 and the file from 1: an answer of 2 is written as 3.
            var lines = set.Select(problem => $"{problem.Name},{problem.Answer + 1}");
            await File.WriteAllLinesAsync(Path.Combine(lists, $"{set.Key}.txt"), lines, abort);
        }

        // Progress counts the pictures alone, as the lists are already written. Each example takes
        // two numbers, the odd one unsolved and the even one solved: the first gives MR1 and MR2,
        // the second MR3 and MR4.
        await PictureFiles.Write(
            folder,
            [
                .. from problem in Problems
                   where problem.Set != MatrixProblem.Examples
                   select (Path.Combine("MatrixReasoning", $"{problem.Name}.png"), (Func<byte[]>)(() => Paint(problem))),
                .. from example in sets[MatrixProblem.Examples].Index()
                   from isSolved in new[] { false, true }
                   let number = 2 * example.Index + (isSolved ? 2 : 1)
                   select (Path.Combine("MRTutorial", $"MR{number}.png"), (Func<byte[]>)(() => PaintExample(example.Item, isSolved))),
            ],
            progress,
            abort);
    }

    private static byte[] Paint(MatrixProblem problem)
    {
        // 937 by 748 pixels: four rows, of which the matrix takes three, so there is room for
        // eight alternatives in two columns.
        using var picture = new Picture(SecondAlternative + Side, 3 * Pitch + Side);
        picture.Draw(canvas =>
        {
            DrawMatrix(canvas, problem);
            for (var i = 0; i < problem.Alternatives.Count; i++)
            {
                // Alternatives go row by row: number 5, counted from 0, stands on the right at y =
                // 380.
                DrawCell(canvas, i % 2 == 0 ? FirstAlternative : SecondAlternative, i / 2 * Pitch, problem.Alternatives[i]);
            }
        });
        return picture.ToPng();
    }

    /// <summary>Leaves the upper tenth free for two headings, the first of which has three fifths of the width.</summary>
    private static byte[] PaintExample(MatrixProblem problem, bool isSolved)
    {
        const int Width = 1212;
        const int Height = 908;
        const float Scale = 1.07f;
        using var picture = new Picture(Width, Height);
        picture.Draw(canvas =>
        {
            // Shifted before scaling, so this is a tenth in real pixels. What follows counts in
            // cell units, and lengths of the picture are therefore divided by Scale.
            canvas.Translate(0, Height / 10f);
            canvas.Scale(Scale);
            // Centres the matrix in the left three fifths: 727 pixels are about 680 units, of
            // which 570 are taken, so about 55 stay free on the left.
            canvas.Translate((0.6f * Width / Scale - 3 * Pitch) / 2, 0);
            DrawMatrix(canvas, problem);
            // Adds to the shift above. Together they bring the middle of the two columns to four
            // fifths of the width, which is the middle of the part under the second heading.
            canvas.Translate(0.5f * Width / Scale + Pitch / 2f, 0);
            for (var i = 0; i < problem.Alternatives.Count; i++) DrawCell(canvas, i % 2 * Pitch, i / 2 * Pitch, problem.Alternatives[i]);
            if (!isSolved) return;
            using var mark = new SKPaint { Color = Right, IsStroke = true, StrokeWidth = 12, IsAntialias = true };
            // Uses the same reckoning as the alternatives, so the frame lies on the right cell's
            // edge. Half its width of 12 goes outwards and fills half the gap.
            canvas.DrawRect(problem.Answer % 2 * Pitch, problem.Answer / 2 * Pitch, Side, Side, mark);
        });
        return picture.ToPng();
    }

    private static void DrawMatrix(SKCanvas canvas, MatrixProblem problem)
    {
        for (var i = 0; i < problem.Cells.Count; i++) DrawCell(canvas, i % 3 * Pitch, i / 3 * Pitch, problem.Cells[i]);
        // The ninth place is drawn as the empty one, so Cells should hold the other eight, row by
        // row.
        DrawCell(canvas, 2 * Pitch, 2 * Pitch, cell: null);
    }

    /// <param name="cell">Null for the one that is to be filled.</param>
    private static void DrawCell(SKCanvas canvas, float x, float y, MatrixCell? cell)
    {
        using var paint = new SKPaint { IsAntialias = true, Color = cell is null ? Gap : SKColors.White };
        canvas.Save();
        canvas.Translate(x, y);
        canvas.DrawRect(0, 0, Side, Side, paint);
        paint.IsStroke = true;
        paint.Color = Edge;
        paint.StrokeWidth = EdgeWidth;
        // Drawn half a line's width further in, so that the edge stays within the cell's 178
        // pixels.
        canvas.DrawRect(EdgeWidth / 2, EdgeWidth / 2, Side - EdgeWidth, Side - EdgeWidth, paint);
        // Later figures cover earlier ones. They share this paint, so DrawFigure sets each
        // property it depends on anew.
        foreach (var figure in cell?.Figures ?? []) DrawFigure(canvas, figure, paint);
        canvas.Restore();
    }

    private static void DrawFigure(SKCanvas canvas, MatrixFigure figure, SKPaint paint)
    {
        // Small figures stand in the nine parts of the cell, not too near to its edge.
        var isSmall = figure.Place > 0;
        // Place 0 is one figure in the middle, and 1 to 9 are counted row by row: 6 gives column 1
        // and row 0, the middle of the right side.
        var (column, row) = isSmall ? ((figure.Place - 1) % 3 - 1, (figure.Place - 1) / 3 - 1) : (0, 0);
        // Outlines reach 100, hence the division: a large figure of size 5 gets about 0.77 and
        // reaches some 77 pixels.
        var scale = Reach[figure.Size] * Side * (isSmall ? SmallScale : 1) / 100;
        canvas.Save();
        canvas.Translate(Side / 2f + column * SmallPitch, Side / 2f + row * SmallPitch);
        canvas.Scale(scale);
        // Turn counts eighths of a circle, clockwise, so 2 is a right angle. Coming after the
        // shift, it turns the figure about its own middle.
        canvas.RotateDegrees(figure.Turn * 45);
        using var outline = SKPath.ParseSvgPathData(Outlines[figure.Shape]);
        paint.IsStroke = false;
        paint.Color = Colors[figure.Fill];
        canvas.DrawPath(outline, paint);
        paint.IsStroke = true;
        paint.Color = Line;
        // The canvas scales lines too. Dividing by the scale keeps them 3 or 5 pixels wide at
        // every size.
        paint.StrokeWidth = (isSmall ? 3 : 5) / scale;
        paint.StrokeJoin = SKStrokeJoin.Round;
        canvas.DrawPath(outline, paint);
        canvas.Restore();
    }
}
