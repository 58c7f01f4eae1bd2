/*
 * Holds what a researcher can set for dogs and monkeys, and tells in advance how many trials will
 * count. The numbers of rounds size the stages, and the two minimums decide whether a practice is
 * repeated. Before its first page the panel lowers the minimums to what can be reached and writes
 * them back here, so the logged settings show the lowered values. A stage whose rounds come to
 * zero is left out.
 */
using Brisel.Shell;
using Quarl.Parameters;

namespace Brisel.Tasks.Cognitive;

/// <summary>The settings of dogs and monkeys. Dogs are the targets.</summary>
[PropertyChoiceTitle("Cognitive: Dogs & Monkeys", "DogsAndMonkeys")]
[PropertyChoiceInfo("A dog or a monkey appears on one side. Participants press there for a dog, and on the other side for a monkey.")]
[FoundBy("response inhibition, inhibitory control, conflict, stimulus-response compatibility, children, executive functions, reaction time")]
public sealed class DogsAndMonkeysStageInfo : GeneralBatteryStageInfo, IPlansTrials
{
    public override string DisplayStageTypeText => "Dogs and Monkeys";

    [BoolDisplay("ShowScore", "Show Ending Score", initial: false)]
    [FieldInfo("At the end participants see how they did.")]
    public bool ShowEndingScore { get; set; }
    [DisplayInputFieldKey] public string ShowEndingScoreKey { get; set; } = "";

    [RunsWith(atMost: Doable.Trials)]
    [IntFieldDisplay("Practice Rounds Each Side", initial: 2, minimum: 0)]
    [FieldInfo("How often a dog, and later a monkey, is practised on each side. Usually 2.")]
    public int NumPracticeRoundsEachSide { get; set; }

    /// <summary>
    /// The panel caps this at twice NumPracticeRoundsEachSide, as one practice has one animal on
    /// two sides: with 2 rounds a setting of 6 becomes 4. With a minimum of 0 the practice runs
    /// once, whatever the answers.
    /// </summary>
    [IntFieldDisplay("Min Correct Practice Rounds", initial: 3, minimum: 0)]
    [FieldInfo("With fewer right answers this practice begins anew. Usually 3 of 4.")]
    public int NumPracticeMinCorrect { get; set; }

    /// <summary>
    /// One number serves two stages and two sides: 6 makes 12 trials with dogs and 12 with monkeys.
    /// </summary>
    [RunsWith(atMost: Doable.Trials)]
    [IntFieldDisplay("Training Rounds Each Side", initial: 6, minimum: 0)]
    [FieldInfo("How often dogs alone, and later monkeys alone, come on each side when it counts. Usually 6.")]
    public int NumTrainingRoundsEachSide { get; set; }

    [RunsWith(atMost: Doable.Trials)]
    [IntFieldDisplay("Mixed Practice Left Target Rounds", initial: 1, minimum: 0)]
    [FieldInfo("Dogs on the left in the practice with both animals. Usually 1.")]
    public int NumMixedPracticeLeftTargetRounds { get; set; }

    [RunsWith(atMost: Doable.Trials)]
    [IntFieldDisplay("Mixed Practice Right Target Rounds", initial: 1, minimum: 0)]
    [FieldInfo("Dogs on the right in the practice with both animals. Usually 1.")]
    public int NumMixedPracticeRightTargetRounds { get; set; }

    [RunsWith(atMost: Doable.Trials)]
    [IntFieldDisplay("Mixed Practice Left Non-Target Rounds", initial: 1, minimum: 0)]
    [FieldInfo("Monkeys on the left in the practice with both animals. Usually 1.")]
    public int NumMixedPracticeLeftNonTargetRounds { get; set; }

    [RunsWith(atMost: Doable.Trials)]
    [IntFieldDisplay("Mixed Practice Right Non-Target Rounds", initial: 1, minimum: 0)]
    [FieldInfo("Monkeys on the right in the practice with both animals. Usually 1.")]
    public int NumMixedPracticeRightNonTargetRounds { get; set; }

    /// <summary>
    /// The panel caps this at the sum of the four mixed practice numbers, so with 1 each it is at
    /// most 4. A higher minimum could not be reached, and the practice would begin anew without
    /// end.
    /// </summary>
    [IntFieldDisplay("Min Correct Mixed Practice Rounds", initial: 3, minimum: 0)]
    [FieldInfo("With fewer right answers the practice with both animals begins anew. Usually 3 of 4.")]
    public int NumMixedPracticeMinCorrect { get; set; }

    /// <summary>
    /// The four mixed numbers are independent, so sides and animals can be made uneven. 12 each
    /// give 48 trials.
    /// </summary>
    [RunsWith(atMost: Doable.Trials)]
    [IntFieldDisplay("Mixed Left Target Rounds", initial: 12, minimum: 0)]
    [FieldInfo("Dogs on the left in the game with both animals. Usually 12.")]
    public int NumMixedLeftTargetRounds { get; set; }

    [RunsWith(atMost: Doable.Trials)]
    [IntFieldDisplay("Mixed Right Target Rounds", initial: 12, minimum: 0)]
    [FieldInfo("Dogs on the right in the game with both animals. Usually 12.")]
    public int NumMixedRightTargetRounds { get; set; }

    [RunsWith(atMost: Doable.Trials)]
    [IntFieldDisplay("Mixed Left Non-Target Rounds", initial: 12, minimum: 0)]
    [FieldInfo("Monkeys on the left in the game with both animals. Usually 12.")]
    public int NumMixedLeftNonTargetRounds { get; set; }

    [RunsWith(atMost: Doable.Trials)]
    [IntFieldDisplay("Mixed Right Non-Target Rounds", initial: 12, minimum: 0)]
    [FieldInfo("Monkeys on the right in the game with both animals. Usually 12.")]
    public int NumMixedRightNonTargetRounds { get; set; }

    /// <summary>
    /// Practice is left out, as its repeats depend on the answers. The usual settings give 4 * 6 +
    /// 4 * 12 = 72. Since 4L is a long, the whole sum is worked out in long, and large settings
    /// don't overflow int.
    /// </summary>
    public long CountTrials() => 4L * NumTrainingRoundsEachSide
        + NumMixedLeftTargetRounds + NumMixedRightTargetRounds + NumMixedLeftNonTargetRounds + NumMixedRightNonTargetRounds;
}
