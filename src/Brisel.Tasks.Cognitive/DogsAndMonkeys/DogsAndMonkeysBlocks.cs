/*
 * Lays out the dogs and monkeys game as a list of blocks, a practice before each real game: dogs,
 * monkeys, then both. Blocks is built anew from StageInfo at each access, so it follows the
 * current settings and two reads give separate objects. Each block carries its texts and its four
 * trial counts, from which it generates its stimuli, and it can add help and an example to its
 * page of instructions.
 */
using Brisel.Shell;
using Quarl.Host;
using static Brisel.Tasks.Cognitive.DogsAndMonkeysSequenceGenerator;

namespace Brisel.Tasks.Cognitive;

public sealed partial class DogsAndMonkeysPanel
{
    /// <summary>
    /// Heads the two mixed blocks. Inside Block the same word means the block's own title, which
    /// hides this one.
    /// </summary>
    private const string Title = "Dogs And Monkeys";
    private const string StartButton = "Start";

    internal enum Stage { TargetPractice, Target, NonTargetPractice, NonTarget, MixedPractice, Mixed }

    /// <summary>What is played one after the other. A block without trials is left out.</summary>
    private Block[] Blocks =>
    [
        new(
            Stage.TargetPractice, "Dogs",
            "When you see a dog, tap the button that's on the <b>same</b> side of the screen as the dog.",
            TargetLeft: StageInfo.NumPracticeRoundsEachSide, TargetRight: StageInfo.NumPracticeRoundsEachSide)
        {
            // Setting this is what makes the block a practice. It has to be within reach of the
            // trials: with 2 rounds on each side there are 4, so 5 right answers could never be
            // had.
            MinCorrect = StageInfo.NumPracticeMinCorrect,
            Help = "That wasn't right often enough yet. Press the button on the side where the dog is.",
            Example = Stim.TargetRight,
        },
        new(
            Stage.Target, "Dogs",
            "Now you are going to play Dogs for real.\n\nTry to be as accurate and as fast as possible.\n\n"
            + "Remember to tap the button on the <b>same</b> side as the dog.",
            TargetLeft: StageInfo.NumTrainingRoundsEachSide, TargetRight: StageInfo.NumTrainingRoundsEachSide),
        new(
            Stage.NonTargetPractice, "Monkeys",
            "Monkeys are tricky.  You have to tap the button that's on the <b>opposite</b> side of the screen as the monkey.",
            NonTargetLeft: StageInfo.NumPracticeRoundsEachSide, NonTargetRight: StageInfo.NumPracticeRoundsEachSide)
        {
            MinCorrect = StageInfo.NumPracticeMinCorrect,
            Help = "That wasn't right often enough yet. Press the button on the side where the monkey is not.",
            Example = Stim.NonTargetLeft,
        },
        new(
            Stage.NonTarget, "Monkeys",
            "Now you are going to play Monkeys for real.\n\nTry to be as accurate and as fast as possible.\n\n"
            + "Remember to tap the button <b>opposite</b> the monkey.",
            NonTargetLeft: StageInfo.NumTrainingRoundsEachSide, NonTargetRight: StageInfo.NumTrainingRoundsEachSide),
        new(
            Stage.MixedPractice, Title,
            "Now you are going to practice Dogs And Monkeys together.\n\n"
            + "Remember to tap the button on the <b>same</b> side for dogs and on the <b>opposite</b> side for monkeys.\n\nGive it a try!",
            StageInfo.NumMixedPracticeLeftTargetRounds, StageInfo.NumMixedPracticeRightTargetRounds,
            StageInfo.NumMixedPracticeLeftNonTargetRounds, StageInfo.NumMixedPracticeRightNonTargetRounds)
        {
            MinCorrect = StageInfo.NumMixedPracticeMinCorrect,
            Help = "That wasn't right often enough yet. Press where the dog is, but where the monkey is not.",
        },
        new(
            Stage.Mixed, Title,
            "Now you are going to play Dogs And Monkeys for real.\n\nTry to be as accurate and as fast as possible.",
            StageInfo.NumMixedLeftTargetRounds, StageInfo.NumMixedRightTargetRounds,
            StageInfo.NumMixedLeftNonTargetRounds, StageInfo.NumMixedRightNonTargetRounds),
    ];

    /// <summary>
    /// The counts default to 0, so a block with one animal names only its own two. The mixed blocks
    /// pass all four by position, where a swap of left and right would still compile.
    /// </summary>
    private sealed record Block(
        Stage Stage, string Title, string Text, int TargetLeft = 0, int TargetRight = 0, int NonTargetLeft = 0, int NonTargetRight = 0)
    {
        /// <summary>A practice with fewer right answers begins anew. Null where it counts.</summary>
        public int? MinCorrect { get; init; }

        /// <summary>What a practice that begins anew says about the last one.</summary>
        public string Help { get; init; } = "";

        /// <summary>
        /// Null in the mixed practice and the real games, which show no example.
        /// </summary>
        public Stim? Example { get; init; }

        /// <summary>
        /// Asks for null, not for 0, so a practice that needs no right answers is still a practice.
        /// </summary>
        public bool IsPractice => MinCorrect is not null;

        /// <summary>
        /// With 3 dogs on each side and no monkeys this is 6. A sum of 0 means the block is left
        /// out.
        /// </summary>
        public int Trials => TargetLeft + TargetRight + NonTargetLeft + NonTargetRight;

        /// <summary>
        /// The class name is needed, since the bare name would find this method, which takes no
        /// arguments.
        /// </summary>
        public List<Stim> GenerateStimList() =>
            DogsAndMonkeysSequenceGenerator.GenerateStimList(TargetLeft, TargetRight, NonTargetLeft, NonTargetRight);

        /// <summary>
        /// The caller hands in the help, because the text in Help speaks of a failed attempt and
        /// doesn't suit a first one.
        /// </summary>
        public void AddMore(Node page, string help)
        {
            page.AddHelp(help);
            if (Example is not { } stim) return;
            DogsAndMonkeysView.AddExample(page, stim);
            // Comes only after an example. The mixed practice has none, and its text already ends
            // with these words.
            page.Reading("Give it a try!");
        }
    }
}
