using Quarl.Parameters;

namespace Brisel.Tasks.Vision;

/// <summary>The orientation between the two that are to be told apart, in multiples of π; 0.5 is upright.</summary>
[PropertyGroupTitle("Orientation Center")]
[PropertyGroupInfo("The middle direction: 0.5 is upright, 0 in logs. More turns it counterclockwise.")]
public interface IOrientationCenter : IVisualValue;

[DoubleFieldDisplay("Value", "Orientatation", 0.5, 0, 2, "π")]
public sealed class FixedOrientationCenter : FixedValue, IOrientationCenter;

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq23))]
[RovingDisplay("Orientatation", 0.5, radius: 0.25, lower: 0.25, upper: 0.75, minimum: 0, maximum: 2, "π")]
public sealed class RovingOrientationCenter : RovingValue, IOrientationCenter;

/// <summary>How far something is turned to either side, in multiples of π.</summary>
[PropertyGroupTitle("Orientation Delta")]
[PropertyGroupInfo("How far it is turned to either side, in multiples of π.")]
public interface IOrientationDelta : IVisualValue;

[PropertyChoiceInfo("It isn't turned.")]
public sealed class NoOrientationDelta : StimulusPropertyGroup, IOrientationDelta
{
    public double GetValue() => 0;
}

[DoubleFieldDisplay("Value", "Orientation Delta", 0.25, 0, 0.5, "π")]
public sealed class FixedOrientationDelta : FixedValue, IOrientationDelta;

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq23))]
[RovingDisplay("Orientatation Delta", 0.25, radius: 0.125, lower: 0.125, upper: 0.375, minimum: 0, maximum: 0.5, "π")]
public sealed class RovingOrientationDelta : RovingValue, IOrientationDelta;

[ControlledDisplay("Orientatation Delta", 0.25, lowest: 0, highest: 0.5, step: 0.01, towards: 0, minimum: 0, maximum: 0.5, "π")]
public sealed class ControlledOrientationDelta : ControlledValue, IOrientationDelta;

/// <summary>The two orientations that stripes can have, in multiples of π from upright ones.</summary>
[PropertyGroupTitle("Orientations")]
[PropertyGroupInfo("How the stripes lean.")]
public interface IOrientations : IPropertyGroup
{
    double GetOrientationCenter();

    double GetOrientationDelta();

    /// <summary>The centre that all trials share; an upright one where chance turns it anew in each.</summary>
    double GetLastingCenter() => GetOrientationCenter();
}

[PropertyChoiceTitle("Standard")]
[PropertyChoiceInfo("Orientations are at 45 and 135 degrees from the horizontal.")]
public sealed class StandardOrientations : StimulusPropertyGroup, IOrientations
{
    public double GetOrientationCenter() => 0;

    public double GetOrientationDelta() => 0.25;
}

[PropertyChoiceTitle("Custom")]
[PropertyChoiceInfo("You set the directions.")]
public sealed class CustomOrientations : StimulusPropertyGroup, IOrientations, IVerifiedGroup
{
    [AppendSelection(typeof(FixedOrientationCenter), typeof(RovingOrientationCenter))]
    public IOrientationCenter OrientationCenter { get; set; } = null!;

    [AppendSelection(typeof(FixedOrientationDelta), typeof(RovingOrientationDelta), typeof(ControlledOrientationDelta))]
    public IOrientationDelta OrientationDelta { get; set; } = null!;

    /// <summary>People enter angles from the horizontal.</summary>
    public double GetOrientationCenter() => OrientationCenter.GetValue() - 0.5;

    public double GetOrientationDelta() => OrientationDelta.GetValue();

    public double GetLastingCenter() =>
        OrientationCenter is RovingOrientationCenter { GenerationFrequency: not GenerationPhase.Task } ? 0 : GetOrientationCenter();

    /// <summary>Stripes look the same after half a turn.</summary>
    public SettingsFault? FindFault() =>
        GetParent() is PLTask and not YesNoTask and var task && task.PlannedLimits.FindAsked(OrientationDelta) is (0, 0) or (0.5, 0.5)
            ? new("Both answers look alike. Set \"Orientation Delta\" to more than 0 and less than 0.5, usually 0.25.") { LetsRun = true }
            : null;
}
