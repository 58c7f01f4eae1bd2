using Brisel.Shell;
using Quarl.Parameters;

namespace Brisel.Tasks.Cognitive;

/// <summary>The settings of dogs and monkeys. Dogs are the targets.</summary>
[PropertyChoiceTitle("Cognitive: Dogs & Monkeys", "DogsAndMonkeys")]
[PropertyChoiceInfo("Pictures come one after another. Participants press at every dog, and not at a monkey.")]
public sealed class DogsAndMonkeysStageInfo : GeneralBatteryStageInfo, IVerifiedGroup
{
    /// <summary>Already a whole day without a break.</summary>
    private const int MostTrials = 20000;

    public override string DisplayStageTypeText => "Dogs and Monkeys";

    [BoolDisplay("ShowScore", "Show Ending Score", initial: false)]
    public bool ShowEndingScore { get; set; }
    [DisplayInputFieldKey] public string ShowEndingScoreKey { get; set; } = "";

    /// <summary>How often a dog, and then a monkey, is practised on each side.</summary>
    [IntFieldDisplay("Practice Rounds Each Side", initial: 2, minimum: 0)]
    public int NumPracticeRoundsEachSide { get; set; }

    /// <summary>A practice with fewer right answers begins anew.</summary>
    [IntFieldDisplay("Min Correct Practice Rounds", initial: 3, minimum: 0)]
    public int NumPracticeMinCorrect { get; set; }

    [IntFieldDisplay("Training Rounds Each Side", initial: 6, minimum: 0)]
    public int NumTrainingRoundsEachSide { get; set; }

    [IntFieldDisplay("Mixed Practice Left Target Rounds", initial: 1, minimum: 0)]
    public int NumMixedPracticeLeftTargetRounds { get; set; }

    [IntFieldDisplay("Mixed Practice Right Target Rounds", initial: 1, minimum: 0)]
    public int NumMixedPracticeRightTargetRounds { get; set; }

    [IntFieldDisplay("Mixed Practice Left Non-Target Rounds", initial: 1, minimum: 0)]
    public int NumMixedPracticeLeftNonTargetRounds { get; set; }

    [IntFieldDisplay("Mixed Practice Right Non-Target Rounds", initial: 1, minimum: 0)]
    public int NumMixedPracticeRightNonTargetRounds { get; set; }

    [IntFieldDisplay("Min Correct Mixed Practice Rounds", initial: 3, minimum: 0)]
    public int NumMixedPracticeMinCorrect { get; set; }

    [IntFieldDisplay("Mixed Left Target Rounds", initial: 12, minimum: 0)]
    public int NumMixedLeftTargetRounds { get; set; }

    [IntFieldDisplay("Mixed Right Target Rounds", initial: 12, minimum: 0)]
    public int NumMixedRightTargetRounds { get; set; }

    [IntFieldDisplay("Mixed Left Non-Target Rounds", initial: 12, minimum: 0)]
    public int NumMixedLeftNonTargetRounds { get; set; }

    [IntFieldDisplay("Mixed Right Non-Target Rounds", initial: 12, minimum: 0)]
    public int NumMixedRightNonTargetRounds { get; set; }

    public string? FindFault()
    {
        var trials = 4L * NumPracticeRoundsEachSide + 4L * NumTrainingRoundsEachSide
            + NumMixedPracticeLeftTargetRounds + NumMixedPracticeRightTargetRounds
            + NumMixedPracticeLeftNonTargetRounds + NumMixedPracticeRightNonTargetRounds
            + NumMixedLeftTargetRounds + NumMixedRightTargetRounds + NumMixedLeftNonTargetRounds + NumMixedRightNonTargetRounds;
        return trials > MostTrials ? $"{trials} trials are more than anybody can do. At most {MostTrials} make a task." : null;
    }
}
