using Quarl.Audio;
using Quarl.Parameters;

namespace Brisel.Stimuli.Transforms;

/// <summary>
/// A step that wraps a sound in another: it sets a level, cuts, pads, fades or filters. Applying it renders nothing yet.
/// Several intervals are built at the same time with the same transforms, so an application leaves them as they are.
/// </summary>
[PropertyGroupTitle("Transform")]
public abstract class TransformBase : StimulusPropertyGroup
{
    [PropertyGroupItemTitle("ItemTitle")]
    [FieldInfo("What lists and logs call it.")]
    public string ItemTitle { get; set; } = "";

    [BoolDisplay("Apply to Target Interval", true)]
    [OverrideDefaultOrdering(1000)]
    [FieldInfo("Changes the target: the sound that people are to notice.")]
    public bool ApplyToTargetInterval { get; set; }
    [DisplayInputFieldKey] public string ApplyToTargetIntervalKey { get; set; } = "";

    [BoolDisplay("Apply to Standard Interval", true)]
    [OverrideDefaultOrdering(1000)]
    [FieldInfo("Changes the standards: the sounds to compare it with.")]
    public bool ApplyToStandardInterval { get; set; }
    [DisplayInputFieldKey] public string ApplyToStandardIntervalKey { get; set; } = "";

    /// <summary>Whether the sound has a known level behind this transform, whatever it had before.</summary>
    public virtual bool RegulatesLevel => false;

    public bool ShouldApply(bool target) => target ? ApplyToTargetInterval : ApplyToStandardInterval;

    public IQuarlStream ApplyTransform(IQuarlStream inputStream, bool target) =>
        ShouldApply(target) ? ApplyTransform(inputStream) : inputStream;

    public abstract IQuarlStream ApplyTransform(IQuarlStream inputStream);

    /// <summary>Whether the transform needs to know how long the other stimuli of the interval are.</summary>
    public virtual bool UtilizesDeferredFeature() => false;
}
