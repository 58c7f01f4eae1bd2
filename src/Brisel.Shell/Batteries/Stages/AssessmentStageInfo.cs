/*
 * Lets a battery play or visualize an assessment that one of its stages holds. The base class gets
 * the assessment from GetAssessment and derives the condition, the variables, the modules and the
 * run from it, so a subclass mainly decides where the assessment is kept. Run looks for the
 * assessment, its modules and its window in that order, then shows a new local stage around a
 * clone. The visualization stage takes the same path, but names one fixed window and has no
 * condition.
 */
using Brisel.Stimuli;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Shell;

/// <summary>A stage that is an assessment. Whether it runs is up to the assessment's own condition.</summary>
public abstract class AssessmentStageInfo : BatteryStageInfo
{
    public override bool IsVisualizable => true;

    public override bool UsesStandardEditor => false;

    /// <summary>
    /// Read from the assessment each time, so the condition follows whatever GetAssessment returns
    /// now. Without an assessment there is no condition.
    /// </summary>
    public override IStagePrecursor? Condition => GetAssessment()?.StagePrecursor;

    /// <summary>
    /// The comparison with false matters: without an assessment the call yields null, and null ==
    /// false is false. A missing assessment is thus not reported as lacking regulation.
    /// </summary>
    public override bool LacksLevelRegulation => GetAssessment()?.HasLevelRegulation() == false;

    /// <summary>The assessment, or null when it is stored no longer.</summary>
    public abstract AssessmentInfo? GetAssessment();

    public override void UpdateStateVarRectifier(InputRectificationContainer rectifier)
    {
        if (GetAssessment() is not { } assessment) return;
        assessment.ExtractVariables(rectifier);
        // The condition reads variables of its own, beyond those that the assessment extracts, so
        // both must reach the rectifier.
        assessment.StagePrecursor.UpdateStateVarRectifier(rectifier);
    }

    public override void PopulateModuleTypes(ISet<ModuleType> moduleTypes) =>
        GetAssessment()?.StimulusCollection.PopulateModuleTypes(moduleTypes);

    public override bool Run(BaseBatteryStageRunner runner)
    {
        if (GetAssessment() is not { } assessment) return runner.ShowErrorBreak($"Missing Assessment: {DisplayText}", 6);
        if (!assessment.StimulusCollection.GetHasRequiredModules())
        {
            return runner.ShowErrorBreak($"Missing Module for assessment: {assessment.Name}");
        }
        var window = GetWindow(assessment);
        // Checked before anything is shown: without a registered window, the stage ends with what
        // UnavailableStageInfo.Tell returns.
        if (!Engine.Current.Scenes.IsRegistered(window)) return UnavailableStageInfo.Tell(runner, DisplayText);
        // Has to come before the clone below, so that the copy on show is made from the result of
        // this step.
        assessment = assessment.WithLevelRegulation(runner.ScriptContext);
        // The constructor of the local stage makes itself the parent of what it is given. The
        // clone keeps this short-lived stage from taking over an assessment that has its place
        // elsewhere.
        return runner.Show(new LocalAssessmentStageInfo(assessment.Clone()), window, assessment.TestingFeatures.GetHideIncomingTransition());
    }

    protected virtual string GetWindow(AssessmentInfo assessment) => HearingTask.WindowOf(assessment.TaskConfiguration.GetType());
}

[PropertyChoiceTitle("Local Assessment", "LocalAssessment")]
[PropertyChoiceInfo("A hearing test that belongs to this battery alone.")]
public sealed class LocalAssessmentStageInfo : AssessmentStageInfo
{
    public LocalAssessmentStageInfo()
    {
    }

    /// <summary>Holds the assessment itself, no copy.</summary>
    public LocalAssessmentStageInfo(AssessmentInfo assessment)
    {
        AssessmentInfo = assessment;
        // Changes the parent of the caller's object, so an assessment that belongs to another
        // stage has to be cloned first, as Run does.
        assessment.SetParent(this);
        this.BuildPartialPropertyGroup();
    }

    public LocalAssessmentStageInfo(string name) : this(new AssessmentInfo { Name = name })
    {
    }

    public override string DisplayStageTypeText => "Local Assessment";

    public override string DisplayText => $"Local: {DisplayName}";

    public override string DisplayName => AssessmentInfo?.Name ?? "";

    [AppendSelection(typeof(AssessmentInfo))]
    [PropertyGroupInfo("The hearing test itself.")]
    public AssessmentInfo? AssessmentInfo { get; set; }

    public override AssessmentInfo? GetAssessment() => AssessmentInfo;
}

/// <summary>Shows what the sounds of an assessment look like.</summary>
[PropertyChoiceTitle("Visualization")]
[PropertyChoiceInfo("Shows what the sounds of an assessment look like.")]
public sealed class VisualizationStageInfo : AssessmentStageInfo
{
    public VisualizationStageInfo()
    {
    }

    /// <summary>Holds a copy of the assessment.</summary>
    public VisualizationStageInfo(AssessmentInfo assessment)
    {
        AssessmentInfo = assessment.Clone();
        this.BuildPartialPropertyGroup();
    }

    public override string DisplayStageTypeText => "Visualization";

    public override string DisplayText => StageLabel;

    public override string DisplayName => StageLabel;

    public override bool IsVisualizable => false;

    /// <summary>Whoever wants to see the sounds sees them, whatever the assessment waits for.</summary>
    public override IStagePrecursor? Condition => null;

    public override bool UsesStandardEditor => true;

    [StringFieldDisplay("Stage Label", "Visualization")]
    [FieldInfo("What the battery and its logs call this stage.")]
    public string StageLabel { get; set; } = "";

    [AppendSelection(typeof(AssessmentInfo))]
    [PropertyGroupInfo("The hearing test whose sounds are shown.")]
    public AssessmentInfo? AssessmentInfo { get; set; }

    public override AssessmentInfo? GetAssessment() => AssessmentInfo;

    /// <summary>
    /// Replaces the lookup by the type of the task configuration. Run still checks that the window
    /// is registered.
    /// </summary>
    protected override string GetWindow(AssessmentInfo assessment) => "Visualization";
}
