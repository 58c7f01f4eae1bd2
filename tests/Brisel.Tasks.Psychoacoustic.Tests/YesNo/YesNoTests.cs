/*
 * Runs a yes-no hearing task on a headless host: the tests begin batteries, answer or press as a
 * participant would, and compare the screen and the written records with what should have come.
 * Detection builds the assessment that they begin, and its callback changes the task's settings
 * beforehand. Run and RunUntil let time pass on the host, and Answer waits until the Yes button
 * can be used. The task host, its headless host and the listener are made anew for each test,
 * while BatteryManager and the records of TaskHost are reached through static members. Records are
 * mostly read after the battery has ended, often after a further half second.
 */
using System.Numerics;
using Brisel.Shell;
using Brisel.Stimuli;
using Brisel.Stimuli.Synthesized;
using Brisel.Stimuli.Transforms.Audiometry;
using Brisel.Testing;
using Brisel.Tests;
using Quarl.Audio;
using Quarl.Data;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Tasks.Psychoacoustic.Tests;

public sealed class YesNoTests : IDisposable
{
    /// <summary>
    /// Field initializers run before the constructor's body, so the task kind is registered by the
    /// time the host is taken from here.
    /// </summary>
    private readonly TaskHost task = new TaskHost().Register(HearingTask.Of<YesNoTask, YesNoPanel>());
    private readonly HeadlessHost host;
    private readonly Listener listener;

    public YesNoTests()
    {
        host = task.Host;
        // 41 lies between two levels of the 5 dB grid that starts at 30, so a full run must end on
        // 45, the lowest level of that grid above it.
        listener = new(host) { Threshold = _ => 41 };
    }

    /// <summary>
    /// xUnit makes a new instance for each test and disposes it afterwards, also when the test has
    /// failed.
    /// </summary>
    public void Dispose() => task.Dispose();

    [Fact]
    public void A_run_finds_the_threshold_and_writes_down_what_was_heard_and_said()
    {
        var seconds = 0.3;
        // The first answer takes 312.34 ms and each later one 12.34 ms more. No two trials share a
        // time, so one that is written to the wrong trial or rounded too far is noticed.
        listener.Think = () => seconds += 0.01234;
        task.Begin(Detection());
        listener.Play(() => !BatteryManager.IsRunning);

        var trials = TaskHost.Records("Custom_ToneA");
        // Both sides become text made of answer, left level, right level and time. The log has one
        // level for both ears, so it is written twice, and the diary's seconds are multiplied by
        // 1000 to match the log's milliseconds. The sequences must also be equally long, so no
        // trial may be missing on either side.
        Assert.Equal(
            from trial in listener.Diary select $"{(trial.Answer == "Yes" ? 1 : 0)} {trial.Sound!.Left:0} {trial.Sound.Right:0} {trial.Seconds * 1000:0.###}",
            from trial in trials
            let level = trial!["Parameters"]!["Target"]![0]!["Value"]
            let time = (double)trial["ResponseTime"]! - (double)trial["ResponseWindowStartTime"]!
            select $"{trial["Response"]} {level} {level} {time:0.###}");
        // The order of the keys counts, so a field that is added, removed or moved in a trial's
        // record fails here.
        Assert.Equal(
            ["Trial", "Response", "IsCatch", "PresentationTime", "ResponseWindowStartTime", "ResponseTime", "Sound", "Parameters"],
            trials[0]!.AsObject().Select(value => value.Key));
        Assert.Equal(Enumerable.Range(0, trials.Count), trials.Select(trial => (int)trial!["Trial"]!));

        // Single demands that this battery of one stage leaves exactly one record.
        var outcome = TaskHost.Records("BatteryLog").Single()!;
        Assert.Equal("LocalAssessment Custom_ToneA 45", $"{outcome["StageType"]} {outcome["Name"]} {outcome["Thresholds"]![0]!["Threshold"]}");
        Assert.Contains("Fallback behavior with Audiometric Calibration", Assert.Single(host.Problems).Message);
    }

    [Fact]
    public void Whoever_says_yes_to_silence_is_told_after_a_while()
    {
        task.Begin(Detection(yesNo =>
        {
            // A centre of 2 with a radius of 0 leaves no room for chance in the spacing: after two
            // trials with a tone comes a silent one.
            var catchTrials = yesNo.Choose<CatchTrialsOn>("CatchTrialScheme");
            catchTrials.Choose<RadialIntRove>("RovingBehavior", stride => (stride.CentralValue, stride.RovingRadius) = (2, 0));
            (catchTrials.FalseAlarmsForgiven, catchTrials.ErrorTextDuration) = (1, 6);
        }));
        host.RunUntil(() => host.Shows("Did you hear the sound?"));
        // Yes at 30 goes down by 10 to 20, and No goes up by 5 to 25. The Yes to silence at 25 is
        // the one false alarm that is forgiven. Then Yes at 25 leads to 15, and No there to 20,
        // where the next silence waits.
        foreach (var heard in new[] { "Yes", "No", "Yes", "Yes", "No" }) Answer(heard);
        Assert.False(host.Shows("Oops!"));
        // This is the second Yes to silence. FalseAlarmsForgiven is 1, so now the message comes.
        Answer("Yes");
        Assert.True(host.Shows("Oops!"));

        // ErrorTextDuration is 6, so the button is still locked after 5.5 s and takes a press
        // after 6.5 s.
        host.Run(5.5);
        Assert.False(Button("Acknowledged").Usable);
        host.Run(1);
        host.Press("Acknowledged");
        Answer("Yes");
        host.Press("Quit");
        host.Press("Yes, quit");
        host.Run(0.5);

        // The silent trials, the third and the sixth, leave the level alone.
        Assert.Equal(
            "30 20 25! 25 15 20! 20",
            string.Join(' ', TaskHost.Records("Custom_ToneA").Select(trial =>
                $"{trial!["Parameters"]!["Target"]![0]!["Value"]}{((bool)trial["IsCatch"]! ? "!" : "")}")));
        // Chance has decided when they come, but nothing about a sound.
        Assert.All(TaskHost.Records("Custom_ToneA"), trial => Assert.Empty(trial!["Sound"]!["Drawn"]!.AsArray()));
    }

    [Fact]
    public void What_is_said_about_silence_may_be_longer_than_the_screen()
    {
        task.Begin(Detection(yesNo => yesNo.Choose<TimeoutEnabled>("TimeoutScheme", timeout =>
            (timeout.Timeout, timeout.TimeoutText) = (1, string.Join('\n', Enumerable.Repeat("A line", 25))))));
        host.RunUntil(() => host.Shows("A line"));
        // The label is kept, because its Running tells the loop below when the message is gone.
        var text = host.Scenes.GetAll<Label>().Single(label => label.Text.Contains("A line"));
        Assert.True(Centre("Acknowledged").Y > 0);
        var presses = 0;
        // Each press gets a second to take effect. At least two must be needed, so the first press
        // can't dismiss a text of 25 lines at once, and ten must be enough to get to its end.
        for (; text.Running; presses++)
        {
            host.Press("Acknowledged");
            host.Run(1);
        }
        Assert.InRange(presses, 2, 10);
    }

    [Fact]
    public void Silence_counts_only_where_an_answer_has_its_time()
    {
        task.Begin(Detection(yesNo => yesNo.Choose<TimeoutEnabled>("TimeoutScheme", timeout =>
            (timeout.Timeout, timeout.TimeoutTextDuration) = (2, 1))));
        host.RunUntil(() => IsAsked());
        // 1.9 s and 2.1 s lie on either side of the timeout of 2 s.
        host.Run(1.9);
        Assert.True(IsAsked());
        host.Run(0.2);
        Assert.True(host.Shows("You didn't respond quickly enough"));
        // The message holds its button back for the 1 s of TimeoutTextDuration, so that has to
        // pass before the press.
        host.Run(1);
        host.Press("Acknowledged");
        Answer("Yes");
        BatteryManager.AbortBattery();
        host.Run(0.5);
        // A trial without an answer is written as -1 and takes the whole 2000 ms. The second trial
        // is at 30 again, so a timeout moves the level neither down nor up. Its 300 ms are the 0.3
        // s after which Answer presses.
        Assert.Equal(
            ["-1 30 2000", "1 30 300"],
            TaskHost.Records("Custom_ToneA").Select(trial =>
                $"{trial!["Response"]} {trial["Parameters"]!["Target"]![0]!["Value"]} "
                + $"{(double)trial["ResponseTime"]! - (double)trial["ResponseWindowStartTime"]!:0}"));
    }

    [Theory]
    [InlineData("Yes", 2)]
    [InlineData("No", 3)]
    public void Whoever_is_long_in_coming_back_is_asked_and_the_run_ends(string answer, int status)
    {
        task.Begin(Detection(yesNo =>
        {
            yesNo.Choose<TimeoutEnabled>("TimeoutScheme", timeout => (timeout.Timeout, timeout.TimeoutTextDuration) = (1, 1));
            ((ModifiedHughsonWestlakeAlgorithm)yesNo.Algorithm).StatusCodeKey = "status";
        }));
        host.RunUntil(() => host.Shows("Oops!"));
        // The message stays open far longer than its 1 s. Closing it so late leads to a question
        // instead of the next trial.
        host.Run(7);
        host.Press("Acknowledged");
        host.Run(0.1);
        Assert.True(host.Shows("Are you ready to continue?"));
        host.Press(answer);
        // Nothing is pressed after either answer, so even after Yes the battery has to end by
        // itself.
        host.RunUntil(() => !BatteryManager.IsRunning);
        host.Run(0.5);
        var outcome = TaskHost.Records("BatteryLog").Single()!;
        // The status is handed on in two ways: to the battery's variables, under the key that was
        // set above, and to the stage's AdditionalData further down.
        Assert.Equal($"{status}", $"{outcome["ScriptContext"]!["status"]}");
        Assert.Equal("NaN", $"{outcome["Thresholds"]![0]!["Threshold"]}");
        Assert.Equal(status, (int)outcome["AdditionalData"]!["StatusCode"]!);
        Assert.EndsWith("there is no threshold.", $"{outcome["AdditionalData"]!["Status"]}");
    }

    [Fact]
    public void A_press_counts_once_and_only_for_the_trial_on_the_screen()
    {
        task.Begin(Detection(yesNo => yesNo.HideButtons = false));
        // The centres are taken before anything is asked, because the presses below must hit the
        // same spots whether or not the buttons accept them.
        var (yes, no) = (Centre("Yes"), Centre("No"));
        // This press comes before the tone and the next one during it. If either counted, the
        // record would hold 1 instead of 0.
        host.PressAt(yes);
        host.RunUntil(() => host.Engine.Scenes.GetAll<QuarlClipPlayer>().Single().IsPlaying);
        host.PressAt(yes);
        host.RunUntil(() => IsAsked());

        // Both within one frame.
        host.PointerDown(no, 1);
        // The pointer on No went down first, so No is the answer although Yes follows before the
        // frame is worked out.
        host.PointerDown(yes, 2);
        host.StepFrame();
        // A press after the answer may neither change it nor answer the next trial: the test
        // expects a single record, and in it 0.
        host.PressAt(yes);
        BatteryManager.AbortBattery();
        host.Run(0.5);
        Assert.Equal("0", $"{TaskHost.Records("Custom_ToneA").Single()!["Response"]}");
    }

    [Fact]
    public void Yes_lies_on_the_left_and_so_does_its_arrow()
    {
        task.Begin(Detection(yesNo => yesNo.HideButtons = false));
        Assert.True(Centre("Yes").X < Centre("No").X);
        // Left and Y mean Yes, Right and N mean No, so in this order the four trials read 1010.
        foreach (var key in new[] { Key.Left, Key.Right, Key.Y, Key.N })
        {
            host.RunUntil(() => IsAsked());
            host.PressKey(key);
        }
        BatteryManager.AbortBattery();
        host.Run(0.5);
        Assert.Equal("1010", string.Concat(TaskHost.Records("Custom_ToneA").Select(trial => $"{trial!["Response"]}")));
    }

    [Fact]
    public void The_last_answer_doesnt_suggest_the_next()
    {
        task.Begin(Detection(yesNo => yesNo.HideButtons = false));
        Answer("Yes");
        // The tints are compared once the next question is there and another frame has passed.
        // Earlier, the button just pressed could still look different with good reason.
        host.RunUntil(() => IsAsked());
        host.StepFrame();
        Assert.Equal(Button("No").Face!.Tint, Button("Yes").Face!.Tint);
    }

    [Fact]
    public void A_sound_that_cant_be_played_as_it_should_ends_the_battery()
    {
        var assessment = Detection();
        // Only together they are too loud.
        for (var tone = 0; tone < 2; tone++) assessment.StimulusCollection.AddTone(1000, 200, Assessments.Level(89));
        task.Begin(assessment);
        host.Run(2);
        Assert.True(host.Shows("Stimulus Error"));
        // Two equal tones that coincide have twice the amplitude, which is about 6 dB more: 89 + 6
        // gives the 95 in the message.
        Assert.Contains(host.Texts(), text => text.Contains("95") && text.EndsWith("Set a lower level."));
        Assert.False(BatteryManager.IsRunning);
        Assert.Equal("Failed", $"{Assert.Single(TaskHost.Records("BatteryLog"))!["StageType"]}");
        // Not one sample differs from 0, so the sound is refused before it begins and not merely
        // cut off.
        Assert.All(host.Played, sample => Assert.Equal(0, sample));
    }

    /// <summary>Nobody can try out all that variables bring, so a test that can't even begin with them takes nothing else with it.</summary>
    [Theory]
    [InlineData(true, 89, true)]
    // Only later it is too loud.
    [InlineData(true, 80, false)]
    // Only its condition takes a variable.
    [InlineData(false, 89, false)]
    public void A_first_trial_that_a_variable_makes_too_loud_leaves_out_the_test_alone(bool isSupplied, double level, bool goesOn)
    {
        // The constructor registers only the hearing task, so the kind of the script stage is
        // added before a battery uses it.
        task.Register(StageKind.Of<ScriptStageInfo>());
        var assessment = Detection();
        // The script sets isDue to true, so the assessment is due in each case. In the third case
        // this is the only variable that the assessment reads, and its level stays fixed.
        assessment.Choose<BooleanConditionalStagePrecursor>("StagePrecursor", condition => condition.RunStageKey = "isDue");
        for (var tone = 0; tone < 2; tone++)
        {
            var regulator = Assessments.Level(level);
            // With a ValueKey the level depends on the script's variable. Without it the level is
            // known from the start, which is why the same 89 dB then end the whole battery.
            if (isSupplied) ((FixedStimulusLevel)regulator.StimulusLevel).ValueKey = "level";
            assessment.StimulusCollection.AddTone(1000, 200, regulator);
        }
        // The script stage has to come first, because it gives the variables their values.
        task.Begin(
            new ScriptStageInfo { ScriptText = $"global double level = {level}; global bool isDue = true; void Run() {{ }}" },
            new LocalAssessmentStageInfo(assessment), new InstructionsStageInfo("Next", ""));
        host.RunUntil(() => IsAsked() || host.Shows("Ok"));
        // At 89 dB the two tones reach 95, the error comes before any question, and the loop is
        // skipped. At 80 dB they reach 86, which can be played, so an answer is given and the new
        // calibration makes a later trial fail.
        while (!host.Shows("Ok"))
        {
            Answer("Yes");
            // Other headphones reach less.
            Calibration.FinishCalibration(50, 50);
            Calibration.PushCalibrationResults();
            host.RunUntil(() => IsAsked() || host.Shows("Ok"));
        }
        host.Press("Ok");
        host.Run(1);
        // Only the first case reaches the page "Next". In the others the battery is over once the
        // error has been confirmed.
        Assert.Equal((goesOn, goesOn), (host.Shows("Next"), BatteryManager.IsRunning));
        BatteryManager.AbortBattery();
        host.Run(0.5);
        // The failure is written down even where the battery goes on without the test.
        Assert.Contains(TaskHost.Records("BatteryLog"), record => $"{record!["StageType"]}" == "Failed" && $"{record["Reason"]}".Contains("dB"));
    }

    [Fact]
    public void Whoever_looks_at_the_task_without_headphones_measures_nothing()
    {
        host.HasHeadphones = false;
        task.Begin(Detection());
        host.Run(5);
        Assert.False(IsAsked());
        host.Press("Cancel");
        host.Run(1);
        Assert.False(BatteryManager.IsRunning);

        // The first battery was cancelled. This one goes on without headphones because somebody
        // confirms it.
        task.Begin(Detection());
        host.Press("Confirm");
        while (BatteryManager.IsRunning)
        {
            host.RunUntil(() => IsAsked() || !BatteryManager.IsRunning);
            // The wait also ends when the battery does, so this is checked again. Otherwise Answer
            // would wait for a question that never comes.
            if (BatteryManager.IsRunning) Answer("No");
        }
        Assert.All(TaskHost.Records("Custom_ToneA"), trial => Assert.Equal((0, null), ((int)trial!["Sound"]!["Volume"]!, trial["Interruptions"])));
        // This is the second battery of the test, so the last log is the one to read.
        var outcome = TaskHost.Logs("BatteryLog")[^1][0]!;
        Assert.Equal(("NaN", "6"), ($"{outcome["Thresholds"]![0]!["Threshold"]}", $"{outcome["AdditionalData"]!["StatusCode"]}"));
    }

    [Fact]
    public void Participants_wait_for_their_headphones_which_are_watched_from_then_on()
    {
        // With IsLocked the dialog is another one: it is closed with Ok and comes back as long as
        // there are no headphones.
        PlayerData.GlobalData.IsLocked = true;
        host.HasHeadphones = false;
        task.Begin(Detection());
        for (var i = 0; i < 2; i++)
        {
            host.Run(5);
            Assert.True(host.Shows("Nothing can be heard yet"));
            host.Press("Ok");
        }
        host.Run(1);
        host.HasHeadphones = true;
        host.Press("Ok");
        // The volume goes to 0 before any time passes after Ok, so headphones alone aren't enough
        // to begin.
        host.SystemVolume = 0;
        host.Run(1);
        Assert.True(host.Shows("turn the volume"));
        host.SystemVolume = 1;
        host.Press("Ok");
        Answer("Yes");
        BatteryManager.AbortBattery();
        host.Run(0.5);
        Assert.Equal("Headphones", $"{TaskHost.Headers("Custom_ToneA")["SoundDevice"]}");
    }

    /// <summary>
    /// Headphones come late or fall out, and most systems go on with something else without a word. Whoever answers truly, or presses any key,
    /// hears the next tone with their headphones.
    /// </summary>
    /// <param name="story">
    /// What gives the sound from then on, what somebody does, and about what they are asked. "Form" begins a battery, and "task" ends its first page.
    /// </param>
    [Theory]
    [InlineData("Headphones form task")]
    [InlineData("Speakers form Headphones task Headphones? Yes")]
    [InlineData("Speakers form task Headphones Headphones? Yes")]
    [InlineData("Speakers form task tone Headphones Headphones? Yes")]
    [InlineData("Speakers form Headphones task Headphones? Enter Headphones? Escape Headphones? Yes")]
    [InlineData("Speakers form Headphones task Headphones? Speakers Yes Speakers? Headphones No Headphones? Yes")]
    [InlineData("Speakers form Headphones task Headphones? Speakers No Speakers? Headphones No Headphones? Yes")]
    [InlineData("Headphones form Speakers Headphones task")]
    [InlineData("Headphones form Speakers task Speakers? Headphones No Headphones? Yes")]
    [InlineData("Headphones form task tone Speakers Speakers? Headphones No Headphones? Yes")]
    [InlineData("Headphones form task tone Speakers Speakers? Headphones Yes Headphones? Yes")]
    [InlineData("Headphones form task tone Speakers Speakers? Enter Speakers? Escape Speakers? Headphones No Headphones? Yes")]
    [InlineData("Headphones form task tone Monitor Monitor? Speakers No Speakers? Headphones No Headphones? Yes")]
    [InlineData("Headphones form task tone Monitor Monitor? Yes tone quit form Headphones task Headphones? Yes")]
    [InlineData("Speakers form Headphones task Headphones? Yes tone quit form task")]
    public void Each_story_of_headphones_ends_with_them(string story)
    {
        // In "Speakers form task tone Headphones Headphones? Yes", for example, a tone has come
        // from the speakers when the device changes. The task then asks about "Headphones", and
        // Yes accepts them.
        foreach (var word in story.Split(' ')) Play(word);
        // After the last word another tone must begin, and no dialog may interrupt its first half
        // second.
        host.RunUntil(IsPlaying);
        host.Run(0.5);
        Assert.False(ModalDialog.IsShown);

        // Cases are tried from top to bottom. A word with a question mark waits until the task
        // asks about that device, and whatever no case matches becomes the sound device, so a new
        // command needs a case of its own.
        void Play(string word)
        {
            switch (word)
            {
                case "form": task.Begin(new InstructionsStageInfo("Welcome", ""), new LocalAssessmentStageInfo(Detection())); break;
                case "task": host.Press("Continue"); break;
                case "tone": host.RunUntil(IsPlaying); break;
                case "quit": BatteryManager.AbortBattery(); host.Run(0.5); break;
                case "Yes" or "No": host.Press(word); break;
                // Neither key may answer the question: the stories that use them expect the same
                // question again afterwards.
                case "Enter" or "Escape": host.Run(1); host.PressKey(Enum.Parse<Key>(word)); break;
                case [.. var device, '?']: host.RunUntil(() => host.Shows($"The sound comes from \"{device}\" now")); break;
                default: host.SoundDevice = word; break;
            }
        }

        // Any also copes with moments without a player, such as those between two batteries, where
        // Single would throw.
        bool IsPlaying() => host.Scenes.GetAll<QuarlClipPlayer>().Any(player => player.IsPlaying);
    }

    /// <summary>Nobody who sits in silence then counts as deaf.</summary>
    [Fact]
    public void A_sound_without_headphones_comes_again_when_they_are_back()
    {
        task.Begin(Detection());
        Answer("Yes");
        host.RunUntil(() => host.Engine.Scenes.GetAll<QuarlClipPlayer>().Single().IsPlaying);
        host.HasHeadphones = false;
        host.Run(5);
        Assert.True(host.Shows("Nothing can be heard any more"));
        // Ok alone changes nothing: 5 s later there is still no question, because the headphones
        // are still missing.
        host.Press("Ok");
        host.Run(5);
        Assert.False(IsAsked());
        host.HasHeadphones = true;
        host.Press("Ok");
        host.RunUntil(() => host.Engine.Scenes.GetAll<QuarlClipPlayer>().Single().IsPlaying);
        // The repeated tone is interrupted in its turn, this time by the volume.
        host.SystemVolume = 0.5f;
        host.Run(5);
        Assert.True(host.Shows("Please turn the volume all the way up"));
        host.SystemVolume = 1;
        host.Press("Ok");
        Answer("No");
        BatteryManager.AbortBattery();
        host.Run(0.5);
        // The second tone was interrupted twice, yet there are only two records, so a repetition
        // isn't a trial of its own.
        Assert.Equal(["1", "0"], TaskHost.Records("Custom_ToneA").Select(trial => $"{trial!["Response"]}"));
    }

    /// <summary>They may be broken for good, and the dialog comes back after each answer.</summary>
    /// <param name="device">What gives the sound in their place.</param>
    [Theory]
    [InlineData(null, "Ok")]
    [InlineData("Speakers", "No")]
    public void Whoever_may_quit_a_task_can_do_so_without_headphones(string? device, string answer)
    {
        task.Begin(Detection());
        Answer("Yes");
        // With null there is no sound device at all, and the dialog has only to be confirmed.
        // Another device brings a question, to which the answer is No.
        host.SoundDevice = device;
        // Quitting is taken back once, to show that it is still possible after going on.
        foreach (var button in new[] { answer, "Quit", "No, go on", "Quit", "Yes, quit" })
        {
            host.Run(0.5);
            host.Press(button);
        }
        host.Run(0.5);
        Assert.False(BatteryManager.IsRunning || ModalDialog.IsShown);
    }

    [Fact]
    public void Nothing_is_heard_while_the_system_makes_it_louder()
    {
        task.Begin(Detection());
        Answer("Yes");
        // This marks where the first trial's samples end, so that its tone isn't held against the
        // silence that follows.
        var heard = host.Played.Length;
        host.SystemVolume = 1.2f;
        host.Run(5);
        Assert.True(host.Shows("Please turn the volume down to 100 %"));
        host.Press("Ok");
        host.Run(5);
        // The samples are checked before the volume is put right, because the next tone then adds
        // some that aren't 0.
        Assert.All(host.Played[heard..], sample => Assert.Equal(0, sample));
        host.SystemVolume = 1;
        host.Press("Ok");
        host.RunUntil(() => IsAsked());
    }

    /// <summary>
    /// With HideButtons off the buttons are on the screen before the question, so being visible
    /// isn't enough: Yes must also be usable.
    /// </summary>
    private bool IsAsked() => host.Scenes.GetAll<Button>().Any(button => button is { Running: true, Usable: true, Text: "Yes" });

    /// <summary>
    /// Find gives the node with the text, and the button is looked for above it.
    /// </summary>
    private Button Button(string text) => host.Find(text).GetAbove<Button>()!;

    private Vector2 Centre(string button)
    {
        // Corners 0 and 2 lie opposite each other, so their mean is the centre.
        var corners = host.Find(button).WorldCorners();
        return (corners[0] + corners[2]) / 2;
    }

    private void Answer(string heard)
    {
        // A press before the question wouldn't count. The 0.3 s that follow are the response time
        // in the log.
        host.RunUntil(() => IsAsked());
        host.PressAfter(0.3, heard);
    }

    /// <summary>A short tone that begins at 30 dB HL and becomes softer and louder in steps of 5 dB.</summary>
    internal static AssessmentInfo Detection(Action<YesNoTask>? change = null, double frequency = 1000)
    {
        var assessment = Assessments.New();
        assessment.Choose<YesNoTask>("TaskConfiguration", task =>
        {
            // Silent trials are off unless the callback, which runs afterwards, chooses another
            // scheme.
            task.Choose<CatchTrialsOff>("CatchTrialScheme");
            change?.Invoke(task);
        });
        var level = Assessments.Complete<AudiometricLevelRegulatorTransform>();
        level.Choose<ControlledAudiometricStimulusLevel>("StimulusLevel");
        level.CalibrationSource.Choose<FixedFrequency>("Frequency", source => source.Value = frequency);
        var tone = assessment.StimulusCollection.AddTone(frequency, 200, level);
        (tone.ItemTitle, tone.ApplyToStandardInterval) = ("Tone A", false);

        // The templates are synchronized after the tone has been added, and its controlled level
        // must yield exactly one of them.
        var template = (ControlledDoubleParameterTemplate)assessment.Templates.Synchronize().Single();
        // This path lets the task's algorithm set the level from trial to trial.
        template.Controller = "Task Configuration.Algorithm";
        var steps = (SimpleDoubleLinearSteps)template.StepTemplate;
        (steps.BaseValue, steps.BaseStepSize, steps.Minimum, steps.Maximum) = (30, 5, -10, 80);
        return assessment;
    }
}
