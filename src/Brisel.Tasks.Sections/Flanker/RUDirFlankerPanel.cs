/*
 * Sets up the flanker task as a single block of demonstration, practice, remedial practice and
 * assessment. FlankerSetMaker makes the trials, and WithFigures gives each its picture: arrows, or
 * dogs and cats in turn. For each trial Present adds the row, moves it if jitter is on and waits
 * for the answer, which AnswerTo compares with nothing but the middle picture's direction. Record
 * then logs the choice and counts it.
 */
using System.Numerics;
using Brisel.Shell;
using Brisel.Tasks.Cognitive;
using Quarl.Host;
using static Brisel.Tasks.Cognitive.FlankerSetMaker;

namespace Brisel.Tasks.Sections;

/// <param name="Order">Where the pictures face.</param>
public readonly record struct FlankerTrial(Trial Order, FlankerFigure Figure);

/// <summary>
/// The flanker task in sections: which way does the picture in the middle face, whatever those beside it do?
/// </summary>
public sealed class RUDirFlankerPanel : RUDirCongruencyPanel<RUDirFlankerTaskStageInfo, FlankerTrial>
{
    private const string Instructions = "Tap on the button that is pointing in the same direction as the middle arrow.";
    private const string Tip = "Try to answer before the arrows go away.";

    protected override string Subtitle => "Which way does the one in the middle point?";

    protected override bool TaskOnly => StageInfo.TaskOnly;

    protected override double ItiTime => StageInfo.ITITime;

    protected override double FeedbackTime => StageInfo.FeedbackTime;

    protected override AnswerLook LeftAnswer => new(Drawings.Arrow);

    protected override AnswerLook RightAnswer => new(Drawings.Arrow);

    /// <summary>
    /// Anything but CatsAndDogs means arrows. Examples and demonstrations use this figure
    /// throughout, and WithFigures starts each list with it.
    /// </summary>
    private FlankerFigure FirstFigure => StageInfo.StimType == StimType.CatsAndDogs ? FlankerFigure.Dog : FlankerFigure.Arrow;

    protected override IReadOnlyList<Block> CreateBlocks()
    {
        // The setting itself is changed, so whatever reads it from here on finds the shapes that
        // are really shown.
        if (StageInfo.StimType == StimType.Images)
        {
            Log.Warning("The flanker task has no images to show. It shows arrows.");
            StageInfo.StimType = StimType.Shapes;
        }
        // The assessment has neither a switch nor a check for trials. Its list is made only when
        // the section is played, as it stands inside the lambda.
        return
        [
            new()
            {
                Demonstration = Section("I'll show you.", ShowHow) with { Enabled = StageInfo.EnableTutorial, Button = "Let's Go!" },
                Practice = Section("Your turn to practice!", Practice) with { Enabled = StageInfo.EnablePractice },
                Remedial = Section("Let’s try this again", Practice) with { Enabled = StageInfo.EnableRemedial },
                ErrorsForRemedial = StageInfo.PracticeErrorsForRemedial,
                Assessment = Section("Your turn!", () => Assess(WithFigures(ConstructSet(true, true, StageInfo.AssessmentRoundsPerStim)))),
            },
        ];
    }

    protected override void AddExample(Node page) => AddExample(page, AddMixedRow);

    protected override bool KeepsButtons(bool inPractice) => !inPractice;

    protected override Direction AnswerTo(FlankerTrial trial) => trial.Order.Direction;

    protected override IEnumerator<Wait?> Present(FlankerTrial trial, ChoiceScreen screen)
    {
        var row = FlankerRow.Add(screen.Stimulus, trial.Order, trial.Figure);
        if (StageInfo.UsingJitter) row.Position = NextPlace(screen.Stimulus.Size);
        // Two times are given: one for the answer and one for the row, with the row's Destroy to
        // take it away. That is why the tip speaks of arrows that go away.
        yield return screen.Answers.Ask(StageInfo.ResponseTime, StageInfo.StimDisplayTime, row.Destroy);
        // Response is null if nobody answered in time.
        screen.ShowPressed(screen.Answers.Reaction.Response);
    }

    protected override void Record(Choice<FlankerTrial> choice, RUDirAccumulator counts)
    {
        SectionLog.Write(FlankerLog.Trial, choice);
        FlankerLog.Count(choice, counts);
    }

    protected override void Summarize(RUDirAccumulator counts) => SectionLog.Summarize("Flanker", FlankerLog.Summary, counts);

    /// <summary>
    /// With animals the tip begins with a sentence about the middle animal, as the instructions
    /// speak only of arrows.
    /// </summary>
    private Section Section(string title, Func<IEnumerator<Wait?>> play) => new(title, Instructions, play)
    {
        Tip = FirstFigure == FlankerFigure.Arrow ? Tip : $"{FlankerPanel.ConfigurationOptions.MiddleAnimal} {Tip}",
        AddExample = AddExample,
    };

    /// <summary>
    /// Makes a new list at each call, so the practice and the remedial one each get their own.
    /// </summary>
    private IEnumerator<Wait?> Practice() => Practice(WithFigures(ConstructPracticeSet(StageInfo.PracticeRoundsPerStim)));

    /// <summary>
    /// Shows two rows. In the first the middle arrow points left among mixed ones, so the right
    /// button is considered and rejected. In the second all point right, and the right button is
    /// chosen at once.
    /// </summary>
    private IEnumerator<Wait?> ShowHow()
    {
        var demonstration = Demonstrate();
        AddMixedRow(demonstration.Screen);
        yield return Wait.Seconds(1);
        yield return HighlightTarget(demonstration);
        yield return demonstration.Consider(Direction.Right, "This is pointing in the wrong direction");
        yield return demonstration.Choose(Direction.Left, "This matches!");

        FlankerRow.Add(demonstration.Screen.Stimulus, new(TrialType.Congruent, Direction.Right), FirstFigure);
        yield return Wait.Seconds(1);
        yield return HighlightTarget(demonstration);
        yield return demonstration.Choose(Direction.Right, "This matches!");
    }

    /// <summary>
    /// The marking happens at the call, the words only when the caller yields the returned wait. A
    /// row must be on the screen already: with arrows, a missing "Target" would throw here.
    /// </summary>
    private Wait HighlightTarget(Demonstration demonstration)
    {
        var row = demonstration.Screen.Stimulus;
        FlankerRow.MarkTarget(row, Theme.Success);
        // An animal keeps its colors, or it would be another one.
        if (FirstFigure == FlankerFigure.Arrow) row.Find("Target")!.Get<VectorImage>()!.Tint = Theme.Success;
        return demonstration.Say("Pay attention to the center arrow");
    }

    /// <summary>
    /// The third of the five is the middle one. ShowHow relies on its facing left.
    /// </summary>
    private void AddMixedRow(ChoiceScreen screen) =>
        FlankerRow.Add(screen.Stimulus, FirstFigure, Direction.Left, Direction.Right, Direction.Left, Direction.Left, Direction.Right);

    /// <summary>Dogs and cats take turns, and each section begins with a dog.</summary>
    private IEnumerable<FlankerTrial> WithFigures(IEnumerable<Trial> trials) => trials.Select((trial, number) =>
        new FlankerTrial(trial, FirstFigure == FlankerFigure.Dog && number % 2 == 1 ? FlankerFigure.Cat : FirstFigure));

    /// <summary>One of nine places in a square, as far as the screen allows.</summary>
    private Vector2 NextPlace(Vector2 room)
    {
        // The upper bound is exclusive, so each axis gets -1, 0 or 1. A JitterAmount of 0.5 moves
        // the row by half a picture.
        var place = new Vector2(Chance.Shared.Next(-1, 2), Chance.Shared.Next(-1, 2)) * (float)StageInfo.JitterAmount * FlankerRow.PictureSize;
        // Half the space left beside the row: a room 1000 wide and a row of 800 allow 100 to
        // either side, and a move of 150 is cut to 100. If the row is larger than the room the
        // difference is negative. Zero then keeps the lower bound from exceeding the upper one,
        // and the row stays at zero on that axis.
        var farthest = Vector2.Max(Vector2.Zero, (room - FlankerRow.Size) / 2);
        return Vector2.Clamp(place, -farthest, farthest);
    }
}
