using Quarl.Audio.Envelopes;

namespace Quarl.Audio.Synthesis;

/// <summary>A source of one channel that never ends.</summary>
public abstract class EndlessStream : QuarlStream
{
    public override int Channels => 1;

    public override int TotalSamples => IQuarlStream.Endless;

    public override int ChannelSamples => IQuarlStream.Endless;

    public override float SamplingRate => IQuarlStream.StandardRate;
}

/// <summary>An endless source that is made value by value: to be heard, or to shape another sound.</summary>
public abstract class EndlessWave : EndlessStream, IQuarlEnvelopeStream
{
    public int Samples => IQuarlStream.Endless;

    public bool HasMoreSamples() => true;

    public abstract float ReadNextSample();

    public override int Read(float[] data, int offset, int count)
    {
        foreach (ref var sample in data.AsSpan(offset, count)) sample = ReadNextSample();
        return count;
    }
}

/// <summary>A wave described by one period, which needs not be a whole number of samples.</summary>
public abstract class PeriodicWave : EndlessWave
{
    private readonly double initialPosition;
    private double position;

    protected PeriodicWave(double frequency, double phase = 0)
    {
        // A period shorter than a sample could never be left behind: the wave would grow without limit.
        if (!(frequency > 0 && frequency < SamplingRate))
        {
            throw new StreamCompositionException($"Unable to render a wave of {frequency} Hz.");
        }

        Period = SamplingRate / frequency;
        initialPosition = position = Wrap(phase / (2 * Math.PI) * Period);
    }

    /// <summary>In samples.</summary>
    protected double Period { get; }

    /// <summary>The value at a position within the period.</summary>
    protected abstract double ValueAt(double position);

    public override float ReadNextSample()
    {
        var value = (float)ValueAt(position);
        position += 1;
        if (position >= Period) position -= Period;
        return value;
    }

    public override void Reset() => position = initialPosition;

    public override void Seek(int position) => this.position = PositionAt(position);

    /// <summary>Where the wave is within its period at a frame.</summary>
    private protected double PositionAt(long frame) => Wrap(initialPosition + frame);

    private double Wrap(double position)
    {
        var rest = position % Period;
        return rest < 0 ? rest + Period : rest;
    }
}
