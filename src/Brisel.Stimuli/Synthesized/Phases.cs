/*
 * Supplies the phases, in radians, at which waves begin. An IPhaseValue gives one phase from a
 * fixed, a drawn or a controlled value, and an IPhaseComponents gives one for each component of a
 * sound. IndependentPhaseComponent joins the two by asking its phase value anew for each
 * component.
 */
using Quarl.Parameters;

namespace Brisel.Stimuli.Synthesized;

[PropertyGroupTitle("Phase")]
[PropertyGroupInfo("Where in its period a wave begins.")]
public interface IPhaseValue : IPropertyGroup
{
    /// <summary>Radians.</summary>
    double GetPhase();
}

[DoubleFieldDisplay("Value", "Phase", 0, -2 * Math.PI, 2 * Math.PI)]
public sealed class FixedPhaseValue : SimpleValueStore<double>, IPhaseValue
{
    public double GetPhase() => Value;
}

/// <summary>
/// Either default span, 0 to 2π or a radius of π around 0, covers one whole period. The radius has
/// a field of its own that goes up to 4π, the full distance between the minimum of -2π and the
/// maximum of 2π.
/// </summary>
[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Instance, nameof(SetupMethods.GenFreq0123))]
[RovingDisplay("Phase", 0, radius: Math.PI, lower: 0, upper: 2 * Math.PI, minimum: -2 * Math.PI, maximum: 2 * Math.PI)]
[DoubleFieldDisplay("RovingRadius", "Phase Roving Radius", Math.PI, 0, 4 * Math.PI)]
public sealed class RandomPhase0123Value : RandomizingLinearDoubleProperty, IPhaseValue
{
    public double GetPhase() => DoubleValue;
}

[ControlledDisplay(
    "Phase", 0, lowest: 0, highest: 2 * Math.PI, step: Math.PI / 8, towards: 2 * Math.PI, minimum: -2 * Math.PI, maximum: 2 * Math.PI)]
[DoubleFieldDisplay("StepsToMajorFactor", "Steps To Major Factor", 2, 1, 100)]
[DoubleFieldDisplay("BaseMajorFactor", "Base Major Factor", 2, 1, 100)]
public sealed class ControlledPhaseValue : ControlledSimpleDoubleProperty, IPhaseValue
{
    public double GetPhase() => GetValue();
}

[PropertyGroupTitle("Component Phases")]
[PropertyGroupInfo("Specifies how starting phase is generated for components.")]
public interface IPhaseComponents : IPropertyGroup
{
    /// <summary>The phase, in radians, at which each of the components begins.</summary>
    IEnumerable<double> GetPhases(IEnumerable<double> frequencies);
}

[PropertyChoiceTitle("Independent")]
[PropertyChoiceInfo("Each tone has a phase of its own.")]
public sealed class IndependentPhaseComponent : StimulusPropertyGroup, IPhaseComponents
{
    [PropertyGroupTitle("Initial Phase")]
    [PropertyGroupInfo("Where in its period the wave begins.")]
    [AppendSelection(typeof(RandomPhase0123Value), typeof(FixedPhaseValue), typeof(ControlledPhaseValue))]
    public IPhaseValue InitialPhase { get; set; } = null!;

    /// <summary>
    /// The frequencies only set how many phases there are; their values are ignored. Phases are
    /// fetched as the result is enumerated, so a second pass asks for them again. Three components
    /// with a fixed phase of 0 give 0 three times.
    /// </summary>
    public IEnumerable<double> GetPhases(IEnumerable<double> frequencies) => frequencies.Select(_ => InitialPhase.GetPhase());
}
