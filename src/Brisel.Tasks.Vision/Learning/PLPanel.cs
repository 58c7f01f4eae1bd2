/*
 * Plays an assessment from its first trial to the log of its results. Play sets up the screen and
 * the trials, then repeats interval, trial, log entry, report to the algorithm and feedback until
 * the algorithm is done; HandOver then passes on the results. A single PLTrials object serves the
 * whole run: Present fills it anew for each trial, and the log and the feedback read from it.
 */
using Brisel.Shell;
using Brisel.Stimuli;
using Quarl.Audio;
using Quarl.Data;
using Quarl.Host;
using Quarl.IO;
using Quarl.Mathematics;
using Quarl.Parameters;
using Quarl.Utility;

namespace Brisel.Tasks.Vision;

/// <summary>
/// Plays the tasks in which people learn to see: a mark for the eyes, a glimpse of something, a question about it, and whether the answer
/// was right. A procedure makes the next trial harder or easier.
/// </summary>
public sealed class PLPanel : TaskPanel<LocalPLAssessmentStageInfo>
{
    private const int HighestTone = 21;

    private QuarlClipPlayer clipPlayer = null!;
    private Label parameters = null!;
    private PLTask task = null!;
    private PLScreen screen = null!;
    private PLTrials trials = null!;
    private string name = "";
    private Moment startTime;
    /// <summary>
    /// Right answers that were met with a counting note. A wrong one doesn't reset it, so the climb
    /// goes on where it was.
    /// </summary>
    private int hitCount;

    private PLAssessmentInfo Assessment => StageInfo.PLAssessmentInfo;

    protected override QuitWords QuitWords => QuitWords.OfBattery;

    public override void FocusLost()
    {
        base.FocusLost();
        clipPlayer.Clear();
        StageInfo?.PLAssessmentInfo.Templates.Unlink();
    }

    protected override void OnCreated()
    {
        Node.OnMeanLight();
        base.OnCreated();
        clipPlayer = Node.Add<QuarlClipPlayer>();
        parameters = Node.AddParameterDisplay();
    }

    protected override IEnumerator<Wait?> Play()
    {
        task = (PLTask)Assessment.PLTaskConfiguration;
        // Initializes the algorithm, so it must come before anything asks whether that is done.
        Assessment.Begin(ScriptContext);
        startTime = Epoch.Time;
        name = FilePath.SanitizeForFilename(Assessment.Name, ' ', $"Custom{task.GetSelectionSerializationName()}");
        parameters.Node.Active = Assessment.PLTestingFeatures.GetDisplayParameters();
        screen = new(Room, task);
        trials = task.CreateTrials(screen);
        if (trials.CuePlayer is not null) yield return Wait.For(AwaitSound());
        if (IsSilent) task.Algorithm.GoUnheard();
        var (distance, dpi) = VisualCalibration.InForce;
        var log = LogManager.CreateNewAssessmentLogFile(
            name, task.PresentationName, Assessment.Serialize(), ScriptContext.Serialize(), new()
            {
                ["Distance"] = distance, ["DPI"] = dpi, ["Calibrated"] = VisualCalibration.IsCalibrated,
            });
        while (true)
        {
            parameters.Text = string.Join('\n', Assessment.Templates.DescribeParameters());
            yield return Wait.Shown(task.IntertrialInterval.GetDuration());
            // Checked after the interval, so the last trial is followed by one, too.
            if (task.Algorithm.IsDone()) break;
            yield return InOneGo(Present);
            // Parameters and log entry come before SubmitTrialResult, which may change the values:
            // the log must name those that this trial had.
            trials.Parameters = Assessment.Templates.GetLoggedParameters();
            trials.Times["FeedbackTime"] = Epoch.Time;
            trials.Write(log);
            trials.Number++;
            task.Algorithm.SubmitTrialResult(trials.IsCorrect);
            yield return Wait.For(ShowFeedback());
        }
    }

    protected override void HandOver()
    {
        // Comes first, so that the script context already holds the results when it is logged.
        var thresholds = Assessment.PopulateOutputs(ScriptContext);
        LogManager.LogPLAssessment(name, task.PresentationName, startTime, thresholds, ScriptContext, Assessment.Templates.Procedure.GetOutcomeMetaData());
        PlayerData.Save();
    }

    protected override void OnPaused()
    {
        clipPlayer.Stop();
        trials.CuePlayer?.Stop();
    }

    private IEnumerator<Wait?> Present()
    {
        // Present may run more than once for the same trial, so times of a broken attempt must go.
        // New values are drawn as well, but the algorithm hears nothing of the attempt.
        trials.Times.Clear();
        Assessment.PrepareTrial();
        screen.Arrange();
        // What is shown would have another size in another window.
        Engine.Screen.Resized += StartOver;
        try
        {
            yield return Wait.For(trials.Present());
            // Ends the attempt before the question is asked; the finally block still cleans up.
            if (trials.CuePlayer is { } player && !WasSpokenWhole(player)) yield break;
            yield return screen.Answers.Ask(task.ResponseWindowDuration.GetSeconds());
        }
        finally
        {
            // Also runs when the iterator is disposed midway, so no handler stays behind. From
            // here on, a resized window no longer restarts the trial: the answer has been given.
            Engine.Screen.Resized -= StartOver;
            trials.Hide();
        }
        var reaction = screen.Answers.Reaction;
        // Set even when null, so that the answer of the trial before doesn't linger. Without an
        // answer, the times have no ResponseTime.
        trials.Response = reaction.Response;
        trials.Times.Note(reaction.PresentationTime);
        if (reaction.Response is not null) trials.Times["ResponseTime"] = reaction.ResponseTime;
        yield return Wait.Shown(task.PostResponseBlankDuration.GetSeconds());
    }

    private IEnumerator<Wait?> ShowFeedback()
    {
        // The sound doesn't depend on the duration: with 0 seconds it is still played, and only
        // the picture is left out.
        if (GetFeedbackSound() is { } sound) clipPlayer.PlayStream(sound);
        if (task.FeedbackDuration.GetSeconds() is not (> 0 and var seconds)) yield break;
        screen.ShowFeedback(trials);
        yield return Wait.Shown(seconds);
        screen.HideFeedback();
    }

    /// <summary>
    /// The order of the cases counts: None silences wrong answers, too, and both other types share
    /// the failure sound. Only a right answer under Counting reaches the last case and moves
    /// hitCount on.
    /// </summary>
    private IQuarlStream? GetFeedbackSound() => (task.AuditoryFeedbackType, trials.IsCorrect) switch
    {
        (AuditoryFeedbackType.None, _) => null,
        (_, false) => FeedbackSounds.TwoToneFailure(),
        (AuditoryFeedbackType.TwoTone, true) => FeedbackSounds.TwoToneSuccess(),
        _ => FeedbackSounds.HarmonicComplex(GeneralMath.PingPong(hitCount++, HighestTone), NoteProgression.Scale, 1, 3, 0.2),
    };
}
