using System.Numerics;

namespace Halvard.Tovra.RaradovoDedaz;

/// <summary>
/// How far somebody has come along a figure. The marker follows the finger, never back, and only as long as the finger stays near
/// it. All lengths are in sides of the figure's square.
/// </summary>
internal sealed class Tracing(Figure figure, bool byTouch)
{
    private const float FingerTolerance = 0.21f;

    /// <summary>A mouse is exact, so it has to come near where a line begins. After that it may run ahead.</summary>
    private const float MouseTolerance = 0.5f;
    private const float MouseToleranceAtStart = 0.1f;

    /// <summary>So near, a sharp corner counts as reached: nobody turns exactly there.</summary>
    private const float CornerHelp = 0.1f;

    /// <summary>In degrees.</summary>
    private const float SharpestHelped = 95;

    private int path;
    private int segment;

    /// <summary>The part of the current segment that is done.</summary>
    private float progress;

    public Figure Figure => figure;

    public bool IsComplete => path == figure.Paths.Length;

    public Vector2 Marker => Vector2.Lerp(From, To, progress);

    /// <summary>Where the marker is heading, in degrees.</summary>
    public float Direction => float.RadiansToDegrees(MathF.Atan2(To.Y - From.Y, To.X - From.X));

    /// <summary>The length of all that was traced.</summary>
    public float Distance
    {
        get
        {
            var sum = 0f;
            for (var i = 0; i <= path && i < figure.Paths.Length; i++)
            {
                var corners = figure.Paths[i];
                var done = i < path ? corners.Length - 1 : segment;
                for (var k = 0; k < done; k++) sum += Vector2.Distance(corners[k], corners[k + 1]);
            }
            return IsComplete ? sum : sum + progress * Vector2.Distance(From, To);
        }
    }

    private Vector2[] Corners => figure.Paths[Math.Min(path, figure.Paths.Length - 1)];

    private Vector2 From => Corners[segment];

    private Vector2 To => Corners[segment + 1];

    /// <summary>Takes the next place of the finger. True when that has ended a line of the figure.</summary>
    public bool Extend(Vector2 place)
    {
        var tolerance = byTouch ? FingerTolerance : progress == 0 ? MouseToleranceAtStart : MouseTolerance;
        if (IsComplete || Vector2.Distance(place, Marker) > tolerance) return false;
        var way = To - From;
        var reached = Math.Max(0, Vector2.Dot(place - From, way) / way.LengthSquared());
        if (reached + FindHelp() > 1) reached = 1;
        progress = Math.Max(progress, reached);
        return progress >= 1 && GoOn();
    }

    private bool GoOn()
    {
        progress = 0;
        if (++segment < Corners.Length - 1) return false;
        segment = 0;
        path++;
        return true;
    }

    private float FindHelp()
    {
        if (segment + 2 >= Corners.Length) return 0;
        var (back, on) = (From - To, Corners[segment + 2] - To);
        var angle = MathF.Acos(Math.Clamp(Vector2.Dot(back, on) / (back.Length() * on.Length()), -1, 1));
        return float.RadiansToDegrees(angle) <= SharpestHelped ? CornerHelp / back.Length() : 0;
    }
}
