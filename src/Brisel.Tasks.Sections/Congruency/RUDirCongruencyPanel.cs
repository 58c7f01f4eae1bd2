using Brisel.Shell;
using Brisel.Tasks.Cognitive;
using Quarl.Host;

namespace Brisel.Tasks.Sections;

/// <summary>The base of the tasks whose trials have two answers: left and right.</summary>
public abstract class RUDirCongruencyPanel<TStage, TTrial> : RUDirTaskPanel<TStage>
    where TStage : GeneralBatteryStageInfo, IIslandTask
    where TTrial : struct
{
    /// <summary>Seconds before each trial.</summary>
    protected abstract double ItiTime { get; }

    /// <summary>How many seconds an answer is marked in a practice.</summary>
    protected abstract double FeedbackTime { get; }

    protected abstract AnswerLook LeftAnswer { get; }

    protected abstract AnswerLook RightAnswer { get; }

    /// <summary>Whether the buttons can be seen between the trials, where nobody can press them.</summary>
    protected abstract bool KeepsButtons(bool inPractice);

    protected abstract Direction AnswerTo(TTrial trial);

    /// <summary>Shows the trial and asks. Its pictures are taken away for it when it is over.</summary>
    protected abstract IEnumerator<Wait?> Present(TTrial trial, ChoiceScreen screen);

    /// <summary>Writes the trial into the section's log, and counts it.</summary>
    protected abstract void Record(Choice<TTrial> choice, RUDirAccumulator counts);

    protected abstract void Summarize(RUDirAccumulator counts);

    protected IEnumerator<Wait?> Practice(IEnumerable<TTrial> trials) => PlayTrials(trials, isPractice: true);

    protected IEnumerator<Wait?> Assess(IEnumerable<TTrial> trials) => PlayTrials(trials, isPractice: false);

    /// <summary>Begins a demonstration on a screen like that of the trials.</summary>
    protected Demonstration Demonstrate() => new(Room.Add("Demonstration").Fill(), LeftAnswer, RightAnswer);

    protected void AddExample(Node page, Action<ChoiceScreen> add) => ChoiceScreen.AddExample(page, LeftAnswer, RightAnswer, add);

    private IEnumerator<Wait?> PlayTrials(IEnumerable<TTrial> trials, bool isPractice)
    {
        var screen = new ChoiceScreen(Room.Add("Trials").Fill(), LeftAnswer, RightAnswer) { ShowsButtons = false };
        var counts = new RUDirAccumulator(SectionLog.ScriptContext);
        SectionLog.Summary = () => Summarize(counts);
        TTrial? before = null;
        foreach (var (number, trial) in trials.Index())
        {
            yield return InOneGo(() => PlayTrial(trial, screen));
            var reaction = screen.Answers.Reaction;
            var isCorrect = reaction.Response == AnswerTo(trial);
            Record(new(number, trial, before, reaction, isCorrect), counts);
            before = trial;
            if (!isCorrect) Errors++;
            screen.ShowsButtons = KeepsButtons(isPractice);
            if (isPractice) yield return screen.Face.Show(isCorrect, FeedbackTime);
        }
    }

    private IEnumerator<Wait?> PlayTrial(TTrial trial, ChoiceScreen screen)
    {
        yield return Wait.Shown(ItiTime);
        screen.ShowPressed(null);
        screen.ShowsButtons = true;
        try
        {
            yield return Wait.For(Present(trial, screen));
        }
        finally
        {
            screen.Stimulus.DestroyChildren();
        }
    }
}
