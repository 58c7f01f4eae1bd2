/*
 * Sets up the countermanding task as three blocks: the yellow alien alone, the blue one alone,
 * then both. Each block has a demonstration, a practice, a remedial practice and an assessment,
 * whose switches and numbers of trials come from the stage's settings. The base class gets the
 * blocks from CreateBlocks and the handling of a single trial from Present, AnswerTo and Record.
 * Show draws the alien for trials, examples and demonstrations alike, so a change there reaches
 * all three.
 */
using Brisel.Shell;
using Brisel.Tasks.Cognitive;
using Quarl.Host;
using static Brisel.Tasks.Cognitive.DogsAndMonkeysSequenceGenerator;

namespace Brisel.Tasks.Sections;

/// <summary>The countermanding task: the yellow alien asks for the button on its own side, the blue one for the button on the other side.</summary>
public sealed class RUDirCountermandingPanel : RUDirCongruencyPanel<RUDirCountermandingTaskStageInfo, Stim>
{
    private const float AlienSize = 480;
    private const string YourTurn = "Your turn to practice.";
    private const string TryAgain = "Let's try again!";
    private const string BothRules = "If you see a yellow alien, tap on the same side. If you see a blue alien, tap on the opposite side.";

    protected override string Subtitle => "Yellow alien: same side. Blue alien: other side.";

    protected override bool TaskOnly => StageInfo.TaskOnly;

    protected override double ItiTime => StageInfo.ITITime;

    protected override double FeedbackTime => StageInfo.FeedbackTime;

    protected override AnswerLook LeftAnswer => new(Drawings.Arrow);

    protected override AnswerLook RightAnswer => new(Drawings.Arrow);

    /// <summary>
    /// Each rule is learnt alone before the two are mixed.
    /// </summary>
    protected override IReadOnlyList<Block> CreateBlocks() => [YellowBlock(), BlueBlock(), MixedBlock()];

    protected override void AddExample(Node page) => AddExample(page, Stim.TargetRight);

    protected override bool KeepsButtons(bool inPractice) => false;

    /// <summary>
    /// Stim decides which side is right. The demonstrations name their sides themselves, so they
    /// have to agree with it.
    /// </summary>
    protected override Direction AnswerTo(Stim trial) => trial.Answer;

    protected override IEnumerator<Wait?> Present(Stim trial, ChoiceScreen screen)
    {
        Show(trial, screen);
        yield return screen.Answers.Ask(StageInfo.ResponseTime);
    }

    protected override void Record(Choice<Stim> choice, RUDirAccumulator counts)
    {
        SectionLog.Write(CountermandingLog.Trial, choice);
        CountermandingLog.Count(choice, counts);
    }

    protected override void Summarize(RUDirAccumulator counts) =>
        SectionLog.Summarize("RUDirCountermanding", CountermandingLog.Summary, counts);

    /// <summary>
    /// Puts the alien into the middle of one half of the stimulus, a little below or above its
    /// center as the offset says.
    /// </summary>
    private static void Show(Stim stim, ChoiceScreen screen)
    {
        var side = screen.Stimulus.Add("Side");
        // Anchors are fractions of the width: the left half runs from 0 to 0.5, the right one from
        // 0.5 to 1.
        var left = stim.Side == Direction.Left ? 0 : 0.5f;
        side.Anchor(new(left, 0), new(left + 0.5f, 1), default, default);
        Alien.Add(side, stim.IsTarget).At(Align.Center, new(0, -40), new(AlienSize));
    }

    /// <summary>
    /// Only the first two counts given to GenerateStimList are filled, yellow on the left and on
    /// the right. With 2 practice rounds for each side that makes four trials.
    /// </summary>
    private Block YellowBlock()
    {
        var (practice, training) = (StageInfo.NumPracticeRoundsEachSide, StageInfo.NumTrainingRoundsEachSide);
        // Enabled says whether the settings want a section, HasTrials whether it would have
        // anything to ask. With 0 rounds a practice can be enabled and still have no trials.
        return new()
        {
            Rule = "Yellow",
            Demonstration = Section(
                "Yellow Alien", "Tap on the button that’s on the same side as the yellow alien. I’ll show you", Stim.TargetRight, ShowYellow)
                with { Enabled = StageInfo.EnableTargetTutorial, Button = "Let's Go!" },
            Practice = Section(YourTurn, "Tap on the same side.", Stim.TargetRight, Practice)
                with { Enabled = StageInfo.EnableTargetPractice, HasTrials = practice > 0 },
            Remedial = Section(
                TryAgain,
                "When you see a yellow alien, tap the button on the <b>same</b> side as the yellow alien before time runs out.",
                Stim.TargetRight, Practice)
                with { Enabled = StageInfo.EnableTargetRemedial, HasTrials = practice > 0 },
            ErrorsForRemedial = StageInfo.NumPracticeMinCorrect,
            Assessment = Section(
                "Yellow Alien Game", "Tap on the same side. Be fast and accurate.", Stim.TargetRight,
                () => Assess(GenerateStimList(training, training, 0, 0)))
                with { Enabled = StageInfo.EnableTargetAssessment, HasTrials = training > 0 },
        };

        // It has the name of the inherited method, so `this.` is needed to reach that one. The
        // list is generated at each call, so the remedial practice gets its own instead of
        // repeating the first.
        IEnumerator<Wait?> Practice() => this.Practice(GenerateStimList(practice, practice, 0, 0));
    }

    /// <summary>
    /// The counterpart of YellowBlock: only the last two counts are filled, blue on the left and on
    /// the right. It shares the numbers of rounds and the limit of mistakes with the yellow block.
    /// </summary>
    private Block BlueBlock()
    {
        var (practice, training) = (StageInfo.NumPracticeRoundsEachSide, StageInfo.NumTrainingRoundsEachSide);
        return new()
        {
            Rule = "Blue",
            Demonstration = Section(
                "Blue Alien", "Tap on the button that’s on the opposite side of the blue alien. I’ll show you", Stim.NonTargetLeft, ShowBlue)
                with { Enabled = StageInfo.EnableNonTargetTutorial, Button = "Let's Go!" },
            Practice = Section(YourTurn, "Tap on the opposite side.", Stim.NonTargetLeft, Practice)
                with { Enabled = StageInfo.EnableNonTargetPractice, HasTrials = practice > 0 },
            Remedial = Section(
                TryAgain, "When you see a blue alien, tap the button on the other side of the alien before time runs out.", Stim.NonTargetLeft,
                Practice)
                with { Enabled = StageInfo.EnableNonTargetRemedial, HasTrials = practice > 0 },
            ErrorsForRemedial = StageInfo.NumPracticeMinCorrect,
            Assessment = Section(
                "Blue Alien Game", "Tap on the opposite side. Be fast and accurate.", Stim.NonTargetLeft,
                () => Assess(GenerateStimList(0, 0, training, training)))
                with { Enabled = StageInfo.EnableNonTargetAssessment, HasTrials = training > 0 },
        };

        // Generates a new list for the practice and for the remedial one, as in YellowBlock.
        IEnumerator<Wait?> Practice() => this.Practice(GenerateStimList(0, 0, practice, practice));
    }

    /// <summary>
    /// Here each alien has its own count for each side, so the four combinations needn't be equally
    /// frequent.
    /// </summary>
    private Block MixedBlock()
    {
        // The order matters, because Generate hands the counts on by position: yellow left, yellow
        // right, blue left, blue right.
        int[] practice =
        [
            StageInfo.NumMixedPracticeLeftTargetRounds, StageInfo.NumMixedPracticeRightTargetRounds,
            StageInfo.NumMixedPracticeLeftNonTargetRounds, StageInfo.NumMixedPracticeRightNonTargetRounds,
        ];
        // In the same order as the practice counts. The usual 12 of each make 48 trials.
        int[] training =
        [
            StageInfo.NumMixedLeftTargetRounds, StageInfo.NumMixedRightTargetRounds,
            StageInfo.NumMixedLeftNonTargetRounds, StageInfo.NumMixedRightNonTargetRounds,
        ];
        // Unlike the other sections, this assessment has no setting to switch it off. Only when
        // all four counts are 0 is it marked as having no trials.
        return new()
        {
            Rule = "Mixed",
            Demonstration = Section("Yellow and Blue Aliens", $"{BothRules}\nI’ll show you", Stim.TargetLeft, ShowBoth)
                with { Enabled = StageInfo.EnableMixedTutorial, Button = "Let's Go!" },
            Practice = Section(YourTurn, BothRules, Stim.TargetLeft, Practice)
                with { Enabled = StageInfo.EnableMixedPractice, HasTrials = practice.Sum() > 0 },
            Remedial = Section(
                TryAgain,
                "If you see a yellow alien, tap the button on the same side as the yellow alien, but if you see a blue alien, tap the button "
                + "on the other side of the blue alien.",
                Stim.TargetLeft, Practice)
                with { Enabled = StageInfo.EnableMixedRemedial, HasTrials = practice.Sum() > 0 },
            ErrorsForRemedial = StageInfo.NumMixedPracticeMinCorrect,
            Assessment = Section(
                "Yellow and Blue Alien Game",
                "If you see a yellow alien, tap on the same side.\nIf you see a blue alien, tap on the opposite side.\nBe fast and accurate.",
                Stim.TargetLeft, () => Assess(Generate(training)))
                with { HasTrials = training.Sum() > 0 },
        };

        IEnumerator<Wait?> Practice() => this.Practice(Generate(practice));

        // Expects exactly the four counts in the order of the arrays above. Two swapped entries
        // would still compile and would quietly change which alien comes how often.
        static List<Stim> Generate(int[] rounds) => GenerateStimList(rounds[0], rounds[1], rounds[2], rounds[3]);
    }

    /// <summary>
    /// Makes a section whose page shows the given alien as its example. What differs between
    /// sections, such as Enabled and HasTrials, is added by the caller using `with`.
    /// </summary>
    private Section Section(string title, string text, Stim example, Func<IEnumerator<Wait?>> play) =>
        new(title, text, play) { AddExample = page => AddExample(page, example) };

    /// <summary>
    /// Hands Show to the inherited overload as the way to fill the example's screen.
    /// </summary>
    private void AddExample(Node page, Stim stim) => AddExample(page, screen => Show(stim, screen));

    private IEnumerator<Wait?> ShowYellow() => ShowYellow(Demonstrate(), Stim.TargetRight);

    private IEnumerator<Wait?> ShowBlue() => ShowBlue(Demonstrate());

    /// <summary>
    /// Both rules are shown on the screen of one demonstration, which is why ShowYellow and
    /// ShowBlue take it as a parameter.
    /// </summary>
    private IEnumerator<Wait?> ShowBoth()
    {
        var demonstration = Demonstrate();
        // Waits for the yellow part to finish, as the blue alien goes onto the same screen.
        yield return Wait.For(ShowYellow(demonstration, Stim.TargetLeft));
        yield return Wait.For(ShowBlue(demonstration));
    }

    /// <summary>
    /// Considers the wrong side first and then chooses the alien's own. For an alien on the right
    /// it goes to the left button, rejects it and takes the right one.
    /// </summary>
    private static IEnumerator<Wait?> ShowYellow(Demonstration demonstration, Stim stim)
    {
        Show(stim, demonstration.Screen);
        yield return demonstration.Say("There's a yellow alien. I need to tap on the same side");
        yield return demonstration.Consider(stim.Side == Direction.Left ? Direction.Right : Direction.Left, "No, the alien is not here.");
        yield return demonstration.Choose(stim.Side, "Yes, the alien is here.");
    }

    private static IEnumerator<Wait?> ShowBlue(Demonstration demonstration)
    {
        Show(Stim.NonTargetLeft, demonstration.Screen);
        yield return demonstration.Say("There's a blue alien. I need to tap the other side");
        // The sides are fixed because the blue alien shown is the one on the left: its own side is
        // rejected, the other chosen. Another alien in Show would need other sides in these two
        // steps.
        yield return demonstration.Consider(Direction.Left, "The blue alien is here. Tap the other side.");
        yield return demonstration.Choose(Direction.Right, "Yes, this one.");
    }
}
