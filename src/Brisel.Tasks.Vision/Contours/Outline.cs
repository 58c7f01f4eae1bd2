using System.Numerics;

namespace Brisel.Tasks.Vision;

/// <param name="Tangent">The direction in which the curve runs there, of length 1.</param>
public readonly record struct CurvePoint(Vector2 Place, Vector2 Tangent);

/// <summary>
/// A shape before it is turned, between -1 and 1 in both directions: one curve or more, each a function from t, which runs from 0 to 1,
/// to a point.
/// </summary>
/// <param name="Room">Half the width and height that it takes up on the grid for each patch, in patches.</param>
/// <param name="Distractor">The shape that can be hidden beside it, to be mistaken for it.</param>
internal sealed record Outline(bool IsClosed, Vector2 Room, ContourClass Distractor, params Func<double, CurvePoint>[] Curves)
{
    /// <summary>What a turning circle would take up, so that the room is the same whichever way the shape lies.</summary>
    private static readonly Vector2 Round = new(1 / MathF.PI);

    public static Outline Circle() => Ellipse(1);

    public static Outline Ellipse(double height) => new(true, Round, ContourClass.SemiCircle_General, t =>
    {
        var (sin, cos) = Math.SinCos(2 * Math.PI * t);
        return Point(cos, height * sin, -sin, height * cos);
    });

    public static Outline SemiCircle() => new(false, 2 * Round, ContourClass.Circle_General, t =>
    {
        var (sin, cos) = Math.SinCos(Math.PI * t);
        return Point(cos, sin, -sin, cos);
    });

    /// <summary>A circle whose radius goes up and down by sines.</summary>
    public static Outline Blob(params (int Frequency, double Amplitude, double Phase)[] waves) => new(true, Round, ContourClass.SemiCircle_General, t =>
    {
        var angle = 2 * Math.PI * t;
        var (radius, slope) = (1.0, 0.0);
        foreach (var (frequency, amplitude, phase) in waves)
        {
            var (wave, rise) = Math.SinCos(frequency * angle + phase);
            radius += amplitude * (wave - 1);
            slope += amplitude * frequency * rise;
        }
        return Polar(radius, angle, slope, 1);
    });

    public static Outline Line() => new(false, Vector2.UnitX, ContourClass.SemiCircle_General, t => Point(1 - 2 * t, 0, 1, 0));

    /// <param name="turn">In radians, from one end to the other.</param>
    public static Outline Spiral(double innerRadius, double turn) => new(
        false, Round, ContourClass.Circle_General, t => Polar(1 - t + t * innerRadius, turn * t, innerRadius - 1, turn));

    public static Outline SCurve(double width)
    {
        var size = Math.Sqrt(0.5);
        return new(false, new Vector2((float)width, 1) * (float)(4 / (3 * width + 1) / Math.PI), ContourClass.SemiCircle_General, t =>
        {
            var (across, along) = (3 * Math.PI * t, (4 * t + 1) * Math.PI / 3);
            return Point(size * width * Math.Cos(across), size * Math.Sin(along), -3 * width * Math.Sin(across), 4 / 3.0 * Math.Cos(along));
        });
    }

    public static Outline Squiggle(double deviation) => new(false, new Vector2(1, (float)deviation) * 0.6f, ContourClass.Spiral_General, t =>
    {
        var s = 2 * t - 1;
        var (sin, cos) = Math.SinCos(Math.PI * s);
        return Point(s, deviation * sin, 1, deviation * Math.PI * cos);
    });

    /// <summary>A stem with a bowl that joins it at one end and in the middle.</summary>
    /// <param name="side">1 with the bowl on the right, -1 on the left.</param>
    /// <param name="end">1 with the bowl at the top, -1 at the bottom.</param>
    public static Outline Letter(int side, int end, ContourClass distractor)
    {
        var bowl = Math.Sqrt(15) / 8;
        return new(
            false, 4 / 3f * Round, distractor,
            t => Point(-0.5 * side, 4 * bowl * (t - 0.5), 0, 1),
            t =>
            {
                var (sin, cos) = Math.SinCos(Math.PI * t);
                return Point(side * (sin - 0.5), bowl * (end + cos), side * cos, -bowl * sin);
            });
    }

    private static CurvePoint Polar(double radius, double angle, double radiusSlope, double angleSlope)
    {
        var (sin, cos) = Math.SinCos(angle);
        return Point(
            radius * cos, radius * sin, radiusSlope * cos - radius * angleSlope * sin, radiusSlope * sin + radius * angleSlope * cos);
    }

    private static CurvePoint Point(double x, double y, double slopeX, double slopeY) =>
        new(new((float)x, (float)y), Vector2.Normalize(new((float)slopeX, (float)slopeY)));
}
