/*
 * Covers the basis that other audio code rests on: how clips count, seek and measure, how streams
 * are looped, cached, mixed and windowed, and how levels become scaling factors. Expected values
 * are small literals or follow from the RMS of a sine, 1/√2 of its amplitude. The last tests deal
 * with rules instead of samples: which levels are refused, and which calibration two mixed sounds
 * share.
 */
using Quarl.Audio.Audiometry;
using Quarl.Audio.Synthesis;

namespace Quarl.Audio.Tests;

public class StreamTests
{
    [Fact]
    public void Clips_are_read_in_whole_frames_and_measured_by_channel()
    {
        var clip = new SimpleAudioClip([0.5f, 0, 0.5f, 0, 0.5f, 0], 2);
        Assert.Equal((3, 6, 3 / 44100f), (clip.ChannelSamples, clip.TotalSamples, clip.Duration));
        Assert.Equal([0.5, 0], clip.GetChannelRMS());
        Assert.Equal([0.5, 0], clip.CalculateRMS());
        // Channel 1 is the right one, and a count of -1 takes it to its end.
        Assert.Equal([0, 0, 0], clip.ComplexSamples(1, -1).Select(sample => sample.Real));
        // Seek counts frames, not samples: frame 2 starts at sample 4, so only two of the four
        // samples asked for are left. A position past the end gives an empty read.
        clip.Seek(2);
        Assert.Equal([0.5f, 0], clip.ReadNext(4));
        clip.Seek(100);
        Assert.Empty(clip.ReadNext(4));

        Assert.Equal([1, 3, 2, 4], new InterlacingAudioClip([1, 2], [3, 4]).ReadNext(4));
        // Each mono sample is written twice, once with the factor of each ear.
        Assert.Equal([0.5f, 0.25f, -0.5f, -0.25f], new NormalizedMonoClip([1, -1], 0.5, 0.25).ReadNext(4));
    }

    [Fact]
    public void A_recording_loops_without_a_seam()
    {
        // Uncorrelated noise, so that equal power means equal loudness.
        var samples = new ContinuousWhiteNoiseStream(0.1, new Random(1)).ReadNext(100_000);
        // The recording starts at sample 5000, with a factor of 1 on the left and 0.5 on the
        // right.
        var loop = new CrossFadingRefClip(samples, 1, 0.5, 5000);
        var heard = loop.ReadNext(2 * 300_000);
        float[] left = [.. heard.Where((_, i) => i % 2 == 0)];

        Assert.Equal(0, left[0]);
        // After one second the fade from silence is over, and the samples come through as they
        // are.
        Assert.Equal(samples[5000 + 44100], left[44100], 1e-6f);
        Assert.Equal(left[50_000] / 2, heard[100_001]);

        // The tail ends as the head's first second does, and goes on from there.
        var seam = 100_000 - 5000;
        // The first pass has 100000 - 5000 = 95000 frames. Its last second is mixed with the
        // head's first one, so the loop goes on at sample 44100 instead of starting at 0 again.
        Assert.Equal(samples[44099], left[seam - 1], 1e-4f);
        Assert.Equal(samples[44100], left[seam]);
        // 255900 frames make twelve full parts and a shorter one, which is skipped.
        Assert.All(left[44100..].Chunk(20_000).SkipLast(1), part => Assert.Equal(0.1, Math.Sqrt(part.Average(sample => (double)sample * sample)), 0.005));

        loop.Reset();
        loop.ReadNext(2000);
        loop.Seek(10);
        // A seek fades in from silence again, whatever position was asked for.
        Assert.Equal(0, loop.ReadNext(2)[0]);
        // 80000 frames are fewer than the 88200 that a fade of one second at each end takes up.
        Assert.Throws<StreamCompositionException>(() => new CrossFadingRefClip(new float[80_000], 1, 1));
    }

    [Fact]
    public void Whole_streams_are_kept_and_brought_to_one_length()
    {
        // An endless stream is cut to ten seconds when cached.
        Assert.Equal(441_000, new SineWave(1, 100).Cache().Samples.Length);
        Assert.Equal([1, 2, 3], new SimpleAudioClip([1, 2, 3], 1).SafeCache().Samples);

        // One second is only a minimum: the longer stream has 52920 frames, and the shorter one is
        // padded to that.
        var centred = new IQuarlStream[] { new SilenceStream(1, 22050), new SilenceStream(1, 52920) }.EqualizeAndCenter(1);
        Assert.All(centred, stream => Assert.Equal(52920, stream.ChannelSamples));
    }

    [Theory]
    [InlineData(0, 1)]
    [InlineData(1, 1)]
    [InlineData(5, 2.23606797749979)]
    [InlineData(40, 6.324555320336759)]
    public void Any_number_of_tones_makes_a_stream(int count, double loudness)
    {
        var stream = Enumerable.Range(1, count).Select(i => new ComplexCarrierTone(100 * i)).ToStream();
        // Different whole frequencies are uncorrelated over one second, so their powers add up:
        // five tones have √5 times the RMS of one. No tones at all must still give a stream, a
        // silent one, and the loudness in that row is ignored.
        var rms = count == 0 ? 0 : loudness / Math.Sqrt(2);
        Assert.Equal(rms, stream.GetChannelRMS()[0], 1e-9);
        Assert.Equal(rms, Math.Sqrt(stream.ReadNext(44100).Average(sample => (double)sample * sample)), 1e-5);
    }

    [Theory]
    [InlineData(Windowing.Function.Hamming, new[] { 0.08f, 0.54f, 1 })]
    [InlineData(Windowing.Function.Hann, new[] { 0, 0.5f, 1 })]
    [InlineData(Windowing.Function.BlackmanHarris, new[] { 0.00006f, 0.21747f, 1 })]
    [InlineData(Windowing.Function.Sine, new[] { 0, 0.587785f, 0.951057f })]
    [InlineData(Windowing.Function.Linear, new[] { 0, 0.5f, 1 })]
    [InlineData(Windowing.Function.Square, new[] { 1f, 1, 1 })]
    [InlineData(Windowing.Function.Silence, new[] { 0f, 0, 0 })]
    public void Windows_rise_and_fall_along_their_curve(Windowing.Function function, float[] ramp)
    {
        Assert.All(ramp.Zip(Windowing.GetHalfWindow(function, 3)), pair => Assert.Equal(pair.First, pair.Second, 1e-5f));
        // A ramp of a single point is the top of the curve.
        Assert.Equal(function == Windowing.Function.Silence ? 0 : 1, Windowing.GetHalfWindow(function, 1)[0]);

        float[] samples = [.. Enumerable.Repeat(1f, 20)];
        // Positions are in frames of two channels. Of ten frames the first and last lie outside
        // the window and keep their 1; the eight between are three up, two flat and three down.
        Windowing.ApplyWindow(samples, function, startSample: 1, windowWidth: 8, smoothingSamples: 3);
        float[] middle = function == Windowing.Function.Silence ? [0, 0] : [1, 1];
        float[] expected = [1, .. ramp, .. middle, .. ramp.Reverse(), 1];
        Assert.All(expected.SelectMany(value => new[] { value, value }).Zip(samples), pair => Assert.Equal(pair.First, pair.Second, 1e-5f));
    }

    [Fact]
    public void Levels_that_nobody_knows_are_refused()
    {
        var tone = new SineWave(1, 1000);
        Normalization.GetRMSScalingFactors(tone, Calibration.InForce.LevelLeft - 20, out var left, out var right);
        // The tone's RMS is 1/√2, so reaching an RMS of r takes a factor of r · √2.
        Assert.Equal((0.003125 * Math.Sqrt(2), 0.003125 * Math.Sqrt(2)), (left, right));
        LevelRegulation.GetRMSScalingFactors(tone, 70, AudiometricCalibration.CalibrationSet.PureTone, 1000, out left, out _);
        Assert.Equal(0.0003125 * Math.Sqrt(2), left, 1e-12);

        // Silence has an RMS of 0, which no factor can raise, so the factors stay 1.
        Normalization.GetRMSScalingFactors(new PerpetualSilence(), 60, out left, out right);
        Assert.Equal((1, 1), (left, right));

        void Refused(string reason, double level, IQuarlStream stream, bool safetyLimit = true) => Assert.StartsWith(reason, Assert.Throws<StreamCompositionException>(
            () => Normalization.GetRMSScalingFactors(stream, level, out _, out _, safetyLimit: safetyLimit)).Message);
        Refused("Tried to exceed safety limit of 90dB without disengaging safety. Requested Level: 90.5 dB", 90.5, tone);
        Refused("The sound has no known level", double.NaN, tone);
        // With the limit switched off, the check for a finite level has to refuse this on its own.
        Refused("The sound has no known level", double.PositiveInfinity, tone, safetyLimit: false);
        Refused("Unable to calculate the RMS of an infinite", 60, new CrossFadingNoise());
    }

    /// <summary>
    /// Reports an unknown RMS and has no end, so its level can be neither looked up nor measured.
    /// </summary>
    private sealed class CrossFadingNoise : EndlessStream
    {
        public override int Read(float[] data, int offset, int count) => count;

        public override void Reset() { }

        public override void Seek(int position) { }

        public override IReadOnlyList<double> GetChannelRMS() => [double.NaN];
    }

    public static TheoryData<PresentationConstraints?, PresentationConstraints?, PresentationConstraints?> Mixes
    {
        get
        {
            PresentationConstraints tone = new(AudiometricCalibration.CalibrationSet.PureTone, 1000, false);
            PresentationConstraints higher = new(AudiometricCalibration.CalibrationSet.PureTone, 2000, false);
            PresentationConstraints band = new(AudiometricCalibration.CalibrationSet.Narrowband, 1000, false);
            PresentationConstraints noise = new(AudiometricCalibration.CalibrationSet.Broadband, 0, false);
            // What is left when two sounds have nothing in common: broadband, no frequency, and
            // marked as a compromise.
            PresentationConstraints anything = new(AudiometricCalibration.CalibrationSet.Broadband, double.NaN, true);
            // Each row is first, second, expected. A missing side leaves the other unchanged, and
            // a narrow band with a tone at its frequency keeps that frequency. Order matters once
            // a side is already the broad compromise: the first one wins.
            return new()
            {
                { null, null, null }, { tone, null, tone }, { null, tone, tone }, { tone, tone, tone }, { tone, higher, anything },
                { band, tone, new(AudiometricCalibration.CalibrationSet.Narrowband, 1000, true) }, { noise, noise, noise },
                { noise, tone, anything }, { tone, noise, anything }, { anything, tone, anything }, { tone, anything, tone },
            };
        }
    }

    [Theory]
    [MemberData(nameof(Mixes))]
    public void Mixed_sounds_share_a_calibration_or_make_a_compromise(
        PresentationConstraints? first, PresentationConstraints? second, PresentationConstraints? expected) =>
        Assert.Equal(expected, PresentationConstraints.Compromise(first, second));
}
