/*
 * Plays the rule switch task: practice for color, shape and both, each with a remedial block for
 * those who fail it, then the assessment. Present shows the rule, then the thing, and waits for an
 * answer, which Play reads from view.Answers.Reaction before the next trial asks again. Practice
 * answers get feedback and decide whether the remedial block comes; assessment answers only go to
 * the log. Play creates the view before its first page, since the later steps use it.
 */
using Brisel.Shell;
using Quarl.Host;
using static Brisel.Tasks.Cognitive.RuleSwitchSequenceGenerator;

namespace Brisel.Tasks.Cognitive;

/// <summary>
/// Something has a shape and a color, and a word says which of them counts: first always the same, then now one, now the other.
/// How much longer an answer takes when the rule has just changed tells how well somebody turns from one thing to another.
/// </summary>
public sealed partial class RuleSwitchEngine : TaskPanel<RuleSwitchStageInfo>
{
    // In seconds.
    private const double ItiTime = 0.5;
    private const double StimDisplayTime = 1;
    private const double TaskTime = 15;
    private const double FeedbackTime = 1.5;

    private RuleSwitchView view = null!;

    public enum StimType { Shapes, CatsAndDogs }

    public enum FirstAssessment { Shapes, Colors }

    protected override IEnumerator<Wait?> Play()
    {
        var texts = BatteryManager.GetConfiguration<ConfigurationOptions>();
        var log = new RuleSwitchLog(StageInfo, ScriptContext);
        view = new(Room, StageInfo.StimType);
        QuitButton.SetText(texts.QuitButton);

        yield return Explain(texts.IntroTitleField, texts.IntroWelcome, texts.ContinueButton);
        var failed = false;
        foreach (var block in PracticeBlocks(texts))
        {
            // Here failed is the result of the block just before, so a remedial block must
            // directly follow its own. One error in two color trials calls for it, while mixed
            // practice allows one in four.
            if (block.IsRemedial && !failed) continue;
            yield return Explain(block.Title, block.Instructions, block.PlayButton, page => view.AddExamples(page, block.Trials));
            var errors = 0;
            foreach (var trial in block.Trials)
            {
                yield return InOneGo(() => Present(trial));
                // Only the aspect that the rule asks for counts: for a blue square by color, the
                // blue circle on the right matches. A null response matches nothing and so counts
                // as an error.
                var isCorrect = trial.IsMatchedBy(view.Answers.Reaction.Response);
                if (!isCorrect) errors++;
                yield return view.Face.Show(isCorrect, FeedbackTime);
            }
            failed = errors > block.AllowedErrors;
        }

        yield return Explain(
            texts.AssessmentMixedTitle, texts.AssessmentMixedInstructions, texts.AssessmentMixedPlayButton,
            page => view.AddExamples(page, MixedPractice));
        foreach (var (block, trial) in ConstructAssessment())
        {
            yield return InOneGo(() => Present(trial, ItiTime));
            log.LogTrial(block, trial, view.Answers.Reaction);
        }
        // Each assessment trial begins with this pause, so the last one needs it added at its end.
        yield return Wait.Seconds(ItiTime);
        log.LogEnd();
        if (!StageInfo.SkipEndScreen) yield return ShowEnd(texts.ContinueButton);
    }

    private static PracticeBlock[] PracticeBlocks(ConfigurationOptions texts) =>
    [
        new(texts.PracticeColorTitle, texts.PracticeColorInstructions, texts.PracticeColorPlayButton, ColorPractice, AllowedErrors: 0),
        new(
            texts.PracticeColorRemedialTitle, texts.PracticeColorRemedialInstructions, texts.PracticeColorRemedialPlayButton,
            ColorRemedial),
        new(texts.PracticeShapeTitle, texts.PracticeShapeInstructions, texts.PracticeShapePlayButton, ShapePractice, AllowedErrors: 0),
        new(
            texts.PracticeShapeRemedialTitle, texts.PracticeShapeRemedialInstructions, texts.PracticeShapeRemedialPlayButton,
            ShapeRemedial),
        new(texts.PracticeMixedTitle, texts.PracticeMixedInstructions, texts.PracticeMixedPlayButton, MixedPractice, AllowedErrors: 1),
        new(
            texts.PracticeMixedRemedialTitle, texts.PracticeMixedRemedialInstructions, texts.PracticeMixedRemedialPlayButton,
            MixedRemedial),
    ];

    /// <summary>
    /// Each shape comes in each color by each rule as often as the sets say: 2 sets give 8 trials
    /// for one rule and 16 for both. The setting for the first assessment only swaps the single
    /// rules; the mixed trials come last.
    /// </summary>
    private IEnumerable<(string Block, Trial Trial)> ConstructAssessment()
    {
        var colors = GenerateStimList(StageInfo.ColorAssessmentSets, ProblemType.Color).Select(trial => ("ColorAssessment", trial));
        var shapes = GenerateStimList(StageInfo.ShapeAssessmentSets, ProblemType.Shape).Select(trial => ("ShapeAssessment", trial));
        var mixed = GenerateStimList(StageInfo.MixedAssessmentSets, ProblemType.Color, ProblemType.Shape)
            .Select(trial => ("MixedAssessment", trial));
        return StageInfo.FirstAssessment == FirstAssessment.Shapes ? [.. shapes, .. colors, .. mixed] : [.. colors, .. shapes, .. mixed];
    }

    /// <summary>
    /// The rule stays until the answer, while the thing is hidden after one second of at most 15.
    /// Practice passes no pause, as its feedback already keeps the trials apart.
    /// </summary>
    private IEnumerator<Wait?> Present(Trial trial, double pause = 0)
    {
        if (pause > 0) yield return Wait.Shown(pause);
        view.ShowRule(trial.Rule);
        try
        {
            yield return Wait.Shown(StageInfo.PreTaskTime);
            view.ShowStim(trial);
            yield return view.Answers.Ask(TaskTime, StimDisplayTime, view.HideStim);
        }
        finally
        {
            // An answer may come before the thing is hidden, and a trial that is broken off must
            // leave nothing on the screen.
            view.HideStim();
            view.HideRule();
        }
    }

    /// <param name="AllowedErrors">Whoever makes more plays the next block too. Null for those that are played only then.</param>
    private sealed record PracticeBlock(
        string Title, string Instructions, string PlayButton, IReadOnlyList<Trial> Trials, int? AllowedErrors = null)
    {
        /// <summary>
        /// A comparison with null is false, so failed is false after a remedial block, whatever the
        /// errors.
        /// </summary>
        public bool IsRemedial => AllowedErrors is null;
    }
}
