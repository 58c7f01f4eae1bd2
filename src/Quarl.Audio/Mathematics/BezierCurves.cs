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
        var (fromX, fromY) = (x[skippedPieces], y[skippedPieces]);
        for (var stroke = skippedPieces * StrokesPerPiece + 1; stroke <= (x.Length - 1 - skippedPieces) * StrokesPerPiece; stroke++)
        {
            var place = (double)stroke / StrokesPerPiece;
            var (toX, toY) = ((int)Math.Round(alongX.Interpolate(place)), (int)Math.Round(alongY.Interpolate(place)));
            PlotLine(fromX, fromY, toX, toY, addPoint);
            (fromX, fromY) = (toX, toY);
        }
    }
}
