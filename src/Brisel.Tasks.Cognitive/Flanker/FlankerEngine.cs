/*
 * Runs the flanker task from the welcome to the end page. Play goes through a practice with
 * feedback, a second one after too many errors, and then the assessment, and both kinds of round
 * show their trials through Present. Present leaves the answer in view.Answers and the kind of
 * picture in figure, so the callers read these before the next trial overwrites them. Only trials
 * of the assessment are logged.
 */
using Brisel.Shell;
using Quarl.Host;
using static Brisel.Tasks.Cognitive.FlankerSetMaker;

namespace Brisel.Tasks.Cognitive;

/// <summary>
/// Which way does the picture in the middle face? Those beside it face the same way, or the other way. How much longer the
/// answer then takes, and how much more often it is wrong, tells how well somebody can leave aside what doesn't matter.
/// </summary>
public sealed partial class FlankerEngine : TaskPanel<FlankerStageInfo>
{
    /// <summary>
    /// Three errors are still let through; the fourth leads to a second practice.
    /// </summary>
    private const int PermissiblePracticeErrors = 3;

    // In seconds.
    private const double ItiTime = 0.5;
    private const double ResponseTime = 15;
    private const double FeedbackTime = 1.5;

    private FlankerView view = null!;
    private FlankerLog log = null!;
    private FlankerFigure figure;
    private int practiceErrors;

    public enum StimType { Arrows, CatsAndDogs }

    protected override IEnumerator<Wait?> Play()
    {
        var texts = BatteryManager.GetConfiguration<ConfigurationOptions>();
        log = new(StageInfo, ScriptContext);
        view = new(Room, StageInfo.UsingJitter);
        QuitButton.SetText(texts.QuitButton);

        yield return Explain(texts.IntroTitleField, texts.IntroWelcome, texts.ContinueButton);
        yield return Explain(texts.PracticeMixedTitle, texts.PracticeMixedInstructions, texts.PracticeMixedPlayButton, AddExample);
        yield return Wait.For(Practice());
        // Asked only once: after the second practice the assessment follows, however it went.
        if (practiceErrors > PermissiblePracticeErrors)
        {
            yield return Explain(
                texts.PracticeMixedRemedialTitle, texts.PracticeMixedRemedialInstructions, texts.PracticeMixedRemedialPlayButton,
                AddExample);
            yield return Wait.For(Practice());
        }

        yield return Explain(texts.AssessmentMixedTitle, texts.AssessmentMixedInstructions, texts.AssessmentMixedPlayButton, AddExample);
        yield return Wait.For(Assess());
        // Written before the end page, so the summary depends neither on SkipEndScreen nor on
        // somebody leaving that page.
        log.LogEnd();
        if (!StageInfo.SkipEndScreen) yield return ShowEnd(texts.ContinueButton);
    }

    private IEnumerator<Wait?> Practice()
    {
        foreach (var trial in ConstructPracticeSet())
        {
            yield return InOneGo(() => Present(trial));
            // No answer is null, which equals no direction, so it counts as an error too.
            var isCorrect = view.Answers.Reaction.Response == trial.Direction;
            if (!isCorrect) practiceErrors++;
            yield return view.Face.Show(isCorrect, FeedbackTime);
        }
        yield return Wait.Seconds(ItiTime);
    }

    private IEnumerator<Wait?> Assess()
    {
        foreach (var trial in ConstructSet(true, true, StageInfo.AssessmentRoundsPerStim))
        {
            yield return InOneGo(() => Present(trial));
            log.LogTrial(trial, figure, view.Answers.Reaction);
        }
        yield return Wait.Seconds(ItiTime);
    }

    private IEnumerator<Wait?> Present(Trial trial)
    {
        yield return Wait.Shown(ItiTime);
        // A dog becomes a cat and anything else a dog, so the animals take turns from trial to
        // trial, and go on doing so from practice into the assessment.
        if (StageInfo.StimType == StimType.CatsAndDogs) figure = figure == FlankerFigure.Dog ? FlankerFigure.Cat : FlankerFigure.Dog;
        view.ShowPictures(trial, figure);
        try
        {
            yield return view.Answers.Ask(ResponseTime, StageInfo.CueTime, view.HidePictures);
        }
        finally
        {
            // Runs also when the iterator is disposed while it waits for an answer. The pictures
            // may be hidden already, as Ask was given HidePictures too, so hiding them twice has
            // to work.
            view.HidePictures();
        }
    }

    private void AddExample(Node page) =>
        FlankerView.AddExample(page, StageInfo.StimType == StimType.Arrows ? FlankerFigure.Arrow : FlankerFigure.Dog);
}
