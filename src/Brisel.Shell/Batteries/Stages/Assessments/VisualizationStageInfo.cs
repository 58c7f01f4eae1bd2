using Quarl.Parameters;
using Quarl.Scripting;
using Stimuli;

namespace Brisel.Shell;

/// <summary>Shows the sounds of an assessment to those who make batteries.</summary>
[PropertyChoiceTitle("Visualization")]
public sealed class VisualizationStageInfo : AssessmentStageInfo
{
    public VisualizationStageInfo()
    {
    }

    /// <summary>Shows a copy of an assessment.</summary>
    public VisualizationStageInfo(AssessmentInfo assessment)
    {
        AssessmentInfo = assessment.Clone();
        AssessmentInfo.SetParent(this);
        this.BuildPartialPropertyGroup();
    }

    public override string DisplayStageTypeText => "Visualization";

    public override string DisplayText => StageLabel;

    public override string DisplayName => StageLabel;

    public override bool IsVisualizable => false;

    public override bool UsesStandardEditor => true;

    [StringFieldDisplay("Stage Label", "Visualization")]
    public string StageLabel { get; set; } = "";

    [AppendSelection(typeof(AssessmentInfo))]
    public AssessmentInfo? AssessmentInfo { get; set; }

    public override AssessmentInfo? GetAssessment() => AssessmentInfo;

    public override void PopulateModuleTypes(ISet<ModuleType> moduleTypes)
    {
    }

    public override bool GetShouldRun(GlobalRuntimeContext globalContext)
    {
        // The condition doesn't count here, but its script may set what the assessment reads.
        base.GetShouldRun(globalContext);
        return true;
    }

    protected override string WindowOf(AssessmentInfo assessment) => "Visualization";
}
