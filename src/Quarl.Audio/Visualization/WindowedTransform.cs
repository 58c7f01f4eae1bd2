using Quarl.Audio.Envelopes;
using Quarl.Mathematics;

namespace Quarl.Audio.Visualization;

/// <summary>Takes the spectrum of one stretch of a sound after the other, each faded in and out.</summary>
internal sealed class WindowedTransform
{
    private readonly float[] window;
    private readonly Complex64[] spectrum;

    /// <param name="size">Samples of each stretch, a power of two.</param>
    public WindowedTransform(int size)
    {
        window = new float[size];
        spectrum = new Complex64[size];
        new BlackmanHarrisEnvelope(size).Read(window, 0, size);
    }

    /// <summary>The spectrum of what begins at a sample; silence follows the end. The next call overwrites it.</summary>
    public ReadOnlySpan<Complex64> At(ReadOnlySpan<float> samples, int start)
    {
        var left = samples[Math.Min(start, samples.Length)..];
        for (var i = 0; i < spectrum.Length; i++) spectrum[i] = new(i < left.Length ? (double)left[i] * window[i] : 0, 0);
        Fourier.Forward(spectrum);
        return spectrum;
    }
}
