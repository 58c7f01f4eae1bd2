using Brisel.Stimuli.Transforms;
using Quarl.Audio;
using Quarl.Parameters;

namespace Brisel.Stimuli;

/// <summary>
/// One sound of an assessment: its settings, and the transforms that it goes through. A family of stimuli derives from this,
/// with a <see cref="SoundBase"/> that renders it, and joins the list in <see cref="StimulusCollection"/>.
/// </summary>
[PropertyGroupTitle("Stimulus")]
public abstract class StimulusBase : CommonPropertyGroup
{
    /// <summary>Frames a second.</summary>
    public const int SamplingRate = IQuarlStream.StandardRate;

    [PropertyGroupItemTitle("ItemTitle")]
    [FieldInfo("What lists and logs call it.")]
    public string ItemTitle { get; set; } = "";

    [BoolDisplay("Apply to Target Interval", true)]
    [OverrideDefaultOrdering(1000)]
    [FieldInfo("Plays in the target: the sound that people are to notice.")]
    public bool ApplyToTargetInterval { get; set; }

    [BoolDisplay("Apply to Standard Interval", true)]
    [OverrideDefaultOrdering(1000)]
    [FieldInfo("Plays in the standards: the sounds to compare it with.")]
    public bool ApplyToStandardInterval { get; set; }

    [AppendSelection(typeof(TransformCollection))]
    [OverrideDefaultOrdering(1001)]
    public TransformCollection TransformCollection { get; set; } = null!;

    public abstract SoundBase ConstructSound();

    /// <summary>Whether the stimulus is heard in intervals of this kind.</summary>
    public bool AppliesTo(bool target) => target ? ApplyToTargetInterval : ApplyToStandardInterval;

    /// <summary>Whether the stimulus comes at a known level in intervals of this kind.</summary>
    public virtual bool HasLevelRegulation(bool target) => TransformCollection.HasLevelRegulation(target);

    /// <summary>Whether the recordings that the stimulus is made of have been downloaded.</summary>
    public virtual bool GetHasRequiredModules() => true;

    /// <summary>Adds the modules that hold the stimulus's recordings.</summary>
    public virtual void PopulateModuleTypes(ISet<ModuleType> moduleTypes)
    {
    }
}
