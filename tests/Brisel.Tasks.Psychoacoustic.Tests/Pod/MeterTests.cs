/*
 * Has the calibration panel measure the headphones with a simulated sound level meter, which
 * listens to what the host plays, and checks the levels that come out, also when things go wrong
 * on the way. The constructor opens the panel; Connect then leads a procedure to the left
 * earphone, and GoOnWithRight to the right one. The meter doesn't follow the pages by itself: a
 * test has to move its Ear as an operator would move the coupler. Calibrations are kept by the
 * statically imported AudiometricCalibration and in the data folder, so a second host with that
 * folder, followed by Initialize, plays a restart of the program.
 */
using Brisel.Laboratory;
using Brisel.Shell;
using Brisel.Stimuli.CustomCalibration;
using Brisel.Stimuli.Synthesized;
using Brisel.Testing;
using Brisel.Tests;
using Quarl.Audio;
using Quarl.Audio.Audiometry;
using Quarl.Data;
using Quarl.Host;
using static Quarl.Audio.Audiometry.AudiometricCalibration;

namespace Brisel.Tasks.Psychoacoustic.Tests;

/// <summary>An operator has the headphones measured, and then somebody is tested with them.</summary>
public sealed class MeterTests : IDisposable
{
    /// <summary>
    /// Two kinds of task, because the tones of the box and those of the computer are both tried
    /// after a calibration.
    /// </summary>
    private readonly TaskHost task = new TaskHost(2048, 1280)
        .Register(HearingTask.Of<YesNoTask, YesNoPanel>()).Register(StageKind.Of<PodYesNoStageInfo, YesNoPanel>());

    private readonly HeadlessHost host;
    private readonly CouplerMeter meter;
    /// <summary>
    /// Set by Open, and replaced whenever a test opens the panel again with other frequencies.
    /// </summary>
    private PodCalibrationPanel panel = null!;

    public MeterTests()
    {
        host = task.Host;
        LaboratoryScreens.Register(host.Scenes);
        (host.SoundMemory, host.FrameSeconds) = (60, 0.05);
        // Has to exist before Open, which gives its port to the panel.
        meter = new(host);
        RETSPLManager.DeserializeAll();
        Initialize();
        Open(1000, 8000);
    }

    /// <summary>
    /// The program goes before the meter, so that it can't ask a server that is already closed.
    /// </summary>
    public void Dispose()
    {
        task.Dispose();
        meter.Dispose();
    }

    [Fact]
    public void Both_ears_are_calibrated_in_a_noisy_room_and_then_hear_the_levels_in_the_log()
    {
        Connect("Calibrate");
        host.Press("Continue");
        host.Run(70);
        // For 30 s the room is 30 dB louder in each band, in the middle of the measurements. The
        // levels checked at the end must show nothing of it.
        meter.Noise = 45;
        host.Run(30);
        meter.Noise = 15;
        host.Run(100);
        // The next six requests for a reading fail, and the calibration has to get over them.
        // Twenty in What_was_measured_outlasts_an_error_and_a_look_at_another_page are too many.
        meter.Failures = 6;
        GoOnWithRight();
        host.RunUntil(() => host.Shows("Calibration completed successfully."), limit: 20000);
        host.Run(0.5);
        host.Press("OK");
        host.Run(0.5);

        // The tones of the box, and those of the computer through the box.
        foreach (var frequency in (double[])[1000, 8000])
        {
            // LevelOf is in dB SPL; less this reference threshold it is in dB HL, the unit of the
            // levels in the log. The listener thus hears what the earphones really do, not what
            // the calibration believes.
            var threshold = GetCustomCalibration()!.TransducerProfile.GetRETSPL(frequency);
            foreach (var isAssessment in (bool[])[false, true])
            {
                // Who sits down now hasn't heard the calibration.
                host.SoundMemory = 0.1;
                // With so short a memory, a second is enough to forget the sounds of the
                // calibration before the memory is made long again.
                host.Run(1);
                host.SoundMemory = 60;
                var listener = new Listener(host)
                {
                    Headphones = (CouplerMeter.LevelOf(AudioChannel.Left, frequency) - threshold, CouplerMeter.LevelOf(AudioChannel.Right, frequency) - threshold),
                    Threshold = _ => 33,
                };
                if (isAssessment) task.Begin(YesNoTests.Detection(frequency: frequency));
                else task.Begin(PodTaskTests.New<PodYesNoStageInfo>(yesNo => SetTone(yesNo, frequency)));
                listener.Play(() => !BatteryManager.IsRunning);
                host.Run(0.5);

                var trials = TaskHost.Logs(isAssessment ? "Custom_ToneA" : "PodYesNoTask")[^1];
                // Zip would silently drop what one side has more than the other, so the counts are
                // compared first.
                Assert.Equal(listener.Diary.Count, trials.Count);
                Assert.All(listener.Diary.Zip(trials), pair =>
                {
                    var level = double.Parse($"{pair.Second!["Parameters"]!["Target"]![0]!["Value"]}");
                    // The right earphone is 3 dB louder than the left. Had one ear got the levels
                    // of the other, it would be off by 3 dB, more than either tolerance.
                    Assert.Equal(level, pair.First.Sound!.Left, frequency < 8000 ? 1.0 : 2.0);
                    Assert.Equal(level, pair.First.Sound!.Right, frequency < 8000 ? 1.0 : 2.0);
                });
            }
        }
    }

    /// <summary>The password may have been set, and the device unlocked, before the program was started.</summary>
    [Fact]
    public void Where_there_is_a_password_it_is_asked_for_before_the_program_does_the_work_of_the_box()
    {
        Administrator.LogIn();
        Administrator.SetPassword("secret");
        Administrator.LogOut();
        // With the administrator logged out, "Use the program" leads to the password. A wrong one
        // leads back, so the choice has to be made again before the right one is typed.
        Press("Calibrate", "Continue", "Use the program");
        host.Type("guess");
        Press("Confirm", "Ok", "Use the program");
        host.Type("secret");
        Press("Confirm");
        Assert.True(host.Shows("Connect SLM"));

        void Press(params string[] buttons)
        {
            foreach (var button in buttons)
            {
                host.Press(button);
                host.Run(0.5);
            }
        }
    }

    /// <summary>It begins after the room was found silent, and covers the faint tones whenever they are measured.</summary>
    [Fact]
    public void A_noise_that_lasts_leaves_no_wrong_levels()
    {
        Connect("Calibrate");
        host.Press("Continue");
        host.RunUntil(() => host.Shows("Measuring: oscillator 1000 Hz"));
        // In a band where tone and noise both have 43 dB, the meter shows 46. Taken for the tone,
        // that would make its level wrong by 3 dB.
        meter.Noise = 43;
        host.RunUntil(() => host.Shows("oscillator 8000 Hz"), limit: 20000);
        Assert.True(GetIncompleteCalibration()!.Oscillator!.TryGetLevelCollection(1000, out var levels));
        // RMS in dB less the level in dB HL is the same at all levels of an earphone that works in
        // proportion. Noise counted as sound would bend this line at its faint end.
        double[] line = [.. levels.Points.Where(point => double.IsFinite(point.LeftRMS)).Select(point => RMSToDB(point.LeftRMS) - point.LevelHL)];
        // Faint levels may be missing, but enough of them must be left for the spread to mean
        // something.
        Assert.InRange(line.Length, 8, 15);
        Assert.InRange(line.Max() - line.Min(), 0, 2);
    }

    [Fact]
    public void What_was_measured_outlasts_an_error_and_a_look_at_another_page()
    {
        Connect("Calibrate");
        host.Press("Continue");
        host.Run(200);
        // More failures than the program puts up with, so it gives up and shows the error.
        meter.Failures = 20;
        host.RunUntil(() => host.Shows("Failed to receive measurement from SLM"));
        host.Press("Finish");
        host.Run(0.5);
        // Clears what may be left of the twenty, which would otherwise disturb the second attempt.
        meter.Failures = 0;
        var before = PointsOf(GetIncompleteCalibration()!);
        Assert.InRange(before, 20, 35);

        // The caption goes on after these words, so the button is found by its beginning.
        Connect(host.Texts().Single(text => text.StartsWith("Go on with")));
        host.Press("Continue");
        host.Run(60);
        // Leaving the page in the middle of a measurement must silence the sound: five seconds
        // later, the last second played is all zeros.
        panel.FocusLost();
        host.Run(5);
        Assert.All(host.PlayedWithin(1), sample => Assert.Equal(0, sample));
        panel.FocusAcquired();
        // A minute adds between 5 and 12 points to those from before the error. A calibration
        // begun anew would have fewer than before.
        Assert.InRange(PointsOf(GetIncompleteCalibration()!), before + 5, before + 12);
        host.Run(0.1);
        // To begin anew would give up the unfinished calibration, so the program warns. After
        // "Cancel" it can still be gone on with, but it isn't in force.
        host.Press("Calibrate");
        host.Run(0.5);
        Assert.True(host.Shows("You can't go on with the calibration of"));
        host.Press("Cancel");
        host.Run(0.5);
        Assert.Contains(host.Texts(), text => text.StartsWith("Go on with"));
        Assert.False(HasCalibrationProfile());
    }

    /// <summary>With the levels of two sound devices, everything would be too loud at one of them.</summary>
    [Fact]
    public void A_calibration_measures_one_sound_device_and_is_gone_on_with_only_there()
    {
        Connect("Calibrate");
        host.Press("Continue");
        host.Run(100);
        host.SoundDevice = "Speakers";
        // The missing first letter lets the text match at the beginning of a sentence and within
        // one.
        host.RunUntil(() => host.Shows("onnect \"Headphones\" again"));
        var before = PointsOf(GetIncompleteCalibration()!);
        host.Run(60);
        // A minute with the other device must not add a single point.
        Assert.Equal(before, PointsOf(GetIncompleteCalibration()!));
        host.SoundDevice = "Headphones";
        host.RunUntil(() => PointsOf(GetIncompleteCalibration()!) > before, limit: 100);

        // The computer breaks down.
        using var later = new HeadlessHost(2048, 1280, dataFolder: Folders.Data) { SoundDevice = "Speakers" };
        // The second host shares the data folder, and Initialize reads the calibrations again, so
        // the unfinished one has to come from the disk.
        LaboratoryScreens.Register(later.Scenes);
        Initialize();
        Open(later, 1000);
        var goOn = later.Scenes.GetAll<Button>().Single(button => button.Text.StartsWith("Go on with"));
        Assert.True(later.Shows("onnect \"Headphones\" again"));
        Assert.False(goOn.Interactable);
        // No device at all is refused like a wrong one. The button follows each change within 0.1
        // s, without the page being opened again.
        later.SoundDevice = null;
        later.Run(0.1);
        Assert.False(goOn.Interactable);
        later.SoundDevice = "Headphones";
        later.Run(0.1);
        Assert.True(goOn.Interactable);
        Assert.False(later.Shows("onnect \"Headphones\" again"));
    }

    /// <summary>A mean of five readings, one of them of silence, would be 17 dB too low.</summary>
    [Fact]
    public void A_reading_is_repeated_if_the_headphones_were_gone_meanwhile()
    {
        Connect("Calibrate");
        host.Press("Continue");
        host.Run(12);
        (host.SoundDevice, meter.Ear) = (null, null);
        // The device and the earphone are gone together for one second, so a reading in that time
        // gets nothing but the room.
        host.Run(1);
        (host.SoundDevice, meter.Ear) = ("Headphones", AudioChannel.Left);
        // Getting this far is the check. A level 17 dB off would have brought up the question
        // whether the meter reads right, as in
        // A_meter_that_reads_too_low_is_believed_only_after_a_question.
        host.RunUntil(() => host.Shows("Measuring: oscillator 1000 Hz"));
    }

    /// <summary>Where none has held before, there is nothing to decide.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_operator_decides_about_a_calibration_with_gaps(bool isCalibrated)
    {
        if (isCalibrated) BoxedHeadphones.Calibrate();
        // Null if nothing has been calibrated, which is the case where the new calibration needs
        // no decision.
        var before = GetCustomCalibration();
        Connect("Calibrate");
        host.Press("Continue");
        host.RunUntil(() => host.Shows("oscillator 8000 Hz"), limit: 20000);
        // The earphone is off the coupler only while this one tone is measured, so there is
        // exactly one gap, at the left ear.
        meter.Ear = null;
        host.RunUntil(() => !host.Shows("oscillator 8000 Hz"), limit: 20000);
        meter.Ear = AudioChannel.Left;
        GoOnWithRight();
        // The question comes up where an earlier calibration gives other levels to compare with.
        if (isCalibrated)
        {
            host.RunUntil(() => host.Shows("Does the sound level meter read right?"));
            host.Run(0.5);
            host.Press("Yes");
        }
        host.RunUntil(() => host.Shows("Calibration Incomplete"), limit: 20000);
        host.Run(0.5);
        Assert.Contains(host.Texts(), text => text.StartsWith("These sounds have no level at both ears: oscillator 8000 Hz (left).\n"));
        if (isCalibrated)
        {
            // The old calibration stays in force until the operator has chosen.
            Assert.Same(before, GetCustomCalibration());
            host.Press("This one");
            host.Run(0.5);
        }
        Assert.True(host.Shows("This calibration holds all the same"));
        // One object is both: it holds for tests and can still be completed.
        Assert.Same(GetIncompleteCalibration(), GetCustomCalibration());
        host.Press("OK");
        host.Run(0.5);

        // Whoever goes on with it fills the gap, also another day.
        using var later = new HeadlessHost(dataFolder: Folders.Data);
        // Loads what the first host saved. Both roles must still belong to a single object
        // afterwards.
        Initialize();
        Assert.NotNull(GetIncompleteCalibration());
        Assert.Same(GetIncompleteCalibration(), GetCustomCalibration());
    }

    /// <summary>Other meters end at 16 kHz, or earlier.</summary>
    [Theory]
    [InlineData(20, false)]
    [InlineData(19, true)]
    public void A_meter_measures_all_that_it_has_bands_for(int bands, bool endsEarly)
    {
        // The 20th band is that of 16 kHz. With 19 the last is 12.5 kHz, and 16000 Hz has to be
        // left out with a warning.
        meter.BandCount = bands;
        Open(1000, 16000);
        Connect("Calibrate", endsEarly ? "These frequencies are left out: 16000 Hz." : null);
        host.Press("Continue");
        GoOnWithRight();
        host.RunUntil(() => host.Shows("Calibration completed successfully."), limit: 20000);
        var profile = GetCustomCalibration()!;
        // All three kinds of sound must cover the same frequencies, or one of them would be
        // offered without a level.
        foreach (var collection in (FrequencyCollection[])[profile.Oscillator!, profile.PureTone, profile.Narrowband])
        {
            Assert.Equal(endsEarly ? [1000] : [1000, 16000], collection.Points.Select(point => point.Frequency));
        }
    }

    /// <summary>Otherwise the sound would climb to full scale, for an hour and a half.</summary>
    [Fact]
    public void An_earphone_beside_the_coupler_ends_the_calibration_at_once()
    {
        Connect("Calibrate");
        // Comes after Connect, which puts the left earphone on the coupler.
        meter.Ear = null;
        host.Press("Continue");
        host.RunUntil(() => host.Shows("The sound level meter doesn't hear the left earphone."));
        // Something was played, but no louder than about a tenth of full scale, 20 dB below the
        // most there is.
        Assert.InRange(host.Played.Max(), 0.05f, 0.101f);
        Assert.False(HasCalibrationProfile());
    }

    /// <summary>Each tone would be measured in the band beside its own, and all of them would become far too loud.</summary>
    [Fact]
    public void A_meter_that_mixes_up_its_bands_ends_the_calibration_at_once()
    {
        // Set before Connect, during which the program asks for the bands. The names now start at
        // 250 Hz and the readings still at 200 Hz, so the seventh, of 800 Hz, passes for 1 kHz.
        meter.NamesAreOff = true;
        Connect("Calibrate");
        host.Press("Continue");
        host.RunUntil(() => host.Shows("It mixes up its bands"));
        Assert.Equal(0, PointsOf(GetIncompleteCalibration()!));
    }

    /// <summary>It would make all sounds at this ear 20 dB too loud.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_meter_that_reads_too_low_is_believed_only_after_a_question(bool isCalibrated)
    {
        if (isCalibrated) BoxedHeadphones.Calibrate();
        (meter.Error, meter.Noise) = (-20, 35);
        // A noise of 35 dB read 20 dB too low looks like the usual 15, so the room gives no hint
        // and the level of the earphone has to.
        Connect("Calibrate");
        host.Press("Continue");
        host.RunUntil(() => host.Shows("Does the sound level meter read right?"));
        // The difference is counted from the calibration in force if there is one, and so comes
        // out otherwise than without.
        Assert.Contains(host.Texts(), text => text.Contains("All sounds at the left ear would be") && text.Contains(isCalibrated ? "24 dB louder" : "17 dB louder"));
        host.Run(0.5);
        host.Press("Cancel");
        host.RunUntil(() => host.Shows("Calibration cancelled."));
        // After "Cancel" no level may be left that rests on the doubtful readings.
        Assert.Equal(0, PointsOf(GetIncompleteCalibration()!));
    }

    [Fact]
    public void Sounds_between_two_bands_of_the_meter_get_their_levels_too()
    {
        // None of these is the middle of a band. 11200 Hz lies beside the edge between 10 and 12.5
        // kHz, where one band lets through about half the power, so that its reading alone would
        // be almost 3 dB too low.
        double[] frequencies = [1500, 9000, 11200, 14000];
        Open(frequencies);
        Connect("Calibrate");
        host.Press("Continue");
        host.RunUntil(() => host.Shows("Prepare Right"), limit: 20000);
        var profile = GetIncompleteCalibration()!;
        foreach (var collection in (FrequencyCollection[])[profile.Oscillator!, profile.PureTone, profile.Narrowband])
        {
            foreach (var frequency in frequencies)
            {
                Assert.True(collection.TryGetLevelCollection(frequency, out var levels));
                // What has to be added to an RMS in dB to get dB HL: the earphone gives LevelOf at
                // the target RMS, and the reference threshold is taken off. Twice the RMS is 6 dB
                // more.
                var offset = CouplerMeter.LevelOf(AudioChannel.Left, frequency) - RMSToDB(Calibration.TargetRms) - profile.TransducerProfile.GetRETSPL(frequency);
                // Levels that weren't measured have no finite RMS and are passed over.
                Assert.All(levels.Points.Where(point => double.IsFinite(point.LeftRMS)), point =>
                    Assert.Equal(point.LevelHL, RMSToDB(point.LeftRMS) + offset, frequency < 8000 ? 1.0 : 1.5));
            }
        }
    }

    [Fact]
    public void A_check_finds_headphones_that_have_become_softer()
    {
        BoxedHeadphones.Calibrate();
        // The calibration was made behind the panel's back; getting the focus again makes it take
        // notice.
        panel.FocusAcquired();
        Connect("Validate");
        host.Press("Continue");
        GoOnWithRight();
        host.RunUntil(() => host.Shows("Validation Complete"), limit: 2000);
        var left = GetValidationResults()!.PureTone.Points[0].Levels.Points.Single();
        // Tried at 80 dB HL, the left earphone gives 80 + 94 + 27.09 - 5.5 - 120 = 75.59, some 4.4
        // dB softer than the calibration expects.
        Assert.Equal(80, left.AttemptedLevelHL);
        // What the calibration takes for 120 dB HL at full scale is what the earphone makes of it.
        Assert.Equal(80 + CouplerMeter.LevelOf(AudioChannel.Left, 1000) + 27.09 - 5.5 - 120, left.LeftLevelHL, 0.2);
        host.Run(0.5);
        host.Press("OK");
        host.Run(0.5);
        Assert.Contains(host.Texts(), text => text.Contains("PT 1000Hz"));
    }

    /// <summary>To compare it with itself tells nothing. The calibrations have numbers here, from the oldest.</summary>
    [Fact]
    public void The_calibration_in_force_is_compared_with_the_one_before_unless_somebody_chooses()
    {
        for (var made = 0; made < 3; made++) Calibrate();
        // Numbers 0, 1 and 2 exist now. The newest is in force and is compared with the one before
        // it.
        Assert.Equal((2, 1), (Shown("Calibration in force"), Shown("Compared with")));
        Choose("Calibration in force", 1);
        // With 1 in force, the comparison moves on to 0 by itself.
        Assert.Equal((1, 0), (Shown("Calibration in force"), Shown("Compared with")));
        Choose("Compared with", 2);
        // Number 3 takes over at once, although 1 had been chosen by hand.
        Calibrate();
        Assert.Equal((3, 2), (Shown("Calibration in force"), Shown("Compared with")));

        void Calibrate()
        {
            // Time passes first, so that no two calibrations are made at the same moment.
            host.Run(60);
            BoxedHeadphones.Calibrate();
            panel.FocusAcquired();
        }

        DropDown Find(string caption) => host.Scenes.Find(caption)!.GetAll<DropDown>().Single();
        // The lists begin with the newest, the numbers with the oldest: of three calibrations,
        // choice 0 is number 2. Choose turns this round.
        int Shown(string caption) => NumHistoricCalibrationProfiles() - 1 - Find(caption).Chosen;

        void Choose(string caption, int calibration)
        {
            var choices = Find(caption);
            host.Press(choices.Node);
            host.Press(choices.Options[NumHistoricCalibrationProfiles() - 1 - calibration]);
            host.Run(0.5);
        }
    }

    [Fact]
    public void The_log_says_when_levels_are_those_of_another_sound_device()
    {
        BoxedHeadphones.Calibrate();
        // Gives the two ears different levels, so that the log would show it if they were swapped.
        Calibration.FinishCalibration(95, 97);
        Calibration.PushCalibrationResults();
        var sounds = YesNoTests.Detection().StimulusCollection.ConstructSound(1);
        sounds.BuildSet(true);
        var date = $"{GetCustomCalibration()!.CalibrationDate:O}";
        // The levels of both ears, whether the sound device is the calibrated one, and the date of
        // the calibration.
        Assert.Equal(["95", "97", "true", date], Describe());
        host.SoundDevice = "Speakers";
        // Headphones may come, or fall out, after the sound was built.
        Assert.Equal(["95", "97", "false", date, "Headphones"], Describe());

        // Asks for the record anew each time, from sounds that were built just once, so a change
        // of device afterwards has to show.
        IEnumerable<string> Describe() => sounds.GetRecord(0)["Calibration"]!.AsObject().Select(value => $"{value.Value}");
    }

    /// <param name="end">The highest frequency that it hears, in Hz. Those of headsets end early.</param>
    [Theory]
    [InlineData(22000)]
    [InlineData(16000)]
    [InlineData(8000)]
    public void A_microphone_reads_what_the_meter_shows(double end)
    {
        var heard = PlayNoise(end);
        host.RunUntil(() => host.Shows("The levels of this microphone are right now."));
        // The same samples, measured by the calibrated band, must have the 80 dB that were typed
        // in as the reading of the meter.
        Assert.Equal(80, new BroadMonitorBand().GetPower(heard), 0.5);
    }

    /// <summary>If silence counted, the room would seem up to 4 dB louder afterwards. Another microphone has levels of its own.</summary>
    [Theory]
    [InlineData(0.8, "Microphone")]
    [InlineData(2.5, "Microphone")]
    [InlineData(1.5, "Webcam")]
    public void A_microphone_that_falls_out_is_calibrated_by_what_it_has_heard(double seconds, string next)
    {
        var heard = PlayNoise(end: 16000);
        // The microphone is lost a second into the measurement and gives silence from then on, for
        // as long as the case says.
        host.Run(1);
        (host.UnpluggedIsSilent, host.HasMicrophone) = (true, false);
        host.Run(seconds);
        host.Microphone = next;
        var isSame = next == "Microphone";
        host.RunUntil(() => host.Shows(isSame ? "The levels of this microphone are right now." : "another one may have gone on in its place"));
        // The old microphone must come out at 80 dB. For another one the levels must not have been
        // taken over, so there the reading has to miss 80.
        Assert.Equal(isSame, Math.Abs(new BroadMonitorBand().GetPower(heard) - 80) < 0.5);
    }

    /// <summary>Goes through the calibration of the microphone, until that hears five seconds of a noise.</summary>
    private float[] PlayNoise(double end)
    {
        host.HasMicrophone = true;
        // Six seconds of noise, one more than is measured, from 100 Hz up to where the microphone
        // ends.
        PodCalibrationBand noise = new()
        {
            ApplyToTargetInterval = true, TransformCollection = new(), CenterFrequency = double.NaN, LowerFrequency = 100, UpperFrequency = end,
            TargetRMS = 0.03, Duration = 6,
        };
        // Every other sample, which leaves one channel of the two.
        float[] heard = [.. noise.ConstructSound().BuildStream(true, 0)!.Cache().Samples.Where((_, i) => i % 2 == 0)];
        host.Press("Microphone");
        host.Run(0.5);
        Assert.False(host.Shows("Nobody may wear the headphones"));
        Level().Text = "";
        host.Press("Continue");
        host.Run(0.5);
        // Without a level it asks again.
        Level().Text = "80";
        // The noise starts before "Continue", so the measurement doesn't begin with silence.
        host.Say(heard);
        host.Press("Continue");
        // Five seconds at 44100 samples each, the stretch that the tests measure again.
        return heard[..(5 * 44100)];

        TextField Level() => host.Scenes.GetAll<TextField>().Single(field => field.Running);
    }

    /// <summary>
    /// Counts the levels measured so far, over all frequencies and the three kinds of sound. The
    /// tests take it as the progress of a calibration.
    /// </summary>
    private static int PointsOf(CalibrationProfile profile) =>
        profile.Oscillator!.Points.Concat(profile.PureTone.Points).Concat(profile.Narrowband.Points).Sum(point => point.Levels.Points.Count);

    private static void SetTone(PodYesNoStageInfo yesNo, double frequency)
    {
        // Without catch trials each trial has a tone, which the listener's diary can be compared
        // with.
        yesNo.Choose<CatchTrialsOff>("CatchTrialScheme");
        var pulses = (PodOscillatorPulsed)yesNo.OscillatorPresentation;
        pulses.PresentationChannel = AudioChannel.Both;
        pulses.Choose<FixedFrequency>("Frequency", choice => choice.Value = frequency);
    }

    private void Open(params double[] frequencies) => Open(host, frequencies);

    private void Open(HeadlessHost host, params double[] frequencies)
    {
        host.Show(root =>
        {
            root.Add(new Box { Tint = Theme.Background });
            panel = root.Add("Room").Fill(650, 64, 64, 64).AsCard().Add("Page").Fill().Add(new PodCalibrationPanel { Frequencies = frequencies, MeterPort = meter.Port });
        });
        // The panel is there only after Show has built the page, so the switch to it comes second.
        SubFrame.Switch(null, panel);
        host.Run(0.5);
    }

    /// <summary>Begins a procedure, and goes through its pages up to the left earphone.</summary>
    /// <param name="warning">What the meter can't do.</param>
    private void Connect(string procedure, string? warning = null)
    {
        host.Press(procedure);
        host.Run(0.5);
        // These pages come up only in some procedures. Where they don't, the connection to the
        // meter follows directly.
        if (host.Shows("Connect Pod"))
        {
            Assert.False(host.Shows("dB at the microphone"));
            host.Press("Continue");
            host.Run(0.5);
            host.Press("Use the program");
            host.Run(0.5);
        }
        // The form remembers what was typed, but for the password.
        foreach (var (field, text) in host.Shows("127.0.0.1") ? [] : new[] { ("Address", "127.0.0.1"), ("Password", "secret") })
        {
            host.Press($"{field} field");
            host.Type(text);
        }
        host.Press("Continue");
        // A warning stands in the way of the next page until it is confirmed.
        if (warning is not null)
        {
            host.RunUntil(() => host.Shows(warning));
            host.Run(0.5);
            host.Press("OK");
        }
        host.RunUntil(() => host.Shows("Prepare Left"));
        // Puts the left earphone on before the caller presses "Continue". A test that wants
        // another Ear has to set it after this method.
        meter.Ear = AudioChannel.Left;
    }

    private void GoOnWithRight()
    {
        host.RunUntil(() => host.Shows("Prepare Right (Red) headphone"), limit: 20000);
        // The coupler is moved while the page waits; after "Continue" the left earphone would be
        // measured as the right one.
        meter.Ear = AudioChannel.Right;
        host.Press("Continue");
    }
}
