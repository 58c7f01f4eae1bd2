namespace Quarl.Audio.Filters;

/// <summary>
/// Multiplies each channel by a gain of its own; a mono source is heard on all of them. The gains may depend on how loud
/// the source is, which is found out once, before the first sample is heard.
/// </summary>
public abstract class GainFilter(IQuarlStream stream, int channels) : SimpleQuarlFilter(stream)
{
    private readonly float[] block = new float[512];
    private IReadOnlyList<double>? channelRMS;
    private int start;

    // Empty when the gains couldn't be found. Then nothing is heard.
    private float[] gains = [];

    public override int Channels => channels;

    /// <summary>One gain for each channel. Finding them may take a pass over the source.</summary>
    protected abstract float[] FindGains();

    protected override void OnInitialize()
    {
        gains = FindGains();
        if (start > 0) stream.Seek(start);
    }

    public override int Read(float[] data, int offset, int count)
    {
        Initialize();
        if (gains.Length == 0) return 0;
        return stream.Channels == channels ? ReadInPlace(data, offset, count) : Spread(data, offset, count);
    }

    private int ReadInPlace(float[] data, int offset, int count)
    {
        var read = stream.Read(data, offset, count);
        for (var channel = 0; channel < channels; channel++)
        {
            for (var i = channel; i < read; i += channels) data[offset + i] *= gains[channel];
        }

        return read;
    }

    private int Spread(float[] data, int offset, int count)
    {
        var next = offset;
        var end = offset + count / channels * channels;
        while (next < end)
        {
            var read = stream.Read(block, 0, Math.Min(block.Length, (end - next) / channels));
            if (read == 0) break;
            foreach (var sample in block.AsSpan(0, read))
            {
                foreach (var gain in gains) data[next++] = gain * sample;
            }
        }

        return next - offset;
    }

    public override void Reset()
    {
        start = 0;
        stream.Reset();
    }

    public override void Seek(int position)
    {
        if (!initialized) start = position;
        stream.Seek(position);
    }

    public override IReadOnlyList<double> GetChannelRMS()
    {
        Initialize();
        return channelRMS ??= [.. base.GetChannelRMS().Zip(gains, (rms, gain) => gain == 0 ? 0 : rms * Math.Abs(gain))];
    }
}
