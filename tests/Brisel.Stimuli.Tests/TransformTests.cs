/*
 * Feeds short, predictable sounds to audio transforms and compares what comes out with hand-worked
 * samples or a formula. Most tests get a transform from Complete, replace single settings with
 * Choose, call ApplyTransform and read the result through Samples. Filters and spatial cues are
 * measured at one frequency instead, where Gain and the test of places both rest on Component. The
 * expected numbers assume 44100 frames a second and lean on default settings, so a changed default
 * can fail a test that doesn't mention it.
 */
using Brisel.Stimuli;
using Brisel.Stimuli.Transforms;
using Quarl.Audio;
using Quarl.Audio.Filters;
using Quarl.Audio.Tests;
using Quarl.Host;
using Quarl.Mathematics;
using Quarl.Parameters;
using Quarl.Parameters.Exceptions;
using static Brisel.Tests.Assessments;

namespace Brisel.Tests;

public class TransformTests
{
    /// <summary>
    /// One channel of three frames. Several tests share this clip and expect it to hold 1, 2, 3, so
    /// a transform that wrote into its input would disturb the others.
    /// </summary>
    private static readonly SimpleAudioClip Sound = new([1, 2, 3], 1);

    [Fact]
    public void Transforms_apply_in_order_where_they_are_wanted()
    {
        var transforms = Complete<TransformCollection>();
        // An empty collection has to hand back the very same object, not an equal copy, and has to
        // let null through.
        Assert.Same(Sound, transforms.ApplyTransforms(Sound, true));
        Assert.Null(transforms.ApplyTransforms(null, true));

        // The duration is in milliseconds: 2000 / 44100 ms is two frames at 44100 Hz, which leaves
        // 1, 2. The inversion then makes that stereo with a negated right ear, but is skipped when
        // the second argument is false, so the sound stays mono there.
        transforms.Add(Cut(2000 / 44100.0), new InterauralInversionTransform { ApplyToStandardInterval = false });
        Assert.Equal([1, -1, 2, -2], Samples(transforms.ApplyTransforms(Sound, true)));
        Assert.Equal([1, 2], Samples(transforms.ApplyTransforms(Sound, false)));
    }

    /// <summary>The silence before and after a sound of 3 frames that is padded to 6.</summary>
    [Theory]
    [InlineData("Pad Back", new float[] { 0, 0, 0, 1, 2, 3 })]
    [InlineData("Center Stimulus", new float[] { 0, 0, 1, 2, 3, 0 })]
    [InlineData("Pad Front", new float[] { 1, 2, 3, 0, 0, 0 })]
    public void Silence_goes_where_its_name_says(string placement, float[] padded)
    {
        // 6000 / 44100 ms is six frames, three more than the sound has. Centering can't split
        // three evenly, and the odd frame goes in front: two before, one after.
        var padder = Complete<PadderTransform>();
        var strategy = padder.Choose<PadToStrategy>("PaddingStrategy", strategy =>
            strategy.Choose<FixedSimpleStimulusDuration>("StimulusDuration", duration => duration.Value = 6000 / 44100.0));
        // Looking the placement up by its displayed name ties the label to its effect. Single
        // throws if a label is missing or comes twice.
        strategy.StimulusPlacement = (StreamPadder.StimulusPlacement)strategy.GetChoiceList<ValueNamePair>("Placements")
            .Single(choice => choice.Name == placement).Value;

        Assert.Equal(padded, Samples(padder.ApplyTransform(Sound)));
    }

    /// <summary>
    /// A fade that ends within a frame is rounded up: 10 ms is exactly 441 frames, while 10.01 ms
    /// is 441.441 and takes 442.
    /// </summary>
    [Theory]
    [InlineData(10, 441)]
    [InlineData(10.01, 442)]
    public void Sounds_fade_over_whole_frames(double milliseconds, int frames)
    {
        var windower = Complete<WindowerTransform>(windower =>
            windower.Choose<HannWindow>("WindowingFunction", window => window.Value = milliseconds));

        var faded = Samples(windower.ApplyTransform(new SimpleAudioClip([.. Enumerable.Repeat(1f, 2000)], 1)));

        // The input is constantly 1, so the output is the window itself. The divisor is frames - 1
        // because the fade starts at exactly 0 and reaches exactly 1 on its last frame; the end
        // has to mirror the start sample for sample.
        for (var i = 0; i < frames; i++)
        {
            Assert.Equal(0.5 - 0.5 * Math.Cos(Math.PI * i / (frames - 1)), faded[i], 1e-6);
            Assert.Equal(faded[i], faded[^(i + 1)]);
        }
        Assert.All(faded[frames..^frames], sample => Assert.Equal(1, sample));
    }

    [Fact]
    public void Ears_can_be_covered_and_turned_round()
    {
        // Samples alternate left and right, so the zeros are the covered left ear. The mono sound
        // is copied to the ear that passes, whereas the stereo one keeps only its own right
        // samples, 2 and 4.
        var right = Complete<ChannelMaskTransform>(mask => mask.Choose<RightLeadingEar>("PassEar"));
        var stereo = new SimpleAudioClip([1, 2, 3, 4], 2);
        Assert.Equal([0, 1, 0, 2, 0, 3], Samples(right.ApplyTransform(Sound)));
        Assert.Equal([0, 2, 0, 4], Samples(right.ApplyTransform(stereo)));
        Assert.Equal([1, -2, 3, -4], Samples(new InterauralInversionTransform().ApplyTransform(stereo)));
    }

    /// <summary>What becomes of the samples 1 to 5, the left ear leading by two frames.</summary>
    [Theory]
    [InlineData(false, false, new float[] { 3, 4, 5 }, new float[] { 1, 2, 3 })]
    [InlineData(false, true, new float[] { 3, 4, 5, 0, 0 }, new float[] { 1, 2, 3, 4, 5 })]
    [InlineData(true, false, new float[] { 1, 2, 3, 4, 5 }, new float[] { 0, 0, 1, 2, 3 })]
    [InlineData(true, true, new float[] { 1, 2, 3, 4, 5, 0, 0 }, new float[] { 0, 0, 1, 2, 3, 4, 5 })]
    public void One_ear_hears_the_sound_before_the_other(bool extendsOpening, bool extendsClosing, float[] leading, float[] delayed)
    {
        // 50 μs is 2.205 frames, which becomes a shift of two. Without the extending behaviors the
        // result keeps just the three frames in which both ears have sound; each extension adds
        // two frames, with silence in the ear that has nothing to play.
        var injector = Complete<ITDInjectorTransform>(injector => injector.Choose<TimeDelayITDStrategy>("ITDStrategy", strategy =>
        {
            strategy.Choose<FixedSmallTimeDelay>("TimeDelay", delay => delay.Value = 50);
            if (extendsOpening) strategy.Choose<ExtendDelayedChannelITDOpeningBehavior>("OpeningBehavior");
            if (extendsClosing) strategy.Choose<ExtendLeadingChannelITDClosingBehavior>("ClosingBehavior");
        }));
        var sound = new SimpleAudioClip([1, 2, 3, 4, 5], 1);

        var stereo = Samples(injector.ApplyTransform(sound));
        Assert.Equal(leading, stereo.At(AudioChannel.Left));
        Assert.Equal(delayed, stereo.At(AudioChannel.Right));

        // The first half ran with the default leading ear, the left. Switching it on the same
        // injector must move the same samples to the other side.
        injector.Choose<RightLeadingEar>("LeadingEar");
        Assert.Equal(leading, Samples(injector.ApplyTransform(sound)).At(AudioChannel.Right));
    }

    /// <summary>A tone's level is that of its steady part, and an ear that hears it later hears it as loud.</summary>
    [Fact]
    public void Leading_ears_dont_change_the_level()
    {
        // The long fades make the level of the whole clip differ from that of its steady part, so
        // a level taken over the wrong stretch would show up here.
        var tone = Cosine(1000).Window(smoothingSamples: 10000);
        Assert.Equal([tone.GetChannelRMS()[0], tone.GetChannelRMS()[0]], Complete<ITDInjectorTransform>().ApplyTransform(tone).GetChannelRMS());
    }

    /// <summary>A delay of 10 μs is less than half a frame.</summary>
    [Theory]
    [InlineData(true, 0, 1e-5)]
    [InlineData(false, -1e-5, 0)]
    public void Phases_delay_by_parts_of_a_frame(bool asDelay, double left, double right)
    {
        // Ten μs is 0.441 frames, so shifting by whole frames could not pass. With ShiftDelay the
        // right ear comes 10 μs late; without it the left comes 10 μs early, hence the negative
        // time. In both cases the right ear trails by the same amount.
        var injector = Complete<ITDInjectorTransform>(injector => injector.Choose<PhaseReencoderITDStrategy>("ITDStrategy", strategy =>
        {
            strategy.Choose<SingleFFTStrategy>("PhaseReencoderStrategy", method => method.ShiftDelay = asDelay);
            strategy.Choose<FixedSmallTimeDelay>("TimeDelay", delay => delay.Value = 10);
        }));

        var stereo = Samples(injector.ApplyTransform(Cosine(4410)));

        for (var i = 0; i < 1000; i++)
        {
            Assert.Equal(Math.Cos(2 * Math.PI * 4410 * (i / 44100.0 - left)), stereo[2 * i], 1e-5);
            Assert.Equal(Math.Cos(2 * Math.PI * 4410 * (i / 44100.0 - right)), stereo[2 * i + 1], 1e-5);
        }
    }

    [Fact]
    public void Both_ears_can_hear_the_sound_later()
    {
        // Four zeros are two silent frames, as the clip has two channels. The second strategy
        // counts in frames directly, and its default of 100 is checked on a mono clip, where a
        // frame is one sample.
        var delay = Complete<DelayTransform>(delay => delay.Choose<TimeShiftDelayStrategy>("DelayStrategy"));
        Assert.Equal([0, 0, 0, 0, 1, 2, 3, 4], Samples(delay.ApplyTransform(new SimpleAudioClip([1, 2, 3, 4], 2))));
        delay.Choose<SampleShiftDelayStrategy>("DelayStrategy");
        Assert.Equal([.. new float[100], 1, 2, 3], Samples(delay.ApplyTransform(Sound)));
    }

    /// <summary>What is drawn stays within the limits of the field, also where the rove is wider.</summary>
    [Theory]
    [InlineData(25, 50, 100)]
    [InlineData(200, 0, 275)]
    public void Shifts_rove_around_their_centre(int radius, int lowest, int highest)
    {
        // The centre is 75 by default. A radius of 25 gives 50 to 100, both ends included; a
        // radius of 200 would give -125 to 275, and the lower end is held at 0.
        var shift = Complete<RovingSampleShift>(shift => shift.GenerationFrequency = GenerationPhase.Instance);
        // The first case leaves the radius alone, so it also checks that 25 is the default.
        if (radius != 25) ((RadialIntRove)shift.RovingBehavior).RovingRadius = radius;
        shift.Seed(1);
        // With at most a few hundred possible values, 5000 draws all but surely hit both ends, and
        // the seed makes the outcome repeatable.
        int[] drawn = [.. Enumerable.Range(0, 5000).Select(_ => shift.GetSampleOffset())];
        Assert.Equal((lowest, highest), (drawn.Min(), drawn.Max()));
    }

    /// <summary>The gain, in dB, of a filter at 1000 Hz, from the formula of its analog model.</summary>
    [Theory]
    [InlineData(SimpleFilterType.Lowpass, 1000, -3.01)]
    [InlineData(SimpleFilterType.Lowpass, 250, -24.1)]
    [InlineData(SimpleFilterType.Highpass, 1000, -3.01)]
    [InlineData(SimpleFilterType.Highpass, 4000, -24.1)]
    [InlineData(SimpleFilterType.Bandpass, 1000, 0)]
    [InlineData(SimpleFilterType.Bandpass, 250, -9.0)]
    [InlineData(SimpleFilterType.Notch, 1000, -120)]
    [InlineData(SimpleFilterType.Notch, 250, -0.6)]
    public void Filters_pass_their_band(SimpleFilterType type, double criticalFrequency, double gain)
    {
        // A second-order lowpass two octaves below the tone leaves 1 / (1 + 4^4) of its power,
        // which is -24.1 dB, and the highpass at 4000 Hz mirrors that.
        var filter = Complete<BiQuadFilterTransform>(filter => filter.FilterType = type);
        filter.Choose<FixedCriticalFrequency>("CriticalFrequency", frequency => frequency.Value = criticalFrequency);
        // A notch on the tone leaves next to nothing, and the logarithm of that has no useful
        // lower limit, so anything below -120 dB counts as -120.
        Assert.Equal(gain, Math.Max(-120, Gain(filter, 1000)), 0.5);
        Assert.Contains(
            "Input stream has 2 channels", Assert.Throws<ParameterizedCompositionException>(() => filter.ApplyTransform(Sound.UpChannel())).Message);
    }

    /// <summary>
    /// The band is half an octave wide around 2000 Hz, so its edges lie a quarter octave away: 2000
    /// / 2^0.25 = 1681.793 and 2000 * 2^0.25 = 2378.414. The edges are down to half the amplitude,
    /// -6 dB. Half an octave from the centre just a rough -50 to -110 dB is asked for.
    /// </summary>
    [Theory]
    [InlineData(2000, 0, 0.5)]
    [InlineData(1681.793, -6, 0.5)]
    [InlineData(2378.414, -6, 0.5)]
    [InlineData(1400, -80, 30)]
    [InlineData(2800, -80, 30)]
    public void A_long_filter_cuts_half_an_octave_out(double frequency, double gain, double tolerance) =>
        Assert.Equal(gain, Gain(Complete<ButterworthFIRFilter>(), frequency), tolerance);

    [Theory]
    [InlineData("Negative Cosine", 0, 0.5, 1)]
    [InlineData("Sine", 0, 1, 0)]
    [InlineData("Sine-Modulated Envelope", 1, 1.5, 1)]
    public void Amplitudes_swing(string form, double atStart, double afterQuarter, double afterHalf)
    {
        var transform = Modulator(form);
        var swing = Samples(transform.ApplyTransform(new SimpleAudioClip([.. Enumerable.Repeat(1f, 44100)], 1)));
        // Ten swings a second.
        for (var start = 0; start < 44100; start += 4410)
        {
            // A period is 4410 frames, so half of one is 2205. A quarter is 1102.5, which no frame
            // hits, and therefore the next line averages its two neighbours.
            Assert.Equal((atStart, afterHalf), (Math.Round(swing[start], 4), Math.Round(swing[start + 2205], 4)));
            Assert.Equal(afterQuarter, (swing[start + 1102] + swing[start + 1103]) / 2, 1e-3);
        }
    }

    [Fact]
    public void One_ears_swing_turns_round_after_some_periods()
    {
        var transform = Modulator("Negative Cosine");
        transform.Choose<InterauralInversionModulator>("ModulatorFeature", inversion =>
        {
            inversion.Choose<FixedPreInversionPeriods>("PreInversionPeriods", periods => periods.Value = 3);
            inversion.Choose<RightLeadingEar>("InvertedEar");
        });
        // Three periods of 4410 frames end at frame 13230. Up to there both ears are equal; in the
        // two periods that remain the right one is negated.
        var stereo = Samples(transform.ApplyTransform(new SimpleAudioClip([.. Enumerable.Repeat(1f, 22050)], 1)));
        var (left, right) = (stereo.At(AudioChannel.Left), stereo.At(AudioChannel.Right));
        Assert.Equal(left[..13230], right[..13230]);
        Assert.Equal(left[13230..].Select(sample => -sample), right[13230..]);
    }

    /// <summary>The sound of a place reaches the far ear later: by the way around a head with a radius of 8.75 cm.</summary>
    [Theory]
    [InlineData(60)]
    [InlineData(-30)]
    public void Sounds_come_from_their_place(double azimuth)
    {
        using var host = new HeadlessHost();
        var spatializer = Complete<SpatializationTransform>(transform =>
            transform.Choose<FixedSpatialOffset>("SpatialOffset", offset => offset.Value = azimuth));

        var stereo = Samples(spatializer.ApplyTransform(Cosine(300)));

        var angle = Math.Abs(azimuth) * Math.PI / 180;
        // For 60 degrees this is 0.0875 / 343 * (1.047 + 0.866), about 488 μs. The sign follows
        // the azimuth: a positive one means that the left ear is late, so its phase is smaller and
        // the difference below is positive as well.
        var detour = 0.0875 / 343 * (angle + Math.Sin(angle)) * Math.Sign(azimuth);
        // At low frequencies the head itself delays by half as much again.
        Assert.InRange((PhaseOf(AudioChannel.Right) - PhaseOf(AudioChannel.Left)) / (2 * Math.PI * 300) / detour, 0.95, 1.6);

        // The first 2000 frames are left out to keep the onset from blurring the phase.
        double PhaseOf(AudioChannel ear) => Component(stereo.At(ear)[2000..], 300).Phase;
    }

    /// <summary>Every band keeps its strength, at another time or as noise.</summary>
    [Theory]
    [InlineData(typeof(CarlileTransform))]
    [InlineData(typeof(NoiseVocoderTransform))]
    public void Bands_are_taken_apart_and_put_together(Type kind)
    {
        // The kind is known only at run time, so the generic Complete can't be used and the
        // settings are built by hand.
        var transform = (TransformBase)Activator.CreateInstance(kind)!;
        transform.BuildPartialPropertyGroup();
        ((IRandomizer)transform).Seed(1);
        var random = new Random(2);
        // Noise that is softer above 2000 Hz.
        var sound = new SimpleAudioClip([.. Enumerable.Range(0, 88200).Select(_ => (float)random.NextDouble() - 0.5f)], 1)
            .BiQuadLowpassFilter(2000).Cache();

        var changed = Samples(transform.ApplyTransform(sound));

        // An unchanged copy would give 1 here. A value near 0 shows that the waveform really is
        // another one, without which equal levels would prove nothing.
        Assert.InRange(sound.Samples.Zip(changed, (before, after) => before * after).Sum() / sound.Samples.Sum(sample => sample * sample), -0.2, 0.2);
        // Both spectra have to cover the same number of samples, so whatever the transform adds at
        // the end is cut off.
        var (before, after) = (new Spectrum(sound.Samples), new Spectrum(changed[..88200]));
        Assert.All([(200, 400), (1000, 2000), (4000, 8000)], band =>
            Assert.Equal(before.Level(band.Item1, band.Item2), after.Level(band.Item1, band.Item2), 2.0));
    }

    /// <summary>
    /// Any form other than the two named here, such as "Negative Cosine", keeps the default
    /// modulator; a misspelt name does so too.
    /// </summary>
    private static AmplitudeModulationTransform Modulator(string form) => Complete<AmplitudeModulationTransform>(transform =>
    {
        if (form == "Sine") transform.Choose<SineModulator>("AmplitudeModulator");
        if (form == "Sine-Modulated Envelope") transform.Choose<SineModulatedEnvelopeModulator>("AmplitudeModulator");
    });

    /// <summary>A second of a cosine.</summary>
    private static SimpleAudioClip Cosine(double frequency) =>
        new([.. Enumerable.Range(0, 44100).Select(i => (float)Math.Cos(2 * Math.PI * frequency * i / 44100))], 1);

    /// <summary>
    /// The input has amplitude 1, so the magnitude is the gain itself. The half second from the
    /// middle leaves out the filter's start and end.
    /// </summary>
    private static double Gain(TransformBase filter, double frequency) =>
        20 * Math.Log10(Component(Samples(filter.ApplyTransform(Cosine(frequency)))[10000..32050], frequency).Magnitude);

    /// <summary>
    /// One term of a Fourier sum: each sample is turned back by the angle that the frequency has
    /// reached, so only this frequency adds up. Scaling by 2 / length makes a cosine of amplitude 1
    /// come out as 1. A sound that comes later has a smaller phase.
    /// </summary>
    private static Complex64 Component(float[] samples, double frequency) => samples.Index().Aggregate(
        Complex64.Zero,
        (sum, sample) => sum + new Complex64(sample.Item, 0).Rotation(-2 * Math.PI * frequency * sample.Index / 44100)) * (2.0 / samples.Length);

    /// <summary>
    /// Stereo comes back interleaved: frame i has its left sample at 2i and its right one at 2i +
    /// 1.
    /// </summary>
    private static float[] Samples(IQuarlStream stream) => stream.Cache().Samples;
}
