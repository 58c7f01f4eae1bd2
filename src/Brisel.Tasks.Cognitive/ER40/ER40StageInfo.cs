/*
 * Holds the settings of the task with faces, and works out from them how many trials will count.
 * Practice and assessment each have their own number for how often an emotion comes, and the face
 * and the answer each have their own time limit.
 */
using Brisel.Shell;
using Brisel.Stimuli;
using Quarl.Parameters;

namespace Brisel.Tasks.Cognitive;

/// <summary>The settings of the task with faces.</summary>
[PropertyChoiceTitle("ER40 Task", "ER40Task")]
[PropertyChoiceInfo("Participants see faces, and say what each of them feels.")]
[FoundBy("emotion, face recognition, facial expressions, social cognition")]
public sealed class ER40StageInfo : GeneralBatteryStageInfo, IPlansTrials
{
    [RunsWith(atMost: Doable.Trials)]
    [IntFieldDisplay("Practice Rounds Per Stim", initial: 1)]
    [FieldInfo("How often each of the five feelings is practised. Usually 1.")]
    public int PracticeRoundsPerStim { get; set; }

    [RunsWith(atMost: Doable.Trials)]
    [IntFieldDisplay("Assessment Rounds Per Stim", initial: 16)]
    [FieldInfo("How often each of the five feelings comes when it counts. 16 make 80 faces.")]
    public int AssessmentRoundsPerStim { get; set; }

    [IntFieldDisplay("Practice Number of Possible Errors", initial: 3)]
    [FieldInfo("Who makes more mistakes than this practises once more. Usually 3.")]
    public int PracticeNumberOfPossibleErrors { get; set; }

    /// <summary>
    /// With 10 s here and 15 s for ResponseTime, an answer still counts for 5 s after the face is
    /// gone.
    /// </summary>
    [DoubleFieldDisplay("Cue Time", initial: 10, minimum: 5, maximum: 60, postfix: "s")]
    [FieldInfo("How long a face stays. Usually 10 s.")]
    public double CueTime { get; set; }

    [DoubleFieldDisplay("Response Time", initial: 15, minimum: 5, maximum: 60, postfix: "s")]
    [FieldInfo("How long an answer counts, from the moment in which the face appears. Usually 15 s.")]
    public double ResponseTime { get; set; }

    [BoolDisplay("Enable Tutorial", initial: true)]
    [FieldInfo("Begins with a welcome and a practice.")]
    public bool EnableTutorial { get; set; }

    public override void PopulateModuleTypes(ISet<ModuleType> moduleTypes) => moduleTypes.Add(ModuleType.ER40);

    /// <summary>
    /// The 5 is the number of values in Emotion, and has to change with them. A negative setting
    /// counts as 0, as it does in ConstructSet, and 5L keeps the product from overflowing int.
    /// Practice is left out.
    /// </summary>
    public long CountTrials() => 5L * Math.Max(0, AssessmentRoundsPerStim);
}
