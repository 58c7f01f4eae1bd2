namespace Quarl.Audio.Filters;

/// <summary>Scales a sound so that its loudest sample is as loud as a sample can be.</summary>
public class SlowRangeFitterFilter(IQuarlStream stream) : GainFilter(stream, stream.Channels)
{
    public override IReadOnlyList<double> GetChannelRMS() => throw new NotSupportedException();

    protected override float[] FindGains()
    {
        var peak = stream.FindPeak();
        return [.. Enumerable.Repeat(float.IsNormal(peak) ? 1 / peak : 1, Channels)];
    }
}
