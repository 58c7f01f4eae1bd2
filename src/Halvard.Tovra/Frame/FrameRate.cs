using Quarl.Host;
using Quarl.Mathematics;

namespace Halvard.Tovra;

/// <summary>How many pictures a second this device manages during a trial.</summary>
internal sealed class FrameRate : Component
{
    private StatsAccumulator rates = new();

    public double Mean => rates.Mean;

    public double Variance => rates.Mean2 / Math.Max(1, rates.Count);

    public void Restart() => rates = new();

    protected override void OnFrame()
    {
        if (Time.UnscaledDelta > 0) rates.Append(1 / Time.UnscaledDelta);
    }
}
