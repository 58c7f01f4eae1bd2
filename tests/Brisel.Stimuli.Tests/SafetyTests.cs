/*
 * Checks that no sound gets louder than the safety limit, and that sounds within it are not
 * refused. Most tests build an assessment, render one target interval with ReportOf and look at
 * the report, which is empty when the sound may be played. Levels come from Level in dB SPL or
 * from HearingLevel in dB HL, and AddSound provides the kinds of sound. Tests of hearing levels
 * often call Calibrate first, which stores a calibration in static state, while others lift the
 * limit through PlayerData. The last group is about stimuli that lack a level or have nothing to
 * hear.
 */
using Brisel.Material;
using Brisel.Stimuli;
using Brisel.Stimuli.Synthesized;
using Brisel.Stimuli.Transforms;
using Brisel.Stimuli.Transforms.Audiometry;
using Quarl.Audio;
using Quarl.Audio.Audiometry;
using Quarl.Data;
using Quarl.Host;
using Quarl.IO;
using Quarl.Parameters;
using Quarl.Scripting;
using static Brisel.Tests.Assessments;

namespace Brisel.Tests;

public class SafetyTests : HostedTests
{
    /// <summary>What headphones give at the RMS of a calibration, in dB SPL.</summary>
    private const double FlatLevel = 100;

    /// <summary>Single sounds as loud as they may be requested, whatever they are like.</summary>
    [Theory]
    [InlineData("a tone", 25)]
    [InlineData("pulses", 250)]
    [InlineData("long pulses", 1200)]
    [InlineData("a narrow band of noise", 50)]
    [InlineData("noise", 300)]
    public void The_highest_level_can_be_played(string sound, double duration)
    {
        // Noise is different at each rendering, so a single success would prove little.
        for (var attempt = 0; attempt < 5; attempt++)
        {
            Assert.Equal("", ReportOf(New(stimuli => AddSound(stimuli, sound, duration, Level(90)))));
        }
    }

    [Theory]
    [InlineData("a tone", 25)]
    [InlineData("pulses", 250)]
    [InlineData("noise", 300)]
    public void A_mix_that_is_louder_than_any_sound_may_be_is_refused(string sound, double duration)
    {
        // Equal tones add up to 6 dB more, noises to 3.
        Assert.Equal("", ReportOf(New(Twice(83))));
        // At 83 dB equal tones reach about 89 dB and pass. At 88 dB they reach about 94, and
        // noises about 91, so both are refused. The pattern leaves room for either.
        Assert.Matches(@"^The sound would reach 9\d\.\d dB at the left ear. The safety limit is 90 dB.$", ReportOf(New(Twice(88))));

        Action<StimulusCollection> Twice(double level) => stimuli =>
        {
            // Each sound has its own regulator, which knows nothing of the other one. The excess
            // exists only in the sum.
            AddSound(stimuli, sound, duration, Level(level));
            AddSound(stimuli, sound, duration, Level(level));
        };
    }

    /// <summary>The less of the time a tone sounds, the louder it is then: a level is that of the whole sound.</summary>
    [Theory]
    [InlineData(100, 0.5, true)]
    [InlineData(600, 0.5, true)]
    [InlineData(100, 0.1, true)]
    [InlineData(150, 0.1, false)]
    [InlineData(600, 0.4, false)]
    [InlineData(100, 0.05, false)]
    public void No_half_second_has_more_than_93_dB(double pulse, double dutyCycle, bool safe)
    {
        var report = ReportOf(New(stimuli =>
        {
            var pulses = stimuli.AddTone(1000, pulse, Level(90));
            pulses.Choose<FixedCycleCount>("CycleCount");
            pulses.Choose<FixedDutyCycle>("DutyCycle", cycle => cycle.Value = dutyCycle);
        }));
        // Pulses of 100 ms at a duty cycle of 0.1 have to be 10 dB louder than the whole, so 100
        // dB. They fill a fifth of the loudest half second, which takes off 7 dB and gives 93,
        // just allowed. At 150 ms it is 94.8 dB. Pulses of 600 ms fill the half second, so only
        // the duty cycle counts: 93 dB at 0.5, but 94 at 0.4.
        Assert.Equal(safe, report == "");
    }

    /// <summary>The regulator counts on a pause of the same length, which is then cut off.</summary>
    [Theory]
    [InlineData(10_000, 90, "93.0")]
    [InlineData(10_000, 87, "")]
    [InlineData(1000, 90, "93.0")]
    public void A_steady_tone_has_the_level_that_is_heard_and_not_the_one_it_had_with_a_pause(double duration, double level, string reached)
    {
        var padder = Complete<PadderTransform>(pause =>
        {
            pause.Choose<PadByStrategy>("PaddingStrategy", strategy =>
            {
                strategy.Choose<DisabledPaddingDuration>("LeadingPaddingDuration");
                strategy.Choose<FixedPaddingDuration>("TrailingPaddingDuration", time => time.Value = duration);
            });
            // The level is to be calculated anew with the pause included. The pause doubles the
            // length and halves the power, so the regulator makes the tone 3 dB louder than
            // requested.
            pause.RMSBehavior = TransformRMSBehavior.Recalculate;
        });
        // The order matters: pad, regulate, then cut the pause off again. From 90 dB the tone
        // alone reaches 93.0, and from 87 dB it reaches 90.0, which is accepted.
        var report = ReportOf(New(stimuli => stimuli.AddTone(1000, duration, padder, Level(level), Cut(duration))));
        Assert.Equal(reached == "" ? "" : $"The sound would reach {reached} dB at the left ear. The safety limit is 90 dB.", report);
    }

    /// <summary>The regulator takes them for sounds that add up to 3 dB less.</summary>
    [Theory]
    [InlineData(86.9, "")]
    [InlineData(88, "The sound would reach 91.0 dB at the left ear. The safety limit is 90 dB.")]
    public void Equal_tones_under_one_regulator_count_as_what_they_are(double level, string report) =>
        Assert.Equal(report, ReportOf(New(stimuli =>
        {
            stimuli.AddTone(1000, 1000);
            stimuli.AddTone(1000, 1000);
            // This regulator belongs to the collection and works on the sum, as the tones have
            // none of their own. Equal tones in step add up to 6 dB, not 3, so the result is 3 dB
            // above the request: 89.9 for 86.9, and 91.0 for 88.
            stimuli.TransformCollection.Transforms.Add(Level(level));
        })));

    [Fact]
    public void Speech_can_be_played_at_the_highest_level()
    {
        // The hearing levels below need a calibration for broadband sounds.
        Calibrate(125, 250, 500, 1000, 2000, 4000, 8000, 12500);
        Host.Await(Recordings.WriteEnglishDichoticSentences(Folders.Data, null, default));
        Host.Await(Recordings.WriteSpanishDichoticSentences(Folders.Data, null, default));
        Host.Await(Recordings.WriteEnglishDigits(Folders.Data, null, default));
        Host.Await(Recordings.WriteLettersAndNumbers(Folders.Data, null, default));
        var recordings = Directory.GetFiles(Folders.Data, "*.wav", SearchOption.AllDirectories);
        // The counts follow the order of the four writers above. They make sure that the check
        // below isn't passed by an empty folder.
        Assert.Equal(6 + 6 + 9 + 70, recordings.Length);
        Assert.All(recordings, path =>
        {
            var recording = Brisel.Stimuli.Recording.Load(path)!;
            // Called only to see that it doesn't throw. The same recording is then regulated to 90
            // dB HL.
            FinishedSound.AtLevel(recording, 90);
            // A broadband sound has no single frequency, so NaN is passed for it.
            var heard = recording.AudiometricRegulate(90, AudiometricCalibration.CalibrationSet.Broadband, double.NaN);
            FinishedSound.Check(heard.Cache(), [heard]);
        });
    }

    [Fact]
    public void Sounds_for_different_ears_or_one_after_the_other_dont_add_up()
    {
        // Stands after the level in the list of transforms, so the pause doesn't count towards the
        // level. It moves the third sound behind the 300 ms of the first, which plays at the same
        // ear.
        var halfASecond = Complete<PadderTransform>(padder => padder.Choose<PadByStrategy>("PaddingStrategy"));
        Assert.Equal("", ReportOf(New(stimuli =>
        {
            AddSound(stimuli, "a tone", 300, Level(90), Mask<LeftLeadingEar>());
            AddSound(stimuli, "a tone", 300, Level(90), Mask<RightLeadingEar>());
            AddSound(stimuli, "a tone", 300, Level(90), halfASecond, Mask<LeftLeadingEar>());
        })));
        // Here both tones meet at one ear and add up to about 96 dB.
        Assert.Contains("at the right ear", ReportOf(New(stimuli =>
        {
            AddSound(stimuli, "a tone", 300, Level(90), Mask<RightLeadingEar>());
            AddSound(stimuli, "a tone", 300, Level(90), Mask<RightLeadingEar>());
        })));

        // Lets a sound through to one ear only, chosen by the type argument.
        static ChannelMaskTransform Mask<TEar>() where TEar : IPropertyGroup =>
            Complete<ChannelMaskTransform>(mask => mask.Choose<TEar>("PassEar"));
    }

    [Fact]
    public void The_limit_of_a_hearing_level_is_that_of_its_calibration()
    {
        // Without a calibration, 90 dB HL is a softer sound than 90 dB SPL.
        Assert.Equal("", ReportOf(New(stimuli => AddSound(stimuli, "pulses", 250, HearingLevel(90)))));
        // A tenth of a decibel above the limit is already refused, and the message names the limit
        // in dB HL.
        Assert.Contains("safety limit of 90dB HL", ReportOf(New(stimuli => AddSound(stimuli, "pulses", 250, HearingLevel(90.1)))));
        // Each tone is within the limit by itself, but two equal ones add 6 dB to the 89.
        Assert.Contains("would reach 95", ReportOf(New(stimuli =>
        {
            AddSound(stimuli, "a tone", 250, HearingLevel(89));
            AddSound(stimuli, "a tone", 250, HearingLevel(89));
        })));
        // Each kind of level counts as what it is, also together.
        Assert.Equal("", ReportOf(New(stimuli =>
        {
            AddSound(stimuli, "a tone", 250, HearingLevel(80));
            AddSound(stimuli, "noise", 250, Level(80));
        })));
    }

    [Fact]
    public void An_ear_without_a_calibration_hears_only_what_needs_none()
    {
        // The profile has a reference threshold for 1000 Hz alone.
        AudiometricCalibration.InitiateCalibration(new TransducerProfile("DD450", new RETSPLEntry(1000, 5.5)));
        foreach (var ear in (AudioChannel[])[AudioChannel.Left, AudioChannel.Right])
        {
            AudiometricCalibration.PushOscillatorCalibrationValue(60, 500, ear, 40);
            AudiometricCalibration.PushCalibrationValue(60, AudiometricCalibration.CalibrationSet.PureTone, 500, ear, 0.001);
            AudiometricCalibration.PushCalibrationValue(60, AudiometricCalibration.CalibrationSet.Narrowband, 500, ear, 0.001);
            AudiometricCalibration.PushCalibrationValue(60, AudiometricCalibration.CalibrationSet.Broadband, 500, ear, 0.001);
        }

        // Only the left ear gets a value at 1000 Hz. Both have one at 500 Hz, so the calibration
        // can still be completed without a complaint.
        AudiometricCalibration.PushCalibrationValue(60, AudiometricCalibration.CalibrationSet.PureTone, 1000, AudioChannel.Left, 0.001);
        Assert.Empty(AudiometricCalibration.FinalizeCalibrationResults());

        // The tone goes to both ears, and the right one has no value for its frequency.
        Assert.Contains("no level for the right ear", ReportOf(New(stimuli => stimuli.AddTone(1000, 300, HearingLevel(50)))));
        Assert.Equal("", ReportOf(New(stimuli =>
        {
            // With the mask ahead of the regulator the right ear gets nothing of this tone and
            // needs no value. The second tone plays at both ears, but its level in dB SPL doesn't
            // rest on the audiometric calibration.
            stimuli.AddTone(1000, 300, Complete<ChannelMaskTransform>(), HearingLevel(50));
            stimuli.AddTone(1000, 300, Level(50));
        })));
    }

    /// <summary>
    /// 90 dB HL of 125 Hz are as much as 115 dB HL of 1000 Hz. Whatever a regulator is told about a sound, and however little the
    /// calibration knows, ears get 90 dB HL at most, and as much where all is true.
    /// </summary>
    [Theory]
    [InlineData(125.0, 250.0, 500.0, 1000.0, 2000.0, 4000.0, 8000.0, 12500.0)]
    [InlineData(125.0)]
    [InlineData(12500.0)]
    [InlineData(125.0, 8000.0)]
    public void The_limit_judges_what_is_heard_and_not_what_it_was_called(params double[] measured)
    {
        var headphones = Calibrate(measured);
        double[] frequencies = [125, 1000, 3000, 12500];
        // Pairs each of the 4 true frequencies with 5 claims, which makes 20 cases. NaN stands for
        // a sound that is called broadband.
        var claims = from frequency in frequencies from called in frequencies.Append(double.NaN) select (frequency, called);
        foreach (var (frequency, called) in claims)
        {
            var regulator = HearingLevel(90);
            if (double.IsNaN(called)) regulator.Choose<BroadbandCalibrationSource>("CalibrationSource");
            else regulator.CalibrationSource.Choose<FixedFrequency>("Frequency", choice => choice.Value = called);
            var assessment = New(stimuli => stimuli.AddTone(frequency, 500, regulator));
            if (ReportOf(assessment) is { Length: > 0 } report)
            {
                Assert.Contains("The safety limit is 90 dB", report);
                // A refusal is acceptable only where the claim was wrong. A tone called by its
                // right frequency has to be played.
                Assert.NotEqual(frequency, called);
                continue;
            }

            var power = assessment.Play().At(AudioChannel.Left).Average(sample => (double)sample * sample);
            // Calculates the hearing level from the samples without the code under test: the power
            // relative to the RMS of the calibration gives dB SPL, and the threshold of the
            // headphones at the true frequency is taken off.
            var heard = FlatLevel + 10 * Math.Log10(power) - 20 * Math.Log10(Calibration.TargetRms) - headphones.GetRETSPL(frequency);
            // A true claim has to reach the requested 90 dB. A false one may come out much softer,
            // but not louder than 91.
            Assert.InRange(heard, frequency == called ? 89.9 : -20, 91);
        }
    }

    [Fact]
    public void A_noise_can_be_as_loud_as_its_calibration_says()
    {
        Calibrate(125, 250, 500, 1000, 2000, 4000, 8000, 12500);
        Assert.Equal("", ReportOf(New(stimuli => AddSound(stimuli, "noise", 300, Heard<BroadbandCalibrationSource>()))));
        Assert.Equal("", ReportOf(New(stimuli => AddSound(stimuli, "a narrow band of noise", 300, Heard<NarrowbandCalibrationSource>()))));

        // Requests the full 90 dB HL, based on the kind of calibration that the type argument
        // names.
        static AudiometricLevelRegulatorTransform Heard<TSource>() where TSource : ICalibrationSource
        {
            var regulator = HearingLevel(90);
            regulator.Choose<TSource>("CalibrationSource");
            return regulator;
        }
    }

    /// <summary>
    /// At 44100 samples per second a tone of 22050 Hz has two samples per period, both at a zero
    /// crossing. What remains are rounding errors, and an enormous gain would be needed to bring
    /// them to 50 dB.
    /// </summary>
    [Fact]
    public void Rounding_errors_arent_made_loud() =>
        // Every sample of this tone lies where it passes zero.
        Assert.StartsWith("Unable to bring a sound", ReportOf(New(stimuli => stimuli.AddTone(22050, 300, Level(50)))));

    [Fact]
    public void An_operator_can_lift_the_limit()
    {
        // The steps build on each other. Without the limit 100 dB pass, but at 117 dB the samples
        // exceed their range, which is reported until clipping is ignored too.
        PlayerData.GlobalData.SetBool("SafetyLimit", false);
        Assert.Equal("", ReportOf(New(stimuli => AddSound(stimuli, "pulses", 250, Level(100)))));
        Assert.StartsWith("Clipping detected", ReportOf(New(stimuli => AddSound(stimuli, "pulses", 250, Level(117)))));
        PlayerData.GlobalData.SetInt("ClippingResponse", (int)ClippingResponse.Ignore);
        Assert.Equal("", ReportOf(New(stimuli => AddSound(stimuli, "pulses", 250, Level(117)))));
        // Two refusals remain although limit and clipping are both lifted: a level beyond what the
        // headphones reach, and a level that isn't a number.
        Assert.Contains("the headphones reach", ReportOf(New(stimuli => AddSound(stimuli, "pulses", 250, Level(130)))));
        Assert.Contains("no known level", ReportOf(New(stimuli => AddSound(stimuli, "pulses", 250, Level(double.NaN)))));
    }

    /// <summary>Where a regulator applies, and what is left to be regulated.</summary>
    [Theory]
    [InlineData(true, true, false, false)]
    [InlineData(false, true, true, false)]
    [InlineData(true, false, false, true)]
    [InlineData(false, false, true, true)]
    public void Where_no_level_is_set_a_level_is_added(bool setsTarget, bool setsStandard, bool addsTarget, bool addsStandard)
    {
        // 70 dB differs from the 50 dB that are added where a level is missing, so the measured
        // level tells which regulator was at work.
        var regulator = Level(70);
        (regulator.ApplyToTargetInterval, regulator.ApplyToStandardInterval) = (setsTarget, setsStandard);
        var assessment = New(stimuli => AddSound(stimuli, "a tone", 300, regulator));
        // Counts as regulated only if both kinds of interval have a level.
        Assert.Equal(setsTarget && setsStandard, assessment.HasLevelRegulation());
        if (addsTarget) Assert.Contains("safety limit", ReportOf(assessment));

        // Returns a changed assessment that has a level in both kinds of interval. The last
        // assertion shows that the one it was called on gets no transform.
        var regulated = assessment.WithLevelRegulation(new());

        Assert.Equal(addsTarget ? 50 : 70, regulated.Play(target: true).LevelAt(AudioChannel.Left), 0.1);
        Assert.Equal(addsStandard ? 50 : 70, regulated.Play(target: false).LevelAt(AudioChannel.Left), 0.1);
        Assert.Empty(assessment.StimulusCollection.TransformCollection.Transforms);
    }

    [Fact]
    public void A_variable_that_switches_a_regulator_off_leaves_no_sound_without_a_level()
    {
        // With the limit lifted, the refusal at the end can come only from the unknown level.
        PlayerData.GlobalData.SetBool("SafetyLimit", false);
        var regulator = Level(70);
        // The flag now follows a variable, so whether there is a level depends on the values
        // passed in.
        regulator.ApplyToTargetIntervalKey = "regulated";
        var assessment = New(stimuli => AddSound(stimuli, "a tone", 300, regulator));
        var variables = new GlobalRuntimeContext();
        variables.AddOrSetValue("regulated", typeof(bool), true);
        // While the variable is true nothing has to be added, and the same object comes back.
        Assert.Same(assessment, assessment.WithLevelRegulation(variables));

        variables.AddOrSetValue("regulated", typeof(bool), false);
        Assert.Equal(50, assessment.WithLevelRegulation(variables).Play().LevelAt(AudioChannel.Left), 0.1);
        // Applies the false value to the assessment itself, which has no added regulator. The tone
        // is then unregulated and has to be refused.
        assessment.InitializeParameters(variables);
        Assert.StartsWith("The sound has no known level.", ReportOf(assessment));
    }

    [Fact]
    public void Nobody_is_asked_about_what_cant_be_heard()
    {
        Assert.Equal("This assessment has no stimulus that is ever heard.", ReportOf(New()));
        // 30000 Hz lies above half the sample rate and can't be represented. The report names the
        // second tone, which shows that an audible neighbour doesn't hide a silent stimulus.
        Assert.StartsWith("There is nothing to hear in the stimulus \"Tone 1\".", ReportOf(New(stimuli =>
        {
            stimuli.AddTone(1000, 300, Level(50));
            stimuli.AddTone(30000, 300, Level(50));
        })));
    }

    [Fact]
    public void A_target_without_a_sound_is_an_error()
    {
        // Half a second of zeros: the file exists and has a length, but there is nothing to bring
        // to a level.
        WaveEncoding.SaveFile(Path.Combine(DataManagement.PathForDataSubDirectory("Modules", "Custom"), "silence.wav"), 1, 44100, new float[22050]);
        Assert.StartsWith("There is nothing to hear", ReportOf(New(stimuli => stimuli.Add<CustomImportStimulus>(
            "Recording", recording => recording.Choose<FixedImportScheme>("ImportScheme", file => file.Value = "silence.wav"), Level(60)))));
        // Nothing else tells the length of this noise.
        Assert.StartsWith("There is nothing to hear", ReportOf(New(stimuli =>
            stimuli.Add<WhiteNoiseStimulus>("Noise", null, Complete<DeferredTruncatorTransform>(), Level(60)))));
        // A catch trial is silent.
        var renderer = New(stimuli => stimuli.AddTone(1000, 300, Level(60)).ApplyToStandardInterval = false).StimulusCollection.ConstructSound(1);
        // The only tone is switched off for standards, so this interval is silent on purpose. It
        // has to be ready and without a report.
        renderer.BuildSet(false);
        Assert.True(renderer.AllSoundsReady);
        Assert.Equal("", renderer.ErrorReport);
    }

    [Fact]
    public void A_sound_that_isnt_heard_needs_no_level()
    {
        // Without a stimulus there is none that lacks a level.
        Assert.True(New().HasLevelRegulation());
        Assert.True(New(stimuli =>
        {
            AddSound(stimuli, "a tone", 300, Level(60));
            // The noise has no regulator, but it applies to neither kind of interval and so
            // doesn't count.
            var silent = stimuli.Add<WhiteNoiseStimulus>("Silent", null);
            (silent.ApplyToTargetInterval, silent.ApplyToStandardInterval) = (false, false);
        }).HasLevelRegulation());
    }

    /// <summary>Selects a calibration of a few frequencies, for headphones that give the same sound pressure at all.</summary>
    private static TransducerProfile Calibrate(params double[] frequencies)
    {
        // The profiles have to be loaded before one can be looked up.
        RETSPLManager.DeserializeAll();
        var headphones = RETSPLManager.GetRETSPL("DD450")!;
        AudiometricCalibration.InitiateCalibration(headphones);
        foreach (var ear in (AudioChannel[])[AudioChannel.Left, AudioChannel.Right])
        {
            // One broadband value per ear is pushed whatever frequencies are given. Pure tones and
            // narrow bands get one for each of them.
            Push(AudiometricCalibration.CalibrationSet.Broadband, 2000);
            foreach (var frequency in frequencies)
            {
                AudiometricCalibration.PushOscillatorCalibrationValue(60, frequency, ear, 40);
                Push(AudiometricCalibration.CalibrationSet.PureTone, frequency);
                Push(AudiometricCalibration.CalibrationSet.Narrowband, frequency);
            }

            // Works out the RMS at which such headphones give 60 dB HL. They give 100 dB SPL at
            // the target RMS, so if 60 dB HL took 80 dB SPL, the value would be a tenth of the
            // target RMS.
            void Push(AudiometricCalibration.CalibrationSet set, double frequency) => AudiometricCalibration.PushCalibrationValue(
                60, set, frequency, ear, Calibration.TargetRms * Math.Pow(10, (headphones.GetSPL(frequency, 60) - FlatLevel) / 20));
        }

        // An empty result means that the calibration has been accepted for both ears.
        Assert.Empty(AudiometricCalibration.FinalizeCalibrationResults());
        return headphones;
    }

    /// <summary>
    /// Renders one target interval and returns what is wrong with it, or an empty string. The sound
    /// is ready in either case, so a failed build arrives here as text and not as an exception.
    /// </summary>
    private static string ReportOf(AssessmentInfo assessment)
    {
        var renderer = assessment.StimulusCollection.ConstructSound(1);
        renderer.BuildSet(true);
        Assert.True(renderer.AllSoundsReady);
        return renderer.ErrorReport;
    }

    private static AudiometricLevelRegulatorTransform HearingLevel(double level) => Complete<AudiometricLevelRegulatorTransform>(
        regulator => regulator.Choose<FixedAudiometricStimulusLevel>("StimulusLevel", fixedLevel => fixedLevel.Value = level));

    private static void AddSound(StimulusCollection stimuli, string sound, double duration, params TransformBase[] transforms)
    {
        switch (sound)
        {
            case "noise":
                // The noise is endless, so it is cut before the given transforms. A regulator then
                // works on the length that is heard.
                stimuli.Add<WhiteNoiseStimulus>(sound, null, [Cut(duration), .. transforms]);
                break;
            case "a narrow band of noise":
                stimuli.Add<NyquistPackedTonesStimulus>(sound, noise =>
                {
                    // This sound gets its length from a parameter of its own and needs no cut.
                    noise.AmplitudeDistribution = AmplitudeDistribution.Rayleigh;
                    noise.Choose<FixedExponentialBandwidth>("Bandwidth", bandwidth => bandwidth.Value = 0.2);
                    noise.Choose<FixedStimulusDuration>("StimulusDuration", length => length.Value = duration);
                }, transforms);
                break;
            case "a tone":
                stimuli.AddTone(1000, duration, transforms);
                break;
            default:
                // Any other name, such as "pulses" or "long pulses", gives a train of tones. The
                // duration is then that of one pulse and not of the whole sound.
                stimuli.AddTone(1000, duration, transforms).Choose<FixedCycleCount>("CycleCount");
                break;
        }
    }
}
