using Quarl.Mathematics;

namespace Quarl.Audio.Synthesis;

/// <summary>
/// Tones whose frequencies change, all in the same way. So they are added up first, and their sum is bent: ten thousand tones take
/// hardly longer than one.
/// </summary>
public static class BentTones
{
    /// <summary>Fewer tones than this are made one by one.</summary>
    private const int FewestTones = 20;

    /// <summary>Frames before and after the sum of the tones, from which the first and the last of its values are made.</summary>
    private const int Margin = 32;

    /// <summary>
    /// The sum of the tones with its quadrature companion. Turned by a phase that grows, it has higher frequencies, all by the same
    /// number of hertz.
    /// </summary>
    public static Complex64[] Sum(IEnumerable<ComplexCarrierTone> tones, int length)
    {
        var sum = new Complex64[length];
        new ToneSum(length).Render(tones.ToArray(), sum);
        return sum;
    }

    /// <summary>The tones, heard at another pace: what makes all their frequencies higher by the same factor.</summary>
    /// <param name="clock">For each moment, in seconds, which moment of the steady tones is heard. It never goes back.</param>
    public static float[] Play(IReadOnlyCollection<ComplexCarrierTone> tones, int length, Func<double, double> clock)
    {
        var times = new double[length];
        for (var i = 0; i < length; i++) times[i] = clock(i / (double)IQuarlStream.StandardRate);
        if (tones.Count >= FewestTones) return PlaySum(tones, times);

        var samples = new float[length];
        foreach (var (frequency, amplitude) in tones)
        {
            for (var i = 0; i < length; i++) samples[i] += (float)amplitude.Rotation(2 * Math.PI * frequency * times[i]).Real;
        }

        return samples;
    }

    private static float[] PlaySum(IReadOnlyCollection<ComplexCarrierTone> tones, double[] times)
    {
        // Slowed down until the highest tone lies in the middle of the band, the sum is known well between its frames, too.
        var pace = IQuarlStream.StandardRate / 4.0 / tones.Max(tone => tone.Frequency);
        var slow = new float[(int)(times.Max() * IQuarlStream.StandardRate / pace) + 2 * Margin];
        var slowed = tones.Select(tone => tone with { Frequency = tone.Frequency * pace }).ToArray();
        new ToneSum(slow.Length).Render(slowed, slow, start: -Margin / (double)IQuarlStream.StandardRate);
        return Array.ConvertAll(
            times, time => (float)SincInterpolation.ValueAt(slow, time * IQuarlStream.StandardRate / pace + Margin));
    }
}
