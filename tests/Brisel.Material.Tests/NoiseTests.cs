/*
 * Renders the masking noise once and measures its loudness, its peak, which must stay below full
 * scale, and how strongly it masks tones at three frequencies.
 */
using Quarl.Audio;
using Quarl.Audio.Tests;

namespace Brisel.Material.Tests;

public class NoiseTests
{
    /// <summary>What an auditory filter lets through follows the reference thresholds of the headphones: 11, 5.5 and 9.5 dB here.</summary>
    [Fact]
    public void Tones_of_all_frequencies_are_masked_alike()
    {
        var samples = ThresholdEqualizingNoise.Render();
        Assert.Equal(0.1, new SimpleAudioClip(samples, 1).GetChannelRMS()[0], 0.001);
        Assert.InRange(samples.Max(Math.Abs), 0.3f, 0.99f);

        var spectrum = new Spectrum(samples);
        var masked = new[] { 500.0, 1000, 4000 }.Select(frequency =>
        {
            // The width of the auditory filter in hertz, about 133 at 1000 Hz. Its logarithm is
            // added below because a wider filter gathers more noise.
            var width = 24.7 * (0.00437 * frequency + 1);
            return spectrum.Level(frequency - width / 2, frequency + width / 2) + 10 * Math.Log10(width);
        }).ToArray();
        Assert.Equal(5.5, masked[0] - masked[1], 0.4);
        Assert.Equal(4.0, masked[2] - masked[1], 0.4);
        Assert.True(spectrum.Level(8000, 16000) < masked[1] - 60);
    }
}
