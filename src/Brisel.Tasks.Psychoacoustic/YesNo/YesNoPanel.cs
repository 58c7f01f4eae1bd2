/*
 * Runs the trials of the yes/no task and passes the answers to the algorithm that chooses the
 * level. PlayTrials is the main loop: Present plays the sound and collects the answer, the trial
 * is logged, and Judge submits the answer or explains a mistake through Explain. These steps share
 * the fields isCatch and Answer, so both must stay as they are from Present until Judge has ended.
 * The counts are kept in fields and given to the task only after the loop.
 */
using Brisel.Shell;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Tasks.Psychoacoustic;

/// <summary>
/// A sound, and the question whether it was heard. The answers lead the procedure to what is just heard. Now and then there is
/// nothing to hear: who says yes to that guesses, and is told so.
/// </summary>
public sealed partial class YesNoPanel : AssessmentPanel<IYesNoTask>
{
    /// <summary>
    /// Seconds. Whoever needs longer than this to get past a message is asked whether they are
    /// ready to continue.
    /// </summary>
    private const double EngagementTimeout = 5;
    private const double SecondsUntilAutomaticAnswer = 1;

    /// <summary>
    /// The functions read the panel's current state, so a trial has to be logged before the next
    /// one changes isCatch or the answer. In "Response" the second function is false exactly when
    /// the first gives -1.
    /// </summary>
    private static readonly LogRecord<YesNoPanel> Trial = new("Hearing tasks", "Yes/no task, after each trial:")
    {
        { "Trial", "Number of the trial, from 0.", task => task.TrialNum },
        {
            "Response", "1 for \"yes\", 0 for \"no\", -1 without an answer.",
            task => task.Answer.Response switch { true => 1, false => 0, null => -1 }, task => task.Answer.Response is not null
        },
        { "IsCatch", "Whether there was nothing to hear.", task => task.isCatch },
        { "PresentationTime", "ms since 1970", "When the sound began.", task => task.Player.Onset },
        { "ResponseWindowStartTime", "ms since 1970", "From when on there was an answer to be given.", task => task.Answer.PresentationTime },
        { "ResponseTime", "ms since 1970", "When the answer was pressed, or the time for it was over.", task => task.Answer.ResponseTime },
        { "Sound", "How the sound was made: what was drawn by chance, the calibration, and the volume of the device (1 is full).", task => task.Measurement.DescribeSound(task.isCatch ? 1 : 0) },
    };

    private readonly List<double> responseTimes = [];
    private ConfigurationOptions texts = null!;
    private AnswerRow<bool> view = null!;
    private Message error = null!;
    private Message engagement = null!;
    private bool isCatch;
    private int timeoutCount;
    private int catchTrialCount;
    private int falseAlarmCount;

    /// <summary>
    /// The second sound is the one for catch trials. This number has to match the length of the
    /// list that Present gives to BeginTrial.
    /// </summary>
    protected override int SoundsInTrial => CatchTrials.HasCatchTrials() ? 2 : 1;

    private Reaction<bool> Answer => view.Answers.Reaction;

    private ICatchTrialScheme CatchTrials => Task.CatchTrialScheme;

    protected override IEnumerator<Wait?> PlayTrials()
    {
        texts = BatteryManager.GetConfiguration<ConfigurationOptions>();
        QuitButton.SetText(texts.QuitButtonText);
        view = new(Room, Task.HideButtons);
        view.AddButton("Yes", true, YesNoKeys.Yes);
        view.AddButton("No", false, YesNoKeys.No);
        // One message serves both mistakes, a false alarm and a timeout; only the text and the
        // duration differ.
        error = new(Room, "Error", (texts.ErrorConfirmedText, []));
        // The order of the buttons matters: Explain takes button 0 to mean yes.
        engagement = new(Room, "Engagement", (texts.EngagementYesButtonText, YesNoKeys.Yes), (texts.EngagementNoButtonText, YesNoKeys.No));

        // Counts the trials with a sound that are still to come before the next catch trial. From
        // 2 it goes 2, 1, 0: two trials with a sound, then a catch trial, then a new draw. From -1
        // it goes further down and doesn't meet 0.
        for (var untilCatch = CatchTrials.GetNextCatchTrial(); ; untilCatch = isCatch ? CatchTrials.GetNextCatchTrial() : untilCatch - 1)
        {
            isCatch = untilCatch == 0;
            yield return InOneGo(Present);
            // Present has left before playing anything, so this round must not be counted or
            // logged.
            if (IsDone) break;
            if (isCatch) catchTrialCount++;
            // Comes before Judge, so that the sound is described before the answer is submitted to
            // the algorithm, and before TrialNum goes up, so that the numbers begin at 0.
            Measurement.LogTrial(Trial, this);
            TrialNum++;
            yield return Wait.For(Judge());
        }

        Task.TrialCount = TrialNum;
        // Answers in catch trials are part of the average, and timeouts are not. Without any
        // answer the result is -1, where Average alone would throw on the empty list.
        Task.AverageResponseTime = responseTimes.DefaultIfEmpty(-1).Average();
        Task.TimeoutScheme.NotifyTimeoutStats(timeoutCount);
        CatchTrials.NotifyCatchTrialStats(catchTrialCount, falseAlarmCount);
    }

    /// <summary>A pause, and then the sound and the question, if there is another trial.</summary>
    private IEnumerator<Wait?> Present()
    {
        // Place 0 is the sound to detect and place 1 the one for catch trials. PlaySound,
        // DescribeSound and this list have to agree on these places.
        BeginTrial(CatchTrials.HasCatchTrials() ? [true, false] : [true]);
        view.Instructions = "";
        yield return Wait.Seconds(Task.IntertrialInterval.GetDuration());
        view.HideAnswers();
        if (AskWhetherDone(Task.Algorithm)) yield break;

        yield return Wait.For(PlaySound(isCatch ? 1 : 0, () => view.Instructions = Task.PresentationText));
        // The built-in question appears only if both texts are empty. With a presentation text but
        // no response text, the line goes blank after the sound.
        view.Instructions = Task.PresentationText + Task.ResponseText == "" ? "Did you hear the sound?" : Task.ResponseText;
        // Runs beside the wait below. The delay in AnswerAutomatically lets Ask begin before the
        // answer is chosen.
        if (Automated) Run(AnswerAutomatically());
        yield return view.Answers.Ask(Task.TimeoutScheme.IsEnabled() ? Task.TimeoutScheme.Timeout : double.PositiveInfinity);
    }

    private IEnumerator<Wait?> AnswerAutomatically()
    {
        yield return Wait.Seconds(SecondsUntilAutomaticAnswer);
        // Plays an honest listener: yes only if there is a sound and it is audible, and so no in
        // each catch trial.
        view.Answers.Choose(!isCatch && Measurement.IsAudible);
    }

    private IEnumerator<Wait?> Judge()
    {
        // A timeout tells nothing about hearing, so the algorithm gets no result. This goes for
        // catch trials too, which still count as catch trials.
        if (Answer.Response is not { } heard)
        {
            timeoutCount++;
            yield return Wait.For(Explain(Task.TimeoutScheme.TimeoutText, Task.TimeoutScheme.TimeoutTextDuration));
            yield break;
        }

        responseTimes.Add(Answer.ReactionTime);
        // Only trials with a sound may reach the algorithm; an answer to a catch trial would shift
        // the level it looks for. The false alarm count goes up only on a yes, because && skips
        // the increment after a no.
        if (!isCatch)
        {
            Task.Algorithm.SubmitTrialResult(heard);
        }
        else if (heard && ++falseAlarmCount > CatchTrials.GetFalseAlarmsForgiven())
        {
            yield return Wait.For(Explain(CatchTrials.ErrorText, CatchTrials.ErrorTextDuration));
        }
    }

    /// <summary>Says what went wrong. Who doesn't get past it in time may no longer be there.</summary>
    private IEnumerator<Wait?> Explain(string text, double seconds)
    {
        yield return Wait.For(error.Show(text, seconds));
        view.HideAnswers();
        if (error.Answer.Seconds <= EngagementTimeout) yield break;

        yield return Wait.For(engagement.Show(texts.EngagementBodyText, title: texts.EngagementTitleText));
        var isReady = engagement.Answer.Button == 0;
        // LapseAbort is called whether people are ready or not; the answer only decides whether a
        // break is requested. Other algorithms aren't told, and the trials go on.
        if (Task.Algorithm is ModifiedHughsonWestlakeAlgorithm algorithm) algorithm.LapseAbort(breakRequested: !isReady);
    }
}
