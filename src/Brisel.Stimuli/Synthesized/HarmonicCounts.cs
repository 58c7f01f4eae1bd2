/*
 * Tells a harmonic complex how many harmonics to ask for, as a fixed, a drawn or a controlled
 * whole number. HarmonicComplexComposition reads the count once for each list of frequencies and
 * passes it on with the fundamental and the spectral limits.
 */
using Quarl.Parameters;

namespace Brisel.Stimuli.Synthesized;

[PropertyGroupTitle("Harmonic Count")]
[PropertyGroupInfo("How many harmonics the sound has.")]
public interface IHarmonicCount : IPropertyGroup
{
    int GetCount();
}

/// <summary>
/// Only this field takes 0; the drawn and the controlled counts have a minimum of 1.
/// </summary>
[IntFieldDisplay("Value", "Harmonic Count", 15, 0, 10000, "harmonics")]
public sealed class FixedHarmonicCount : SimpleValueStore<int>, IHarmonicCount
{
    public int GetCount() => Value;
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Interval, nameof(SetupMethods.GenFreq123))]
[RovingIntDisplay("Harmonic Count", 10, radius: 5, lower: 5, upper: 20, minimum: 1, maximum: 10000, "harmonics")]
public sealed class RovingHarmonicCount : RandomizingIntProperty, IHarmonicCount
{
    public int GetCount() => IntValue;
}

/// <summary>
/// The default range of 2 to 30 lies around the base of 15, in steps of one whole harmonic.
/// </summary>
[IntFieldDisplay("BaseValue", "Base Harmonic Count", 15, 1, 10000, "harmonics")]
[IntFieldDisplay("BaseStepSize", "Base Step Size", 1, 1, 10000, "harmonics")]
[IntFieldDisplay("Min", "Minimum Harmonic Count", 2, 1, 10000, "harmonics")]
[IntFieldDisplay("Max", "Maximum Harmonic Count", 30, 1, 10000, "harmonics")]
public sealed class ControlledHarmonicCount : ControlledSimpleIntProperty, IHarmonicCount
{
    public int GetCount() => GetValue();
}
