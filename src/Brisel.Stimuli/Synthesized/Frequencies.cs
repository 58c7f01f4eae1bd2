/*
 * Supplies one frequency in hertz from a fixed, a drawn or a controlled value, so that stimuli
 * need not know which it is. The variants for low frequencies inherit how the value is obtained
 * and bring fields with lower defaults, 200 Hz instead of 1000. The fixed one of them also checks
 * a 0 that comes from a variable, and for that it looks at the composition it belongs to.
 */
using Quarl.Parameters;

namespace Brisel.Stimuli.Synthesized;

[PropertyGroupTitle("Frequency")]
[PropertyGroupInfo("How high the tone is.")]
public interface IFrequency : IPropertyGroup
{
    /// <summary>Hertz.</summary>
    double GetFrequency();
}

/// <summary>
/// The field takes 0, but a sound runs only from SoundCheck.LowestFrequency on. FixedFrequency_Low
/// states a limit of 0 instead, because a band may begin there.
/// </summary>
[RunsWith(atLeast: SoundCheck.LowestFrequency)]
[DoubleFieldDisplay("Value", "Frequency", 1000, 0, 100000, "Hz")]
public class FixedFrequency : SimpleValueStore<double>, IFrequency
{
    public double GetFrequency() => Value;
}

/// <summary>
/// The default limits lie at about the same ratio to 1000 Hz on both sides: 900 is 0.9 times and
/// 1111 is 1 / 0.9 times the middle.
/// </summary>
[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Interval, nameof(SetupMethods.GenFreq123))]
[RovingDisplay("Frequency", 1000, radius: 100, lower: 900, upper: 1111, minimum: 0, maximum: 100000, "Hz")]
public class Roving123Frequency : RandomizingDoubleProperty, IFrequency
{
    public double GetFrequency() => DoubleValue;
}

[ControlledDisplay("Frequency", 1000, lowest: 200, highest: 8000, step: 10, towards: 0, minimum: 0, maximum: 100000, "Hz")]
[DoubleFieldDisplay("StepsToMajorFactor", "Steps To Major Factor", 13, 1, 100000)]
public class ControlledFrequency : ControlledSimpleDoubleProperty, IFrequency
{
    public double GetFrequency() => GetValue();
}

// For fundamentals and for the lower edges of bands.

[RunsWith(atLeast: 0)]
[DoubleFieldDisplay("Value", "Frequency", 200, 0, 100000, "Hz")]
public sealed class FixedFrequency_Low : FixedFrequency, IVerifiedGroup
{
    /// <summary>
    /// A band may begin at 0 Hz, but no tone has harmonics there, and no octave begins there. Where somebody has typed that, the sound itself says it.
    /// </summary>
    public SettingsFault? FindFault() => this.TakesVariables() && Value == 0
        && GetParent() is HarmonicComplexComposition or SpectralRangeComposition { FrequencyDistribution: FrequencyDistribution.Exponential }
        ? $"Frequency must be more than 0, but the variable \"{ValueKey}\" makes it 0."
        : null;
}

/// <summary>
/// Only the field differs from the base class. 180 and 222 Hz keep the ratio of about 0.9 to either
/// side of 200 Hz.
/// </summary>
[RovingDisplay("Frequency", 200, radius: 20, lower: 180, upper: 222, minimum: 0, maximum: 100000, "Hz")]
public sealed class Roving123Frequency_Low : Roving123Frequency;

/// <summary>
/// Names the base, minimum and maximum anew for low tones; the value itself still comes from
/// GetValue in ControlledFrequency.
/// </summary>
[DoubleFieldDisplay("BaseValue", "Base Frequency", 200, 0, 100000, "Hz")]
[DoubleFieldDisplay("Min", "Minimum Frequency", 10, 0, 100000, "Hz")]
[DoubleFieldDisplay("Max", "Maximum Frequency", 400, 0, 100000, "Hz")]
public sealed class ControlledFrequency_Low : ControlledFrequency;
