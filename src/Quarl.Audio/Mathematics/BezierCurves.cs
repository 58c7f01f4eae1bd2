using MathNet.Numerics.Interpolation;
using Quarl.Host;

namespace Quarl.Mathematics;

/// <summary>Lines and smooth curves, pixel by pixel.</summary>
public static class BezierCurves
{
    /// <summary>Pieces of a closed curve that are drawn around once more, unseen, so that its ends don't show.</summary>
    private const int Overlap = 8;

    /// <summary>Straight strokes from one point of a curve to the next.</summary>
    private const int StrokesPerPiece = 16;

    private const int BrushRadius = 2;

    /// <summary>Every pixel of a straight line in order, both ends included.</summary>
    public static void PlotLine(int x0, int y0, int x1, int y1, Action<int, int> addPoint)
    {
        var (width, height) = (Math.Abs(x1 - x0), Math.Abs(y1 - y0));
        var (stepX, stepY) = (Math.Sign(x1 - x0), Math.Sign(y1 - y0));

        // The error of the pixel to come, times the length of the line (Bresenham).
        for (var error = width - height; ;)
        {
            addPoint(x0, y0);
            if (x0 == x1 && y0 == y1) return;
            var twice = 2 * error;
            if (twice >= -height)
            {
                error -= height;
                x0 += stepX;
            }

            if (twice <= width)
            {
                error += width;
                y0 += stepY;
            }
        }
    }

    /// <summary>Every pixel of a curve that one point bends, both ends included.</summary>
    public static void PlotQuadBezierSeg(int x0, int y0, int x1, int y1, int x2, int y2, Action<int, int> addPoint) =>
        PlotCubicBezierSeg(x0, y0, (x0 + 2 * x1) / 3f, (y0 + 2 * y1) / 3f, (x2 + 2 * x1) / 3f, (y2 + 2 * y1) / 3f, x2, y2, addPoint);

    /// <summary>Every pixel of a curve that two points bend, both ends included.</summary>
    public static void PlotCubicBezier(int x0, int y0, int x1, int y1, int x2, int y2, int x3, int y3, Action<int, int> addPoint) =>
        PlotCubicBezierSeg(x0, y0, x1, y1, x2, y2, x3, y3, addPoint);

    /// <inheritdoc cref="PlotCubicBezier"/>
    public static void PlotCubicBezierSeg(
        int x0, int y0, float x1, float y1, float x2, float y2, int x3, int y3, Action<int, int> addPoint)
    {
        // No curve is longer than the way over the points that bend it.
        var length = double.Hypot(x1 - x0, y1 - y0) + double.Hypot(x2 - x1, y2 - y1) + double.Hypot(x3 - x2, y3 - y2);
        PlotCurve(place => Bend(x0, x1, x2, x3, place), place => Bend(y0, y1, y2, y3, place), 0, 1, Math.Max(1, (int)Math.Ceiling(length)), addPoint);

        static double Bend(double from, double first, double second, double to, double place)
        {
            var left = 1 - place;
            return left * left * (left * from + 3 * place * first) + place * place * (3 * left * second + place * to);
        }
    }

    /// <summary>The smooth curve through all points; without its two first and last pieces, if these are to be skipped.</summary>
    public static void PlotCubicSpline(int[] x, int[] y, Action<int, int> addPoint, bool skipEnds = true) =>
        PlotSpline(x, y, skipEnds ? 2 : 0, addPoint);

    /// <summary>The smooth curve through all points and back to the first.</summary>
    public static void PlotCubicSplineClosedCurve(int[] x, int[] y, Action<int, int> addPoint)
    {
        int[] Around(int[] values) => [.. Enumerable.Range(-Overlap, values.Length + 2 * Overlap + 1).Select(i => values[GeneralMath.Mod(i, values.Length)])];
        PlotSpline(Around(x), Around(y), Overlap, addPoint);
    }

    /// <summary>Paints the curve with a round brush.</summary>
    public static void PlotCubicSpline(int[] x, int[] y, Picture contourTex, Color contourColor, bool skipEnds = true) =>
        Paint(contourTex, contourColor, addPoint => PlotCubicSpline(x, y, addPoint, skipEnds));

    /// <inheritdoc cref="PlotCubicSpline(int[], int[], Picture, Color, bool)"/>
    public static void PlotCubicSplineClosedCurve(int[] x, int[] y, Picture contourTex, Color contourColor) =>
        Paint(contourTex, contourColor, addPoint => PlotCubicSplineClosedCurve(x, y, addPoint));

    /// <summary>The pixels of a disc that lie within the picture.</summary>
    public static void SetPixel(int x, int y, int texWidth, int texHeight, Action<int, int> setPixel, int rad = BrushRadius)
    {
        for (var i = Math.Max(-rad, -x); i <= Math.Min(rad, texWidth - 1 - x); i++)
        {
            for (var j = Math.Max(-rad, -y); j <= Math.Min(rad, texHeight - 1 - y); j++)
            {
                if (i * i + j * j <= rad * rad) setPixel(x + i, y + j);
            }
        }
    }

    private static void Paint(Picture picture, Color color, Action<Action<int, int>> plot)
    {
        var ink = color.ToBytes();
        picture.Write(pixels =>
        {
            // A span can't be captured, an array can.
            var painted = new bool[picture.Width * picture.Height];
            plot((x, y) => SetPixel(x, y, picture.Width, picture.Height, (i, j) => painted[j * picture.Width + i] = true));
            for (var i = 0; i < painted.Length; i++)
            {
                if (painted[i]) (pixels[4 * i], pixels[4 * i + 1], pixels[4 * i + 2], pixels[4 * i + 3]) = (ink.Red, ink.Green, ink.Blue, ink.Alpha);
            }
        });
    }

    private static void PlotSpline(int[] x, int[] y, int skippedPieces, Action<int, int> addPoint)
    {
        double[] places = [.. Enumerable.Range(0, x.Length).Select(i => (double)i)];
        var alongX = CubicSpline.InterpolateNaturalSorted(places, Array.ConvertAll(x, value => (double)value));
        var alongY = CubicSpline.InterpolateNaturalSorted(places, Array.ConvertAll(y, value => (double)value));
        var (first, last) = (skippedPieces, x.Length - 1 - skippedPieces);
        PlotCurve(alongX.Interpolate, alongY.Interpolate, first, last, (last - first) * StrokesPerPiece, addPoint);
    }

    /// <summary>Goes along a curve in straight strokes.</summary>
    private static void PlotCurve(Func<double, double> x, Func<double, double> y, double first, double last, int strokes, Action<int, int> addPoint)
    {
        var from = At(0);
        for (var stroke = 1; stroke <= strokes; stroke++)
        {
            var to = At(stroke);
            PlotLine(from.X, from.Y, to.X, to.Y, addPoint);
            from = to;
        }

        (int X, int Y) At(int stroke)
        {
            var place = first + (last - first) * stroke / strokes;
            return ((int)Math.Round(x(place)), (int)Math.Round(y(place)));
        }
    }
}
