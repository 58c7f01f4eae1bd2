using Brisel.Shell;
using Brisel.Stimuli;
using Quarl.Parameters;

namespace Brisel.Tasks.Cognitive;

/// <summary>The settings of the task with faces.</summary>
[PropertyChoiceTitle("ER40 Task", "ER40Task")]
[PropertyChoiceInfo("Participants see faces, and say what each of them feels.")]
public sealed class ER40StageInfo : GeneralBatteryStageInfo
{
    /// <summary>How often each emotion comes in a practice.</summary>
    [IntFieldDisplay("Practice Rounds Per Stim", initial: 1)]
    public int PracticeRoundsPerStim { get; set; }

    [IntFieldDisplay("Assessment Rounds Per Stim", initial: 16)]
    public int AssessmentRoundsPerStim { get; set; }

    /// <summary>Whoever errs more often practises once more.</summary>
    [IntFieldDisplay("Practice Number of Possible Errors", initial: 3)]
    public int PracticeNumberOfPossibleErrors { get; set; }

    /// <summary>How long a face stays.</summary>
    [DoubleFieldDisplay("Cue Time", initial: 10, minimum: 5, maximum: 60, postfix: "s")]
    public double CueTime { get; set; }

    /// <summary>How long an answer counts, from the moment in which the face appears.</summary>
    [DoubleFieldDisplay("Response Time", initial: 15, minimum: 5, maximum: 60, postfix: "s")]
    public double ResponseTime { get; set; }

    /// <summary>Whether there is a welcome and practice.</summary>
    [BoolDisplay("Enable Tutorial", initial: true)]
    public bool EnableTutorial { get; set; }

    public override bool CurrentValuesValid() => true;

    public override void PopulateModuleTypes(ISet<ModuleType> moduleTypes) => moduleTypes.Add(ModuleType.ER40);
}
