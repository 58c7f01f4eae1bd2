/*
 * Plays yes/no trials until the algorithm is done, then reports the counts to the task. Play
 * prepares each trial, pauses, decides whether it is a catch trial and plays the sound. TakeAnswer
 * then opens the buttons, waits, logs, and either submits the answer or lets Explain say what went
 * wrong. The counts live in fields, since both methods change them.
 */
using Brisel.Shell;
using Brisel.Stimuli.YesNo;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Tasks.Psychoacoustic;

/// <summary>
/// A sound, and the question whether it was heard. The answers lead the procedure to what is just heard. Now and then there is
/// nothing to hear: who says yes to that guesses, and is told so.
/// </summary>
public sealed partial class YesNoTaskEngine : AssessmentEngine<IYesNoTask>
{
    private const double EngagementTimeout = 5;

    private readonly List<double> responseTimes = [];
    private ConfigurationOptions texts = null!;
    private YesNoView view = null!;
    private Message error = null!;
    private Message engagement = null!;
    private int trialNum;
    private int timeoutCount;
    private int catchTrialCount;
    private int falseAlarmCount;

    protected override string TaskName => "YesNoTask";

    protected override int SoundsInTrial => Task.HasCatchTrials() ? 2 : 1;

    protected override IEnumerator<Wait?> Play()
    {
        texts = BatteryManager.GetConfiguration<ConfigurationOptions>();
        QuitButton.SetText(texts.QuitButtonText);
        view = new(Room, Task.HideButtons);
        error = new(Room, "Error", texts.ErrorConfirmedText);
        engagement = new(Room, "Engagement", texts.EngagementNoButtonText, texts.EngagementYesButtonText);

        // The number of trials with a sound before the next catch trial; 0 means that the next
        // trial is one.
        var untilCatch = Task.GetNextCatchTrial();
        while (true)
        {
            BeginTrial(Task.HasCatchTrials() ? [true, false] : [true]);
            view.Instructions = "";
            yield return Wait.Seconds(Task.InterTrialInterval);
            view.HideAnswers();
            // Asked only after BeginTrial and the pause, so the last round begins a trial that is
            // neither played nor counted.
            if (Task.GetAlgorithm().IsDone()) break;

            var isCatch = untilCatch == 0;
            // Uses the isCatch of this trial, so it has to come after the line above. With a draw
            // of 1, one trial has a sound, the next is a catch trial, and then there is a new
            // draw.
            untilCatch = isCatch ? Task.GetNextCatchTrial() : untilCatch - 1;
            if (isCatch) catchTrialCount++;
            yield return Wait.For(PlaySound(isCatch ? 1 : 0, () => view.Instructions = Task.PresentationText));
            yield return Wait.For(TakeAnswer(isCatch));
        }

        // Since trialNum goes up once for each logged trial, it is now their number. The average
        // is -1 if nobody answered at all.
        Task.NotifyStats(
            trialNum, responseTimes.DefaultIfEmpty(-1).Average(), timeoutCount, catchTrialCount, falseAlarmCount);
    }

    /// <summary>
    /// Takes isCatch as an argument, because Play has already moved its countdown on to the next
    /// trial.
    /// </summary>
    private IEnumerator<Wait?> TakeAnswer(bool isCatch)
    {
        view.Instructions = Task.ResponseText;
        view.OpenAnswers();
        yield return Wait.EndOfFrame;
        // Each trial gets a new reaction, shared with the view, so that an earlier answer can't
        // count for this one. It is made only when the frame that opened the buttons has ended.
        var answer = view.Answer = new();
        yield return answer.Within(Task.HasTimeout() ? Task.Timeout : double.PositiveInfinity);
        view.CloseAnswers();
        // Logged before the branches below, so timeouts are written down too, with -1 as the
        // response.
        Log(isCatch, answer);

        if (answer.Response is not { } heard)
        {
            timeoutCount++;
            yield return Wait.For(Explain(Task.TimeoutText, Task.TimeoutTextDuration));
            yield break;
        }

        responseTimes.Add(answer.ReactionTime);
        // The algorithm learns only of answers to real sounds. In catch trials a yes raises the
        // count, and the error text comes once the count exceeds the forgiven number.
        if (!isCatch)
        {
            Task.GetAlgorithm().SubmitTrialResult(heard);
        }
        else if (heard && ++falseAlarmCount > Task.GetFalseAlarmsForgiven())
        {
            yield return Wait.For(Explain(Task.ErrorText, Task.ErrorTextDuration));
        }
    }

    /// <summary>
    /// Also moves trialNum on, so it has to be called exactly once for each trial. The first trial
    /// is logged as 0.
    /// </summary>
    private void Log(bool isCatch, Reaction<bool> answer) => Measurement.LogTrial(new()
    {
        ["Trial"] = trialNum++,
        ["Response"] = answer.Response switch { true => 1, false => 0, null => -1 },
        ["IsCatch"] = isCatch,
        ["PresentationTime"] = Player.Onset,
        ["ResponseWindowStartTime"] = answer.PresentationTime,
        ["ResponseTime"] = answer.ResponseTime,
        ["Sound"] = Measurement.DescribeSound(isCatch ? 1 : 0),
    });

    /// <summary>Says what went wrong. Who doesn't get past it in time may no longer be there.</summary>
    private IEnumerator<Wait?> Explain(string text, double seconds)
    {
        yield return Wait.For(error.Show(text, seconds));
        view.HideAnswers();
        if (error.Answer.Seconds <= EngagementTimeout) yield break;

        yield return Wait.For(engagement.Show(texts.EngagementBodyText, title: texts.EngagementTitleText));
        // The buttons were given with no first and yes second, so 1 means yes. Changing their
        // order in Play means changing this number.
        var isReady = engagement.Answer.Button == 1;
        if (Task.GetAlgorithm() is ModifiedHughsonWestlakeAlgorithm algorithm) algorithm.LapseAbort(breakRequested: !isReady);
    }
}
