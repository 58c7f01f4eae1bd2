/*
 * Runs the flanker task from the welcome to the optional end screen. Play makes the log and the
 * view, explains, and hands the sets for practice and assessment to the inherited Practise and
 * Assess. The overrides supply what belongs to a single trial: showing, hiding, judging and
 * logging it. Show picks the figure and LogTrial writes down that same field, so a trial has to be
 * logged before the next one is shown.
 */
using Brisel.Shell;
using Quarl.Host;
using Quarl.Parameters;
using static Brisel.Tasks.Cognitive.FlankerSetMaker;

namespace Brisel.Tasks.Cognitive;

/// <summary>
/// Which way does the picture in the middle face? Those beside it face the same way, or the other way. How much longer the
/// answer then takes, and how much more often it is wrong, tells how well somebody can leave aside what doesn't matter.
/// </summary>
public sealed partial class FlankerPanel : ChoiceTask<FlankerStageInfo, Trial, Direction>
{
    private const int PermissiblePracticeErrors = 3;

    /// <summary>
    /// Null until Play has begun, as is the log. Answers and Face read from the view and can't be
    /// used earlier.
    /// </summary>
    private FlankerView view = null!;
    private FlankerLog log = null!;
    /// <summary>
    /// Starts as Arrow, the first value of the enum, and stays so unless the stage uses cats and
    /// dogs.
    /// </summary>
    private FlankerFigure figure;

    public enum StimType { Arrows, CatsAndDogs }

    protected override Answers<Direction> Answers => view.Answers;

    protected override FeedbackFace Face => view.Face;

    protected override double CueTime => StageInfo.CueTime;

    protected override IEnumerator<Wait?> Play()
    {
        var texts = BatteryManager.GetConfiguration<ConfigurationOptions>();
        log = new(StageInfo, ScriptContext);
        view = new(Room, StageInfo.UsingJitter);
        QuitButton.SetText(texts.QuitButton);

        yield return Explain(
            texts.IntroTitleField, texts.IntroWelcome, texts.ContinueButton, page => page.AddHelp(texts.GetHelpLine(nameof(texts.IntroWelcome))));
        // Both pages pass their set as a function, so the trials are drawn up when it is called
        // and not here. One practice set has 2 congruent, 2 incongruent and then 4 mixed trials.
        yield return Wait.For(Practise(
            new(
                texts.PracticeMixedTitle, texts.PracticeMixedInstructions, texts.PracticeMixedPlayButton,
                () => ConstructPracticeSet(), HelpWithAnimals(nameof(texts.PracticeMixedInstructions))),
            new(
                texts.PracticeMixedRemedialTitle, texts.PracticeMixedRemedialInstructions, texts.PracticeMixedRemedialPlayButton,
                () => ConstructPracticeSet(), HelpWithAnimals(nameof(texts.PracticeMixedRemedialInstructions))),
            PermissiblePracticeErrors));
        // With 16 rounds, two directions and two types this makes 64 trials, the number that
        // FlankerStageInfo.CountTrials gives.
        yield return Wait.For(Assess(
            new(
                texts.AssessmentMixedTitle, texts.AssessmentMixedInstructions, texts.AssessmentMixedPlayButton,
                () => ConstructSet(true, true, StageInfo.AssessmentRoundsPerStim), HelpWithAnimals(nameof(texts.AssessmentMixedInstructions)))));
        if (!StageInfo.SkipEndScreen) yield return ShowEnd(texts.ContinueButton);

        string HelpWithAnimals(string text) => StageInfo.StimType == StimType.CatsAndDogs ? texts.GetHelpLine(text) : "";
    }

    protected override void WriteResults() => log.LogEnd();

    protected override void Show(Trial trial)
    {
        // Animals take turns: Arrow becomes Dog, then Cat, then Dog again. Nothing resets this
        // between practice and assessment, so the turns simply go on.
        if (StageInfo.StimType == StimType.CatsAndDogs) figure = figure == FlankerFigure.Dog ? FlankerFigure.Cat : FlankerFigure.Dog;
        view.ShowPictures(trial, figure);
    }

    protected override void Hide() => view.HidePictures();

    protected override bool IsRight(Trial trial, Direction? answer) => answer == trial.Direction;

    protected override void LogTrial(Trial trial, Reaction<Direction> reaction) => log.LogTrial(trial, figure, reaction);

    /// <summary>
    /// The example is the same for whatever trials follow; animals are shown there as dogs.
    /// </summary>
    protected override void AddExample(Node page, IReadOnlyList<Trial> trials) =>
        FlankerView.AddExample(page, StageInfo.StimType == StimType.Arrows ? FlankerFigure.Arrow : FlankerFigure.Dog);
}
