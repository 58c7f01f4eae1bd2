using Quarl.Mathematics;

namespace Quarl.Audio;

/// <summary>Sample-rate conversion that keeps the band and lets no images through: a sinc under a Kaiser window.</summary>
public static class SincInterpolation
{
    /// <summary>Input frames on each side that an output frame is made of.</summary>
    private const int Wing = 16;

    /// <summary>Table entries for each input frame.</summary>
    private const int Precision = 512;

    /// <summary>Of the Nyquist frequency.</summary>
    private const double CutOff = 0.85;

    private const double Beta = 8.55550464163;

    /// <summary>One half of the impulse response, and a 0 after it.</summary>
    private static readonly double[] HalfWindow =
    [
        .. Enumerable.Range(0, Wing * Precision + 1).Select(i =>
        {
            var place = (double)i / (Wing * Precision);
            var kaiser = Bessel.Bessi0(Beta * Math.Sqrt(1 - place * place)) / Bessel.Bessi0(Beta);
            return CutOff * GeneralMath.Sinc(CutOff * i / Precision) * kaiser;
        }),
        0,
    ];

    public static short[] ResampleAndConvertTo16Bit(float[] samples, double oldSamplingRate, double newSamplingRate, int channels) =>
        Array.ConvertAll(Resample(samples, oldSamplingRate, newSamplingRate, channels), WaveEncoding.ToNearestInt16);

    public static float[] Resample(float[] samples, double oldSamplingRate, double newSamplingRate, int channels)
    {
        var ratio = newSamplingRate / oldSamplingRate;
        var frames = samples.Length / channels;
        var result = new float[(int)(ratio * frames) * channels];

        // On the way down the filter gets longer and lower, to cut at the new rate's band.
        var scale = Math.Min(1, ratio);
        var reach = Wing / scale;
        for (var i = 0; i < result.Length; i++)
        {
            var time = i / channels / ratio;
            var sum = 0.0;
            for (var frame = Math.Max(0, (int)Math.Ceiling(time - reach)); frame < frames && frame <= time + reach; frame++)
            {
                sum += scale * Tap(Math.Abs(frame - time) * scale) * samples[frame * channels + i % channels];
            }

            result[i] = (float)sum;
        }

        return result;
    }

    /// <summary>The value of a mono sound between its frames. It has to keep below two thirds of its Nyquist frequency.</summary>
    internal static double ValueAt(ReadOnlySpan<float> samples, double time)
    {
        var sum = 0.0;
        var last = Math.Min(samples.Length - 1, (int)Math.Floor(time + Wing));
        for (var frame = Math.Max(0, (int)Math.Ceiling(time - Wing)); frame <= last; frame++)
        {
            sum += Tap(Math.Abs(frame - time)) * samples[frame];
        }

        return sum;
    }

    private static double Tap(double distance)
    {
        var place = distance * Precision;
        var entry = Math.Min((int)place, HalfWindow.Length - 2);
        return HalfWindow[entry] + (place - entry) * (HalfWindow[entry + 1] - HalfWindow[entry]);
    }
}
