/*
 * Runs whole hearing batteries in a headless host and compares what a simulated listener heard
 * with what the task logged. A test first calibrates the box, because without a calibration the
 * battery stops with a message, then builds its stages with New and puts a
 * PodInitializationStageInfo in front of them. Play lets the listener answer until the battery is
 * over; tests that have to step in call task.Begin and move the host on themselves. Results come
 * from the records of the task and from BatteryLog, which Outcome condenses to one string.
 */
using Brisel.Shell;
using Brisel.Stimuli.Synthesized;
using Brisel.Stimuli.Transforms;
using Brisel.Stimuli.Transforms.Audiometry;
using Brisel.Testing;
using Brisel.Tests;
using Quarl.Audio;
using Quarl.Data;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Tasks.Psychoacoustic.Tests;

/// <summary>Hearing tasks whose tones come from the sound box.</summary>
public sealed class PodTaskTests : IDisposable
{
    /// <summary>
    /// The box's stages with the panels that show them. The test with the script variable registers
    /// two more kinds before it begins.
    /// </summary>
    private readonly TaskHost task = new(
        StageKind.Of<PodInitializationStageInfo, PodInitializationPanel>(),
        StageKind.Of<PodYesNoStageInfo, YesNoPanel>(),
        StageKind.Of<PodOpenIntervalStageInfo, OpenIntervalPanel>(),
        StageKind.Of<PodCustomSelectionStageInfo, CustomSelectionPanel>());

    /// <summary>
    /// Taken from the task, so that tests and listener step the same host.
    /// </summary>
    private readonly HeadlessHost host;
    private readonly Listener listener;

    /// <summary>
    /// A sine of full scale has an RMS of 0.7071, which is 27.09 dB above 0.03125. Taking that off
    /// leaves 92.91 dB for the left ear and 82.91 for the right. The software box is switched on
    /// here, so a test that wants none has to switch it off again.
    /// </summary>
    public PodTaskTests()
    {
        host = task.Host;
        Administrator.LogIn();
        SettingsStore.SetSetting("SoftwarePod", true);
        // 0 dB of attenuation are 120 dB HL at the left ear and 110 at the right. The listener counts from an RMS of 0.03125.
        listener = new(host) { Headphones = (120 - 27.09, 110 - 27.09) };
    }

    /// <summary>
    /// xUnit makes a new instance for each test case, so each one has its own task host to give
    /// back.
    /// </summary>
    public void Dispose() => task.Dispose();

    /// <summary>
    /// The levels lie 5 dB apart from 45, so for a threshold of 33 the listener hears 35 and misses
    /// 30. The lowest level heard, 35, has to be the outcome.
    /// </summary>
    [Fact]
    public void A_run_finds_the_threshold_with_the_levels_that_its_log_tells()
    {
        BoxedHeadphones.Calibrate();
        listener.Threshold = _ => 33;
        // A radius of 0 leaves the rove only its centre, 2.
        var stage = New<PodYesNoStageInfo>(yesNo => yesNo.Choose<CatchTrialsOn>("CatchTrialScheme", trials =>
            trials.Choose<RadialIntRove>("RovingBehavior", stride => (stride.CentralValue, stride.RovingRadius) = (2, 0))));
        Play(new PodInitializationStageInfo(), stage);

        var trials = TaskHost.Records("PodYesNoTask");
        // Both lists must agree in order and length, so a tone that was played but not logged
        // fails too. An entry reads like "Yes 45 1": the answer, the level at the left ear and the
        // whole seconds of the sound.
        Assert.Equal(
            from trial in listener.Diary select trial.Sound is { } sound ? $"{trial.Answer} {sound.Left:0} {(int)sound.Duration}" : $"{trial.Answer} silence",
            from trial in trials
            let answer = (int)trial!["Response"]! == 1 ? "Yes" : "No"
            select (bool)trial["IsCatch"]! ? $"{answer} silence" : $"{answer} {trial["Parameters"]!["Target"]![0]!["Value"]} 1");
        // Without a catch trial the comparison above would hold and say nothing about silence.
        Assert.Contains(trials, trial => (bool)trial!["IsCatch"]!);
        Assert.Equal("Controlled 35 dB HL", Outcome);
    }

    [Fact]
    public void A_press_belongs_to_the_pulses_that_it_follows()
    {
        BoxedHeadphones.Calibrate();
        listener.Threshold = _ => 33;
        Play(new PodInitializationStageInfo(), New<PodOpenIntervalStageInfo>());
        var trials = TaskHost.Records("PodOpenIntervalTask");
        // With a threshold of 33 a trial at 35 has to be correct and one at 30 not.
        Assert.All(trials, trial => Assert.Equal(double.Parse($"{trial!["Parameters"]!["Target"]![0]!["Value"]}") >= 33, (bool)trial["Correct"]!));
        // The diary has to hold one entry for each correct trial. The log counts in milliseconds,
        // the listener in seconds, and both are rounded to a tenth.
        Assert.Equal(
            from heard in listener.Diary select Math.Round(heard.Seconds, 1),
            from trial in trials
            where (bool)trial["Correct"]!
            select Math.Round(((double)trial["ResponseTime"]! - (double)trial["PresentationTime"]!) / 1000, 1));
    }

    /// <summary>Something else is heard in the silence before the tone.</summary>
    [Fact]
    public void A_tone_that_had_to_give_way_comes_another_time()
    {
        BoxedHeadphones.Calibrate();
        // Nobody answers here, so the battery is begun without the listener. The leading silence
        // makes room for the half second that passes before the other sound starts.
        task.Begin(new PodInitializationStageInfo(), New<PodOpenIntervalStageInfo>(stage =>
            ((PodOscillatorPulsed)stage.OscillatorPresentation).Choose<StimulustTimingPadded>("StimulusTimingAdjustment", padding =>
                padding.Choose<FixedPaddingDuration>("LeadingPaddingDuration", silence => silence.Value = 1000))));
        host.RunUntil(() => host.Scenes.GetAll<QuarlClipPlayer>().Any(player => player.IsOscillatorPlaying));
        // Single fails if two oscillators play at once. The same player is watched to the end,
        // since it has to fall silent first and report an onset later.
        var player = host.Scenes.GetAll<QuarlClipPlayer>().Single(player => player.IsOscillatorPlaying);
        host.Run(0.5);
        // The clip holds nothing but zeros. What counts is that another player starts a stream on
        // the same node.
        player.Node.Add<QuarlClipPlayer>().PlayStream(new SimpleAudioClip(new float[441], 1));
        host.RunUntil(() => !player.IsPlaying);
        host.RunUntil(() => player.Onset > 0, limit: 2000);
    }

    /// <summary>
    /// The earphones differ by 10 dB at full output, so 40 dB HL at both ears needs 80 dB of
    /// attenuation at the left and 70 at the right. One attenuation for both would fail.
    /// </summary>
    [Fact]
    public void Each_ear_gets_its_own_level_again_and_again()
    {
        BoxedHeadphones.Calibrate();
        var stage = New<PodCustomSelectionStageInfo>(selection =>
        {
            (selection.Button1Text, selection.Button2Text) = ("Left", "Right");
            var pulses = (PodOscillatorPulsed)selection.OscillatorPresentation;
            pulses.PresentationChannel = AudioChannel.Both;
            pulses.Choose<FixedAudiometricStimulusLevel>("StimulusLevel", level => level.Value = 40);
        });
        task.Begin(new PodInitializationStageInfo(), stage);
        host.RunUntil(() => host.Shows("Right"));
        host.Run(5);
        var sounds = listener.Recall(0.24);
        // At least one sound must remain after the last is skipped, or the check below would pass
        // on an empty list.
        Assert.True(sounds.Count >= 2);
        // The last sound is left out, as the five seconds can end in the middle of it.
        Assert.All(sounds.SkipLast(1), sound => Assert.Equal((40.0, 40.0), (Math.Round(sound.Left), Math.Round(sound.Right))));
        host.Press("Right");
        host.Run(1);
        BatteryManager.AbortBattery();
        host.Run(0.5);
        // The second button counts as 2, and its record has to be there although the battery was
        // aborted.
        Assert.Equal("2", $"{TaskHost.Records("PodCustomSelectionTask")[0]!["Response"]}");
    }

    /// <summary>The left earphone reaches 120 dB HL, and the steps go up to 105 by 10 dB each.</summary>
    [Fact]
    public void The_limit_holds_as_it_is_set_when_a_test_begins()
    {
        BoxedHeadphones.Calibrate();
        // No level gets near 200, so each answer is a miss and the levels climb as far as they
        // may.
        listener.Threshold = _ => 200;
        // The third round repeats the first, to show that a limit doesn't outlast the setting.
        foreach (var (isLimited, loudest) in new[] { (false, 105.0), (true, 85), (false, 105) })
        {
            SettingsStore.SetSetting("SafetyLimit", isLimited);
            // Otherwise the 105 dB of the first round would still be the maximum in the second.
            listener.Diary.Clear();
            // Catch trials are off because the maximum below needs a sound in each trial. The
            // upper bound is raised only after New, which sets it to 80.
            var stage = New<PodYesNoStageInfo>(yesNo => yesNo.Choose<CatchTrialsOff>("CatchTrialScheme"));
            ((SimpleDoubleLinearSteps)((ControlledDoubleParameterTemplate)stage.Templates.Single()).StepTemplate).Maximum = 105;
            Play(new PodInitializationStageInfo(), stage);

            Assert.Equal(loudest, listener.Diary.Max(trial => trial.Sound!.Left), 0.1);
        }
    }

    /// <summary>At 8000 Hz the left earphone reaches 62 dB HL. Which frequency comes is drawn after the level was chosen.</summary>
    [Fact]
    public void A_level_that_a_drawn_frequency_doesnt_reach_gives_way()
    {
        BoxedHeadphones.Calibrate(loss: 58);
        listener.Threshold = _ => 200;
        Play(new PodInitializationStageInfo(), New<PodYesNoStageInfo>(yesNo =>
        {
            // Each trial needs a sound, since its attenuation is read below.
            yesNo.Choose<CatchTrialsOff>("CatchTrialScheme");
            yesNo.Choose<SimpleStaircaseAlgorithm>("Algorithm");
            yesNo.OscillatorPresentation.Choose<Roving123Frequency>("Frequency", frequency =>
            {
                // The frequency is drawn anew for each trial, so a level that suits 1000 Hz can
                // meet one near 8000 Hz that doesn't reach it.
                frequency.GenerationFrequency = GenerationPhase.Trial;
                frequency.Choose<LinearRangeRove>("RovingBehavior", range => (range.LowerBound, range.UpperBound) = (1000, 8000));
            });
        }));
        Assert.Empty(host.Problems);
        // Only the kind of outcome is fixed, because the level depends on the frequencies drawn.
        Assert.StartsWith("Controlled", Outcome);
        Assert.All(TaskHost.Records("PodYesNoTask"), trial => Assert.InRange((double)trial!["Sound"]!["LeftAttenuation"]!, 0, 60));
    }

    /// <summary>Silence that counts as missed would be a threshold of somebody who is deaf.</summary>
    [Fact]
    public void A_level_that_the_box_doesnt_reach_ends_the_battery()
    {
        BoxedHeadphones.Calibrate();
        // With the limit off, only the reach of the box can stand against the level. Equal bounds
        // make each draw 200 dB HL, far above the 120 and 110 of the earphones.
        SettingsStore.SetSetting("SafetyLimit", false);
        task.Begin(new PodInitializationStageInfo(), New<PodYesNoStageInfo>(yesNo =>
            yesNo.OscillatorPresentation.Choose<RovingAudiometricStimulusLevel>("StimulusLevel", level =>
                level.Choose<LinearRangeRove>("RovingBehavior", range => (range.LowerBound, range.UpperBound) = (200, 200)))));
        host.Run(5);
        Assert.True(host.Shows("Stimulus Error"));
        Assert.False(BatteryManager.IsRunning);
    }

    /// <summary>Ten steps of 5 dB can't lead from 40 dB to 5. Whoever hears well must not lose what follows.</summary>
    [Fact]
    public void A_test_that_a_variable_makes_impossible_is_left_out_alone()
    {
        BoxedHeadphones.Calibrate();
        task.Register(HearingTask.Of<YesNoTask, YesNoPanel>()).Register(StageKind.Of<ScriptStageInfo>());
        var ofBox = New<PodYesNoStageInfo>(yesNo => yesNo.Choose<ConstantStimulusAlgorithm>("Algorithm"));
        var assessment = YesNoTests.Detection(yesNo => yesNo.Choose<ConstantStimulusAlgorithm>("Algorithm"));
        // The base value comes from the variable when the battery runs, so the 45 that New wrote
        // doesn't show the conflict beforehand.
        foreach (var template in ofBox.Templates.Concat(assessment.Templates).Cast<ControlledDoubleParameterTemplate>())
        {
            var steps = (SimpleDoubleLinearSteps)template.StepTemplate;
            (steps.BaseValueKey, steps.Minimum) = ("level", 5);
        }
        // The script has to come before both tests, as it gives the variable its value. The
        // instructions at the end show that the battery goes on.
        task.Begin(
            new PodInitializationStageInfo(), new ScriptStageInfo { ScriptText = "global double level; void Run() { level = 40; }" },
            ofBox, new LocalAssessmentStageInfo(assessment), new InstructionsStageInfo("Next", ""));
        for (var test = 0; test < 2; test++)
        {
            host.RunUntil(() => host.Shows("This task has stopped"));
            host.PressAfter(1, "Ok");
        }
        host.RunUntil(() => host.Shows("Next"));
        BatteryManager.AbortBattery();
        host.Run(0.5);
        // The text joins the stage type and the reason, so it matches only a failed stage whose
        // reason begins with a quotation mark. Both tests must have left one.
        Assert.Equal(2, TaskHost.Records("BatteryLog").Count(record => $"{record!["StageType"]} {record["Reason"]}".StartsWith("Failed \"")));
    }

    /// <summary>
    /// No listener takes part. The run ends at 5 dB HL, the lowest level that New allows.
    /// </summary>
    [Fact]
    public void The_program_answers_by_itself_when_asked_to()
    {
        BoxedHeadphones.Calibrate();
        SettingsStore.SetSetting("EnableAutomation", true);
        task.Begin(new PodInitializationStageInfo(), New<PodOpenIntervalStageInfo>());
        host.RunUntil(() => !BatteryManager.IsRunning, limit: 2000);
        Assert.True((bool)TaskHost.Headers("PodOpenIntervalTask")["Automated"]!);
        Assert.Equal("Controlled 5 dB HL", Outcome);
    }

    /// <summary>
    /// Each case lacks just one of the two things, so the message has to name the right one.
    /// </summary>
    [Theory]
    [InlineData(false, true, "No pod calibration found.")]
    [InlineData(true, false, "A pod is required for this test, but none was found.")]
    public void Without_a_box_or_its_calibration_no_test_begins(bool calibrated, bool software, string message)
    {
        if (calibrated) BoxedHeadphones.Calibrate();
        SettingsStore.SetSetting("SoftwarePod", software);
        task.Begin(new PodInitializationStageInfo(), New<PodYesNoStageInfo>());
        host.Run(5);
        Assert.True(host.Shows(message));
        host.Press("Abort");
        host.Run(0.5);
        Assert.False(BatteryManager.IsRunning);
    }

    /// <summary>
    /// Single fails unless exactly one stage of the battery ended as Controlled. Only the first
    /// threshold is told, as in "Controlled 35 dB HL".
    /// </summary>
    private static string Outcome
    {
        get
        {
            var outcome = TaskHost.Records("BatteryLog").Single(record => $"{record!["StageType"]}" == "Controlled")!;
            return $"{outcome["StageType"]} {outcome["Thresholds"]![0]!["Threshold"]} {outcome["Thresholds"]![0]!["Unit"]}";
        }
    }

    private void Play(params BatteryStageInfo[] stages)
    {
        task.Begin(stages);
        // The listener answers until the battery has stopped; the host then runs on for half a
        // second before anyone reads the records.
        listener.Play(() => !BatteryManager.IsRunning);
        host.Run(0.5);
    }

    /// <summary>A stage whose level begins at 45 dB HL, and becomes softer and louder in steps of 5 dB.</summary>
    internal static T New<T>(Action<T>? change = null) where T : PodStageInfo, new()
    {
        var stage = new T();
        stage.BuildPartialPropertyGroup();
        var pulses = (PodOscillatorPulsed)stage.OscillatorPresentation;
        pulses.Choose<ControlledAudiometricStimulusLevel>("StimulusLevel");
        pulses.Choose<FixedCycleCount>("CycleCount", cycles => cycles.Value = 3);
        // Runs after the defaults, so that a test can replace the level or the pulses chosen
        // above.
        change?.Invoke(stage);
        stage.BuildPartialPropertyGroup();
        // The steps are written last and overwrite what the change did to them. A test that wants
        // other bounds sets them on the stage it gets back. From 45 there are eight steps down to
        // 5 and seven up to 80.
        foreach (var template in stage.Templates.Synchronize().Cast<ControlledDoubleParameterTemplate>())
        {
            template.Controller = "Algorithm";
            var steps = (SimpleDoubleLinearSteps)template.StepTemplate;
            (steps.BaseValue, steps.BaseStepSize, steps.Minimum, steps.Maximum) = (45, 5, 5, 80);
        }
        return stage;
    }
}
