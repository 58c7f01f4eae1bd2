/*
 * Plays the trials of a hearing task: a wait, a sound, and a decision whether the press was a hit,
 * a miss or a false alarm. PlayTrials builds the view and the messages, then repeats Present, the
 * log and Judge until the algorithm is done. Present leaves its result in outcome, which the log,
 * Judge and the wait of the next trial read, so it has to finish first. Hits and misses reach the
 * algorithm, false alarms don't. The counts and the mean response time go to the task only after
 * the loop.
 */
using Brisel.Shell;
using Quarl.Host;
using Quarl.Parameters;
using Quarl.Utility;

namespace Brisel.Tasks.Psychoacoustic;

/// <summary>
/// Sounds come now and then, and the participant presses a button whenever they hear one. Its time tells whether a press belongs to
/// the sound: the time at which it was pressed, and not that of the frame that deals with it.
/// </summary>
public sealed partial class OpenIntervalPanel : AssessmentPanel<IOpenIntervalTask>
{
    /// <summary>Who needs longer, in seconds, to say that they are there wasn't.</summary>
    private const double EngagementTimeout = 5;

    /// <summary>
    /// The entries read the panel's fields when a trial is logged, so they tell of the trial that
    /// Present has just ended. A press after the window is a miss too, and its time is therefore
    /// logged as -1.
    /// </summary>
    private static readonly LogRecord<OpenIntervalPanel> Trial = new("Hearing tasks", "Open interval, after each trial:")
    {
        { "Trial", "Number of the trial, from 0.", task => task.TrialNum },
        { "Correct", "Whether the sound was heard.", task => task.outcome == Outcome.Hit },
        { "Responsed", "Whether the button was pressed.", task => task.outcome != Outcome.Miss },
        { "StimulusPresented", "Whether the sound had begun by then.", task => task.outcome != Outcome.FalseAlarm },
        { "TrialStartTime", "ms since 1970", "From when on the participant waited for the sound.", task => task.startTime },
        {
            "PresentationTime", "ms since 1970", "When the sound began; -1 if it hadn't.",
            task => task.outcome == Outcome.FalseAlarm ? -1 : task.Player.Onset, task => task.outcome != Outcome.FalseAlarm
        },
        {
            "ResponseTime", "ms since 1970", "When the button was pressed; -1 if it wasn't.",
            task => task.outcome == Outcome.Miss ? -1 : task.view.Answers.Reaction.ResponseTime, task => task.outcome != Outcome.Miss
        },
        { "Sound", "How the sound was made, if there was one: what was drawn by chance, the calibration, and the volume of the device (1 is full).", task => task.outcome == Outcome.FalseAlarm ? null : task.Measurement.DescribeSound(0) },
    };

    private readonly List<double> responseTimes = [];
    private ConfigurationOptions texts = null!;
    private OpenIntervalView view = null!;
    private Message error = null!;
    private Message engagement = null!;
    private Moment startTime;
    private Outcome outcome;
    private int falseAlarmCount;

    /// <summary>
    /// None stands only until the first trial is decided, so the first sound comes after a drawn
    /// wait.
    /// </summary>
    private enum Outcome { None, Hit, Miss, FalseAlarm }

    protected override double PauseAtEnd => 1;

    protected override IEnumerator<Wait?> PlayTrials()
    {
        texts = BatteryManager.GetConfiguration<ConfigurationOptions>();
        QuitButton.SetText(texts.QuitButtonText);
        view = new(Room, Task.FeedbackDuration / 1000) { Instructions = WhereShown(Task.InstructionsText, texts.InstructionsText) };
        error = new(Room, "Error", (texts.ErrorConfirmedText, []));
        engagement = new(Room, "Engagement", (texts.EngagementYesButtonText, YesNoKeys.Yes), (texts.EngagementNoButtonText, YesNoKeys.No));

        for (; !Task.Algorithm.IsDone(); TrialNum++)
        {
            // Whoever has missed a sound gets the next one at once.
            var wait = outcome == Outcome.Miss ? 0 : Task.PreStimulusInterval.GetDuration();
            yield return InOneGo(() => Present(wait));
            Measurement.LogTrial(Trial, this);
            yield return Wait.For(Judge());
        }

        Task.TrialCount = TrialNum;
        // Hits after 300 and 500 ms give 400. Without a hit the lone -1 is the average, where
        // Average on an empty list would throw.
        Task.AverageResponseTime = responseTimes.DefaultIfEmpty(-1).Average();
        Task.FalseAlarmCount = falseAlarmCount;
    }

    /// <summary>Milliseconds from the beginning of the sound; not a number if it hadn't begun.</summary>
    private double ResponseTime => view.Answers.Reaction.UndisturbedTime - Player.Onset;

    /// <summary>
    /// The option only decides whether the task's own text appears; its wording isn't used.
    /// </summary>
    private static string WhereShown(string text, string option) => string.IsNullOrWhiteSpace(option) ? "" : text;

    /// <summary>A wait, and then a sound, until the button is pressed or the time for that is over.</summary>
    private IEnumerator<Wait?> Present(double wait)
    {
        BeginTrial(true);
        startTime = Epoch.Time;
        var played = false;
        // The reaction of an earlier trial may still be there. IsPressed compares with it, so that
        // an old press can't end this trial.
        var before = view.Answers.Reaction;
        var asking = RunBeside(view.Answers.Ask());
        try
        {
            var begin = Time.Now + wait;
            yield return Wait.Until(() => IsPressed() || Time.Now >= begin);
            // The button is looked at again after the wait and after the preparation, since a
            // press during either must keep the sound from starting.
            if (!IsPressed()) yield return Wait.For(PrepareSound(0));
            if (!IsPressed())
            {
                Player.Play();
                played = true;
                // In an automated run, an inaudible sound gets no answer and becomes a miss at the
                // end of its window.
                if (Automated && Measurement.IsAudible) Run(AnswerAutomatically());
                // A sound that had to give way, or couldn't be played, has no window.
                yield return Wait.Until(() =>
                    IsPressed() || Epoch.Time - Player.Onset >= Task.ResponseTimeInterval || double.IsNaN(Player.Onset) && !Player.IsPlaying);
            }
        }
        finally
        {
            asking.Stop();
        }

        // With a window of 3000 ms, a press at 3000 is a hit and one at 3010 a miss. A press
        // before the onset gives a negative time, and one without an onset NaN; !(ResponseTime >=
        // 0) catches both, while ResponseTime < 0 would let NaN through.
        outcome = !IsPressed() ? Outcome.Miss
            : !played || !(ResponseTime >= 0) ? Outcome.FalseAlarm
            : ResponseTime > Task.ResponseTimeInterval ? Outcome.Miss
            : Outcome.Hit;
        yield return Wait.Until(() => !Player.IsPlaying);
        if (played) WasHeardWhole();

        bool IsPressed() => view.Answers.Reaction is { Response: not null } reaction && reaction != before;
    }

    private IEnumerator<Wait?> AnswerAutomatically()
    {
        // Milliseconds over 3000 are a third of the window in seconds: 3000 ms give 1 s.
        yield return Wait.Seconds(Task.ResponseTimeInterval / 3000);
        view.Answers.Choose(true);
    }

    private IEnumerator<Wait?> Judge()
    {
        switch (outcome)
        {
            case Outcome.Hit:
                responseTimes.Add(ResponseTime);
                Task.Algorithm.SubmitTrialResult(true);
                break;
            case Outcome.Miss:
                Task.Algorithm.SubmitTrialResult(false);
                if (Task.Algorithm is ModifiedHughsonWestlakeAlgorithm algorithm && algorithm.HadLapse())
                {
                    yield return Wait.For(engagement.Show(texts.EngagementBodyText, title: texts.EngagementTitleText));
                    // Button 0 is Yes, which the message was given first. No aborts with a request
                    // for a break; a Yes after more than 5 s aborts without one.
                    var isReady = engagement.Answer.Button == 0;
                    if (!isReady || engagement.Answer.Seconds > EngagementTimeout) algorithm.LapseAbort(breakRequested: !isReady);
                }
                break;
            // The guard itself counts, so forgiven false alarms are in falseAlarmCount too. With 3
            // forgiven, the fourth brings the first warning.
            case Outcome.FalseAlarm when ++falseAlarmCount > Task.FalseAlarmWarning.GetFalseAlarmsForgiven():
                var warning = Task.FalseAlarmWarning;
                yield return Wait.For(error.Show(WhereShown(warning.ErrorText, texts.ErrorText), warning.ErrorTextDuration));
                break;
        }
    }
}
