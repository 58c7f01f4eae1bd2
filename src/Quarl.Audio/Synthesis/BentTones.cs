using Quarl.Mathematics;

namespace Quarl.Audio.Synthesis;

/// <summary>Tones that change their frequencies alike.</summary>
/// <param name="Clock">For each moment, in seconds, which moment of the steady tones sounds the same. It never goes back.</param>
public sealed record TonesInStep(Func<double, double> Clock, IReadOnlyList<ComplexCarrierTone> Tones);

/// <summary>
/// Tones whose frequencies change. Ten thousand of them, as in a noise, would take minutes one by one. So they are added up first, and
/// their sum is bent.
/// </summary>
public static class BentTones
{
    /// <summary>Fewer tones than this are made one by one.</summary>
    private const int Many = 20;

    /// <summary>Frames before and after a sum of tones, from which its first and its last values are made.</summary>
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

    public static float[] Play(IReadOnlyList<TonesInStep> groups, int length)
    {
        var samples = new float[length];
        foreach (var group in groups.Where(group => group.Tones.Count >= Many)) AddSum(group, samples);
        TonesInStep[] small = [.. groups.Where(group => group.Tones.Count < Many)];
        if (small.Sum(group => group.Tones.Count) < Many) AddEach(small, samples);
        else new Drift(small, samples).AddFrom(0, CeilingOf(length));
        return samples;
    }

    private static double TimeOf(double frame) => frame / IQuarlStream.StandardRate;

    private static int CeilingOf(int length) => GeneralMath.CeilingToPowerOfTwo(Math.Max(1, length));

    private static void AddEach(IEnumerable<TonesInStep> groups, float[] samples)
    {
        foreach (var (clock, tones) in groups)
        {
            for (var i = 0; i < samples.Length; i++)
            {
                var time = clock(TimeOf(i));
                foreach (var (frequency, amplitude) in tones) samples[i] += (float)amplitude.Rotation(2 * Math.PI * frequency * time).Real;
            }
        }
    }

    private static void AddSum(TonesInStep group, float[] samples)
    {
        // Slowed down until the highest tone lies in the middle of the band, the sum is known well between its frames, too.
        var pace = IQuarlStream.StandardRate / 4.0 / group.Tones.Max(tone => tone.Frequency);
        var slow = new float[(int)(group.Clock(TimeOf(samples.Length)) * IQuarlStream.StandardRate / pace) + 2 * Margin];
        var slowed = group.Tones.Select(tone => tone with { Frequency = tone.Frequency * pace }).ToArray();
        new ToneSum(slow.Length).Render(slowed, slow, start: -TimeOf(Margin));
        for (var i = 0; i < samples.Length; i++)
        {
            samples[i] += (float)SincInterpolation.ValueAt(slow, group.Clock(TimeOf(i)) * IQuarlStream.StandardRate / pace + Margin);
        }
    }

    /// <summary>
    /// Adds many tones of which each goes its own way. For a short while, their frequencies grow at nearly the same rate: so long they are
    /// summed up as steady ones, and the sum is bent.
    /// </summary>
    private sealed class Drift(TonesInStep[] groups, float[] samples)
    {
        private const int ShortestPiece = 32;

        /// <summary>Radians by which a tone may be wrong at the ends of a piece.</summary>
        private const double Tolerance = 0.002;

        private readonly Dictionary<int, (ToneSum Sum, Complex64[] Room)> sums = [];
        private readonly ComplexCarrierTone[] steady = new ComplexCarrierTone[groups.Sum(group => group.Tones.Count)];

        public void AddFrom(int start, int length)
        {
            if (start >= samples.Length) return;
            var half = TimeOf(length / 2.0);
            var (slowest, fastest) = Straighten(TimeOf(start) + half, half);
            if (Math.PI * (fastest - slowest) / 2 * half * half > Tolerance && length > ShortestPiece)
            {
                AddFrom(start, length / 2);
                AddFrom(start + length / 2, length / 2);
                return;
            }

            if (!sums.TryGetValue(length, out var work)) sums[length] = work = (new(length), new Complex64[length]);
            work.Sum.Render(steady, work.Room);
            for (var i = 0; i < Math.Min(length, samples.Length - start); i++)
            {
                var time = TimeOf(i) - half;
                samples[start + i] += (float)work.Room[i].Rotation(Math.PI * (slowest + fastest) / 2 * time * time).Real;
            }
        }

        /// <summary>Finds the tones that are steady and nearly the same around a moment, and how many hertz the true ones gain in a second.</summary>
        private (double Slowest, double Fastest) Straighten(double middle, double half)
        {
            var (next, slowest, fastest) = (0, double.PositiveInfinity, double.NegativeInfinity);
            foreach (var (clock, tones) in groups)
            {
                var (before, now, after) = (clock(middle - half), clock(middle), clock(middle + half));
                foreach (var (frequency, amplitude) in tones)
                {
                    var present = frequency * (after - before) / (2 * half);
                    steady[next++] = new(present, amplitude.Rotation(2 * Math.PI * (frequency * now - present * half)));
                    var growth = frequency * (after - 2 * now + before) / (half * half);
                    (slowest, fastest) = (Math.Min(slowest, growth), Math.Max(fastest, growth));
                }
            }

            return (slowest, fastest);
        }
    }
}
