namespace Brisel.Testing;

/// <summary>A stretch of what headphones played, without the silence around it.</summary>
/// <param name="Begin">On the engine's clock, in seconds.</param>
/// <param name="Stereo">Interleaved samples, left and right.</param>
/// <param name="Headphones">What the headphones make of an RMS of 0.03125, in dB at each ear.</param>
public sealed record HeardSound(double Begin, float[] Stereo, (double Left, double Right) Headphones)
{
    private const int SamplingRate = 44100;

    /// <summary>The level of the tone at an ear, in dB. Pauses make it no softer; silence has -∞.</summary>
    public double Left => Headphones.Left + GainAt(0);

    /// <inheritdoc cref="Left"/>
    public double Right => Headphones.Right + GainAt(1);

    public double Level => Math.Max(Left, Right);

    public double Duration => (double)Stereo.Length / 2 / SamplingRate;

    /// <summary>The frequency of the tone, in Hz, measured from the first whole wave to the last of its first tenth of a second.</summary>
    public double Frequency
    {
        get
        {
            var ear = Left >= Right ? 0 : 1;
            var (waves, first, last) = (-1, 0.0, 0.0);
            for (var i = ear + 2; i < Math.Min(Stereo.Length, SamplingRate / 5); i += 2)
            {
                var (before, after) = (Stereo[i - 2], Stereo[i]);
                if (before > 0 || after <= 0) continue;
                last = i / 2 - after / (after - before);
                if (++waves == 0) first = last;
            }
            return waves > 0 ? waves * SamplingRate / (last - first) : 0;
        }
    }

    /// <summary>Takes apart what was played. A pause of less than so many seconds belongs to a sound.</summary>
    internal static IEnumerable<HeardSound> Split(float[] stereo, double begin, double pause, (double, double) headphones)
    {
        var (first, last) = (-1, 0);
        for (var frame = 0; 2 * frame < stereo.Length; frame++)
        {
            if (stereo[2 * frame] == 0 && stereo[2 * frame + 1] == 0) continue;
            if (first >= 0 && frame - last > pause * SamplingRate)
            {
                yield return Cut();
                first = -1;
            }
            if (first < 0) first = frame;
            last = frame;
        }
        if (first >= 0) yield return Cut();

        HeardSound Cut() => new(begin + (double)first / SamplingRate, stereo[(2 * first)..(2 * last + 2)], headphones);
    }

    private double GainAt(int ear)
    {
        var peak = 0f;
        for (var i = ear; i < Stereo.Length; i += 2) peak = Math.Max(peak, Math.Abs(Stereo[i]));
        return 20 * Math.Log10(peak / Math.Sqrt(2) / 0.03125);
    }
}
