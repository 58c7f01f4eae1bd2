namespace Quarl.Parameters;

/// <summary>One fixed value. The classes derived from it declare the display of "Value".</summary>
[PropertyChoiceTitle("Fixed")]
[PropertyChoiceInfo("Always the same value.")]
public abstract class SimpleValueStore<T> : StimulusPropertyGroup
{
    [DisplayInputField]
    public T Value { get; set; } = default!;
    [DisplayInputFieldKey] public string ValueKey { get; set; } = "";
}

/// <summary>A fixed value for the target presentation, from which the value of the others follows.</summary>
public abstract class TargetValueStore<T> : SimpleValueStore<T>
{
    [AppendSelection(typeof(MirroredStandardBehavior<>), typeof(SplitStandardBehavior<>))]
    public IStandardBehavior<T> StandardBehavior { get; set; } = null!;

    public T Standard => StandardBehavior.GetStandard(Value);

    public T GetValue(bool target) => target ? Value : Standard;
}

public abstract class SimpleDoubleValueStore : TargetValueStore<double>;

public abstract class SimpleIntValueStore : TargetValueStore<int>;
