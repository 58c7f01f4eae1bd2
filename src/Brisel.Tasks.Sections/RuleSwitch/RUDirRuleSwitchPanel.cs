/*
 * Runs the rule switch task as three blocks, by color, by shape and with both rules mixed, each
 * with a demonstration, a practice, a second practice and an assessment. CreateBlocks describes
 * them from the settings and hands over functions that start a section when it is played. Within a
 * trial, Present shows the word, waits, adds the shape and asks for an answer, which AnswerTo
 * judges. Record then passes each choice to RuleSwitchLog and the counts, from which Summarize
 * writes the summary. Examples, trials and demonstrations draw through the same AddRule and
 * AddShape, so they look alike.
 */
using Brisel.Tasks.Cognitive;
using Quarl.Host;
using static Brisel.Tasks.Cognitive.RuleSwitchSequenceGenerator;

namespace Brisel.Tasks.Sections;

/// <summary>
/// The rule switch task in sections: first a word, and then a colored shape. The word says whether to match its color or its shape.
/// </summary>
public sealed class RUDirRuleSwitchPanel : RUDirCongruencyPanel<RUDirRuleSwitchTaskStageInfo, Trial>
{
    private const float ShapeSize = 420;
    private const string TryAgain = "Let’s try this again";
    private const string RulesChange = "Watch out, the rules will change now! Sometimes you will match by color and other times by shape.";

    /// <summary>
    /// The left answer is the red square and the right one the blue circle. A red circle thus goes
    /// left by color and right by shape, which lets the two demonstrations teach opposite answers
    /// with one picture. ShowColor and ShowShape have these directions written out, so they must
    /// change along with the examples.
    /// </summary>
    private static readonly Trial ColorExample = new(ProblemType.Color, StimShape.Circle, StimColor.Red);
    private static readonly Trial ShapeExample = new(ProblemType.Shape, StimShape.Circle, StimColor.Red);
    /// <summary>
    /// A blue circle goes right by either rule, unlike the red circle above.
    /// </summary>
    private static readonly Trial MixedExample = new(ProblemType.Shape, StimShape.Circle, StimColor.Blue);

    protected override string Subtitle => "Match the color or the shape. A word tells you which.";

    protected override bool TaskOnly => StageInfo.TaskOnly;

    protected override double ItiTime => StageInfo.ITITime;

    protected override double FeedbackTime => StageInfo.FeedbackTime;

    protected override AnswerLook LeftAnswer => LookOf(Answer.Left);

    protected override AnswerLook RightAnswer => LookOf(Answer.Right);

    /// <summary>
    /// The assessment lists are made inside the lambdas, so trials are drawn when a section starts
    /// and not when the blocks are built. An assessment with 0 sets reports that it has no trials.
    /// The mixed assessment has no switch of its own and depends on its number of sets alone. The
    /// shape assessment can use MixedExample, because the rule of that example is shape.
    /// </summary>
    protected override IReadOnlyList<Block> CreateBlocks() =>
    [
        new()
        {
            Rule = "Color",
            Demonstration = Section("Tutorial", "Tap on the matching color.", ColorExample, ShowColor)
                with { Enabled = StageInfo.EnableColorTutorial, Button = "Let's Go!" },
            Practice = Section("Color Practice", "Tap on the matching color.", ColorExample, () => Practice(ColorPractice))
                with { Enabled = StageInfo.EnableColorPractice },
            Remedial = Section(TryAgain, "Tap on the matching color.", ColorExample, () => Practice(ColorRemedial))
                with { Enabled = StageInfo.EnableColorRemedial },
            ErrorsForRemedial = StageInfo.SinglePracticeErrorsForRemedial,
            Assessment = Section(
                "Your turn!", "Tap on the matching color. Be fast and accurate.", ColorExample,
                () => Assess(GenerateStimList(StageInfo.ColorAssessmentSets, ProblemType.Color)))
                with { Enabled = StageInfo.EnableColorAssessment, HasTrials = StageInfo.ColorAssessmentSets > 0 },
        },
        new()
        {
            Rule = "Shape",
            Demonstration = Section("Tutorial", "Tap on the matching shape.", ShapeExample, ShowShape)
                with { Enabled = StageInfo.EnableShapeTutorial, Button = "Let's Go!" },
            Practice = Section("Shapes Practice", "Tap on the matching shape.", ShapeExample, () => Practice(ShapePractice))
                with { Enabled = StageInfo.EnableShapePractice },
            Remedial = Section(TryAgain, "Tap on the matching shape.", ShapeExample, () => Practice(ShapeRemedial))
                with { Enabled = StageInfo.EnableShapeRemedial },
            ErrorsForRemedial = StageInfo.SinglePracticeErrorsForRemedial,
            Assessment = Section(
                "Your turn!", "Tap on the matching shape. Be fast and accurate.", MixedExample,
                () => Assess(GenerateStimList(StageInfo.ShapeAssessmentSets, ProblemType.Shape)))
                with { Enabled = StageInfo.EnableShapeAssessment, HasTrials = StageInfo.ShapeAssessmentSets > 0 },
        },
        new()
        {
            Rule = "Mixed",
            Demonstration = Section("Tutorial", RulesChange, MixedExample, ShowBoth)
                with { Enabled = StageInfo.EnableMixedTutorial, Button = "Let's Go!" },
            Practice = Section("Mixed", $"{RulesChange} Be fast and accurate.", MixedExample, () => Practice(MixedPractice))
                with { Enabled = StageInfo.EnableMixedPractice },
            Remedial = Section(TryAgain, $"{RulesChange} Be fast and accurate.", MixedExample, () => Practice(MixedRemedial))
                with { Enabled = StageInfo.EnableMixedRemedial },
            ErrorsForRemedial = StageInfo.MixedPracticeErrorsForRemedial,
            Assessment = Section(
                "Your turn!", $"{RulesChange} Be fast and accurate. ", MixedExample,
                () => Assess(GenerateStimList(StageInfo.MixedAssessmentSets, ProblemType.Color, ProblemType.Shape)))
                with { HasTrials = StageInfo.MixedAssessmentSets > 0 },
        },
    ];

    /// <summary>
    /// Hands the drawing to the overload that takes a function, as the Section helper does with the
    /// example of each section.
    /// </summary>
    protected override void AddExample(Node page) => AddExample(page, screen => AddTrial(screen, MixedExample));

    protected override bool KeepsButtons(bool inPractice) => true;

    /// <summary>
    /// Whatever does not match the left answer counts as right, which holds because there are just
    /// two colors and two shapes. A blue square goes left by shape, and right by color.
    /// </summary>
    protected override Direction AnswerTo(Trial trial) => trial.IsMatchedBy(Answer.Left) ? Direction.Left : Direction.Right;

    /// <summary>
    /// The response time begins with the word, so the time spent reading it is taken off before
    /// asking. With 15 s and 0.5 s, 14.5 s remain once the shape is there. Max keeps the rest from
    /// going below 0 when the reading time is the longer one. The display time runs within the
    /// answering time, and shape.Destroy is handed over to take the shape away.
    /// </summary>
    protected override IEnumerator<Wait?> Present(Trial trial, ChoiceScreen screen)
    {
        AddRule(screen, trial);
        yield return Wait.Shown(StageInfo.PreTaskTime);
        var shape = AddShape(screen, trial);
        yield return screen.Answers.Ask(Math.Max(0, StageInfo.ResponseTime - StageInfo.PreTaskTime), StageInfo.StimDisplayTime, shape.Destroy);
    }

    protected override void Record(Choice<Trial> choice, RUDirAccumulator counts)
    {
        SectionLog.Write(RuleSwitchLog.Trial, choice);
        RuleSwitchLog.Count(choice, counts);
    }

    protected override void Summarize(RUDirAccumulator counts) => SectionLog.Summarize("RuleSwitch", RuleSwitchLog.Summary, counts);

    /// <summary>
    /// Uses the same pictures and colors as AddShape, so an answer looks like the shapes it is
    /// matched with.
    /// </summary>
    private static AnswerLook LookOf(Answer answer) => new(ColoredShapes.PictureOf(answer.Shape), ColoredShapes.ColorOf(answer.Color));

    private static void AddTrial(ChoiceScreen screen, Trial trial)
    {
        AddRule(screen, trial);
        AddShape(screen, trial);
    }

    /// <summary>
    /// The label is returned so that a demonstration can tint it later. Its height depends on
    /// ShapeSize, 420 / 2 + 20 = 230, so a larger shape pushes the word further up.
    /// </summary>
    private static Label AddRule(ChoiceScreen screen, Trial trial)
    {
        var rule = screen.Stimulus.Text($"{trial.Rule}", 110, bold: true, Align.Center);
        rule.Node.Name = "Rule";
        rule.Node.At(Align.Center, new(0, ShapeSize / 2 + 20), new(800, 150));
        return rule;
    }

    /// <summary>
    /// The node is returned because Present needs it to remove the shape while the trial still
    /// runs.
    /// </summary>
    private static Node AddShape(ChoiceScreen screen, Trial trial)
    {
        var shape = screen.Stimulus.Image(ColoredShapes.PictureOf(trial.Shape), $"{trial.Color} {trial.Shape}");
        shape.Tint = ColoredShapes.ColorOf(trial.Color);
        return shape.Node.At(Align.Center, new(0, -90), new(ShapeSize));
    }

    /// <summary>
    /// Ties a section to its own example. The example is drawn when the page asks for it, on the
    /// screen it is given.
    /// </summary>
    private Section Section(string title, string text, Trial example, Func<IEnumerator<Wait?>> play) =>
        new(title, text, play) { AddExample = page => AddExample(page, screen => AddTrial(screen, example)) };

    /// <summary>
    /// Makes a demonstration of its own, whereas ShowBoth passes one to both parts.
    /// </summary>
    private IEnumerator<Wait?> ShowColor() => ShowColor(Demonstrate());

    private IEnumerator<Wait?> ShowShape() => ShowShape(Demonstrate());

    private IEnumerator<Wait?> ShowBoth()
    {
        // One demonstration serves both rules, so the second part goes on with the same screen.
        // Each part must end before the next begins, hence the two waits.
        var demonstration = Demonstrate();
        yield return Wait.For(ShowShape(demonstration));
        yield return Wait.For(ShowColor(demonstration));
    }

    /// <summary>
    /// For the red circle, the blue circle on the right is turned down first, and then the red
    /// square on the left is chosen.
    /// </summary>
    private static IEnumerator<Wait?> ShowColor(Demonstration demonstration)
    {
        yield return Begin(demonstration, ColorExample, "Pay attention to color");
        yield return demonstration.Consider(Direction.Right, "Not red");
        yield return demonstration.Choose(Direction.Left, "This matches!");
    }

    /// <summary>
    /// The mirror image of ShowColor: the square on the left is turned down, and the circle on the
    /// right chosen, for the same red circle.
    /// </summary>
    private static IEnumerator<Wait?> ShowShape(Demonstration demonstration)
    {
        yield return Begin(demonstration, ShapeExample, "Pay attention to shape");
        yield return demonstration.Consider(Direction.Left, "Not a circle");
        yield return demonstration.Choose(Direction.Right, "This matches!");
    }

    /// <summary>The rule comes first, as in the trials, and is thought about.</summary>
    private static Wait Begin(Demonstration demonstration, Trial trial, string thought)
    {
        // Wrapped into a single wait, so that the callers can yield the whole opening as one step.
        return Wait.For(Steps());

        IEnumerator<Wait?> Steps()
        {
            var rule = AddRule(demonstration.Screen, trial);
            // A fixed second for the word alone, independent of the PreTaskTime of the real
            // trials.
            yield return Wait.Seconds(1);
            AddShape(demonstration.Screen, trial);
            rule.Tint = Theme.Success;
            yield return demonstration.Say(thought);
        }
    }
}
