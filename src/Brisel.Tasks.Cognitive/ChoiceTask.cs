using Brisel.Shell;
using Quarl.Host;

namespace Brisel.Tasks.Cognitive;

/// <summary>
/// The course of tasks in which each trial shows something for a while and asks for one of a few answers: practice, where a face
/// says after each answer whether it was right, more practice for whoever erred too often, and the assessment.
/// </summary>
public abstract class ChoiceTask<TStage, TTrial, TAnswer> : TaskPanel<TStage>
    where TStage : GeneralBatteryStageInfo
    where TAnswer : struct
{
    // In seconds.
    private const double ItiTime = 0.5;
    private const double FeedbackTime = 1.5;

    protected abstract Answers<TAnswer> Answers { get; }

    protected abstract FeedbackFace Face { get; }

    /// <summary>How long a trial shows what it shows, in seconds.</summary>
    protected abstract double CueTime { get; }

    /// <summary>How long an answer counts, from the same moment on.</summary>
    protected virtual double ResponseTime => 15;

    /// <summary>How long nothing is shown before each trial of a practice, and after the last one.</summary>
    protected virtual double PracticePause => ItiTime;

    /// <summary>What comes between the pause and the stimulus, if anything does.</summary>
    /// <param name="wasAway">Whether somebody no longer knows the trial before.</param>
    protected virtual Wait? Announce(TTrial trial, bool wasAway) => null;

    protected abstract void Show(TTrial trial);

    /// <summary>Takes the stimulus away, while its answer may still come.</summary>
    protected abstract void Hide();

    /// <summary>Takes away whatever a trial has left on the screen.</summary>
    protected virtual void Clear() => Hide();

    /// <param name="answer">Null when none came in time, which is right where somebody has to hold back.</param>
    protected abstract bool IsRight(TTrial trial, TAnswer? answer);

    protected abstract void LogTrial(TTrial trial, Reaction<TAnswer> reaction);

    /// <summary>Shows on a page of instructions what comes.</summary>
    protected abstract void AddExample(Node page, IReadOnlyList<TTrial> trials);

    /// <param name="again">What those get who practise once more.</param>
    protected IEnumerator<Wait?> Practise(Block first, Block again, int allowedErrors)
    {
        foreach (var block in new[] { first, again })
        {
            var trials = block.ConstructSet();
            yield return Explain(block, trials);
            var errors = 0;
            foreach (var trial in trials)
            {
                yield return InOneGo(wasAway => Present(trial, PracticePause, wasAway));
                var isCorrect = IsRight(trial, Answers.Reaction.Response);
                if (!isCorrect) errors++;
                yield return Face.Show(isCorrect, FeedbackTime);
            }
            if (PracticePause > 0) yield return Wait.Seconds(PracticePause);
            if (errors <= allowedErrors) break;
        }
    }

    protected IEnumerator<Wait?> Assess(Block block)
    {
        var trials = block.ConstructSet();
        if (trials.Count == 0) yield break;
        yield return Explain(block, trials);
        foreach (var trial in trials)
        {
            yield return InOneGo(wasAway => Present(trial, ItiTime, wasAway));
            LogTrial(trial, Answers.Reaction);
        }
        yield return Wait.Seconds(ItiTime);
    }

    private Wait Explain(Block block, IReadOnlyList<TTrial> trials) =>
        Explain(block.Title, block.Instructions, block.Button, page =>
        {
            page.AddHelp(block.Help);
            AddExample(page, trials);
        });

    private IEnumerator<Wait?> Present(TTrial trial, double pause, bool wasAway)
    {
        if (pause > 0) yield return Wait.Shown(pause);
        try
        {
            if (Announce(trial, wasAway) is { } announcement) yield return announcement;
            Show(trial);
            yield return Answers.Ask(ResponseTime, CueTime, Hide);
        }
        finally
        {
            Clear();
        }
    }

    /// <summary>A page of instructions, and the trials that follow it.</summary>
    /// <param name="Help">Stands below the instructions, where they need it.</param>
    protected readonly record struct Block(
        string Title, string Instructions, string Button, Func<IReadOnlyList<TTrial>> ConstructSet, string Help = "");
}
