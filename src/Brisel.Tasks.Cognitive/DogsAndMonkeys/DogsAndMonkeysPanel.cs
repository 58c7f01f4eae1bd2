using Brisel.Shell;
using Quarl.Host;
using static Brisel.Tasks.Cognitive.DogsAndMonkeysSequenceGenerator;

namespace Brisel.Tasks.Cognitive;

/// <summary>
/// A dog asks for the button on its own side, a monkey for the one on the other side. How much worse people do with monkeys tells
/// how well they hold back the answer that comes to mind first.
/// </summary>
public sealed partial class DogsAndMonkeysPanel : TaskPanel<DogsAndMonkeysStageInfo>
{
    // In seconds.
    private const double ItiTime = 1;
    private const double TimeOut = 15;

    private DogsAndMonkeysView view = null!;
    private DogsAndMonkeysLog log = null!;

    protected override IEnumerator<Wait?> Play()
    {
        LimitMinCorrect();
        log = new(StageInfo, ScriptContext);
        view = new(Room);

        yield return Explain(Title, "", StartButton, DogsAndMonkeysView.AddBoth);
        foreach (var block in Blocks)
        {
            if (block.Trials == 0) continue;
            var help = "";
            int hits;
            do
            {
                hits = 0;
                yield return Explain(block.Title, block.Text, block.IsPractice ? "Practice" : StartButton, page => block.AddMore(page, help));
                yield return Wait.For(Play(block, () => hits++));
                help = block.Help;
            }
            while (hits < block.MinCorrect);
        }

        yield return StageInfo.ShowEndingScore
            ? Conclude("Congratulations!", "", "Continue", log.AddScores)
            : Conclude("Congratulations!", "You are finished with Dogs and Monkeys.", "Continue");
    }

    protected override void WriteResults() => log.LogEnd();

    /// <summary>Nobody can give more right answers than there are trials.</summary>
    private void LimitMinCorrect()
    {
        StageInfo.NumPracticeMinCorrect = Math.Min(StageInfo.NumPracticeMinCorrect, 2 * StageInfo.NumPracticeRoundsEachSide);
        StageInfo.NumMixedPracticeMinCorrect = Math.Min(
            StageInfo.NumMixedPracticeMinCorrect,
            StageInfo.NumMixedPracticeLeftTargetRounds + StageInfo.NumMixedPracticeRightTargetRounds
            + StageInfo.NumMixedPracticeLeftNonTargetRounds + StageInfo.NumMixedPracticeRightNonTargetRounds);
    }

    private IEnumerator<Wait?> Play(Block block, Action hit)
    {
        bool? lastCorrect = null;
        foreach (var (number, stim) in block.GenerateStimList().Index())
        {
            yield return InOneGo(() => Present(stim, block.IsPractice ? lastCorrect : null));
            lastCorrect = view.Answers.Reaction.Response is { } answer && answer == stim.Answer;
            if (lastCorrect == true) hit();
            log.LogTrial(block.Stage, number, stim, view.Answers.Reaction);
        }
    }

    /// <param name="lastCorrect">How the trial before went, if that is to be told.</param>
    private IEnumerator<Wait?> Present(Stim stim, bool? lastCorrect)
    {
        yield return lastCorrect is { } isCorrect ? view.Face.Show(isCorrect, ItiTime) : Wait.Shown(ItiTime);
        view.Show(stim);
        try
        {
            yield return view.Answers.Ask(TimeOut);
        }
        finally
        {
            view.Hide();
        }
    }
}
