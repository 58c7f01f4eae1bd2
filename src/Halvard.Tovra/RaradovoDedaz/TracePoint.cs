using System.Numerics;

namespace Halvard.Tovra.RaradovoDedaz;

/// <summary>One place of the finger, or of the mouse.</summary>
/// <param name="Time">In milliseconds since the figure was shown.</param>
/// <param name="Distance">How much of the figure was traced by then.</param>
/// <param name="User">Where the finger was.</param>
/// <param name="Expected">Where the marker was.</param>
internal readonly record struct TracePoint(int Time, float Distance, Vector2 User, Vector2 Expected)
{
    private double Error => Vector2.Distance(User, Expected);

    /// <summary>
    /// How far the finger was from the marker, along its whole way, for each part of the figure's length; null where none was covered. The
    /// way to the figure isn't counted: the mouse lies anywhere when it appears.
    /// </summary>
    public static double? MeanError(IReadOnlyList<TracePoint> points)
    {
        TracePoint[] traced = [.. points.SkipWhile(point => point.Distance is 0)];
        if (traced.Length == 0) return null;
        var errors = traced.Zip(traced.Skip(1), (one, next) => Vector2.Distance(one.User, next.User) * (one.Error + next.Error) / 2);
        return errors.Sum() / traced[^1].Distance;
    }
}
