/*
 * Runs tasks in which two cards are compared and the side with more is pressed. CreateBlocks
 * strings together a demonstration, a practice, a remedial practice and the assessment; ShowHow
 * plays the first, PlayTrials the others. For each trial PlayTrials lets the derived class's Show
 * say what the cards hold and which side is right, asks, judges the reaction and passes it to
 * Record. Record and Summarize share one RUDirAccumulator per run of PlayTrials, so no counts
 * carry over from practice to assessment.
 */
using Brisel.Shell;
using Brisel.Tasks.Cognitive;
using Quarl.Host;

namespace Brisel.Tasks.Sections;

/// <summary>The base of the tasks that ask which of two sides has more.</summary>
public abstract class RUDirComparisonPanel<TStage, TTrial> : RUDirTaskPanel<TStage>
    where TStage : GeneralBatteryStageInfo, IComparisonTask
    where TTrial : struct
{
    /// <summary>
    /// Left free below the cards in the demonstration, where no submit button already makes room
    /// there.
    /// </summary>
    private const float RoomForHand = 200;

    protected sealed override bool TaskOnly => StageInfo.TaskOnly;

    /// <summary>Says in a sentence what there is to do.</summary>
    protected abstract string Instructions { get; }

    /// <summary>Says what there is to do to those who didn't get it at first.</summary>
    protected virtual string Reminder => Instructions;

    /// <summary>Advice for the practice.</summary>
    protected virtual string PracticeTip => "";

    /// <summary>What the demonstration compares. The first of them also stands on the pages.</summary>
    protected abstract IReadOnlyList<Comparison> Examples { get; }

    protected abstract IReadOnlyList<TTrial> CreatePractice();

    /// <summary>
    /// Called only when the assessment starts, whereas the practice trials are made along with the
    /// blocks.
    /// </summary>
    protected abstract IReadOnlyList<TTrial> CreateAssessment();

    protected abstract Comparison Show(TTrial trial);

    /// <summary>Writes the trial into the section's log, and counts it.</summary>
    protected abstract void Record(Choice<TTrial> choice, RUDirAccumulator counts);

    protected abstract void Summarize(RUDirAccumulator counts);

    protected sealed override IReadOnlyList<Block> CreateBlocks()
    {
        // Who practises once more gets the same trials.
        var practice = CreatePractice();
        return
        [
            new()
            {
                Demonstration = Section(Instructions, "I’ll show you.", ShowHow)
                    with { Enabled = StageInfo.EnableTutorial, Button = "Let's Go!" },
                Practice = Section("Your turn to practice!", Instructions, Practice)
                    with { Enabled = StageInfo.EnablePractice, Tip = PracticeTip },
                Remedial = Section("Let’s try this again", Reminder, Practice) with { Enabled = StageInfo.EnableRemedial },
                ErrorsForRemedial = StageInfo.PracticeErrorsForRemedial,
                Assessment = Section(Instructions, "Be fast and accurate.", () => PlayTrials(CreateAssessment(), isPractice: false)),
            },
        ];

        IEnumerator<Wait?> Practice() => PlayTrials(practice, isPractice: true);
    }

    /// <summary>
    /// Examples must hold at least one comparison, as its first is read here.
    /// </summary>
    protected sealed override void AddExample(Node page) =>
        page.AddSmallScreen(room => new ComparisonScreen(room).Show(Examples[0]), height: 900);

    private Section Section(string title, string text, Func<IEnumerator<Wait?>> play) => new(title, text, play) { AddExample = AddExample };

    private IEnumerator<Wait?> PlayTrials(IReadOnlyList<TTrial> trials, bool isPractice)
    {
        var screen = new ComparisonScreen(Room.Add("Trials").Fill(0, 0, 0, TrialBars.ProgressHeight), StageInfo.UseSubmitButton);
        var progress = Room.AddProgress();
        progress.Node.Active = !isPractice;
        var counts = new RUDirAccumulator(SectionLog.ScriptContext);
        // Set before the first trial, and reads the counts only when called, so a summary covers
        // the trials recorded up to then.
        SectionLog.Summary = () => Summarize(counts);
        TTrial? before = null;
        foreach (var (number, trial) in trials.Index())
        {
            // Show runs inside the lambda, so its result is kept out here for judging the answer
            // afterwards.
            var comparison = default(Comparison);
            yield return InOneGo(() => Ask(comparison = Show(trial), screen));
            var reaction = screen.Answers.Reaction;
            // No answer is null and equals neither side, so it counts as a mistake too.
            var isCorrect = reaction.Response == comparison.More;
            Record(new(number, trial, before, reaction, isCorrect), counts);
            // Set after Record, which needs the trial before this one, or null for the first.
            before = trial;
            if (!isCorrect) Errors++;
            // Counts the trial just done: 0.05 after the first of 20, and 1 after the last.
            progress.Share = (number + 1f) / trials.Count;
            yield return isPractice ? Judge(screen, isCorrect) : Mark(screen, reaction.Response);
        }
    }

    private IEnumerator<Wait?> Ask(Comparison comparison, ComparisonScreen screen)
    {
        screen.Show(comparison);
        yield return screen.Answers.Ask(StageInfo.ResponseTime);
    }

    private Wait Judge(ComparisonScreen screen, bool isCorrect)
    {
        // Also takes away any cards behind; the next Show brings the two cards back.
        screen.ShowsCards = false;
        return screen.Face.Show(isCorrect, StageInfo.FeedbackTime);
    }

    /// <summary>Confirms the answer, whether it was right or not. What was submitted has been marked before.</summary>
    private Wait? Mark(ComparisonScreen screen, Direction? side)
    {
        if (side is { } chosen)
        {
            if (StageInfo.UseSubmitButton) return null;
            screen.Outline(Theme.Accent, chosen);
        }
        else
        {
            // Time ran out: both sides are marked, since neither was chosen.
            screen.OutlineBoth(Theme.Danger);
        }
        return Wait.Shown(StageInfo.HighlightTime);
    }

    private IEnumerator<Wait?> ShowHow()
    {
        var room = Room.Add("Demonstration").Fill();
        var screen = new ComparisonScreen(
            room.Add("Screen").Fill(0, StageInfo.UseSubmitButton ? 0 : RoomForHand, 0, Guide.Height), StageInfo.UseSubmitButton);
        var guide = new Guide(room);
        foreach (var example in Examples)
        {
            screen.Show(example);
            yield return Wait.Seconds(1);
            // The hand visits the side with less first, and presses only the right one.
            var less = example.More == Direction.Left ? Direction.Right : Direction.Left;
            yield return guide.PointAt(screen.FootOf(less));
            yield return guide.Say("Not more");
            guide.BeQuiet();
            yield return guide.PointAt(screen.FootOf(example.More));
            yield return guide.Press(() => screen.Outline(Theme.Accent, example.More));
            yield return guide.Say("More!");
            // With a submit button the press only chose a side, so the hand submits it as well.
            if (screen.SubmitButton is { } submit) yield return guide.Submit(submit);
            guide.BeQuiet();
        }
    }
}
