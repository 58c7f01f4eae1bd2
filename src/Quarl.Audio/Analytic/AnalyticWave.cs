/*
 * Generates a rotating complex number, one step a sample, from a phasor that starts at the given
 * amplitude and phase. Dividing the frequency by the rate gives turns per sample: a quarter of the
 * rate makes a quarter turn each time.
 */
using Quarl.Mathematics;

namespace Quarl.Audio.AnalyticStreams;

/// <summary>An endless partial of a sound: amplitude · e^(i(2π · frequency · t + phase)).</summary>
public sealed class AnalyticWave(double amplitude, double frequency, double phase) : IAnalyticStream
{
    private readonly Phasor phasor = new(Complex64.FromPolarCoordinates(amplitude, phase), frequency / IQuarlStream.StandardRate);

    public int Samples => IQuarlStream.Endless;

    public double SamplingRate => IQuarlStream.StandardRate;

    public void Initialize() { }

    public int Read(Complex64[] data, int offset, int count)
    {
        foreach (ref var sample in data.AsSpan(offset, count)) sample = phasor.Next();
        return count;
    }

    public void Reset() => phasor.Seek(0);

    public void Seek(int position) => phasor.Seek(position);

    /// <summary>
    /// The RMS of a sine, so amplitude 1 gives about 0.707.
    /// </summary>
    public double GetRMS() => Math.Abs(amplitude) / Math.Sqrt(2);

    public PresentationConstraints? GetPresentationConstraints() => null;

    public void Dispose() { }
}
