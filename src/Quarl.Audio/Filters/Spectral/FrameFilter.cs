namespace Quarl.Audio.Filters;

/// <summary>
/// A filter that works on overlapping frames, each channel by itself. The frames begin before the sound does and go on until
/// its last sample has been in as many of them as the others: so the result starts on time and is complete.
/// </summary>
public abstract class FrameFilter : OverlapAddFilter
{
    private readonly int overlap;
    private readonly int step;
    private readonly int outputStep;
    private readonly float[] input;
    private readonly float[][] frames;
    private readonly double[] result;
    private int number;
    private int framesAfterEnd;
    private int position;

    /// <param name="stream">The source.</param>
    /// <param name="overlap">How many frames each sample is part of.</param>
    /// <param name="step">How many samples of each channel lie between the starts of two frames.</param>
    /// <param name="outputStep">The same for the result, which is longer or shorter than the source if it differs.</param>
    /// <param name="rmsBehavior">What to answer when asked for the RMS.</param>
    private protected FrameFilter(IQuarlStream stream, int overlap, int step, int outputStep, TransformRMSBehavior rmsBehavior)
        : base(stream, stream.Channels * overlap * outputStep, rmsBehavior)
    {
        if (step < 1) throw new StreamCompositionException($"A frame needs more samples to overlap {overlap} times.");
        this.overlap = overlap;
        this.step = step;
        this.outputStep = outputStep;
        input = new float[stream.Channels * step];
        frames = new float[stream.Channels][];
        for (var channel = 0; channel < frames.Length; channel++) frames[channel] = new float[overlap * step];
        result = new double[overlap * outputStep];
    }

    public override int ChannelSamples => stream.ChannelSamples == IQuarlStream.Endless
        ? IQuarlStream.Endless
        : (int)((long)stream.ChannelSamples * outputStep / step);

    public override void Seek(int position)
    {
        base.Seek((int)((long)position * step / outputStep));
        this.position = position;
    }

    /// <summary>Works out what becomes of a frame of one channel, its latest sample last.</summary>
    /// <param name="number">How many frames came before.</param>
    protected abstract void Transform(float[] frame, int channel, int number, double[] result);

    /// <summary>A window whose overlapping copies add up to 1.</summary>
    private protected static double[] SteadyWindow(int overlap, int step)
    {
        const double mean = 0.54;
        var window = new double[overlap * step];
        for (var i = 0; i < window.Length; i++)
        {
            window[i] = (mean - (1 - mean) * Math.Cos(2 * Math.PI * i / window.Length)) / (mean * overlap);
        }

        return window;
    }

    protected override int AddBlock(float[] sums)
    {
        var left = ChannelSamples - position;
        while (left > 0 && ReadStep())
        {
            for (var channel = 0; channel < frames.Length; channel++)
            {
                Transform(frames[channel], channel, number, result);
                for (var i = 0; i < result.Length; i++) sums[i * frames.Length + channel] += (float)result[i];
            }

            if (++number >= overlap)
            {
                position += Math.Min(left, outputStep);
                return frames.Length * Math.Min(left, outputStep);
            }

            MoveOn(frames.Length * outputStep);
        }

        return 0;
    }

    protected override void Forget()
    {
        base.Forget();
        foreach (var frame in frames) Array.Clear(frame);
        number = framesAfterEnd = position = 0;
    }

    private bool ReadStep()
    {
        var read = stream.Read(input, 0, input.Length);
        if (read == 0 && ++framesAfterEnd >= overlap) return false;
        Array.Clear(input, read, input.Length - read);
        for (var channel = 0; channel < frames.Length; channel++)
        {
            var frame = frames[channel];
            var kept = frame.Length - step;
            Array.Copy(frame, step, frame, 0, kept);
            for (var i = 0; i < step; i++) frame[kept + i] = input[i * frames.Length + channel];
        }

        return true;
    }
}
