/*
 * Decides which value the standards get for a given target value: the target's own, or a fixed
 * setting. Callers need only GetStandard and can treat both choices alike.
 */
namespace Quarl.Parameters;

/// <summary>The value that the standard presentations have while the target has another.</summary>
[PropertyGroupTitle("Standard Behavior")]
[PropertyGroupInfo("Which value the standards have, from which the target is to be told.")]
public interface IStandardBehavior<T> : IPropertyGroup
{
    T GetStandard(T targetValue);
}

[PropertyChoiceTitle("Mirrored")]
[PropertyChoiceInfo("The same value as the target.")]
public sealed class MirroredStandardBehavior<T> : StimulusPropertyGroup, IStandardBehavior<T>
{
    /// <summary>
    /// Returns the target value itself, so for a reference type target and standard are one object.
    /// </summary>
    public T GetStandard(T targetValue) => targetValue;
}

[PropertyChoiceTitle("Fixed")]
[PropertyChoiceInfo("A value of their own.")]
public sealed class SplitStandardBehavior<T> : StimulusPropertyGroup, IStandardBehavior<T>
{
    [FieldMirrorDisplay("StandardValue", "Standard Value")]
    [FieldInfo("The value of the standards, whatever the target has.")]
    public T StandardValue { get; set; } = default!;
    [DisplayInputFieldKey] public string StandardValueKey { get; set; } = "";

    /// <summary>
    /// Ignores its argument, which is there for the mirrored choice.
    /// </summary>
    public T GetStandard(T targetValue) => StandardValue;
}
