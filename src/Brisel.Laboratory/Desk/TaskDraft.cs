using Brisel.Shell;
using Brisel.Stimuli;
using Quarl.IO;
using Quarl.Parameters;
using Quarl.Scripting;

namespace Brisel.Laboratory;

/// <summary>What the editor of tasks works on: a copy in a stage of its own, and the way back to where it comes from.</summary>
public abstract class TaskDraft(BatteryStageInfo copy)
{
    public BatteryStageInfo Stage => copy;

    public IControlledTask Task => copy.GetAll<IControlledTask>().First();

    /// <summary>The task as an assessment, which has stimuli to see and to hear.</summary>
    public AssessmentInfo? Assessment => Task as AssessmentInfo;

    /// <summary>The variables that are there before the task; null where nobody can know.</summary>
    public IReadOnlyList<KeyInfo>? Variables { get; init; }

    /// <summary>The options that are in force where the task stands.</summary>
    public IReadOnlyList<BatteryStageInfo> Before { get; init; } = [];

    public abstract bool IsSaved { get; }

    /// <summary>What the editor says when the task is where it belongs.</summary>
    public abstract string SavedText { get; }

    /// <inheritdoc cref="Saving.Save"/>
    public abstract void Save(Action saved, Action? then);
}

/// <summary>A task that belongs to the battery in the editor. The battery takes it over, and is saved by its own editor.</summary>
public sealed class StageDraft(BatteryStageInfo original) : TaskDraft(BatteryInfo.CreateStageClone(original)!)
{
    public override bool IsSaved => original.Serialize().ToJsonText() == Stage.Serialize().ToJsonText();

    public override string SavedText => "✓ In the battery";

    public override void Save(Action saved, Action? then)
    {
        original.Deserialize(Stage.Serialize());
        saved();
        then?.Invoke();
    }
}

/// <summary>An assessment that batteries share.</summary>
public sealed class SharedAssessmentDraft : TaskDraft
{
    private readonly Saving saving;

    /// <param name="isPlayed">Whether another stage of the battery from whose editor somebody comes plays an assessment.</param>
    public SharedAssessmentDraft(AssessmentInfo original, Predicate<string>? isPlayed = null) : base(new LocalAssessmentStageInfo(original.Clone()))
    {
        saving = Saving.OfAssessment(isPlayed);
        if (AssessmentSerialization.HasAssessment(original.Name)) saving.Open(original.Name, original.Standard);
    }

    /// <summary>Hears under which name the assessment is saved.</summary>
    public Action<string>? Named { get; init; }

    /// <remarks>Another name may belong to an assessment just like this one.</remarks>
    public override bool IsSaved => Assessment!.Name == saving.Stored && !AssessmentSerialization.HasUnsavedChanges(Assessment);

    public override string SavedText => "✓ Saved";

    public override void Save(Action saved, Action? then) => Save(Assessment!, saving, () =>
    {
        Named?.Invoke(Assessment!.Name);
        saved();
    }, then);

    /// <summary>Puts a copy of an assessment among those that batteries share.</summary>
    public static void Export(AssessmentInfo assessment, Action saved) =>
        Save(assessment, Saving.OfAssessment(), saved);

    private static void Save(AssessmentInfo assessment, Saving saving, Action saved, Action? then = null)
    {
        if (string.IsNullOrWhiteSpace(assessment.Name))
        {
            ModalDialog.ShowSimpleModal(ModalDialog.Mode.Accept, "Invalid Name", "You must enter a name for the new assessment.");
            return;
        }
        saving.Save(assessment.Name, replace => AssessmentSerialization.AddSharedAssessment(assessment, replace), saved, then);
    }
}
