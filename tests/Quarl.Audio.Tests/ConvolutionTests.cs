/*
 * Compares convolved streams with results that are worked out directly. One test recomputes every
 * output sample from the defining sum, for several channel counts and lengths of filter and sound.
 * The others check that normalizing still works after a filter, and that MultiConvolve makes a
 * stereo stream from one sound and a response for each ear.
 */
using Quarl.Audio.Synthesis;
using Quarl.Mathematics.FIRFilters;

namespace Quarl.Audio.Tests;

public class ConvolutionTests
{
    [Theory]
    [InlineData(1, 1, 2000)]
    [InlineData(2, 100, 50)]
    [InlineData(1, 300, 2000)]
    [InlineData(2, 300, 724)]
    [InlineData(1, 300, 1448)]
    [InlineData(3, 257, 3000)]
    public void A_convolution_is_the_sum_of_delayed_copies_to_the_last_sample(int channels, int taps, int frames)
    {
        var sound = Sounds.Noise(frames, channels);
        var filter = Array.ConvertAll(Sounds.Noise(taps, seed: 2).Samples, tap => (double)tap);
        var convolved = sound.Convolve(filter);
        var samples = convolved.ReadAll();
        Assert.Equal((frames + taps - 1) * channels, samples.Length);
        Assert.Equal(samples.Length, convolved.TotalSamples);
        for (var i = 0; i < samples.Length; i++)
        {
            var (frame, channel) = (i / channels, i % channels);
            var sum = 0.0;
            // The bounds keep frame - tap within the sound. With 50 frames and 100 taps, frame 120
            // uses taps 71 to 99 and so the frames 49 down to 21.
            for (var tap = Math.Max(0, frame - frames + 1); tap < Math.Min(taps, frame + 1); tap++)
            {
                sum += filter[tap] * sound.Samples[(frame - tap) * channels + channel];
            }

            Assert.Equal(sum, samples[i], 1e-5);
        }
    }

    [Fact]
    public void A_band_of_noise_gets_the_level_that_was_asked_for()
    {
        var band = FIRButterworth.BandpassCoefficients(300, 900, 1100, 44100);
        var noise = new ContinuousWhiteNoiseStream(new Random(1)).Convolve(band).Truncate(1.0).Normalize(60);
        // A sound at the calibrated level has an RMS of 0.03125, so one at 60 dB lies 60 -
        // LevelLeft dB from that. Half a decibel is allowed, as a second of noise is random.
        Assert.Equal(60 - Calibration.InForce.LevelLeft + 20 * Math.Log10(0.03125), 20 * Math.Log10(Sounds.RootMeanSquare(noise.ReadAll())), 0.5);
    }

    [Fact]
    public void Each_ear_has_an_impulse_response_of_its_own()
    {
        var sound = Sounds.Ramp(2000);
        // The left ear gets the sound as it is, the right one half as loud and a frame late: its
        // frame 5 is half of sample 4.
        float[] expected = [.. sound.Samples.SelectMany((sample, i) => new[] { sample, i == 0 ? 0 : sound.Samples[i - 1] / 2 })];
        // The same two responses, once as arrays and once as an interleaved stereo clip, whose
        // left samples are 1, 0 and right ones 0, 0.5.
        foreach (var stereo in (IQuarlStream[])
        [
            sound.MultiConvolve([1.0, 0], [0, 0.5]),
            Sounds.Ramp(2000).MultiConvolve(new SimpleAudioClip([1, 0, 0, 0.5f], 2)),
        ])
        {
            Assert.Equal(expected, stereo.ReadNext(4000), (a, b) => Math.Abs(a - b) < 1e-6);
            Assert.Equal(2, stereo.GetChannelRMS().Count);
        }

        Assert.Throws<StreamCompositionException>(() => sound.MultiConvolve([1.0], [1.0, 2]));
        Assert.Throws<StreamCompositionException>(() => sound.MultiConvolve(sound.Loop()));
        Assert.Throws<StreamCompositionException>(() => Sounds.Ramp(9, 2).MultiConvolve([1.0], [1.0]));
    }
}
