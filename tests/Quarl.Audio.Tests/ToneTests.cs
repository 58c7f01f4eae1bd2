/*
 * Checks the two frequency-domain tone composers against sums worked out sample by sample in
 * ExactSum. The finite composer is read whole, while the endless one is read in stretches after
 * seeks to near and distant positions. Both must also report the RMS that follows from the tones.
 * The tests share the Tones table, whose order matters, because ExactSum drops its last entry.
 */
using Quarl.Audio.Synthesis;

namespace Quarl.Audio.Tests;

public class ToneTests
{
    /// <summary>Between bins, on a bin, low, high, and too high to be carried.</summary>
    private static readonly ComplexCarrierTone[] Tones =
    [
        new(1005, new(0.5, 0.1)), new(44100 / 1024.0 * 30, 1), new(25, new(0, -0.3)), new(21000.5, 0.2), new(30000, 1),
    ];

    /// <summary>Few tones, and many: each in five parts.</summary>
    [Theory]
    [InlineData(1000, 1)]
    [InlineData(1, 5)]
    [InlineData(1000, 5)]
    [InlineData(44100, 5)]
    public void A_rendered_sum_of_tones_equals_the_sum_of_their_samples(int length, int parts)
    {
        // Dividing each amplitude by the number of copies leaves the sum as it was, so ExactSum
        // holds for 5 tones as well as for 25.
        var tones = Tones.SelectMany(tone => Enumerable.Repeat(tone with { Amplitude = tone.Amplitude / parts }, parts));
        using var composer = new SingleFrequencyDomainToneComposer(tones, length);
        var samples = composer.ReadAll();
        Assert.Equal(length, samples.Length);
        Assert.All(samples.Index(), sample => Assert.Equal(ExactSum(sample.Index), sample.Item, 2e-6f));
    }

    [Theory]
    [InlineData(2048, 8)]
    [InlineData(2048, 1)]
    [InlineData(1000, 4)]
    public void An_endless_sum_of_tones_is_exact_wherever_it_is_read(int frameSize, int overlapFactor)
    {
        using var composer = new ContinuousFrequencyDomainToneComposer(Tones, frameSize, overlapFactor);
        foreach (var start in (int[])[0, 1000, 1_000_000])
        {
            composer.Seek(start);
            var samples = composer.ReadNext(3000);
            Assert.All(samples.Index(), sample => Assert.Equal(ExactSum(start + sample.Index), sample.Item, 2e-6f));
        }
    }

    /// <summary>Two apart, two that are one, and two of which one can't be heard; the third is the first again.</summary>
    [Theory]
    [InlineData(441, 882, 1.5811388300842)]
    [InlineData(441, 441, 2.1213203435596)]
    [InlineData(441, 30000, 1.4142135623731)]
    public void The_reported_RMS_is_that_of_the_tones(double first, double second, double rms)
    {
        // The first tone comes twice and adds up to amplitude 2. With another of amplitude 1 the
        // RMS is sqrt((4 + 1) / 2) = 1.58, with itself 3 / sqrt(2) = 2.12, and beside an inaudible
        // one 2 / sqrt(2) = 1.41.
        using var composer = new SingleFrequencyDomainToneComposer([new(first), new(second), new(first)], 44100);
        Assert.Equal(rms, composer.GetChannelRMS()[0], 1e-12);
        Assert.Equal(rms, composer.CalculateRMS()[0], 1e-6);
        using var endless = new ContinuousFrequencyDomainToneComposer([new(first), new(second), new(first)]);
        Assert.Equal(rms, endless.GetChannelRMS()[0], 1e-12);
    }

    /// <summary>
    /// Leaves out the last tone, as 30000 Hz lies above half of 44100. Whole turns are taken off
    /// before the multiplication by 2π, which keeps the phase precise at positions around a
    /// million.
    /// </summary>
    private static float ExactSum(int position) =>
        (float)Tones[..^1].Sum(tone => tone.Amplitude.RealRotation(2 * Math.PI * (tone.Frequency * position / 44100 % 1)));
}
