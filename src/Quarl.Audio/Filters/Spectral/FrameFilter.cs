namespace Quarl.Audio.Filters;

/// <summary>
/// A filter that works on overlapping frames. The frames begin before the sound does and go on until its last sample has been
/// in as many of them as the others: so the result starts on time and is complete.
/// </summary>
public abstract class FrameFilter : OverlapAddFilter
{
    private readonly int step;
    private readonly int outputStep;
    private readonly float[] input;
    private readonly float[][] frames;
    private readonly double[][] results;

    /// <summary>How much of the result comes before the sound: the first frame is as far from it in both.</summary>
    private readonly int lead;

    private int leadLeft;
    private int number;
    private int position;

    /// <param name="stream">The source.</param>
    /// <param name="overlap">How many frames each sample is part of.</param>
    /// <param name="step">How many samples of each channel lie between the starts of two frames.</param>
    /// <param name="outputStep">How many lie between them in the result, which is longer or shorter than the source if that differs.</param>
    /// <param name="rmsBehavior">What to answer when asked for the RMS.</param>
    private protected FrameFilter(IQuarlStream stream, int overlap, int step, int outputStep, TransformRMSBehavior rmsBehavior)
        : base(stream, stream.Channels * overlap * step, rmsBehavior)
    {
        if (step < 1) throw new StreamCompositionException($"A frame needs more samples to overlap {overlap} times.");
        this.step = step;
        this.outputStep = outputStep;
        input = new float[stream.Channels * step];
        frames = [.. Enumerable.Range(0, stream.Channels).Select(_ => new float[overlap * step])];
        results = Array.ConvertAll(frames, frame => new double[frame.Length]);
        lead = leadLeft = overlap * (step + outputStep) / 2 - outputStep;
    }

    public override int ChannelSamples => stream.ChannelSamples == IQuarlStream.Endless
        ? IQuarlStream.Endless
        : (int)((long)stream.ChannelSamples * outputStep / step);

    public override void Seek(int position)
    {
        base.Seek((int)((long)position * step / outputStep));
        this.position = position;
    }

    /// <summary>Works out what becomes of a frame.</summary>
    /// <param name="frames">Its samples, channel by channel, the latest last.</param>
    /// <param name="number">How many frames came before.</param>
    /// <param name="results">As many samples again.</param>
    protected abstract void Transform(float[][] frames, int number, double[][] results);

    protected override int AddBlock(float[] sums)
    {
        for (var left = ChannelSamples - position; left > 0 && ReadStep();)
        {
            Transform(frames, number++, results);
            for (var channel = 0; channel < frames.Length; channel++)
            {
                for (var i = 0; i < results[channel].Length; i++) sums[i * frames.Length + channel] += (float)results[channel][i];
            }

            var early = Math.Min(leadLeft, outputStep);
            leadLeft -= early;
            MoveOn(frames.Length * early);
            if (early == outputStep) continue;
            var finished = Math.Min(left, outputStep - early);
            position += finished;
            return frames.Length * finished;
        }

        return 0;
    }

    protected override void Forget()
    {
        base.Forget();
        foreach (var frame in frames) Array.Clear(frame);
        number = position = 0;
        leadLeft = lead;
    }

    private bool ReadStep()
    {
        var read = stream.Read(input, 0, input.Length);
        if (read == 0 && ChannelSamples == IQuarlStream.Endless) return false; // it has ended all the same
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
