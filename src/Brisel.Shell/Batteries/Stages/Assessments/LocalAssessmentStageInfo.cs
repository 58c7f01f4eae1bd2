/*
 * Keeps an assessment inside the stage itself and hands it to the base class through
 * GetAssessment, which does the checking and running.
 */
using Quarl.Parameters;
using Stimuli;

namespace Brisel.Shell;

/// <summary>An assessment that belongs to its battery.</summary>
[PropertyChoiceTitle("Local Assessment", "LocalAssessment")]
[PropertyChoiceInfo("A Local Auditory Assessment.")]
public sealed class LocalAssessmentStageInfo : AssessmentStageInfo
{
    /// <summary>
    /// Leaves the assessment null until the property is set. Until then GetAssessment returns null
    /// and CurrentValuesValid is false.
    /// </summary>
    public LocalAssessmentStageInfo()
    {
    }

    /// <param name="assessment">Belongs to the stage from now on.</param>
    public LocalAssessmentStageInfo(AssessmentInfo assessment)
    {
        AssessmentInfo = assessment;
        // No copy is made, so the caller's own object gets this stage as its parent.
        assessment.SetParent(this);
        this.BuildPartialPropertyGroup();
    }

    /// <summary>A stage with a new assessment.</summary>
    public LocalAssessmentStageInfo(string name) : this(new AssessmentInfo { Name = name })
    {
    }

    public override string DisplayStageTypeText => "Local Assessment";

    public override string DisplayText => $"Local: {AssessmentInfo?.Name}";

    /// <summary>
    /// Falls back to an empty text, so callers get a string even without an assessment.
    /// </summary>
    public override string DisplayName => AssessmentInfo?.Name ?? "";

    [AppendSelection(typeof(AssessmentInfo))]
    public AssessmentInfo? AssessmentInfo { get; set; }

    public override AssessmentInfo? GetAssessment() => AssessmentInfo;
}
