using Brisel.Stimuli;
using Quarl.Scripting;

namespace Brisel.Shell;

/// <summary>
/// The panel of a window in which assessments of one kind are played. Its scene is registered under the name of its
/// <see cref="Quarl.Utility.TaskType"/>.
/// </summary>
public abstract class AssessmentPanel : ModePanel
{
    /// <summary>Called once the panel has the focus. The panel runs a <see cref="AssessmentInfo.Clone"/>.</summary>
    /// <param name="scriptContext">The variables of the battery.</param>
    public abstract void BeginTask(AssessmentInfo assessmentInfo, GlobalRuntimeContext scriptContext);
}
