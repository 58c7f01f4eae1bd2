using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Tasks.Psychoacoustic;

/// <summary>What panels ask of a task in which speech is heard.</summary>
public interface ISpeechTask
{
    /// <summary>Seconds.</summary>
    double InterTrialInterval { get; }

    /// <summary>Whether answers can be given while there is still something to hear. They end the sound.</summary>
    bool Interruptible { get; }

    IBinaryOutcomeAlgorithm GetAlgorithm();
}

/// <summary>Where a participant tells what was said. Presses take their times from <c>Epoch.Time</c>.</summary>
public interface IAnswerBoard
{
    /// <summary>Whether the answer is complete and final.</summary>
    bool IsAnswered { get; }

    /// <summary>Forgets the last answer.</summary>
    void Clear();

    /// <summary>Begins or ceases to take presses.</summary>
    void SetOpen(bool open);
}

/// <summary>
/// The base of tasks in which speech is heard. In each trial something is said, and the participant tells on a board what it was.
/// The task brings the board, tells which answers are right, and writes them down.
/// </summary>
public abstract class SpeechPanel<TTask, TBoard> : AssessmentPanel<TTask> where TTask : class, ISpeechTask where TBoard : IAnswerBoard
{
    /// <summary>How much of the room's upper end is for feedback, and for help while there is none.</summary>
    protected const float FeedbackHeight = 160;

    private const float EarSize = 128;

    private Label feedback = null!;
    private Node help = null!;
    private EarPicture ear = null!;

    protected TBoard Board { get; private set; } = default!;

    /// <summary>Whether the last answer was right.</summary>
    protected bool IsCorrect { get; private set; }

    protected virtual string CorrectText => "Correct";

    protected virtual string IncorrectText => "Incorrect";

    /// <summary>For how many seconds the task stops for feedback, and then takes it away. Null: it stays until the next sound.</summary>
    protected virtual double? FeedbackDuration => null;

    /// <summary>Says in one line what to do.</summary>
    protected abstract string Help { get; }

    /// <summary>Called once, before the first trial.</summary>
    protected abstract TBoard CreateBoard();

    /// <summary>Whether what is on the board is what was said.</summary>
    protected abstract bool Judge();

    /// <summary>Writes down the trial that has ended.</summary>
    protected abstract void LogTrial();

    protected sealed override IEnumerator<Wait?> PlayTrials()
    {
        Board = CreateBoard();
        feedback = AtTop(Room.Add("Feedback")).Add(new Label { Size = Theme.HeadingSize, Bold = true, Alignment = Align.Center, CatchesPointer = false });
        help = AtTop(Room.Row("Help", Theme.Gap, alignment: Align.Center));
        ear = help.Add("Ear").Sized(EarSize, EarSize).Add(new EarPicture { CatchesPointer = false });
        var line = help.Text(Help, Theme.ReadingSize, alignment: Align.Center);
        (line.SmallestSize, line.CatchesPointer) = (Theme.SmallestReadingSize, false);
        help.Add("Balance").Sized(EarSize);
        ShowAbove();
        for (; ; TrialNum++)
        {
            yield return InOneGo(Present);
            if (IsDone) break;
            IsCorrect = Judge();
            LogTrial();
            Task.GetAlgorithm().SubmitTrialResult(IsCorrect);
            if (!ShowsFeedback || FeedbackDuration == 0) continue;
            ShowAbove(IsCorrect ? CorrectText : IncorrectText);
            if (FeedbackDuration is not { } duration) continue;
            yield return Wait.Seconds(duration);
            HideFeedback();
        }

        static Node AtTop(Node node) => node.Anchor(new(0, 1), new(1, 1), new(0, -FeedbackHeight), default);
    }

    /// <summary>What comes before a sound, while it is being built.</summary>
    protected virtual IEnumerator<Wait?> Pause()
    {
        yield return Wait.Seconds(Task.InterTrialInterval);
    }

    /// <summary>What the participant does to hear the next sound. The procedure isn't done.</summary>
    protected virtual IEnumerator<Wait?> GetReady()
    {
        yield break;
    }

    protected void HideFeedback() => ShowAbove();

    private void ShowAbove(string feedback = "", bool hears = false)
    {
        this.feedback.Text = feedback;
        help.Active = feedback == "";
        ear.Tint = hears ? Theme.Accent : Color.Clear;
    }

    /// <summary>A pause, and then what is said and what is answered, if there is another trial.</summary>
    private IEnumerator<Wait?> Present()
    {
        BeginTrial(true);
        Board.Clear();
        yield return Wait.For(Pause());
        if (AskWhetherDone(Task.GetAlgorithm())) yield break;
        yield return Wait.For(GetReady());
        yield return Wait.For(PrepareSound(0));
        try
        {
            if (Task.Interruptible) Board.SetOpen(true);
            ShowAbove(hears: true);
            Player.Play();
            yield return Wait.Until(() => !Player.IsPlaying || Board.IsAnswered);
            Player.Stop();
            ShowAbove();
            if (!WasHeardWhole()) yield break;
            Board.SetOpen(true);
            yield return Wait.Until(() => Board.IsAnswered);
        }
        finally
        {
            ShowAbove();
            Board.SetOpen(false);
        }
    }
}
