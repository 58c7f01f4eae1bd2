namespace Quarl.Host;

/// <summary>Turns its node, on and on.</summary>
public sealed class ContinuousRotation : Component
{
    private const double DegreesPerSecond = 100;

    private double angle;

    /// <summary>Below 0, it turns clockwise.</summary>
    public double Factor { get; set; } = 1;

    /// <summary>Whether it goes on while the clock stands still.</summary>
    public bool InRealTime { get; init; }

    public bool IsTurning { get; private set; } = true;

    public void StartSpin() => (angle, IsTurning) = (0, true);

    /// <summary>The node keeps its angle.</summary>
    public void StopSpin() => IsTurning = false;

    protected override void OnFrame()
    {
        if (!IsTurning) return;
        angle = (angle + (InRealTime ? Time.UnscaledDelta : Time.Delta) * DegreesPerSecond * Factor) % 360;
        Node.Rotation = (float)angle;
    }
}
