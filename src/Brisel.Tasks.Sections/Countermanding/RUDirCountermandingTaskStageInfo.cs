using Brisel.Shell;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Tasks.Sections;

/// <summary>The settings of the countermanding task. Its target is the yellow alien.</summary>
[PropertyChoiceTitle("RUDir Countermanding Task", "RUDirCountermandingTask")]
[PropertyChoiceInfo("Participants press on the alien's side or on the other one, as its colour says, with demonstration and practice.")]
public sealed class RUDirCountermandingTaskStageInfo : GeneralBatteryStageInfo, IIslandTask
{
    public string TaskTitle => "Alien Sides";

    [BoolDisplay("Task Only", initial: false)]
    public bool TaskOnly { get; set; }

    [BoolDisplay("Enable Target Tutorial", initial: true)]
    public bool EnableTargetTutorial { get; set; }

    [BoolDisplay("Enable Target Practice", initial: true)]
    public bool EnableTargetPractice { get; set; }

    [BoolDisplay("Enable Target Remedial", initial: true)]
    public bool EnableTargetRemedial { get; set; }

    [BoolDisplay("Enable Target Assessment", initial: true)]
    public bool EnableTargetAssessment { get; set; }

    [BoolDisplay("Enable Non-Target Tutorial", initial: true)]
    public bool EnableNonTargetTutorial { get; set; }

    [BoolDisplay("Enable Non-Target Practice", initial: true)]
    public bool EnableNonTargetPractice { get; set; }

    [BoolDisplay("Enable Non-Target Remedial", initial: true)]
    public bool EnableNonTargetRemedial { get; set; }

    [BoolDisplay("Enable Non-Target Assessment", initial: true)]
    public bool EnableNonTargetAssessment { get; set; }

    [BoolDisplay("EnableMixedTutorial", initial: true)]
    public bool EnableMixedTutorial { get; set; }

    [BoolDisplay("EnableMixedPractice", initial: true)]
    public bool EnableMixedPractice { get; set; }

    [BoolDisplay("EnableMixedRemedial", initial: true)]
    public bool EnableMixedRemedial { get; set; }

    /// <summary>How often the yellow alien, and then the blue one, is practised on each side.</summary>
    [IntFieldDisplay("Practice Rounds Each Side", initial: 2, minimum: 0)]
    public int NumPracticeRoundsEachSide { get; set; }

    /// <summary>Stored batteries call it so, but it counts errors: with so many, a practice has failed.</summary>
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

    /// <inheritdoc cref="NumPracticeMinCorrect"/>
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

    [DoubleFieldDisplay("Feedback Time", initial: 1.5, minimum: 0, postfix: "s")]
    public double FeedbackTime { get; set; }

    [DoubleFieldDisplay("ITI Time", initial: 0.5, minimum: 0, postfix: "s")]
    public double ITITime { get; set; }

    /// <summary>How long there is an answer to be given.</summary>
    [DoubleFieldDisplay("Time to Respond", initial: 15, minimum: 0, postfix: "s")]
    public double ResponseTime { get; set; }

    public void AddEmblem(Node island) => Alien.Add(island, isYellow: true).Fill();

    public void SetForHub() => NumPracticeMinCorrect = 2;
}
