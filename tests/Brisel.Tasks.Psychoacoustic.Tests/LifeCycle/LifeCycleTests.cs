/*
 * Checks what hearing tasks share, whatever they ask: quick playback after a press, a new attempt
 * after a gap in the sound, and scripts that stay in step with the trials. Two small panels at the
 * end stand in for a real one, and Begin registers one of them for the yes-no task before it
 * starts an assessment with a single tone. The test of the scripts uses the real panel and sets up
 * its own assessment.
 */
using Brisel.Shell;
using Brisel.Stimuli;
using Brisel.Testing;
using Brisel.Tests;
using Quarl.Audio;
using Quarl.Host;
using Quarl.IO;
using Quarl.Parameters;

namespace Brisel.Tasks.Psychoacoustic.Tests;

/// <summary>What every hearing task has from its base.</summary>
public sealed class LifeCycleTests : IDisposable
{
    private readonly TaskHost task = new();
    private readonly HeadlessHost host;

    public LifeCycleTests() => host = task.Host;

    public void Dispose() => task.Dispose();

    [Theory]
    [InlineData(0.1)]
    [InlineData(0.1037)]
    [InlineData(0.1099)]
    [InlineData(0.1151)]
    public void What_a_press_plays_is_heard_within_a_frame_and_a_buffer(double delay)
    {
        const double buffer = 0.01;
        Begin<Echo>();
        host.Run(0.5);
        // Taken before PressAfter, which moves the clock on. Both this and the time of the sound
        // count in seconds on the host's clock.
        var pressed = host.Engine.Clock.Real + delay;
        host.PressAfter(delay, "Now");
        // Two values in Played make one moment, left and right, so index 44100 is 22050 / 44100 =
        // 0.5 s. If nothing was played the index is -1 and the result just the buffer, which lies
        // before the press and fails the test.
        var heard = buffer + Array.FindIndex(host.Played, sample => sample != 0) / 2 / 44100.0;
        Assert.InRange(heard - pressed, 0, host.FrameSeconds + buffer);
    }

    /// <summary>Somebody who hears a sound twice knows more than they should.</summary>
    [Theory]
    [InlineData(2)]
    [InlineData(5)]
    public void A_trial_whose_sound_had_a_gap_begins_anew(int gaps)
    {
        // The property is static because the host makes the panel itself, and it has to be set
        // before Begin starts the first attempt.
        Stuttering.Gaps = gaps;
        Begin<Stuttering>();
        // Two gaps are passed over with new attempts and no message. With five, a message stops
        // the task until somebody presses Ok, however long that takes.
        if (gaps > 2)
        {
            host.RunUntil(() => host.Shows("There were gaps in the sounds"));
            host.Run(10);
            host.Press("Ok");
        }
        host.RunUntil(() => !BatteryManager.IsRunning);
        host.Run(0.5);
        var trial = TaskHost.Records("Custom_Tone0").Single()!;
        // Attempts with a gap count as interruptions and the first clean one ends the trial: 2
        // gaps give attempt 3, interrupted 2. Single shows that the failed attempts leave no
        // records of their own.
        Assert.Equal($"Attempt {gaps + 1}, interrupted {gaps}", $"Attempt {trial["Attempt"]}, interrupted {trial["Interruptions"]}");
    }

    /// <summary>The list has as many files as there are trials, although another trial is prepared at the end.</summary>
    [Fact]
    public void Each_file_that_a_script_names_is_heard_in_its_trial()
    {
        string[] files = ["One.wav", "Two.wav", "Three.wav"];
        var folder = DataManagement.PathForDataSubDirectory("Modules", "Custom");
        foreach (var file in files) WaveEncoding.SaveFile(Path.Combine(folder, file), 1, 44100, [.. Enumerable.Repeat(0.5f, 44100)]);
        task.Register(HearingTask.Of<YesNoTask, YesNoPanel>());
        // The count starts at -1, so the first NextTrial makes it 0 and picks "One.wav". A fourth
        // call makes it 3, and asking for a file then would fail, as the list ends at 2.
        var assessment = Assessments.New(stimuli => stimuli.Add<CustomImportStimulus>("Recording", recording => recording.Choose<ScriptedImportScheme>(
            "ImportScheme", scheme => scheme.Script = """
                List<string> files = new List<string>() { "One.wav", "Two.wav", "Three.wav" };
                int trial = -1;
                void Initialize() { }
                void NextTrial() { trial++; }
                string GetFilepath(bool target) { return files[trial]; }
                """), Assessments.Level(50)));
        // One track of three steps gives three trials, one for each file.
        assessment.Choose<YesNoTask>(
            "TaskConfiguration",
            yesNo => yesNo.Choose<ProgressiveAlgorithm>("Algorithm", procedure => (procedure.Tracks, procedure.Steps) = (1, files.Length)));
        task.Begin(assessment);
        for (var trial = 0; trial < files.Length; trial++)
        {
            host.RunUntil(() => host.Shows("Did you hear the sound?"));
            // Every trial is interrupted once before it is answered. If going on called NextTrial
            // again, the script would skip a file and the logged names would no longer match the
            // list.
            host.Press("Quit");
            host.PressAfter(5, "No, go on");
            // Gives the task time to go on after the question, before the test waits for the
            // buttons again.
            host.Run(1);
            host.RunUntil(() => host.Shows("Did you hear the sound?"));
            host.PressAfter(1, "Yes");
        }
        host.RunUntil(() => !BatteryManager.IsRunning);
        host.Run(0.5);
        Assert.Equal(files, TaskHost.Records("Custom_Recording").Select(trial => $"{trial!["Sound"]!["Drawn"]![0]!["Value"]}"));
        Assert.Equal("LocalAssessment", $"{TaskHost.Records("BatteryLog").Single()!["StageType"]}");
    }

    /// <summary>
    /// Registers TPanel as the player of the yes-no task and then begins. The order matters, since
    /// the battery has to know the panel when the assessment starts.
    /// </summary>
    private void Begin<TPanel>() where TPanel : StagePanel, IPlays<LocalAssessmentStageInfo>, new()
    {
        task.Register(HearingTask.Of<YesNoTask, TPanel>());
        var assessment = Assessments.New(stimuli => stimuli.AddTone(1000, 200, Assessments.Level(50)));
        assessment.Choose<YesNoTask>("TaskConfiguration");
        task.Begin(assessment);
    }

    /// <summary>Answers a press with a sound.</summary>
    private sealed class Echo : AssessmentPanel<IYesNoTask>
    {
        protected override IEnumerator<Wait?> PlayTrials()
        {
            BeginTrial(true);
            // The sound is ready before the button is offered, so only Play is left to do after
            // the press and the test measures no preparation.
            yield return Wait.For(PrepareSound(0));
            var answers = Room.Add<Answers<bool>>();
            answers.Add(Room, "Now", true);
            yield return answers.Ask();
            Player.Play();
            // Keeps the trial open until the sound has ended, so that it isn't cut off by the end
            // of the task.
            yield return Wait.Until(() => !Player.IsPlaying);
        }
    }

    /// <summary>A task whose first sounds come with gaps.</summary>
    private sealed class Stuttering : AssessmentPanel<IYesNoTask>
    {
        /// <summary>
        /// The value is read from the panel when LogTrial is called, so the column holds the number
        /// of the last attempt.
        /// </summary>
        private static readonly LogRecord<Stuttering> Trial = new() { { "Attempt", "", task => task.attempt } };
        private int attempt;

        public static int Gaps { get; set; }

        /// <summary>
        /// With Gaps at 2, attempts 1 and 2 report a gap of 0.01 and attempt 3 reports none, which
        /// ends the repetitions.
        /// </summary>
        protected override double Gap => attempt <= Gaps ? 0.01 : 0;

        protected override IEnumerator<Wait?> PlayTrials()
        {
            // Takes the method and not a started enumerator, so that Present can be begun again
            // from its first line after a gap. Logging stands outside and happens once, after an
            // attempt has gone through.
            yield return InOneGo(Present);
            Measurement.LogTrial(Trial, this);
        }

        private IEnumerator<Wait?> Present()
        {
            // Counted inside the part that is repeated. Outside it the number would stay at 1, and
            // Gap would never fall to 0.
            attempt++;
            BeginTrial(true);
            yield return Wait.For(PlaySound(0, () => { }));
        }
    }
}
