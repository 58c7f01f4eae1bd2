using Quarl.Mathematics;

namespace Quarl.Audio.AnalyticStreams;

/// <summary>Moves all frequencies of a stream up by the same number of Hz.</summary>
public sealed class AnalyticStreamFrequencyShifter(IAnalyticStream stream, double frequencyShift) : SimpleAnalyticFilter(stream)
{
    private readonly Phasor phasor = new(Complex64.One, frequencyShift / stream.SamplingRate);

    public override int Read(Complex64[] data, int offset, int count)
    {
        var read = stream.Read(data, offset, count);
        foreach (ref var sample in data.AsSpan(offset, read)) sample *= phasor.Next();
        return read;
    }

    public override void Reset()
    {
        stream.Reset();
        phasor.Seek(0);
    }

    public override void Seek(int position)
    {
        position = Math.Clamp(position, 0, Samples);
        stream.Seek(position);
        phasor.Seek(position);
    }
}

/// <summary>Lets all frequencies of a stream swing up and down together.</summary>
public sealed class AnalyticFrequencyModulationFilter : SimpleAnalyticFilter
{
    /// <summary>One period of what the samples are multiplied with.</summary>
    private readonly Complex64[] modulator;
    private int modulatorPosition;

    /// <param name="stream">The source.</param>
    /// <param name="modRate">How often a second.</param>
    /// <param name="modDepth">How far up and down, in Hz.</param>
    public AnalyticFrequencyModulationFilter(IAnalyticStream stream, double modRate, double modDepth) : base(stream)
    {
        // The period is a whole number of samples, so the true rate is a little off. The depth isn't.
        var period = Math.Round(Math.Abs(stream.SamplingRate / modRate));
        if (period is not (>= 1 and < int.MaxValue))
        {
            throw new StreamCompositionException($"Cannot modulate frequencies {modRate} times a second.");
        }
        modulator = new Complex64[(int)period];
        var depth = modDepth / (Math.Sign(modRate) * stream.SamplingRate / period);
        for (var i = 0; i < modulator.Length; i++)
        {
            modulator[i] = Complex64.FromPolarCoordinates(1, depth * Math.Sin(2 * Math.PI * i / period));
        }
    }

    public override int Read(Complex64[] data, int offset, int count)
    {
        var read = stream.Read(data, offset, count);
        foreach (ref var sample in data.AsSpan(offset, read))
        {
            sample *= modulator[modulatorPosition];
            if (++modulatorPosition == modulator.Length) modulatorPosition = 0;
        }

        return read;
    }

    public override void Reset()
    {
        stream.Reset();
        modulatorPosition = 0;
    }

    public override void Seek(int position)
    {
        position = Math.Clamp(position, 0, Samples);
        stream.Seek(position);
        modulatorPosition = position % modulator.Length;
    }
}
