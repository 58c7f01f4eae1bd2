using Quarl.Host;
using Quarl.Scripting;
using Quarl.Utility;
using Stimuli;

namespace Brisel.Shell;

/// <summary>
/// The panel of a window in which assessments of one type are played. It calls <see cref="BatteryManager"/> at the end, as a
/// <see cref="StagePanel{TStage}"/> does.
/// </summary>
public abstract class AssessmentPanel : ModePanel
{
    /// <summary>Lets assessments of a type open their window.</summary>
    public static void Register<TPanel>(SceneManager scenes, TaskType type) where TPanel : AssessmentPanel, new() =>
        scenes.Register(WindowOf(type), root => root.Add(new TPanel()));

    /// <summary>Called once the panel has the focus.</summary>
    /// <param name="assessment">The stored one: a run works on a copy.</param>
    /// <param name="scriptContext">The variables of the battery.</param>
    public abstract void BeginTask(AssessmentInfo assessment, GlobalRuntimeContext scriptContext);

    internal static string WindowOf(TaskType type) => $"Assessment {type}";
}
