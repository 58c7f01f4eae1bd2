using Quarl.Mathematics;

namespace Quarl.Audio.Synthesis;

/// <summary>
/// Adds up any number of tones by way of their spectrum, as exactly as adding up their samples. A tone between two bins
/// has an endless spectrum, but a tone under a smooth window hasn't: so each is written as a dozen bins of a windowed
/// tone, the spectrum is transformed once, and the window is divided out of the part in its middle.
/// </summary>
internal sealed class ToneSum
{
    /// <summary>Bins that each tone takes.</summary>
    private const int Width = 12;

    /// <summary>Fewer tones than this are sooner added up sample by sample.</summary>
    private const int Many = 20;

    /// <summary>Places within a bin at which the spectrum of the window is known.</summary>
    private const int PlacesPerBin = 256;

    private readonly Complex64[] spectrum;
    private readonly int length;

    /// <summary>The spectrum of the window, from one place before its first bin to two after its last.</summary>
    private readonly double[] shape = new double[Width * PlacesPerBin + 4];

    /// <summary>One divided by the window, for each sample.</summary>
    private readonly double[] gain;

    /// <param name="length">How many samples to make at a time.</param>
    /// <param name="frameSize">
    /// The length of the transform, at least a fourth longer; the next handy one when it isn't given.
    /// </param>
    public ToneSum(int length, int frameSize = 0)
    {
        this.length = length;
        spectrum = new Complex64[Math.Max(frameSize, GeneralMath.CeilingToPowerOfTwo(Math.Max(2 * Width, length + length / 4 + 1)))];

        // Kaiser and Bessel's window, as narrow in the spectrum as the unused part of the frame allows.
        var room = Width * (1 - 0.5 * length / spectrum.Length);
        var sharpness = Math.PI * Math.Sqrt(room * room - 0.8);
        for (var i = 0; i < shape.Length; i++)
        {
            var distance = 2.0 * (i - 1) / PlacesPerBin / Width - 1;
            shape[i] = Bessel.Bessi0(sharpness * Math.Sqrt(Math.Max(0, 1 - distance * distance)));
        }

        gain = new double[length];
        for (var i = 0; i < length; i++)
        {
            var time = Math.PI * Width * (i - length / 2) / spectrum.Length;
            var argument = Math.Sqrt(sharpness * sharpness - time * time);
            gain[i] = argument / (Width * Math.Sinh(argument));
        }
    }

    /// <summary>The real parts of the tones' sum from the beginning on.</summary>
    public static float[] Render(ReadOnlySpan<ComplexCarrierTone> tones, int length)
    {
        var samples = new float[length];
        if (tones.Length >= Many)
        {
            new ToneSum(length).Render(tones, samples);
            return samples;
        }

        foreach (var tone in tones)
        {
            if (!IsAudible(tone)) continue;
            var phasor = new Phasor(tone.Amplitude, tone.Frequency / IQuarlStream.StandardRate);
            foreach (ref var sample in samples.AsSpan()) sample += (float)phasor.Next().Real;
        }

        return samples;
    }

    /// <summary>The tones that the sampling rate can carry. The others are not heard, and must not count for the level.</summary>
    public static ComplexCarrierTone[] Audible(IEnumerable<ComplexCarrierTone> tones) => [.. tones.Where(IsAudible)];

    /// <summary>The real parts of the audible tones' sum, from <paramref name="start"/> seconds on.</summary>
    public void Render(ReadOnlySpan<ComplexCarrierTone> tones, float[] samples, double start = 0)
    {
        Transform(tones, start);
        for (var i = 0; i < length; i++) samples[i] = (float)(gain[i] * At(i).Real);
    }

    /// <summary>The audible tones' sum with its quadrature companion.</summary>
    public void Render(ReadOnlySpan<ComplexCarrierTone> tones, Complex64[] samples)
    {
        Transform(tones, start: 0);
        for (var i = 0; i < length; i++) samples[i] = At(i) * gain[i];
    }

    private Complex64 At(int sample) => spectrum[(sample - length / 2 + spectrum.Length) % spectrum.Length];

    private void Transform(ReadOnlySpan<ComplexCarrierTone> tones, double start)
    {
        Array.Clear(spectrum);
        var middle = start + length / 2 / (double)IQuarlStream.StandardRate;
        foreach (var tone in tones)
        {
            if (IsAudible(tone)) Add(tone.TimeShift(middle));
        }

        Fourier.Inverse(spectrum);
    }

    private static bool IsAudible(ComplexCarrierTone tone) => tone.Frequency > 0 && tone.Frequency <= IQuarlStream.StandardRate / 2;

    private void Add(ComplexCarrierTone tone)
    {
        var place = FrequencyDomain.GetComplexFrequencySample(spectrum.Length, tone.Frequency);
        var first = (int)Math.Ceiling(place - Width / 2.0);
        var offset = (first - place + Width / 2.0) * PlacesPerBin;
        var known = (int)offset;
        // All bins of a tone lie equally far from the known places next to them: the same cubic leads to each.
        var t = offset - known;
        var (before, at) = (-t * (t - 1) * (t - 2) / 6, (t + 1) * (t - 1) * (t - 2) / 2);
        var (next, last) = (-t * (t + 1) * (t - 2) / 2, t * (t + 1) * (t - 1) / 6);
        for (var k = first; k < first + Width; k++, known += PlacesPerBin)
        {
            var weight = before * shape[known] + at * shape[known + 1] + next * shape[known + 2] + last * shape[known + 3];
            spectrum[(k + spectrum.Length) % spectrum.Length] += tone.Amplitude * weight;
        }
    }
}
