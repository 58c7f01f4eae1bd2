/*
 * Builds small assessments around one stimulus, plays them and compares the samples, levels or
 * spectrum with values worked out by hand. Played sound has the samples of both ears interleaved
 * at 44100 frames per second, so a length or slice of it counts two samples per frame until At
 * picks one ear. Later tests skip the playing and ask the tone calculations, waveforms and
 * carriers directly. Whatever a test does not choose keeps the default that Complete or the
 * stimulus gives it, and several expected numbers rest on those defaults.
 */
using Brisel.Stimuli;
using Brisel.Stimuli.Synthesized;
using Brisel.Stimuli.Transforms;
using Quarl.Audio;
using Quarl.Audio.Tests;
using Quarl.Parameters;
using Quarl.Scripting;
using static Brisel.Tests.Assessments;

namespace Brisel.Tests;

/// <summary>What stimuli sound like, sample by sample or by their spectrum.</summary>
public class SoundTests : HostedTests
{
    /// <summary>The amplitude of a sine at 60 dB SPL.</summary>
    private static readonly double Peak = Math.Sqrt(2) * 0.03125 * Math.Pow(10, (60 - (OperatingSystem.IsWindows() ? 76 : 91)) / 20.0);

    [Fact]
    public void A_tone_is_a_sine_at_its_level_on_both_ears()
    {
        var tone = New(stimuli => stimuli.AddTone(1000, 700, Level(60))).Play();

        // 700 ms at 44100 frames per second are 30870 frames, with one sample for each ear.
        Assert.Equal(2 * 30870, tone.Length);
        // The integer division i / 2 gives both samples of a frame the same time, so this one loop
        // checks the two ears.
        for (var i = 0; i < tone.Length; i++) Assert.Equal(Peak * Math.Sin(2 * Math.PI * 1000 * (i / 2) / 44100), tone[i], 1e-7);
    }

    /// <summary>Frames of each pulse, and from the beginning of one to the beginning of the next.</summary>
    [Theory]
    [InlineData(0.5, 250, 11025, 22050)]
    [InlineData(0.25, 100, 4410, 17640)]
    [InlineData(1, 100, 4410, 4410)]
    [InlineData(0, 100, 4410, 4411)]
    public void Pulses_come_at_regular_times(double dutyCycle, double duration, int pulse, int period)
    {
        // The period is the duration divided by the duty cycle: 100 ms at 0.25 give 400 ms, or
        // 17640 frames. A duty cycle of 1 leaves no pause. One of 0 would make the period endless,
        // and the expected result is a pause of a single frame, 4411 instead of 4410.
        var sound = New(stimuli => stimuli.Add<PulsedPuretoneStimulus>("Pulses", tone =>
        {
            tone.Choose<FixedCycleCount>("CycleCount", choice => choice.Value = 3);
            tone.Choose<FixedDutyCycle>("DutyCycle", choice => choice.Value = dutyCycle);
            tone.Choose<FixedPulseStimulusDuration>("PulseDuration", choice => choice.Value = duration);
        }, Level(60))).Play().At(AudioChannel.Left);

        // Three pulses have two pauses between them and none after the last, so the sound ends
        // with a pulse: 2 * 22050 + 11025 = 55125 frames in the first case.
        Assert.Equal(2 * period + pulse, sound.Length);
        // No pulse is all zeros for as long as ten frames, and no pause has anything else.
        Assert.All(Enumerable.Range(0, sound.Length / 10), block =>
            Assert.Equal(
                10 * block % period < pulse || (10 * block + 9) % period < pulse,
                sound.AsSpan(10 * block, 10).ContainsAnyExcept(0f)));
    }

    /// <summary>Whoever leaves a field of a form blank makes its variable 0.</summary>
    [Fact]
    public void What_a_blank_field_leaves_without_a_sound_is_refused_before_it_is_built()
    {
        // Limits come in two kinds: "at least" accepts the limit itself, "more than" does not. The
        // message names the variable as well, so that whoever filled in the form can find the
        // blank field.
        Assert.Equal("Frequency must be at least 0.001, but the variable \"blank\" makes it 0.", FindRefusal(stimuli =>
            stimuli.Add<PulsedPuretoneStimulus>("Tone", tone => tone.Choose<FixedFrequency>("Frequency", frequency => frequency.ValueKey = "blank"))));
        Assert.Equal("Cycle Count must be at least 1, but the variable \"blank\" makes it 0.", FindRefusal(stimuli =>
            stimuli.Add<PulsedPuretoneStimulus>("Tone", tone => tone.Choose<FixedCycleCount>("CycleCount", count => count.ValueKey = "blank"))));
        Assert.Equal("Frequency must be more than 0, but the variable \"blank\" makes it 0.", FindRefusal(stimuli => AddTones<HarmonicComplexComposition>(stimuli, "BaseFrequency")));
        // A band may well begin there, unless it has equally many tones in each octave.
        Assert.Equal("Frequency must be more than 0, but the variable \"blank\" makes it 0.", FindRefusal(stimuli => AddTones<SpectralRangeComposition>(stimuli, "LowerBoundFrequency")));
        // With linear spacing a band may start at 0 Hz, because its tones are a fixed difference
        // apart. Equal ratios could never leave 0.
        Assert.Null(FindRefusal(stimuli =>
        {
            AddTones<SpectralRangeComposition>(stimuli, "LowerBoundFrequency");
            stimuli.GetAll<SpectralRangeComposition>().Single().FrequencyDistribution = FrequencyDistribution.Linear;
        }));

        static void AddTones<T>(StimulusCollection stimuli, string frequency) where T : IPropertyGroup => stimuli.Add<WaveformCompositionStimulus>("Tones", tones =>
            tones.Choose<T>("SpectralComposition").Choose<FixedFrequency_Low>(frequency, lowest => lowest.ValueKey = "blank"));

        static string? FindRefusal(Action<StimulusCollection> add)
        {
            // The variable holds a 0 of type int, although the fields that read it are mostly
            // frequencies. A null from this method means that neither building the assessment nor
            // reading its parameters threw.
            var variables = new GlobalRuntimeContext();
            variables.AddOrSetValue("blank", typeof(int), 0);
            return Record.Exception(() => New(add).InitializeParameters(variables))?.Message;
        }
    }

    [Fact]
    public void A_level_is_that_of_the_whole_sound_and_ramps_dont_change_it()
    {
        // The level counts the pauses too. Each pulse must therefore be louder than 60 dB, by 10 *
        // log10(9 / 5) or about 2.55 dB. The slice of 22050 samples below is 11025 frames, the
        // first 250 ms, which lie within the first pulse.
        var pulses = New(stimuli => stimuli.Add<PulsedPuretoneStimulus>("Pulses", null, Level(60))).Play();
        Assert.Equal(60, pulses.LevelAt(AudioChannel.Left), 0.01);
        // The pauses of five pulses take 4/9 of the time.
        Assert.Equal(60 + 10 * Math.Log10(9 / 5.0), pulses[..22050].LevelAt(AudioChannel.Right), 0.01);

        // The level is set after the ramps are applied. Were it measured over the ramps too, it
        // would make up for their quieter ends and lift the middle above 60 dB. Cutting 5000
        // frames from each end leaves only the steady part.
        var ramped = New(stimuli => stimuli.AddTone(1000, 500, Complete<WindowerTransform>(), Level(60))).Play();
        Assert.Equal(60, ramped[10000..^10000].LevelAt(AudioChannel.Left), 0.01);
    }

    [Theory]
    [InlineData("Left", 60, 50)]
    [InlineData("Right", 50, 60)]
    [InlineData("Left, the other one off", 60, double.NegativeInfinity)]
    public void Each_ear_can_have_its_level(string louderEar, double left, double right)
    {
        // The name of the case also steers the setup: "Right" swaps the ears and a name ending in
        // "off" silences the softer one. Untouched defaults give a louder left ear and a
        // difference of 10 dB. An ear of zeros has a level of negative infinity, which survives
        // the rounding and compares as equal.
        var regulator = Complete<LevelRegulatorTransform>();
        regulator.Choose<DichoticStimulusLevel>("StimulusLevel", level =>
        {
            level.Choose<FixedLouderEarLevel>("LouderEarLevel", louder => louder.Value = 60);
            if (louderEar == "Right") level.Choose<RightLeadingEar>("LouderEar");
            if (louderEar.EndsWith("off")) level.Choose<DisabledSofterEarLevel>("SofterEarLevel");
        });

        var sound = New(stimuli => stimuli.AddTone(1000, 500, regulator)).Play();

        Assert.Equal((left, right), (Math.Round(sound.LevelAt(AudioChannel.Left), 3), Math.Round(sound.LevelAt(AudioChannel.Right), 3)));
    }

    /// <summary>Noise of one octave around 1000 Hz, however it is made.</summary>
    [Theory]
    [InlineData("packed")]
    [InlineData("in one frame")]
    [InlineData("in many frames")]
    public void A_band_of_noise_stays_between_its_edges(string technique)
    {
        var noise = New(stimuli =>
        {
            if (technique == "packed")
            {
                stimuli.Add<NyquistPackedTonesStimulus>(
                    "Noise", tones => tones.Choose<FixedExponentialBandwidth>("Bandwidth", width => width.Value = 1), Level(60));
                return;
            }
            stimuli.Add<WaveformCompositionStimulus>("Noise", composition =>
            {
                composition.Choose<SpectralBandComposition>("SpectralComposition", band =>
                {
                    // Linear spacing gives each hertz the same share of the power. Equal ratios
                    // would crowd the tones at the lower edge, and the check for a flat spectrum
                    // at the end could fail.
                    band.FrequencyDistribution = FrequencyDistribution.Linear;
                    band.Choose<FixedExponentialBandwidth>("Bandwidth", width => width.Value = 1);
                });
                var sine = (SineWaveform)composition.Waveform;
                // A single frame is the default technique, so only the other case has to choose
                // one.
                if (technique == "in many frames") sine.Choose<FrequencyDomainContinuous>("CompositionalTechnique");
            }, Cut(1000), Level(60));
        }).Play();

        // One second for both ears. The packed noise gets no Cut and has to come out at this
        // length by itself.
        Assert.Equal(88200, noise.Length);
        Assert.Equal(60, noise.LevelAt(AudioChannel.Left), 0.5);
        var spectrum = new Spectrum(noise.At(AudioChannel.Left));
        // One octave around 1000 Hz reaches from 1000 / √2 = 707 to 1000 * √2 = 1414 Hz. The
        // limits used here lie just inside, and those of the outer ranges keep some distance, so
        // that the slopes at the edges belong to neither.
        var inside = spectrum.Level(720, 1400);
        Assert.InRange(spectrum.Level(20, 600), double.NegativeInfinity, inside - 30);
        Assert.InRange(spectrum.Level(1600, 20000), double.NegativeInfinity, inside - 30);
        Assert.Equal(inside, spectrum.Level(1000, 1200), 2.0);
    }

    /// <summary>Frequencies of a harmonic complex.</summary>
    [Theory]
    [InlineData(3, 0, double.MaxValue, new double[] { 10, 20, 30, 40 })]
    [InlineData(3, 100, double.MaxValue, new double[] { 100, 110, 120 })]
    [InlineData(3, 10, 20, new double[] { 10, 20 })]
    [InlineData(3, 95, 110, new double[] { 100, 110 })]
    public void Harmonics_lie_between_the_limits(int count, double lower, double upper, double[] frequencies) =>
        Assert.Equal(frequencies, Tones.Harmonics(10, count, lower, upper));

    /// <summary>
    /// Exponential spacing multiplies by a constant, here 2, and linear spacing adds one, here 750.
    /// Both edges are included. A single tone sits on the lower edge, a count of 0 gives none, and
    /// an exponential spread from 0 stays at 0 however high the upper edge is.
    /// </summary>
    [Theory]
    [InlineData(FrequencyDistribution.Exponential, 500, 2000, 3, new double[] { 500, 1000, 2000 })]
    [InlineData(FrequencyDistribution.Linear, 500, 2000, 3, new double[] { 500, 1250, 2000 })]
    [InlineData(FrequencyDistribution.Exponential, 0, 2000, 2, new double[] { 0, 0 })]
    [InlineData(FrequencyDistribution.Linear, 500, 2000, 1, new double[] { 500 })]
    [InlineData(FrequencyDistribution.Exponential, 500, 2000, 0, new double[0])]
    public void Components_spread_from_edge_to_edge(
        FrequencyDistribution distribution, double lower, double upper, int count, double[] frequencies) =>
        Assert.Equal(frequencies, Tones.Spread(lower, upper, count, distribution).Select(frequency => Math.Round(frequency, 9)));

    [Theory]
    [InlineData(44100, 65536)]
    [InlineData(22050, 32768)]
    public void Packed_tones_fit_the_frame(int frames, int frame)
    {
        // The frame is the next power of two above the number of frames. Tones lie on multiples of
        // 44100 / 65536 = 0.673 Hz, so each completes whole cycles in it. From 500 to 510 Hz these
        // are multiples 743 to 757, or 499.97 to 509.39 Hz: both ends are rounded down.
        double[] tones = [.. Tones.Pack(500, 510, frames)];
        Assert.All(tones, tone => Assert.Equal(Math.Round(tone * frame / 44100), tone * frame / 44100, 1e-6));
        Assert.InRange(tones[0], 500 - 44100.0 / frame, 500);
        Assert.InRange(tones[^1], 510 - 44100.0 / frame, 510);
        // A thousand octaves have no end.
        Assert.Equal(22050, Tones.Pack(500, double.MaxValue, frames).Last());
    }

    [Fact]
    public void Square_and_triangle_waves_follow_their_duty_cycle()
    {
        // 441 Hz take exactly 100 samples per cycle, so a duty cycle of 0.25 means 25 samples up
        // and 75 down. The triangle gets 101 samples to show its return to -1. An integer given to
        // Truncate counts samples, a double counts seconds.
        var component = new ComplexCarrierTone(441);
        var square = Complete<SquareWaveform>(wave => wave.Choose<FixedDutyCycle>("DutyCycle", duty => duty.Value = 0.25));
        var triangle = Complete<TriangleWaveform>().GetStream([component]).Truncate(101).Cache().Samples;

        Assert.Equal(
            [.. Enumerable.Repeat(1f, 25), .. Enumerable.Repeat(-1f, 75)], square.GetStream(component).Truncate(100).Cache().Samples);
        Assert.Equal([-1, 0, 1, 0, -1], triangle.Where((_, index) => index % 25 == 0).Select(sample => MathF.Round(sample, 5)));
    }

    /// <summary>The carriers' tones: how many, the first and the last frequency.</summary>
    [Fact]
    public void Carriers_make_their_tones()
    {
        // The band is again the octave around 1000 Hz, with its edges as first and last tone.
        Assert.Equal((10000, 707.10678, 1414.21356), Outline(Complete<BandCarrierDistribution>()));
        Assert.Equal((10000, 20, 16000), Outline(Complete<NoiseCarrierComposition>()));
        Assert.Equal((11, 250, 2750), Outline(Complete<FixedHarmonicComplexCarrierComposition>()));
        // Here the fundamental is left out: the tones are multiples 2 to 11 of 150 Hz. The
        // composition above starts with the fundamental, 1 to 11 times 250 Hz.
        Assert.Equal((10, 300, 1650), Outline(Complete<FixedHarmonicComplexCarrierDistribution>(carrier => carrier.Value = 150)));
        Assert.Equal((1, 250, 250), Outline(Complete<FixedSingleToneCarrierComposition>()));
        Assert.Throws<NotSupportedException>(() => ((ICarrier)Complete<BandCarrierDistribution>()).GetCarrierTone(true));

        static (int, double, double) Outline(ICarrier carrier)
        {
            (carrier as IRandomizer)?.Seed(1);
            // Random carriers are seeded before their tones are drawn, the others have nothing to
            // seed. An empty carrier would fail at tones[0].
            ComplexCarrierTone[] tones = [.. carrier.GetCarrierTones(true)];
            return (tones.Length, Math.Round(tones[0].Frequency, 5), Math.Round(tones[^1].Frequency, 5));
        }
    }

    [Fact]
    public void Compositions_come_as_streams()
    {
        ICarrierComposition tone = Complete<FixedSingleToneCarrierComposition>();
        ICarrierComposition noise = Complete<WhiteNoiseCarrierComposition>();
        ((IRandomizer)noise).Seed(1);

        // A full-scale sine has an RMS of √0.5, and evenly distributed noise between -1 and 1 has
        // 1 / √3. The noise gets a wider tolerance because a second of it only comes near that
        // value.
        Assert.Equal(Math.Sqrt(0.5), tone.GetCarrierStream(true, 1).Truncate(1.0).CalculateRMS()[0], 1e-6);
        Assert.Equal(1 / Math.Sqrt(3), noise.GetCarrierStream(true, 1).Truncate(1.0).CalculateRMS()[0], 0.01);
        Assert.Contains("cannot return carrier tone collections", Assert.ThrowsAny<Exception>(() => noise.GetCarrierTones(true)).Message);
    }
}
