using Quarl.Audio;
using Quarl.Mathematics;
using Quarl.Parameters;

namespace Brisel.Stimuli.Synthesized;

/// <summary>The arithmetic of sounds that are made of many tones: where the tones lie, and how strong they are.</summary>
internal static class Tones
{
    /// <summary>Frequencies from one edge of a band to the other, both included.</summary>
    public static IEnumerable<double> Spread(double lowest, double highest, int count, FrequencyDistribution distribution) =>
        distribution switch
        {
            FrequencyDistribution.Exponential => FrequencyBands.GetExponentialDistribution(lowest, highest, count - 1),
            FrequencyDistribution.Linear => Climb(lowest, (highest - lowest) / (count - 1), count),
            _ => throw new ArgumentException($"Unexpected FrequencyDistribution: {distribution}"),
        };

    /// <summary>
    /// A fundamental and so many harmonics above it; or, where the fundamental lies below the lower limit, so many harmonics
    /// from there on. None lies above the upper limit.
    /// </summary>
    public static IEnumerable<double> Harmonics(double fundamental, int count, double lowerLimit, double upperLimit)
    {
        var begins = lowerLimit > fundamental;
        var first = begins ? Math.Ceiling(lowerLimit / fundamental) : 1;
        for (var i = 0; i < (begins ? count : count + 1L); i++)
        {
            // A fundamental of 0 Hz has no harmonics but itself.
            var frequency = fundamental == 0 ? 0 : fundamental * (first + i);
            if (frequency > upperLimit) yield break;
            yield return frequency;
        }
    }

    /// <summary>All frequencies of a band that fit whole periods into a frame, and that samples can carry.</summary>
    /// <param name="frames">The sound's length; the frame is the next power of two.</param>
    public static IEnumerable<double> Pack(double lowest, double highest, int frames)
    {
        var spacing = (double)StimulusBase.SamplingRate / GeneralMath.CeilingToPowerOfTwo(frames);
        highest = Math.Min(highest, StimulusBase.SamplingRate / 2.0);
        for (var frequency = spacing * Math.Floor(lowest / spacing); frequency <= highest; frequency += spacing) yield return frequency;
    }

    /// <summary>A tone whose strength and phase are up to chance.</summary>
    public static ComplexCarrierTone Draw(double frequency, AmplitudeFactor weight, AmplitudeDistribution distribution, Random random)
    {
        var amplitude = weight.GetFactor(frequency) * distribution.GetFactor(random);
        return new(frequency, Complex64.FromPolarCoordinates(amplitude, 2 * Math.PI * random.NextDouble()));
    }

    private static IEnumerable<double> Climb(double frequency, double step, int count)
    {
        for (var i = 0; i < count; i++, frequency += step) yield return frequency;
    }
}
