/*
 * Gives a band its center frequency in hertz, either set by the researcher or drawn from a range.
 * Both kinds answer the same call, which says whether the sound is a target or a standard.
 */
using Quarl.Parameters;

namespace Brisel.Stimuli;

[PropertyGroupTitle("Center Frequency")]
[PropertyGroupInfo("The middle of the band.")]
public interface ICenterFrequency : IPropertyGroup
{
    /// <summary>Hertz.</summary>
    double GetCenterFrequency(bool target);
}

[RunsWith(atLeast: SoundCheck.LowestFrequency)]
[DoubleFieldDisplay("Value", "Frequency", 1000, 0, 100000, "Hz")]
[DoubleFieldDisplay("StandardValue", "Standard Frequency", 1000, 0, 100000, "Hz")]
public sealed class FixedCenterFrequency : SimpleDoubleValueStore, ICenterFrequency
{
    /// <summary>
    /// The target and the standard can have different frequencies here, so the flag decides which
    /// one is returned.
    /// </summary>
    public double GetCenterFrequency(bool target) => GetValue(target);
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Interval, nameof(SetupMethods.GenFreq123))]
[RovingDisplay("Center Frequency", 1000, radius: 100, lower: 900, upper: 1111, minimum: 1, maximum: 100000, "Hz")]
public sealed class RovingCenterFrequency : RandomizingDoubleProperty, ICenterFrequency
{
    /// <summary>
    /// The flag plays no part: both kinds of sound read the same drawn value.
    /// </summary>
    public double GetCenterFrequency(bool target) => DoubleValue;
}
