namespace Quarl.Parameters;

/// <summary>The value that the standard presentations have while the target has another.</summary>
[PropertyGroupTitle("Standard Behavior")]
public interface IStandardBehavior<T> : IPropertyGroup
{
    T GetStandard(T targetValue);
}

[PropertyChoiceTitle("Mirrored")]
public sealed class MirroredStandardBehavior<T> : StimulusPropertyGroup, IStandardBehavior<T>
{
    public T GetStandard(T targetValue) => targetValue;
}

[PropertyChoiceTitle("Fixed")]
public sealed class SplitStandardBehavior<T> : StimulusPropertyGroup, IStandardBehavior<T>
{
    [FieldMirrorDisplay("StandardValue", "Standard Value")]
    public T StandardValue { get; set; } = default!;
    [DisplayInputFieldKey] public string StandardValueKey { get; set; } = "";

    public T GetStandard(T targetValue) => StandardValue;
}
