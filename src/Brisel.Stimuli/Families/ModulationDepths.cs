/*
 * Describes how deep a ripple is and how that depth acts on a tone. A depth is two things that
 * belong together: a number, and a SideBandGenerator that reads it, in decibels or as a part of
 * the amplitude. The exponential and linear interfaces supply the generator, while the classes
 * that implement them supply a fixed, drawn or controlled number. FixedModulation,
 * RovingModulation and ControlledModulation wrap such an envelope and pass on both from it, so a
 * renderer deals with one IModulationDepth whatever was chosen.
 */
using Quarl.Audio;
using Quarl.Audio.Synthesis;
using Quarl.Parameters;

namespace Brisel.Stimuli;

/// <summary>How far a ripple swings, and in which shape.</summary>
[PropertyGroupTitle("Modulation Depth")]
[PropertyGroupInfo("How far the ripple swings. Without any depth there is only the carrier.")]
public interface IModulationDepth : IPropertyGroup
{
    /// <summary>What makes a tone swing.</summary>
    STMAudioClip.SideBandGenerator SideBands { get; }

    /// <summary>
    /// The unit depends on the envelope: 0.1 is a tenth of the amplitude with a linear one and 0.1
    /// dB with an exponential one. Use the number only with the SideBands of the same object.
    /// </summary>
    double GetModulationDepth(bool target);
}

/// <summary>
/// Adds no members. The narrower type lets the wrappers below hold an envelope but not another
/// wrapper.
/// </summary>
[PropertyGroupTitle("Modulation Envelope")]
[PropertyGroupInfo("The shape in which the ripple swings.")]
public interface IModulationEnvelope : IModulationDepth;

/// <summary>The level swings like a sine, by so many dB to either side.</summary>
public interface IExponentialModulation : IModulationEnvelope
{
    /// <summary>
    /// Implemented in the interface, so the classes need no member for it. It can be reached only
    /// through an interface type, not through a variable of the class.
    /// </summary>
    STMAudioClip.SideBandGenerator IModulationDepth.SideBands => STMAudioClip.SideBands;
}

/// <summary>The amplitude swings like a sine, by a part of itself.</summary>
public interface ILinearModulation : IModulationEnvelope
{
    /// <summary>
    /// Multiply yields the tone and two side tones whose sum is the swinging tone. At depth 0.1 and
    /// rate 4 Hz, 1000 Hz becomes 996, 1000 and 1004 Hz, the outer two with 0.05 of the amplitude.
    /// Their quarter turns and opposite signs belong together; change one alone and the sum is no
    /// longer a pure swing in amplitude. At rate 0 the three coincide and give a steady factor of 1
    /// - depth · sin(phase). The cache isn't read, but the delegate's signature calls for it.
    /// </summary>
    STMAudioClip.SideBandGenerator IModulationDepth.SideBands => Multiply;

    /// <summary>The tone times 1 - depth · sin(2π · rate · t + phase).</summary>
    private static IEnumerable<ComplexCarrierTone> Multiply(
        double depth, ComplexCarrierTone tone, Dictionary<int, double> cache, double rate, double phase) =>
    [
        new(tone.Frequency - rate, tone.Amplitude.Rotation(-phase - Math.PI / 2) * (depth / 2)),
        tone,
        new(tone.Frequency + rate, tone.Amplitude.Rotation(phase - Math.PI / 2) * (-depth / 2)),
    ];
}

public abstract class EnvelopedModulation : StimulusPropertyGroup, IModulationDepth
{
    /// <summary>
    /// Comes from the same envelope as the depth below, so that number and generator match.
    /// </summary>
    public STMAudioClip.SideBandGenerator SideBands => Envelope.SideBands;

    /// <summary>
    /// Subclasses keep a settable property of their own, since the types on offer differ, and
    /// expose it here. It is null until a choice has been set, and the two members that read it
    /// fail until then.
    /// </summary>
    protected abstract IModulationEnvelope Envelope { get; }

    public double GetModulationDepth(bool target) => Envelope.GetModulationDepth(target);
}

[PropertyChoiceTitle("Fixed")]
[PropertyChoiceInfo("Always the same depth.")]
public sealed class FixedModulation : EnvelopedModulation
{
    [AppendSelection(typeof(FixedExponentialModulation), typeof(FixedLinearModulation))]
    public IModulationEnvelope ModulationEnvelope { get; set; } = null!;

    /// <summary>
    /// Read anew on each call, so a later choice of envelope takes effect without further steps.
    /// </summary>
    protected override IModulationEnvelope Envelope => ModulationEnvelope;
}

[PropertyChoiceTitle("Roving")]
[PropertyChoiceInfo("A depth that is drawn anew.")]
public sealed class RovingModulation : EnvelopedModulation
{
    [AppendSelection(typeof(RandomizingExponentialModulation), typeof(RandomizingLinearModulation))]
    public IModulationEnvelope ModulationEnvelope { get; set; } = null!;

    protected override IModulationEnvelope Envelope => ModulationEnvelope;
}

[PropertyChoiceTitle("Controlled", "", ChoiceRenderingModifier.Controlled)]
[PropertyChoiceInfo("The procedure changes the depth from trial to trial.")]
public sealed class ControlledModulation : EnvelopedModulation
{
    [AppendSelection(typeof(ControlledExponentialModulation), typeof(ControlledLinearModulation))]
    public IModulationEnvelope ModulationEnvelope { get; set; } = null!;

    protected override IModulationEnvelope Envelope => ModulationEnvelope;
}

[PropertyChoiceTitle("Exponential")]
[PropertyChoiceInfo("The depth is a number of decibels.")]
[DoubleFieldDisplay("Value", "Modulation Depth", 10, 0, 100, "dB")]
[DoubleFieldDisplay("StandardValue", "Standard Modulation Depth", 10, 0, 100, "dB")]
public sealed class FixedExponentialModulation : SimpleDoubleValueStore, IExponentialModulation
{
    public double GetModulationDepth(bool target) => GetValue(target);
}

[PropertyChoiceTitle("Linear")]
[PropertyChoiceInfo("The depth is a part of the whole.")]
[DoubleFieldDisplay("Value", "Modulation Amplitude", 0.1, 0, 1)]
[DoubleFieldDisplay("StandardValue", "Standard Modulation Amplitude", 0.1, 0, 1)]
public sealed class FixedLinearModulation : SimpleDoubleValueStore, ILinearModulation
{
    /// <summary>
    /// A depth from 0 to 1 keeps the factor 1 - depth · sin from going below 0. At 1 the amplitude
    /// swings between 0 and twice its size.
    /// </summary>
    public double GetModulationDepth(bool target) => GetValue(target);
}

[PropertyChoiceTitle("Exponential")]
[PropertyChoiceInfo("The depth is a number of decibels.")]
[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Interval, nameof(SetupMethods.GenFreq123))]
[RovingDisplay("Modulation Depth", 10, radius: 2, lower: 8, upper: 12, minimum: 0, maximum: 100, "dB")]
public sealed class RandomizingExponentialModulation : RandomizingDoubleProperty, IExponentialModulation
{
    /// <summary>
    /// The argument is ignored, so target and standard read the same property.
    /// </summary>
    public double GetModulationDepth(bool target) => DoubleValue;
}

[PropertyChoiceTitle("Linear")]
[PropertyChoiceInfo("The depth is a part of the whole.")]
[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Interval, nameof(SetupMethods.GenFreq123))]
[RovingDisplay("Modulation Depth", 0.1, radius: 0.05, lower: 0.05, upper: 0.15, minimum: 0, maximum: 1, "dB")]
[DoubleFieldDisplay("LowerBound", "Modulation Depth Lower Bound", 0.05, 0, 1)]
[DoubleFieldDisplay("UpperBound", "Modulation Depth Upper Bound", 0.15, 0, 1)]
public sealed class RandomizingLinearModulation : RandomizingDoubleProperty, ILinearModulation
{
    /// <summary>
    /// Reaches Multiply unchanged: 0.1 lets the amplitude swing between 0.9 and 1.1 of its size.
    /// </summary>
    public double GetModulationDepth(bool target) => DoubleValue;
}

[PropertyChoiceTitle("Exponential")]
[PropertyChoiceInfo("The depth is a number of decibels.")]
[ControlledDisplay("Depth", 10, lowest: 0, highest: 40, step: 0.1, towards: 0, minimum: 0, maximum: 100, "dB", Standard = 0)]
[DoubleFieldDisplay("StepsToMajorFactor", "Steps To Major Factor", 10, 1, 100)]
[DoubleFieldDisplay("BaseMajorFactor", "Base Major Factor", 2, 1, 100)]
public sealed class ControlledExponentialModulation : ControlledDoubleProperty, IExponentialModulation
{
    public double GetModulationDepth(bool target) => GetValue(target);
}

[PropertyChoiceTitle("Linear")]
[PropertyChoiceInfo("The depth is a part of the whole.")]
[ControlledDisplay("Amplitude", 0.1, lowest: 0, highest: 0.5, step: 0.1, towards: 0, minimum: 0, maximum: 1, Standard = 0)]
[DoubleFieldDisplay("BaseStepSize", "Base Step Size", 0.1, 0, 100, "dB")]
[DoubleFieldDisplay("StepsToMajorFactor", "Steps To Major Factor", 10, 1, 100)]
[DoubleFieldDisplay("BaseMajorFactor", "Base Major Factor", 2, 1, 100)]
public sealed class ControlledLinearModulation : ControlledDoubleProperty, ILinearModulation
{
    /// <summary>
    /// At 0, the attribute's Standard, both side tones get an amplitude of 0 and only the carrier
    /// tone is left.
    /// </summary>
    public double GetModulationDepth(bool target) => GetValue(target);
}
