/*
 * Holds what can be set for the countermanding task: which sections are played, how many trials
 * they have and how long the steps last. The panel reads these values when it builds its blocks
 * and plays the trials. Settings for the target concern the yellow alien, those for the non-target
 * the blue one, and the mixed ones both together. CountTrials works out from them how many trials
 * the assessments have, leaving all practice aside.
 */
using Brisel.Shell;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Tasks.Sections;

/// <summary>The settings of the countermanding task. Its target is the yellow alien.</summary>
[PropertyChoiceTitle("RUDir Countermanding Task", "RUDirCountermandingTask")]
[PropertyChoiceInfo("Participants press on the alien's side or on the other one, as its colour says, with demonstration and practice.")]
[FoundBy("attention, response inhibition, conflict, cognitive control, executive functions, reaction time")]
public sealed class RUDirCountermandingTaskStageInfo : GeneralBatteryStageInfo, IIslandTask, IPlansTrials
{
    public string TaskTitle => "Alien Sides";

    /// <summary>
    /// When set, CountTrials leaves out the assessments with one alien, even if they are enabled.
    /// The mixed one still counts.
    /// </summary>
    [BoolDisplay("Task Only", initial: false)]
    [FieldInfo(Explained.TaskOnly)]
    public bool TaskOnly { get; set; }

    [BoolDisplay("Enable Target Tutorial", initial: true)]
    [FieldInfo("Somebody shows how it is done with the yellow alien.")]
    public bool EnableTargetTutorial { get; set; }

    [BoolDisplay("Enable Target Practice", initial: true)]
    [FieldInfo("There is a practice with the yellow alien.")]
    public bool EnableTargetPractice { get; set; }

    /// <summary>
    /// The remedial practice has no number of rounds of its own. It takes that of the practice.
    /// </summary>
    [BoolDisplay("Enable Target Remedial", initial: true)]
    [FieldInfo("Who fails the practice with the yellow alien gets another one.")]
    public bool EnableTargetRemedial { get; set; }

    /// <summary>
    /// Switching it off also takes its trials out of CountTrials.
    /// </summary>
    [BoolDisplay("Enable Target Assessment", initial: true)]
    [FieldInfo("There is an assessment with the yellow alien alone.")]
    public bool EnableTargetAssessment { get; set; }

    [BoolDisplay("Enable Non-Target Tutorial", initial: true)]
    [FieldInfo("Somebody shows how it is done with the blue alien.")]
    public bool EnableNonTargetTutorial { get; set; }

    [BoolDisplay("Enable Non-Target Practice", initial: true)]
    [FieldInfo("There is a practice with the blue alien.")]
    public bool EnableNonTargetPractice { get; set; }

    /// <summary>
    /// As with the yellow alien, it is as long as the practice before it.
    /// </summary>
    [BoolDisplay("Enable Non-Target Remedial", initial: true)]
    [FieldInfo("Who fails the practice with the blue alien gets another one.")]
    public bool EnableNonTargetRemedial { get; set; }

    /// <summary>
    /// Independent of the yellow alien's assessment, though both take their length from
    /// NumTrainingRoundsEachSide.
    /// </summary>
    [BoolDisplay("Enable Non-Target Assessment", initial: true)]
    [FieldInfo("There is an assessment with the blue alien alone.")]
    public bool EnableNonTargetAssessment { get; set; }

    [BoolDisplay("EnableMixedTutorial", initial: true)]
    [FieldInfo("Somebody shows how it is done with both aliens.")]
    public bool EnableMixedTutorial { get; set; }

    [BoolDisplay("EnableMixedPractice", initial: true)]
    [FieldInfo("There is a practice with both aliens.")]
    public bool EnableMixedPractice { get; set; }

    /// <summary>
    /// It uses the same four counts as the mixed practice, in a newly generated list.
    /// </summary>
    [BoolDisplay("EnableMixedRemedial", initial: true)]
    [FieldInfo("Who fails the practice with both aliens gets another one.")]
    public bool EnableMixedRemedial { get; set; }

    /// <summary>
    /// Counted for each side and each alien: 2 means four trials with the yellow alien and four
    /// with the blue one, and as many again in each remedial practice. 0 leaves all four of these
    /// sections without trials.
    /// </summary>
    [RunsWith(atMost: Doable.Trials)]
    [IntFieldDisplay("Practice Rounds Each Side", initial: 2, minimum: 0)]
    [FieldInfo("How often the yellow alien, and later the blue one, is practised on each side. Usually 2.")]
    public int NumPracticeRoundsEachSide { get; set; }

    /// <summary>
    /// The panel passes it on as ErrorsForRemedial, for the yellow and for the blue block. At 3,
    /// three wrong answers of four fail the practice and two don't.
    /// </summary>
    [IntFieldDisplay("Min Correct Practice Rounds", initial: 3, minimum: 0)]
    [FieldInfo("Counts mistakes, whatever it is called: with so many, a practice with one alien has failed. Usually 3 of 4.")]
    public int NumPracticeMinCorrect { get; set; }

    /// <summary>
    /// 6 gives twelve trials in the yellow assessment and twelve in the blue one.
    /// </summary>
    [RunsWith(atMost: Doable.Trials)]
    [IntFieldDisplay("Training Rounds Each Side", initial: 6, minimum: 0)]
    [FieldInfo("How often each alien alone comes on each side when it counts. Usually 6.")]
    public int NumTrainingRoundsEachSide { get; set; }

    /// <summary>
    /// One of four counts that are added up for the mixed practice, usually to four trials. A 0
    /// leaves out just this combination. Only if all four are 0 has the practice no trials.
    /// </summary>
    [RunsWith(atMost: Doable.Trials)]
    [IntFieldDisplay("Mixed Practice Left Target Rounds", initial: 1, minimum: 0)]
    [FieldInfo("The yellow alien on the left, in the practice with both. Usually 1.")]
    public int NumMixedPracticeLeftTargetRounds { get; set; }

    [RunsWith(atMost: Doable.Trials)]
    [IntFieldDisplay("Mixed Practice Right Target Rounds", initial: 1, minimum: 0)]
    [FieldInfo("The yellow alien on the right, in the practice with both. Usually 1.")]
    public int NumMixedPracticeRightTargetRounds { get; set; }

    [RunsWith(atMost: Doable.Trials)]
    [IntFieldDisplay("Mixed Practice Left Non-Target Rounds", initial: 1, minimum: 0)]
    [FieldInfo("The blue alien on the left, in the practice with both. Usually 1.")]
    public int NumMixedPracticeLeftNonTargetRounds { get; set; }

    [RunsWith(atMost: Doable.Trials)]
    [IntFieldDisplay("Mixed Practice Right Non-Target Rounds", initial: 1, minimum: 0)]
    [FieldInfo("The blue alien on the right, in the practice with both. Usually 1.")]
    public int NumMixedPracticeRightNonTargetRounds { get; set; }

    /// <inheritdoc cref="NumPracticeMinCorrect"/>
    [IntFieldDisplay("Min Correct Mixed Practice Rounds", initial: 3, minimum: 0)]
    [FieldInfo("Counts mistakes, whatever it is called: with so many, the practice with both aliens has failed. Usually 3 of 4.")]
    public int NumMixedPracticeMinCorrect { get; set; }

    /// <summary>
    /// This and the next three make up the mixed assessment. As that has no switch of its own, they
    /// are in CountTrials whatever else is set.
    /// </summary>
    [RunsWith(atMost: Doable.Trials)]
    [IntFieldDisplay("Mixed Left Target Rounds", initial: 12, minimum: 0)]
    [FieldInfo("The yellow alien on the left, in the assessment with both. Usually 12.")]
    public int NumMixedLeftTargetRounds { get; set; }

    [RunsWith(atMost: Doable.Trials)]
    [IntFieldDisplay("Mixed Right Target Rounds", initial: 12, minimum: 0)]
    [FieldInfo("The yellow alien on the right, in the assessment with both. Usually 12.")]
    public int NumMixedRightTargetRounds { get; set; }

    [RunsWith(atMost: Doable.Trials)]
    [IntFieldDisplay("Mixed Left Non-Target Rounds", initial: 12, minimum: 0)]
    [FieldInfo("The blue alien on the left, in the assessment with both. Usually 12.")]
    public int NumMixedLeftNonTargetRounds { get; set; }

    [RunsWith(atMost: Doable.Trials)]
    [IntFieldDisplay("Mixed Right Non-Target Rounds", initial: 12, minimum: 0)]
    [FieldInfo("The blue alien on the right, in the assessment with both. Usually 12.")]
    public int NumMixedRightNonTargetRounds { get; set; }

    [RunsWith(atMost: Doable.Seconds)]
    [DoubleFieldDisplay("Feedback Time", initial: 1.5, minimum: 0, postfix: "s")]
    [FieldInfo(Explained.FeedbackTime)]
    public double FeedbackTime { get; set; }

    [RunsWith(atMost: Doable.Seconds)]
    [DoubleFieldDisplay("ITI Time", initial: 0.5, minimum: 0, postfix: "s")]
    [FieldInfo(Explained.Pause)]
    public double ITITime { get; set; }

    /// <summary>
    /// In seconds, and the same for practice and assessment, since Present reads it for every
    /// trial.
    /// </summary>
    [RunsWith(atLeast: Doable.Reaction)]
    [DoubleFieldDisplay("Time to Respond", initial: 15, minimum: 0, postfix: "s")]
    [FieldInfo(Explained.ResponseTime)]
    public double ResponseTime { get; set; }

    public void AddEmblem(Node island) => Alien.Add(island, isYellow: true).Fill();

    /// <summary>
    /// Makes the practices with one alien stricter: two mistakes fail them instead of the usual
    /// three. The mixed practice keeps its own limit.
    /// </summary>
    public void SetForHub() => NumPracticeMinCorrect = 2;

    /// <summary>
    /// The cast and the 2L make the sums 64 bits wide, so large counts can't overflow an int. The
    /// usual settings give 48 + 12 + 12 = 72, or 48 with TaskOnly.
    /// </summary>
    public long CountTrials() => (long)NumMixedLeftTargetRounds + NumMixedRightTargetRounds + NumMixedLeftNonTargetRounds + NumMixedRightNonTargetRounds
        + (EnableTargetAssessment && !TaskOnly ? 2L * NumTrainingRoundsEachSide : 0) + (EnableNonTargetAssessment && !TaskOnly ? 2L * NumTrainingRoundsEachSide : 0);
}
