/*
 * Defines a vision assessment and the battery stages that create and play it.
 * NewPLAssessmentStageInfo asks for a name and submits a LocalPLAssessmentStageInfo around a new
 * PLAssessmentInfo; that stage's Run then opens the task, which PLPanel plays. A run calls Begin
 * once, PrepareTrial for each attempt at a trial, and PopulateOutputs at the end. The templates
 * tie the controlled parameters to the task's algorithm, so they are restored and initialized only
 * after the settings they depend on.
 */
using System.Text.Json.Nodes;
using Brisel.Shell;
using Quarl.Host;
using Quarl.Parameters;
using Quarl.Scripting;

namespace Brisel.Tasks.Vision;

/// <summary>A task in which people learn to see, as researchers define it: what is done, and what a procedure drives from trial to trial.</summary>
[TaskGroupTerminator]
[PropertyGroupTitle("PL Assessment")]
[PropertyChoiceTitle("Custom")]
[PropertyChoiceInfo("You set the directions.")]
public sealed class PLAssessmentInfo : CommonPropertyGroup, IVerifiedGroup, IControlledTask
{
    /// <summary>
    /// One generator for the whole assessment: Begin hands this same instance to whatever in the
    /// settings draws by chance, so all of it shares one sequence.
    /// </summary>
    private readonly Random randomizer = new(Chance.Shared.Next());

    /// <summary>
    /// The algorithm is looked up through the lambda when it is needed. During construction the
    /// task may not be set yet, and a reference taken then would go stale once another task or
    /// algorithm is chosen.
    /// </summary>
    public PLAssessmentInfo() => Templates = new(this, () => PLTaskConfiguration.Algorithm);

    [StringFieldDisplay("Assessment Name")]
    [FieldInfo("What lists and logs call this test.")]
    public string Name { get; set; } = "";

    [MultiLineStringFieldDisplay("Assessment Description")]
    [FieldInfo("For whoever looks for it later. Participants don't see it.")]
    public string Description { get; set; } = "";

    /// <summary>
    /// PLPanel casts this to PLTask, so a type that is added to the list must derive from it, not
    /// just implement the interface.
    /// </summary>
    [AppendSelection(typeof(ABTask), typeof(YesNoTask), typeof(PeripheryTask), typeof(TLTask), typeof(LandoltCTask))]
    public IPLTaskConfiguration PLTaskConfiguration { get; set; } = null!;

    [AppendSelection(typeof(PLTestingFeatures))]
    [PropertyGroupInfo("What helps to try the test out.")]
    public IPLTestingFeatures PLTestingFeatures { get; set; } = null!;

    /// <summary>
    /// The stage that plays the assessment hands this out as its Condition.
    /// </summary>
    [AppendSelection(typeof(NoStagePrecursor), typeof(BooleanConditionalStagePrecursor), typeof(ScriptConditionalStagePrecursor))]
    [OverrideDefaultOrdering(2000)]
    [KeySearchTerminator]
    public IStagePrecursor StagePrecursor { get; set; } = null!;

    /// <summary>How each controlled parameter follows the procedure.</summary>
    [PropertyGroupList("Templates", autoSerialize: false)]
    public TemplateList Templates { get; }

    public double GuessRate => PLTaskConfiguration.GuessRate;

    public override JsonObject Serialize()
    {
        // The list of templates is marked autoSerialize: false, so its data is added by hand,
        // under the key that Deserialize reads.
        var data = base.Serialize();
        data["Templates"] = Templates.Serialize();
        return data;
    }

    public override void Deserialize(JsonObject data)
    {
        // The order matters: the task and its algorithm come back first, then the group is
        // completed, and only then can the templates find the parameters they belong to. Data
        // without a "Templates" entry passes null to the last call.
        base.Deserialize(data);
        this.BuildPartialPropertyGroup();
        Templates.Deserialize(data["Templates"]);
    }

    public SettingsFault? FindFault() => Templates.FindFault();

    /// <summary>Begins a run. The assessment belongs to it from now on.</summary>
    public void Begin(GlobalRuntimeContext scriptContext)
    {
        // Random sources and scripts must be ready before the Task phase at the end, which draws
        // the values that hold for the whole run. The algorithm gets its guess rate before the
        // templates are initialized, since they reach it through the lambda from the constructor.
        this.InitializeRandomizers(() => randomizer);
        this.InitializeScripts(scriptContext);
        PLTaskConfiguration.Algorithm.Initialize(GuessRate);
        Templates.Initialize();
        GenerationPhase.Task.Begin(this);
    }

    /// <summary>Draws what is new in each trial.</summary>
    public void PrepareTrial() => GenerationPhase.Trial.Begin(this);

    /// <summary>Hands the results to the script variables that are to receive them.</summary>
    /// <returns>What each controlled parameter arrived at, for the log.</returns>
    public JsonArray PopulateOutputs(GlobalRuntimeContext scriptContext)
    {
        Templates.PopulateOutputs(scriptContext);
        return Templates.GetThresholds();
    }
}

[PropertyGroupTitle("Testing Features")]
public interface IPLTestingFeatures : IPropertyGroup
{
    /// <summary>Whether the values of the controlled parameters stand on the screen.</summary>
    bool GetDisplayParameters();

    /// <summary>Whether the task's window opens at once.</summary>
    bool GetHideIncomingTransition();
}

public sealed class PLTestingFeatures : StimulusPropertyGroup, IPLTestingFeatures
{
    [BoolDisplay("DisplayParams", "Display Parameters", false)]
    [FieldInfo("Shows the values of each trial on the screen, to try the test out. Usually off.")]
    public bool DisplayParameters { get; set; }

    [BoolDisplay("NoTransition", "No Starting Transition", false)]
    [FieldInfo("The task appears at once, without sliding in.")]
    public bool NoTransition { get; set; }

    /// <summary>
    /// PLPanel reads this once, when play begins; a later change shows only in the next run.
    /// </summary>
    public bool GetDisplayParameters() => DisplayParameters;

    /// <summary>
    /// Goes to the runner when the stage is run, before the panel starts to play.
    /// </summary>
    public bool GetHideIncomingTransition() => NoTransition;
}

/// <summary>Plays an assessment that belongs to its battery.</summary>
[PropertyChoiceTitle("Local PL Assessment", "LocalPLAssessment")]
[PropertyChoiceInfo("A vision test that belongs to this battery alone.")]
public sealed class LocalPLAssessmentStageInfo : BatteryStageInfo
{
    /// <summary>
    /// Leaves PLAssessmentInfo unset. It has to be filled before DisplayName, Condition or Run is
    /// used, as they read from it without a check.
    /// </summary>
    public LocalPLAssessmentStageInfo()
    {
    }

    /// <summary>Holds the assessment itself, no copy.</summary>
    public LocalPLAssessmentStageInfo(PLAssessmentInfo assessment)
    {
        // Set before the group is built, so that building completes the assessment that was handed
        // in. One from NewPLAssessmentStageInfo has only its name until then.
        PLAssessmentInfo = assessment;
        this.BuildPartialPropertyGroup();
    }

    public override string DisplayStageTypeText => "Local PL Assessment";

    public override string DisplayText => $"Local PL: {DisplayName}";

    public override string DisplayName => PLAssessmentInfo.Name;

    public override bool UsesStandardEditor => false;

    public override IStagePrecursor Condition => PLAssessmentInfo.StagePrecursor;

    [AppendSelection(typeof(PLAssessmentInfo))]
    [PropertyGroupInfo("The test itself.")]
    public PLAssessmentInfo PLAssessmentInfo { get; set; } = null!;

    public override void UpdateStateVarRectifier(InputRectificationContainer rectifier)
    {
        PLAssessmentInfo.ExtractVariables(rectifier);
        PLAssessmentInfo.StagePrecursor.UpdateStateVarRectifier(rectifier);
    }

    public override bool Run(BaseBatteryStageRunner runner) =>
        runner.Show(this, this.GetSelectionSerializationName(), PLAssessmentInfo.PLTestingFeatures.GetHideIncomingTransition());
}

/// <summary>Adds an assessment that has yet to be filled.</summary>
[PropertyChoiceTitle("New PL Assessment")]
[PropertyChoiceInfo("A vision test of your own: contrast, acuity, tilt, peripheral vision, flankers or search. It can train people, too: perceptual learning, PL.")]
[FoundBy(
    "gabor, grating, stripes, contrast sensitivity, visual acuity, eye test, spatial frequency, orientation discrimination, tilt, detection, "
    + "forced choice, crowding, lateral masking, collinear flankers, peripheral vision, eccentricity, visual search, Landolt, threshold, "
    + "staircase, adaptive, psychophysics")]
public sealed class NewPLAssessmentStageInfo : CreationStageInfo
{
    [StringFieldDisplay("Assessment Name")]
    [FieldInfo("What lists and logs call this test.")]
    public string AssessmentName { get; set; } = "";

    public override bool IsToBeFilled => true;

    /// <summary>
    /// The text converts to a SettingsFault; null means that the stage can be submitted.
    /// </summary>
    public override SettingsFault? FindFault() => AssessmentName.Length == 0 ? "Please enter a name for the assessment." : null;

    public override BatteryStageInfo SubmitNewBatteryStage() =>
        new LocalPLAssessmentStageInfo(new PLAssessmentInfo { Name = AssessmentName });
}
