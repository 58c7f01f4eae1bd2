using Brisel.Stimuli;
using Brisel.Stimuli.Synthesized;
using Brisel.Stimuli.Transforms;
using Quarl.Audio;
using Quarl.Mathematics;
using Quarl.Parameters;
using Quarl.Parameters.Exceptions;
using Quarl.Scripting;
using static Brisel.Tests.Assessments;

namespace Brisel.Tests;

/// <summary>What stimuli sound like before their transforms, beside the formulas that describe them.</summary>
public class FamilyTests : HostedTests
{
    private const double Rate = 44100;

    /// <summary>A tone of 500 Hz that glides for 100 ms: its phase at a time, from which its frequency follows.</summary>
    [Theory]
    [InlineData("exponential", FrequencyDirection.Up, 750)]
    [InlineData("exponential", FrequencyDirection.Down, 500 / 1.5)]
    [InlineData("linear", FrequencyDirection.Up, 750)]
    [InlineData("delta", FrequencyDirection.Down, 440)]
    public void Tones_glide_to_their_last_frequency(string way, FrequencyDirection direction, double last)
    {
        var sound = Hear<GlideStimulus>(glide =>
        {
            Last(glide, direction, linear: way != "exponential");
            glide.Choose<FixedSingleToneCarrierComposition>("CarrierComposition", tone => tone.Value = 500);
            if (way != "delta") return;
            glide.Choose<DeltaFrequencyChange>("FrequencyChange", change =>
                change.Choose<FixedFrequencyChangeDelta>("FrequencyChangeDelta", delta => delta.Value = 60));
        });

        Assert.Equal(8820, sound.Length);
        var (duration, growth) = (0.1, Math.Log(last / 500));
        for (var i = 0; i < sound.Length; i++)
        {
            var time = i / 2 / Rate;
            var cycles = way == "exponential"
                ? 500 * duration / growth * (Math.Exp(growth * time / duration) - 1)
                : 500 * time + (last - 500) * time * time / (2 * duration);
            Assert.Equal(Math.Cos(2 * Math.PI * cycles), sound[i], 1e-5);
        }
    }

    /// <summary>They are added up before they are bent, which must not be heard.</summary>
    [Theory]
    [InlineData("proportional", 0.002)]
    [InlineData("delta", 0.05)]
    public void Many_tones_glide_as_each_would_alone(string change, double tolerance)
    {
        var carrier = Complete<NoiseCarrierComposition>(noise => (noise.LowerBound, noise.UpperBound, noise.CarrierCount) = (100, 10000, 50));
        carrier.Seed(1);
        ComplexCarrierTone[] tones = [.. carrier.GetCarrierTones(true)];

        var sound = Hear<GlideStimulus>(glide =>
        {
            Last(glide, FrequencyDirection.Up, linear: false);
            if (change == "delta") glide.Choose<DeltaFrequencyChange>("FrequencyChange");
            glide.CarrierComposition = carrier;
            carrier.SetParent(glide);
            carrier.Seed(1);
        });

        for (var i = 0; i < sound.Length; i += 50)
        {
            var expected = tones.Sum(tone =>
            {
                var growth = Math.Log(change == "delta" ? (tone.Frequency + 20) / tone.Frequency : 1.5);
                var cycles = tone.Frequency * 0.1 / growth * (Math.Exp(growth * (i / 2) / 4410) - 1);
                return tone.Amplitude.Rotation(2 * Math.PI * cycles).Real;
            });
            Assert.Equal(expected, sound[i], tolerance);
        }
    }

    /// <summary>Otherwise a battery would end at its first sound.</summary>
    [Fact]
    public void Each_carrier_that_a_stimulus_offers_can_be_heard_or_is_refused()
    {
        var refusals =
            from kind in typeof(StimulusCollection).GetProperty(nameof(StimulusCollection.Stimuli))!.GetListAdditionTypes()
            from property in kind.GetProperties()
            where property.PropertyType.IsAssignableTo(typeof(ICarrier))
            from carrier in property.GetSelectionTypes()
            let assessment = New(stimuli =>
            {
                PropertyGroupExtensions.Build(carrier, PropertyGroupExtensions.Build(kind, "Sound", stimuli, stimuli.Stimuli), property);
                stimuli.TransformCollection.Add(Level(50));
            })
            let fault = assessment.StimulusCollection.FindFaults().FirstOrDefault()
            where fault is not null || assessment.Play().Length == 0
            select fault?.Message;
        Assert.Equal(["\"White Noise\" has no tones that could glide. Choose \"Noise\" instead."], refusals);
    }

    [Fact]
    public void No_tone_glides_below_0_Hz()
    {
        var refusal = Assert.Throws<ParameterizedCompositionException>(() => Hear<GlideStimulus>(glide =>
        {
            glide.Choose<FixedFrequencyDirection>("GlideDirection", choice => choice.Value = FrequencyDirection.Down);
            glide.Choose<DeltaFrequencyChange>("FrequencyChange", change =>
                change.Choose<FixedFrequencyChangeDelta>("FrequencyChangeDelta", delta => delta.Value = 300));
        }));
        Assert.Equal("A tone of 250 Hz can't glide to -50 Hz.", refusal.Message);
    }

    /// <summary>A swing of 30 Hz, four times a second, as the ears hear it.</summary>
    [Theory]
    [InlineData("Inverted", true, 1, -1)]
    [InlineData("Diotic", true, 1, 1)]
    [InlineData("Right alone", true, double.NaN, 1)]
    [InlineData("Inverted", false, 0, 0)]
    public void Frequencies_swing_at_each_ear(string presentation, bool target, double left, double right)
    {
        var carrier = Complete<NoiseCarrierDistribution>(noise => (noise.LowerBound, noise.UpperBound, noise.CarrierCount) = (500, 2000, 20));
        carrier.Seed(1);
        ComplexCarrierTone[] tones = [.. carrier.GetCarrierTones(true)];
        var sound = Hear<FrequencyModulationStimulus>(fm =>
        {
            fm.Choose<FixedStimulusDuration>("StimulusDuration", choice => choice.Value = 300);
            fm.Choose<FixedFrequencyModulationRate>("FrequencyModulationRate", choice => choice.Value = 4);
            fm.Choose<FixedFrequencyModulationRange>("FrequencyModulationRange", choice =>
            {
                choice.Value = 30;
                choice.Choose<SplitStandardBehavior<double>>("StandardBehavior", standard => standard.StandardValue = 0);
            });
            if (presentation == "Right alone")
            {
                fm.Choose<OneEarFixedModulation>("ModulationPresentation", choice =>
                    (choice.TargetChannel, choice.OtherEar) = (AudioChannel.Right, FMOtherEar.Silence));
            }
            else
            {
                fm.Choose<BothEarsModulation>("ModulationPresentation", choice => choice.Behavior = Enum.Parse<FMBothEarsModulation>(presentation));
            }
            fm.CarrierDistribution = carrier;
            carrier.SetParent(fm);
            carrier.Seed(1);
        }, target);

        Assert.Equal(2 * 13231, sound.Length);
        for (var i = 0; i < sound.Length; i += 33)
        {
            var (time, swing) = (i / 2 / Rate, i % 2 == 0 ? left : right);
            var phase = swing * 30 / 4 * (1 - Math.Cos(2 * Math.PI * 4 * time));
            var expected = double.IsNaN(swing) ? 0 : tones.Sum(tone => tone.Amplitude.Rotation(2 * Math.PI * tone.Frequency * time + phase).Real);
            Assert.Equal(expected, sound[i], 1e-4);
        }
    }

    /// <summary>
    /// Two tones an octave apart in a ripple of 0.25 cycles an octave, four times a second: each swings as deep as it is told, and the
    /// crest needs a sixteenth of a second from one to the other.
    /// </summary>
    [Theory]
    [InlineData("STM", FrequencyDirection.Up, 6)]
    [InlineData("STM", FrequencyDirection.Down, 6)]
    [InlineData("STM, linear", FrequencyDirection.Up, 0.5)]
    [InlineData("Chi", FrequencyDirection.Up, 6)]
    [InlineData("Chi", FrequencyDirection.Down, 6)]
    public void Ripples_drift_up_or_down(string kind, FrequencyDirection direction, double depth)
    {
        var sound = kind == "Chi"
            ? Hear<ChiSTMStimulus>(ripple =>
            {
                SetRipple(ripple);
                ripple.Choose<FixedLowestFrequency>("LowestFrequency", choice => choice.Value = 1000);
                ripple.Choose<LogComponentDistribution>("ComponentDistribution", grid => (grid.CarrierSpacing, grid.Bandwidth) = (1, 2));
            })
            : Hear<STMStimulus>(ripple =>
            {
                SetRipple(ripple);
                ripple.Choose<FixedHarmonicComplexCarrierDistribution>("CarrierDistribution", tones => (tones.Value, tones.HarmonicCount) = (1000, 1));
            });

        double[][] envelopes = [Envelope(1000), Envelope(2000)];
        var expected = kind.EndsWith("linear") ? 20 * Math.Log10((1 + depth) / (1 - depth)) : 2 * depth;
        Assert.All(envelopes, envelope => Assert.Equal(expected, 20 * Math.Log10(envelope.Max() / envelope.Min()), 0.2));
        // Within one swing of 250 ms.
        var delay = (CrestOf(envelopes[1]) - CrestOf(envelopes[0]) + 250) % 250;
        Assert.Equal(direction == FrequencyDirection.Up ? 62.5 : 187.5, delay, 3.0);

        void SetRipple(StimulusBase ripple)
        {
            ripple.Choose<FixedFrequencyDirection>("RippleDirection", choice => choice.Value = direction);
            ripple.Choose<FixedSpectralModulationRate>("SpectralModulationRate", choice => choice.Value = 0.25);
            ripple.Choose<FixedModulation>("ModulationDepth", choice =>
            {
                if (kind.EndsWith("linear")) choice.Choose<FixedLinearModulation>("ModulationEnvelope", shape => shape.Value = depth);
                else choice.Choose<FixedExponentialModulation>("ModulationEnvelope", shape => shape.Value = depth);
            });
        }

        // One value for each millisecond of the first swing, from ten periods of the lower tone.
        double[] Envelope(double frequency) =>
        [
            .. Enumerable.Range(0, 250).Select(ms => Enumerable.Range(ms * 441 / 10, 441)
                .Aggregate(Complex64.Zero, (sum, i) => sum + new Complex64(sound[i], 0).Rotation(-2 * Math.PI * frequency * i / Rate)).Magnitude),
        ];

        static int CrestOf(double[] envelope) => Array.IndexOf(envelope, envelope.Max());
    }

    [Fact]
    public void A_rippled_noise_may_begin_at_0_Hz() =>
        Assert.DoesNotContain(float.NaN, Hear<STMStimulus>(ripple => ripple.Choose<NoiseCarrierDistribution>(
            "CarrierDistribution", noise => (noise.LowerBound, noise.CarrierCount, noise.FrequencyDistribution) = (0, 10, FrequencyDistribution.Linear)).Seed(1)));

    /// <summary>Each would be silence that nobody notices, an endless number of tones, or an error that nobody understands.</summary>
    [Fact]
    public void Settings_that_cant_sound_are_refused_by_name()
    {
        AssertRefused("The lowest frequency must lie above 0 Hz.", () => Hear<ChiSTMStimulus>(ripple =>
            ripple.Choose<FixedLowestFrequency>("LowestFrequency", choice => choice.Value = 0)));
        AssertRefused("The spacing must be greater than 0.", () => Hear<ChiSTMStimulus>(ripple =>
            ripple.Choose<LogComponentDistribution>("ComponentDistribution", choice => choice.CarrierSpacing = 0)));
        AssertRefused("The Frequency Lower Bound must lie above 0 Hz and below the Frequency Upper Bound.", () =>
            Complete<NoiseVocoderTransform>(vocoder => vocoder.LowerBound = 0).ApplyTransform(new SimpleAudioClip([1], 1)));
        AssertRefused("A duration of -20 ms was drawn. No sound is shorter than 0 ms.", () =>
            Complete<RovingStimulusDuration>(duration => duration.DoubleValue = -20).GetStimulusDuration(true));

        static void AssertRefused(string reason, Func<object?> build) =>
            Assert.Equal(reason, Assert.Throws<ParameterizedCompositionException>(build).Message);
    }

    [Fact]
    public void A_gap_lies_where_it_is_put()
    {
        var noise = Hear<GapDetectionStimulus>(gap =>
        {
            gap.Choose<WhiteNoiseCarrierComposition>("CarrierComposition");
            gap.Choose<FixedGapPosition>("GapPosition", choice => choice.Value = 10);
        });
        Assert.Equal(44101, noise.Length);
        Assert.Equal(21962 + 441, Array.IndexOf(noise, 0));
        Assert.Equal(176, noise.Count(sample => sample == 0));

        var refusal = Assert.Throws<ParameterizedCompositionException>(() =>
            Hear<GapDetectionStimulus>(gap => gap.Choose<FixedGapPosition>("GapPosition", choice => choice.Value = 499)));
        Assert.StartsWith("The gap lies outside the sound", refusal.Message);
    }

    /// <summary>Both ears hear the same click, one of them ten frames later; or one hears it after the end of the other's.</summary>
    [Theory]
    [InlineData(typeof(FixedSingleToneCarrierComposition))]
    [InlineData(typeof(FixedHarmonicComplexCarrierComposition))]
    [InlineData(typeof(WhiteNoiseCarrierComposition))]
    public void Clicks_come_one_after_the_other(Type carrier)
    {
        var dichotic = Hear<SingleClickStimulus>(click =>
        {
            click.Choose<FixedInterAuralDelay>("InterAuralDelay", delay => delay.Value = 10 / 44.1);
            SetCarrier(click);
        });
        AssertDelay(dichotic, 10);

        var sequential = Hear<SequentialClicksStimulus>(clicks =>
        {
            clicks.Choose<FixedClickDuration>("ClickDuration", duration => duration.Value = 100 / 44.1);
            clicks.Choose<FixedInterClickDelay>("InterClickDelay", delay => delay.Value = 30 / 44.1);
            clicks.Choose<FixedDoubleClickPresentation>(
                "PresentationOptions", ears => (ears.LeadingChannel, ears.FollowingChannel) = (AudioChannel.Right, FollowingChannelBehavior.Opposite));
            SetCarrier(clicks);
        });
        AssertDelay([.. sequential.Chunk(2).SelectMany(frame => frame.Reverse())], 130);

        void SetCarrier(StimulusBase stimulus) => PropertyGroupExtensions.Build(carrier, stimulus, stimulus.GetType().GetProperty("CarrierComposition")!)
            .BuildPartialPropertyGroup();

        static void AssertDelay(float[] stereo, int frames)
        {
            var (left, right) = (stereo.At(AudioChannel.Left), stereo.At(AudioChannel.Right));
            Assert.True(left.Max(Math.Abs) > 0.3);
            Assert.All(right[..frames], sample => Assert.Equal(0, sample));
            for (var i = frames; i < right.Length; i++) Assert.Equal(left[i - frames], right[i], 1e-4);
        }
    }

    /// <summary>The bell of a click of 4 ms, made visible by a carrier that hardly moves.</summary>
    [Fact]
    public void A_click_is_a_Gaussian_that_ends_at_0()
    {
        var click = Hear<SingleClickStimulus>(click => click.Choose<FixedSingleToneCarrierComposition>(
            "CarrierComposition", carrier => carrier.Choose<SquareWaveform>("Waveform", wave => wave.SecondAmplitude = 1)));
        var peak = 88 + 0.4;
        for (var i = 0; i < click.Length; i++)
        {
            var bell = (Math.Exp(-18 * Math.Pow((i / 2 - peak) / 176.4, 2)) - Math.Exp(-4.5)) / (1 - Math.Exp(-4.5));
            Assert.Equal(Math.Max(0, bell), click[i], 1e-3);
        }
    }

    [Fact]
    public void Imported_sounds_come_from_their_folder_only()
    {
        var folder = Directory.CreateDirectory(Path.Combine(Quarl.Host.Folders.Data, "Modules", "Custom", "Barks")).FullName;
        WaveEncoding.SaveFile(Path.Combine(folder, "low.wav"), 1, 44100, [.. Enumerable.Repeat(0.5f, 100)]);
        WaveEncoding.SaveFile(Path.Combine(folder, "..", "..", "secret.wav"), 1, 44100, new float[100]);

        Assert.All(Import("Barks/low.wav"), sample => Assert.Equal(0.0078125f, sample, 1e-6f));
        Assert.Contains("Unable to load WAV file", Assert.Throws<ParameterizedCompositionException>(() => Import("high.wav")).Message);
        Assert.Contains("only from", Assert.Throws<ParameterizedCompositionException>(() => Import("../secret.wav")).Message);

    }

    /// <summary>Nobody knows before which files a script will name. So the advice must be right, whatever they are called.</summary>
    [Theory]
    [InlineData("Mono dog.wav", 2, "with one channel")]
    [InlineData("Mono cat.wav", 0, "Is the file there")]
    public void An_imported_sound_that_cant_be_played_says_what_to_do(string file, int channels, string advice)
    {
        var folder = Directory.CreateDirectory(Path.Combine(Quarl.Host.Folders.Data, "Modules", "Custom")).FullName;
        if (channels > 0) WaveEncoding.SaveFile(Path.Combine(folder, file), channels, 44100, new float[100]);

        var fault = Complete<FixedImportScheme>(scheme => scheme.Value = file).FindFault()!;
        Assert.Contains(file, fault.Message);
        Assert.False(fault.LetsRun);
        Assert.Contains(advice, SoundAdvice.AddTo(Assert.Throws<ParameterizedCompositionException>(() => Import(file)).Message));
    }

    [Theory]
    [InlineData("gone.wav", "there.wav", true, false)]
    [InlineData("../secret.wav", "there.wav", true, false)]
    [InlineData("there.wav", "gone.wav", true, true)]
    [InlineData("gone.wav", "there.wav", false, true)]
    public void No_battery_begins_without_the_recording_of_a_target(string target, string standard, bool isHeardInTargets, bool letsRun)
    {
        var folder = Directory.CreateDirectory(Path.Combine(Quarl.Host.Folders.Data, "Modules", "Custom")).FullName;
        foreach (var file in new[] { "there.wav", "../secret.wav" }) WaveEncoding.SaveFile(Path.Combine(folder, file), 1, 44100, new float[100]);
        var sound = Complete<CustomImportStimulus>(sound => sound.ApplyToTargetInterval = isHeardInTargets);
        var scheme = sound.Choose<FixedImportScheme>("ImportScheme", scheme => scheme.Value = target);
        scheme.Choose<SplitStandardBehavior<string>>("StandardBehavior", other => other.StandardValue = standard);
        Assert.Equal(letsRun, scheme.FindFault()?.LetsRun);
    }

    private static float[] Import(string file) => Hear<CustomImportStimulus>(sound =>
        sound.Choose<FixedImportScheme>("ImportScheme", scheme => scheme.Value = file));

    [Fact]
    public void A_script_chooses_the_files_of_each_trial()
    {
        var scheme = Complete<ScriptedImportScheme>();
        Assert.Equal(ScriptedImportScheme.DefaultScript, scheme.Script);
        scheme.Script = """
            int trial = 0;
            void Initialize() { trial = 10; }
            void NextTrial() { trial++; }
            string GetFilepath(bool target) { return (target ? "Bark" : "Meow") + trial + ".wav"; }
            """;
        scheme.Initialize(new GlobalRuntimeContext());

        foreach (var phase in new[] { GenerationPhase.Task, GenerationPhase.Trial, GenerationPhase.Interval, GenerationPhase.Trial })
        {
            scheme.InitiatePhase(phase);
        }

        Assert.Equal(("Bark12.wav", "Meow12.wav"), (scheme.GetFilepath(true), scheme.GetFilepath(false)));
    }

    private static void Last(GlideStimulus glide, FrequencyDirection direction, bool linear)
    {
        glide.Choose<FixedStimulusDuration>("StimulusDuration", choice => choice.Value = 100);
        glide.Choose<FixedFrequencyDirection>("GlideDirection", choice => choice.Value = direction);
        glide.Choose<ProportionalFrequencyChange>("FrequencyChange", change =>
            change.Choose<FixedFrequencyChangeFactor>("FrequencyChangeFactor", factor => factor.Value = 0.5));
        if (linear) glide.Choose<LinearGlide>("GlideFunction");
    }

    /// <summary>The samples of a stimulus, at the level at which it is made.</summary>
    private static float[] Hear<T>(Action<T> change, bool target = true) where T : StimulusBase, new()
    {
        var stimulus = Complete<T>();
        foreach (var group in stimulus.GetAll<IRandomizer>()) group.Seed(1);
        change(stimulus);
        stimulus.BuildPartialPropertyGroup();
        foreach (var group in stimulus.GetAll<WhiteNoiseCarrierComposition>()) group.Seed(2);
        return stimulus.ConstructSound().BuildStream(target, 0)!.Cache().Samples;
    }
}
