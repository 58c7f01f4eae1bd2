namespace Quarl.Audio.Filters;

/// <summary>Scales a sound so that its loudest sample is as loud as a sample can be.</summary>
public class SlowRangeFitterFilter(IQuarlStream stream) : GainFilter(stream, stream.Channels)
{
    public override IReadOnlyList<double> GetChannelRMS() => throw new NotSupportedException();

    protected override float[] FindGains()
    {
        if (ChannelSamples == IQuarlStream.Endless)
        {
            throw new StreamCompositionException("An endless stream has no loudest sample. Try truncating.");
        }
        var peak = 0f;
        var block = new float[512];
        stream.Reset();
        while (stream.Read(block, 0, block.Length) is > 0 and var read)
        {
            foreach (var sample in block.AsSpan(0, read)) peak = Math.Max(peak, Math.Abs(sample));
        }

        stream.Reset();
        return [.. Enumerable.Repeat(float.IsNormal(peak) ? 1 / peak : 1, Channels)];
    }
}
