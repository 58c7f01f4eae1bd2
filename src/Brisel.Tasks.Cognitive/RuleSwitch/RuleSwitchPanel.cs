/*
 * Runs the task from the welcome to the optional end screen. Play creates the log and the view,
 * leads through color, shape and mixed practice, and then starts a single assessment made of three
 * blocks. The base class ChoiceTask plays the trials through the overrides here, which pass the
 * display on to RuleSwitchView and the data to RuleSwitchLog. Both objects exist only once Play
 * has begun, so the members that use them must not be called earlier.
 */
using Brisel.Shell;
using Quarl.Host;
using Quarl.Parameters;
using static Brisel.Tasks.Cognitive.RuleSwitchSequenceGenerator;

namespace Brisel.Tasks.Cognitive;

/// <summary>
/// Something has a shape and a color, and a word says which of them counts: first always the same, then now one, now the other.
/// How much longer an answer takes when the rule has just changed tells how well somebody turns from one thing to another.
/// </summary>
public sealed partial class RuleSwitchPanel : ChoiceTask<RuleSwitchStageInfo, RuleSwitchPanel.BlockTrial, Answer>
{
    /// <summary>What the log calls the trials in which the rule changes.</summary>
    internal const string MixedBlock = "MixedAssessment";

    private RuleSwitchView view = null!;
    private RuleSwitchLog log = null!;

    public enum StimType { Shapes, CatsAndDogs }

    public enum FirstAssessment { Shapes, Colors }

    protected override Answers<Answer> Answers => view.Answers;

    protected override FeedbackFace Face => view.Face;

    protected override double CueTime => 1;

    protected override double PracticePause => 0;

    protected override IEnumerator<Wait?> Play()
    {
        var texts = BatteryManager.GetConfiguration<ConfigurationOptions>();
        log = new(StageInfo, ScriptContext);
        view = new(Room, StageInfo.StimType);
        QuitButton.SetText(texts.QuitButton);

        yield return Explain(
            texts.IntroTitleField, texts.IntroWelcome, texts.ContinueButton, page => page.AddHelp(texts.GetHelpLine(nameof(texts.IntroWelcome))));
        // Each practice hands over a first block and a remedial one, with texts and trials of
        // their own. The practices with a single rule allow no errors, the mixed one allows one.
        yield return Wait.For(Practise(
            Practice(texts.PracticeColorTitle, texts.PracticeColorInstructions, texts.PracticeColorPlayButton, ColorPractice),
            Practice(texts.PracticeColorRemedialTitle, texts.PracticeColorRemedialInstructions, texts.PracticeColorRemedialPlayButton, ColorRemedial),
            allowedErrors: 0));
        yield return Wait.For(Practise(
            Practice(texts.PracticeShapeTitle, texts.PracticeShapeInstructions, texts.PracticeShapePlayButton, ShapePractice),
            Practice(texts.PracticeShapeRemedialTitle, texts.PracticeShapeRemedialInstructions, texts.PracticeShapeRemedialPlayButton, ShapeRemedial),
            allowedErrors: 0));
        yield return Wait.For(Practise(
            Practice(texts.PracticeMixedTitle, texts.PracticeMixedInstructions, texts.PracticeMixedPlayButton, MixedPractice),
            Practice(texts.PracticeMixedRemedialTitle, texts.PracticeMixedRemedialInstructions, texts.PracticeMixedRemedialPlayButton, MixedRemedial),
            allowedErrors: 1));
        // ConstructAssessment is passed as a method, so the trials are made when the block asks
        // for them and not here. The blocks with a single rule and the mixed one share this page
        // of instructions.
        yield return Wait.For(Assess(new(
            texts.AssessmentMixedTitle, texts.AssessmentMixedInstructions, texts.AssessmentMixedPlayButton, ConstructAssessment)));
        if (!StageInfo.SkipEndScreen) yield return ShowEnd(texts.ContinueButton);
    }

    protected override void WriteResults() => log.LogEnd();

    /// <summary>
    /// The word is shown first, and the wait gives PreTaskTime to read it before the picture comes.
    /// The log's reaction time starts at the picture, so this reading time isn't part of it.
    /// </summary>
    protected override Wait? Announce(BlockTrial trial, bool wasAway)
    {
        view.ShowRule(trial.Trial.Rule);
        return Wait.Shown(StageInfo.PreTaskTime);
    }

    protected override void Show(BlockTrial trial) => view.ShowStim(trial.Trial);

    /// <summary>
    /// Takes away the picture alone and leaves the word standing; Clear removes both.
    /// </summary>
    protected override void Hide() => view.HideStim();

    protected override void Clear()
    {
        view.HideStim();
        view.HideRule();
    }

    protected override bool IsRight(BlockTrial trial, Answer? answer) => trial.Trial.IsMatchedBy(answer);

    protected override void LogTrial(BlockTrial trial, Reaction<Answer> reaction) => log.LogTrial(trial.Block, trial.Trial, reaction);

    /// <summary>
    /// Only the rules are passed on, and the view drops repeated ones: trials with one rule give
    /// one example, trials with both give two.
    /// </summary>
    protected override void AddExample(Node page, IReadOnlyList<BlockTrial> trials) => view.AddExamples(page, trials.Select(trial => trial.Trial.Rule));

    /// <summary>
    /// All practice trials bear the block name "Practice", which differs from MixedBlock and so
    /// would never count as mixed in the log.
    /// </summary>
    private static Block Practice(string title, string instructions, string button, IReadOnlyList<Trial> trials) =>
        new(title, instructions, button, () => Name("Practice", trials));

    private static IReadOnlyList<BlockTrial> Name(string block, IEnumerable<Trial> trials) => [.. trials.Select(trial => new BlockTrial(block, trial))];

    /// <summary>
    /// Only the order in which the blocks are joined depends on FirstAssessment; the mixed block is
    /// last either way. With the initial settings that means 20 shape trials, 20 color trials and
    /// then 64 mixed ones. The block names end up in the log's "Stage" field, and RuleSwitchLog
    /// compares MixedBlock to pick out mixed trials.
    /// </summary>
    private IReadOnlyList<BlockTrial> ConstructAssessment()
    {
        var colors = Name("ColorAssessment", GenerateStimList(StageInfo.ColorAssessmentSets, ProblemType.Color));
        var shapes = Name("ShapeAssessment", GenerateStimList(StageInfo.ShapeAssessmentSets, ProblemType.Shape));
        var mixed = Name(MixedBlock, GenerateStimList(StageInfo.MixedAssessmentSets, ProblemType.Color, ProblemType.Shape));
        return StageInfo.FirstAssessment == FirstAssessment.Shapes ? [.. shapes, .. colors, .. mixed] : [.. colors, .. shapes, .. mixed];
    }

    /// <param name="Block">As the log names it.</param>
    public readonly record struct BlockTrial(string Block, Trial Trial);
}
