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

    protected abstract void Show(TTrial trial);

    protected abstract void Hide();

    protected abstract TAnswer GetRightAnswer(TTrial trial);

    protected abstract void LogTrial(TTrial trial, Reaction<TAnswer> reaction);

    /// <summary>Shows on a page of instructions what comes.</summary>
    protected abstract void AddExample(Node page);

    /// <param name="again">What those read who practise once more.</param>
    protected IEnumerator<Wait?> Practise(Instructions first, Instructions again, Func<IEnumerable<TTrial>> constructSet, int allowedErrors)
    {
        foreach (var (title, text, button) in new[] { first, again })
        {
            yield return Explain(title, text, button, AddExample);
            var errors = 0;
            foreach (var trial in constructSet())
            {
                yield return InOneGo(() => Present(trial));
                var isCorrect = GetRightAnswer(trial).Equals(Answers.Reaction.Response);
                if (!isCorrect) errors++;
                yield return Face.Show(isCorrect, FeedbackTime);
            }
            yield return Wait.Seconds(ItiTime);
            if (errors <= allowedErrors) break;
        }
    }

    protected IEnumerator<Wait?> Assess(Instructions instructions, IEnumerable<TTrial> trials)
    {
        yield return Explain(instructions.Title, instructions.Text, instructions.Button, AddExample);
        foreach (var trial in trials)
        {
            yield return InOneGo(() => Present(trial));
            LogTrial(trial, Answers.Reaction);
        }
        yield return Wait.Seconds(ItiTime);
    }

    private IEnumerator<Wait?> Present(TTrial trial)
    {
        yield return Wait.Shown(ItiTime);
        Show(trial);
        try
        {
            yield return Answers.Ask(ResponseTime, CueTime, Hide);
        }
        finally
        {
            Hide();
        }
    }

    protected readonly record struct Instructions(string Title, string Text, string Button);
}
