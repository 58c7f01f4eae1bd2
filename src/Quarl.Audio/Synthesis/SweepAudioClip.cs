/*
 * Renders a sweep in one go, its phase starting at random. The direction picks the two ends, their
 * ratio gives the growth for each sample, and the phase is worked out from the sample's index, so
 * rounding errors don't add up along the way.
 */
using Quarl.Host;
using Quarl.Mathematics;

namespace Quarl.Audio.Synthesis;

/// <summary>A sine that takes the same time for each octave on its way from one frequency to the other.</summary>
public sealed class SweepAudioClip(
    double duration, double freqLB, double freqUB, SweepAudioClip.SweepDirection sweepDirection, Random? randomizer = null)
    : MemoryClip(1, FramesOf(duration))
{
    private readonly Random randomizer = randomizer ?? CustomRandom.Spawn();

    public enum SweepDirection { Up, Down, MAX }

    protected override float[] Render()
    {
        var samples = new float[ChannelSamples];
        var startPhase = 2 * Math.PI * randomizer.NextDouble();
        if (sweepDirection is not (SweepDirection.Up or SweepDirection.Down))
        {
            Log.Error($"Unexpected SweepDirection: {sweepDirection}");
            return samples;
        }

        var (from, to) = sweepDirection == SweepDirection.Up ? (freqLB, freqUB) : (freqUB, freqLB);
        var growth = Math.Log(to / from) / samples.Length;
        for (var i = 0; i < samples.Length; i++)
        {
            // The integral of the frequency from · e^(growth · i) over the samples; equal ends
            // have no growth and would give 0 / 0. From 100 to 400 Hz, the frequency halfway is
            // 200.
            var cycles = growth == 0 ? from * i : from * (Math.Exp(growth * i) - 1) / growth;
            samples[i] = (float)Math.Sin(startPhase + 2 * Math.PI * cycles / SamplingRate);
        }

        return samples;
    }

    public override IReadOnlyList<double> GetChannelRMS() => [Math.Sqrt(0.5)];
}
