/*
 * Checks that filters which set the loudness deliver the level they were asked for, refuse levels
 * that make no sense and leave silence alone. The level is measured from the samples themselves by
 * Loudness or Sounds.RootMeanSquare and compared with Amplitude, so a filter's own statement about
 * its level isn't simply believed. The last tests compare single samples and follow presentation
 * constraints through filters that change the number of channels.
 */
using Quarl.Audio.AnalyticStreams;
using Quarl.Audio.Envelopes;
using Quarl.Audio.Filters;
using Quarl.Audio.Synthesis;
using static Quarl.Audio.Audiometry.AudiometricCalibration;

namespace Quarl.Audio.Tests;

public class LevelFilterTests
{
    /// <summary>
    /// Root mean square for a level in decibels: 0 gives 0.03125 and every 20 more make it ten
    /// times as large, so 70 - 110 = -40 gives 0.0003125.
    /// </summary>
    private static double Amplitude(double decibels) => 0.03125 * Math.Pow(10, decibels / 20);

    /// <summary>
    /// Wants two channels, which lie interleaved: even indices are left, odd ones right. It starts
    /// with a reset because the stream may have been read before.
    /// </summary>
    private static (double Left, double Right) Loudness(IQuarlStream stream)
    {
        Assert.Equal(2, stream.Channels);
        stream.Reset();
        var samples = stream.ReadAll();
        return (
            Sounds.RootMeanSquare(samples.Where((_, i) => i % 2 == 0)),
            Sounds.RootMeanSquare(samples.Where((_, i) => i % 2 == 1)));
    }

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void A_sound_has_the_level_that_it_was_given(int channels)
    {
        // The louder channel has the level, and the other keeps its distance.
        var quieter = channels == 1 ? 1 : 0.5;
        var source = Sounds.Noise(10000, channels);
        // Makes each right sample half of its left neighbour. The second condition leaves mono
        // alone, and the change has to come before any filter measures the source.
        for (var i = 1; i < source.Samples.Length && channels == 2; i += 2) source.Samples[i] = source.Samples[i - 1] / 2;

        var regulated = source.AudiometricRegulate(70, CalibrationSet.PureTone, 1000);
        var (left, right) = Loudness(regulated);
        Assert.Equal(Amplitude(70 - 110), left, 1e-7);
        Assert.Equal(Amplitude(70 - 110) * quieter, right, 1e-7);
        // What the filter states as its level must agree with what was measured.
        Assert.Equal([left, right], regulated.GetChannelRMS().Select(rms => Math.Round(rms, 7)), (a, b) => Math.Abs(a - b) < 1e-7);
        Assert.All(
            regulated.GetPresentationConstraints(),
            constraints => Assert.True(constraints!.IsEquivalent(new(CalibrationSet.PureTone, 1000, false))));

        var normalized = Loudness(source.Normalize((60, 70)));
        // Ten decibels between the ears are a factor of 10^(10/20), about 3.16, in amplitude. In
        // the stereo case the right channel began at half, so about 1.58 remains.
        Assert.Equal(Math.Pow(10, 0.5) * quieter, normalized.Right / normalized.Left, 1e-5);
        // The target for the right ear must not influence the left one.
        Assert.Equal(Loudness(source.Normalize(60)).Left, normalized.Left, 1e-7);
    }

    /// <summary>Upside down, and shorter than announced: the gate closes long before the sound ends.</summary>
    [Fact]
    public void Odd_sounds_have_their_level_too()
    {
        var gate = new EnvelopeMultiplier(new ConstantEnvelope(1), new ConstantEnvelope(1, 1000));
        foreach (var sound in (IQuarlStream[])
        [
            new AnalyticWave(-0.5, 1000, 0).ToQuarlStream().StandardizeRMS(0.01).Truncate(44100),
            Sounds.Noise(44100).ApplyEnvelope(gate, TransformRMSBehavior.Recalculate).StandardizeRMS(0.01),
        ])
        {
            // ReadAll returns what is really delivered, so the level must hold for the samples
            // before the gate closes, not for the announced 44100.
            Assert.Equal(0.01, Sounds.RootMeanSquare(sound.ReadAll()), 1e-5);
        }
    }

    [Fact]
    public void What_has_no_known_level_is_not_played()
    {
        // One source serves most of the cases: the filter or its target is at fault in them, not
        // the sound.
        var sound = Sounds.Noise(1000);
        var broken = new SimpleAudioClip([0.1f, float.NaN, 0.1f], 1);
        foreach (var stream in (IQuarlStream[])
        [
            sound.Normalize(double.NaN), sound.Normalize((60, double.PositiveInfinity), false), sound.Normalize(91), broken.Normalize(60),
            sound.AudiometricRegulate(double.NaN, CalibrationSet.Broadband, 1000),
            sound.AudiometricRegulate(91, CalibrationSet.Broadband, 1000),
            new SimpleAudioClip([0.1f, float.PositiveInfinity, 0.1f], 1).Normalize(60),
            sound.StandardizeRMS(double.NaN), sound.StandardizeRMS(double.NegativeInfinity), sound.Loop().Unmeasured().StandardizeRMS(),
            sound.Loop().SlowRangeFitter(), new WhiteNoiseStream(0.1, double.NaN),
            new NoiseAudioClip(0.1, double.PositiveInfinity, 100, 1000, 50, NoiseAudioClip.AmplitudeDistribution.White),
        ])
        {
            // Composing these streams succeeds and only the first read throws. After that the
            // stream counts as ended: a second read returns nothing instead of throwing again or
            // playing at a wrong level.
            Assert.Throws<StreamCompositionException>(() => stream.ReadNext(100));
            Assert.Empty(stream.ReadNext(100));
        }

        // Unlike the filters above, Scale refuses NaN at once, without a read.
        Assert.Throws<StreamCompositionException>(() => sound.Scale(double.NaN));
        // The level of 91 is refused only by the safety limit, whereas the infinite target above
        // is refused even with the limit switched off.
        Assert.Equal(100, sound.Normalize(91, safetyLimit: false).ReadNext(100).Length);
    }

    [Fact]
    public void Silence_stays_silent()
    {
        var silence = new SimpleAudioClip(new float[100], 1);
        // The level and the peak of silence are 0, so a factor computed by dividing by them would
        // turn the samples into NaN.
        foreach (var stream in (IQuarlStream[])[silence.Normalize(60), silence.StandardizeRMS(), silence.SlowRangeFitter()])
        {
            Assert.All(stream.ReadAll(), sample => Assert.Equal(0, sample));
            // The three filters share one clip. Without the rewind the next one could find it at
            // its end, and an empty result would pass Assert.All.
            stream.Reset();
        }
    }

    [Fact]
    public void Samples_are_scaled_clipped_and_fitted()
    {
        var clip = new SimpleAudioClip([0.5f, -4, 1, 0.25f], 2);
        Assert.Equal([0.25f, -2, 0.5f, 0.125f], clip.Scale(0.5).ReadNext(4));
        clip.Reset();
        Assert.Equal([0.5f, -1, 1, 0.25f], clip.HardClip().ReadNext(4));
        // The largest magnitude, 4, is brought to 1, so everything is divided by 4. The clip was
        // just read to its end, yet the fitter delivers it from the start.
        Assert.Equal([0.125f, -1, 0.25f, 0.0625f], clip.SlowRangeFitter().ReadNext(4));
        // Mono comes out of Scale as two equal channels, hence each sample twice.
        Assert.Equal([0.5f, 0.5f, -1, -1], new SimpleAudioClip([1, -2], 1).Scale(0.5).ReadNext(4));
        Assert.Equal(0.1, Sounds.RootMeanSquare(Sounds.Noise(1000).StandardizeRMS(0.1).ReadAll()), 1e-6);
    }

    [Fact]
    public void Constraints_can_be_replaced_channel_by_channel()
    {
        var constraints = new PresentationConstraints(CalibrationSet.Narrowband, 500, false);
        var sound = Sounds.Noise(10, 2);
        var stereo = sound.OverridePresentationConstraints([null, constraints]);
        Assert.Equal([null, constraints], stereo.GetPresentationConstraints());
        Assert.Equal([constraints], stereo.IsolateChannel(1).GetPresentationConstraints());
        // One entry is needed for each channel; a single one for stereo is refused.
        Assert.Throws<StreamCompositionException>(() => sound.OverridePresentationConstraints([constraints]));
        var mono = Sounds.Noise(10).OverridePresentationConstraints([constraints]);
        // The ear without sound gets null, while MultiConvolve below hands the constraints of its
        // one input to both outputs.
        Assert.Equal([null, constraints], mono.SelectiveUpChannel(AudioChannel.Right).GetPresentationConstraints());
        Assert.Equal([constraints, constraints], mono.MultiConvolve([1.0], [1.0]).GetPresentationConstraints());
        Assert.Equal([null, constraints], StreamMergeFilter.SafeMerge(Sounds.Noise(20), mono).GetPresentationConstraints());
    }
}
