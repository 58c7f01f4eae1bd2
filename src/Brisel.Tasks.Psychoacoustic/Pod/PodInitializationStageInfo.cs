/*
 * Provides the stage that connects the pod and the form that adds a pod stage to a battery. The
 * form's PodStage picks the class that SubmitNewBatteryStage creates. A new kind therefore has to
 * be added to the enum, to the list of names and to the switch.
 */
using Brisel.Shell;
using Quarl.Audio;
using Quarl.Parameters;

namespace Brisel.Tasks.Psychoacoustic;

/// <summary>Connects the sound box, unless it is.</summary>
[PropertyChoiceTitle("Pod Initialization")]
[PropertyChoiceInfo("Initialize the Pod stimulus delivery device.")]
public sealed class PodInitializationStageInfo : BatteryStageInfo
{
    public override string DisplayStageTypeText => "Pod Initialization";

    public override string DisplayText => "Pod Initialization";

    public override string DisplayName => "Pod Initialization";

    public override bool IsTestable => false;

    public override bool UsesStandardEditor => false;

    public override void UpdateStateVarRectifier(InputRectificationContainer rectifier)
    {
    }

    /// <summary>
    /// Once the pod is initialized, &amp;&amp; stops at the first operand: the page isn't shown and
    /// Run returns false. Otherwise the result is that of the runner's Show.
    /// </summary>
    public override bool Run(BaseBatteryStageRunner runner) => !PodManager.Initialized && runner.Show(this);
}

/// <summary>The kinds of stages for the sound box.</summary>
public enum PodStage { Initialize, YesNo, OpenInterval, CustomSelection }

/// <summary>Adds a stage for the sound box.</summary>
[PropertyChoiceTitle("New Pod Stage")]
[PropertyChoiceInfo("Add a new Pod stage.")]
[FoundBy("sound box, audiometry, threshold")]
public sealed class CreateNewPodStageInfo : CreationStageInfo
{
    [StringFieldDisplay("Stage Name")]
    [FieldInfo("What the battery calls the new stage.")]
    public string StageName { get; set; } = "";

    [EnumDropdownDisplay("Pod Stage Type", PodStage.Initialize, nameof(GetPodStageList))]
    [FieldInfo("\"Initialize Pod\" connects the sound box. The others are hearing tests with its tones.")]
    public PodStage PodStage { get; set; }

    public static List<ValueNamePair> GetPodStageList() =>
    [
        new(PodStage.Initialize, "Initialize Pod"),
        new(PodStage.YesNo, "Pod Yes/No Task"),
        new(PodStage.OpenInterval, "Pod Open Interval Task"),
        new(PodStage.CustomSelection, "Pod Custom Selection Task"),
    ];

    public override BatteryStageInfo SubmitNewBatteryStage()
    {
        // A value without a case throws before any stage is built.
        BatteryStageInfo stage = PodStage switch
        {
            PodStage.Initialize => new PodInitializationStageInfo(),
            PodStage.YesNo => new PodYesNoStageInfo(),
            PodStage.OpenInterval => new PodOpenIntervalStageInfo(),
            PodStage.CustomSelection => new PodCustomSelectionStageInfo(),
            _ => throw new SubmitNewBatteryStageException($"Unknown Pod stage: {PodStage}."),
        };
        stage.BuildPartialPropertyGroup();
        // Only stages derived from PodStageInfo take the name. The initialization stage isn't one,
        // so a name typed for it is dropped; a blank name leaves the label as it is.
        if (stage is PodStageInfo task && !string.IsNullOrWhiteSpace(StageName)) task.StageLabel = StageName;
        return stage;
    }
}
