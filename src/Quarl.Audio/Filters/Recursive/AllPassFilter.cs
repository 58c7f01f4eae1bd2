/*
 * Runs each sample through a feedback loop over two ring buffers, which hold the inputs and
 * outputs of the last delay samples. Read feeds the source and then zeros through ProcessSample,
 * so that the tail is heard. Buffers, position and the source's place belong together: Reset
 * clears and rewinds them, and Seek rebuilds them by reading a stretch before the target.
 */
using Quarl.Mathematics;

namespace Quarl.Audio.Filters;

/// <summary>Shifts phases and leaves amplitudes: a comb that rings on for twice its delay after the sound has ended.</summary>
public class AllPassFilter : ReshapingFilter
{
    private readonly Complex64 coefficient;
    private readonly int delay;
    private readonly float[] inputs;
    private readonly Complex64[] outputs;
    private readonly float[] block = new float[512];
    private int oldest;
    private int position;

    public AllPassFilter(
        IQuarlStream stream, Complex64 coeff, int delay, TransformRMSBehavior rmsBehavior = TransformRMSBehavior.Passthrough)
        : base(
            Require(1, stream, $"AllPass Filter requires a mono input stream.  Input stream has {stream.Channels} channels"),
            rmsBehavior)
    {
        if (delay < 1) throw new ArgumentOutOfRangeException(nameof(delay), delay, "An all-pass filter delays by one sample at least.");
        // Any larger feedback would grow without limit.
        coefficient = coeff.MagnitudeSquared > 1 ? coeff / coeff.Magnitude : coeff;
        this.delay = delay;
        inputs = new float[delay];
        outputs = new Complex64[delay];
    }

    public override int ChannelSamples => IQuarlStream.Length(stream.ChannelSamples + 2L * delay);

    public float ProcessSample(float sample)
    {
        // The slot at oldest holds the values from delay samples ago and is overwritten only after
        // use. With a coefficient of 0.5 and a delay of 1, the input 1, 0, 0 gives 0.5, 0.75,
        // -0.375.
        var output = coefficient.Conjugate() * sample + inputs[oldest] - coefficient * outputs[oldest];
        inputs[oldest] = sample;
        outputs[oldest] = output;
        oldest = (oldest + 1) % delay;
        return (float)output.Real;
    }

    public override int Read(float[] data, int offset, int count)
    {
        count = Math.Min(count, ChannelSamples - position);
        var read = 0;
        if (position < stream.ChannelSamples) read = stream.Read(data, offset, Math.Min(count, stream.ChannelSamples - position));
        // This also covers a source that delivers less than asked: what is missing counts as
        // silence.
        Array.Clear(data, offset + read, count - read);
        foreach (ref var sample in data.AsSpan(offset, count)) sample = ProcessSample(sample);
        position += count;
        return count;
    }

    public override void Reset()
    {
        Forget();
        stream.Reset();
        position = 0;
    }

    /// <summary>The filter starts early enough to ring as if it had come this way.</summary>
    public override void Seek(int position)
    {
        Forget();
        position = Math.Clamp(position, 0, ChannelSamples);
        // With a delay of 3 and a source of 10 frames, seeking to 12 starts at 6 and discards 6
        // samples.
        this.position = Math.Clamp(position - 2 * delay, 0, stream.ChannelSamples);
        stream.Seek(this.position);
        while (this.position < position) Read(block, 0, Math.Min(block.Length, position - this.position));
    }

    private void Forget()
    {
        // The index oldest can stay as it is: with only zeros in the ring, any starting slot is
        // the same.
        Array.Clear(inputs);
        Array.Clear(outputs);
    }
}
