/*
 * Turns a centre frequency into the lower and upper edge of a band. The arithmetic sits in two
 * static helpers on the interface, one working by ratio (octaves) and one by difference (hertz).
 * The classes differ in where the width comes from, a stored, a drawn or a controlled value, and
 * in which helper they pass it to. The packed tones and the spectral band ask for the centre
 * first, call GetRange with it and place their tones between the edges.
 */
using Quarl.Parameters;

namespace Brisel.Stimuli.Synthesized;

/// <summary>How far a band reaches around its centre.</summary>
[PropertyGroupTitle("Bandwidth")]
[PropertyGroupInfo("How far the band reaches around its centre.")]
public interface IBandwidth : IPropertyGroup
{
    /// <summary>The edges of the band, in hertz like its centre.</summary>
    (double Lower, double Upper) GetRange(double centerFrequency);

    /// <summary>
    /// Half of the octaves go to each side, so the centre is the geometric mean of the edges: 1000
    /// Hz and 2 octaves give 500 to 2000 Hz, and 0 octaves give the centre twice.
    /// </summary>
    internal static (double Lower, double Upper) InOctaves(double center, double octaves) =>
        (center / Math.Pow(2, octaves / 2), center * Math.Pow(2, octaves / 2));

    /// <summary>
    /// Half of the width goes to each side, so the centre is the arithmetic mean: 1000 Hz and 200
    /// Hz give 900 to 1100 Hz. The result is not limited here.
    /// </summary>
    internal static (double Lower, double Upper) InHertz(double center, double width) => (center - width / 2, center + width / 2);
}

[PropertyChoiceTitle("Fixed (Exponential)")]
[PropertyChoiceInfo("Always the same number of octaves.")]
[DoubleFieldDisplay("Value", "Bandwidth", 2, 0, 1000, "octaves")]
public sealed class FixedExponentialBandwidth : SimpleValueStore<double>, IBandwidth
{
    /// <summary>
    /// With the default of 2 octaves the edges lie at half and at twice the centre, whatever the
    /// centre is.
    /// </summary>
    public (double Lower, double Upper) GetRange(double centerFrequency) => IBandwidth.InOctaves(centerFrequency, Value);
}

[PropertyChoiceTitle("Fixed (Linear)")]
[PropertyChoiceInfo("Always the same number of hertz.")]
[DoubleFieldDisplay("Value", "Bandwidth", 200, 0, 100000, "Hz")]
public sealed class FixedLinearBandwidth : SimpleValueStore<double>, IBandwidth
{
    /// <summary>
    /// The same distance in hertz is a smaller musical interval at a high centre than at a low one,
    /// unlike with octaves.
    /// </summary>
    public (double Lower, double Upper) GetRange(double centerFrequency) => IBandwidth.InHertz(centerFrequency, Value);
}

[PropertyChoiceTitle("Roving (Exponential)")]
[PropertyChoiceInfo("A number of octaves that is drawn anew.")]
[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Interval, nameof(SetupMethods.GenFreq123))]
[RovingDisplay("Bandwidth", 1, radius: 0, lower: 0.5, upper: 4, minimum: 0, maximum: 100000, "octaves")]
public sealed class RovingExponentialBandwidth : RandomizingDoubleProperty, IBandwidth
{
    /// <summary>
    /// The drawn value is read once per call, so both edges belong to the same width.
    /// </summary>
    public (double Lower, double Upper) GetRange(double centerFrequency) => IBandwidth.InOctaves(centerFrequency, DoubleValue);
}

[PropertyChoiceTitle("Roving (Linear)")]
[PropertyChoiceInfo("A number of hertz that is drawn anew.")]
[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Interval, nameof(SetupMethods.GenFreq123))]
[RovingDisplay("Bandwidth", 200, radius: 100, lower: 100, upper: 400, minimum: 0, maximum: 100000, "Hz")]
public sealed class RovingLinearBandwidth : RandomizingDoubleProperty, IBandwidth
{
    public (double Lower, double Upper) GetRange(double centerFrequency) => IBandwidth.InHertz(centerFrequency, DoubleValue);
}

[PropertyChoiceTitle("Controlled (Exponential)", "", ChoiceRenderingModifier.Controlled)]
[PropertyChoiceInfo("The procedure changes the number of octaves.")]
[ControlledDisplay("Bandwidth", 2, lowest: 0.01, highest: 10, step: 10, towards: 0, minimum: 0, maximum: 1000, "octaves")]
[DoubleFieldDisplay("BaseStepSize", "Base Step Size", 10, 0, 100000, "octaves")]
[DoubleFieldDisplay("StepsToMajorFactor", "Steps To Major Factor", 13, 1, 100000)]
public sealed class ControlledExponentialBandwidth : ControlledSimpleDoubleProperty, IBandwidth
{
    /// <summary>
    /// GetValue comes from the controlled base class, and its result is taken as octaves, so the
    /// limits and steps in the attributes above are octaves too.
    /// </summary>
    public (double Lower, double Upper) GetRange(double centerFrequency) => IBandwidth.InOctaves(centerFrequency, GetValue());
}

[PropertyChoiceTitle("Controlled (Linear)", "", ChoiceRenderingModifier.Controlled)]
[PropertyChoiceInfo("The procedure changes the number of hertz.")]
[ControlledDisplay("Bandwidth", 200, lowest: 200, highest: 1000, step: 10, towards: 0, minimum: 0, maximum: 100000, "Hz")]
[DoubleFieldDisplay("StepsToMajorFactor", "Steps To Major Factor", 13, 1, 100000)]
public sealed class ControlledLinearBandwidth : ControlledSimpleDoubleProperty, IBandwidth
{
    /// <summary>
    /// Here the controlled value is hertz: 200 at a centre of 1000 Hz gives 900 to 1100 Hz.
    /// </summary>
    public (double Lower, double Upper) GetRange(double centerFrequency) => IBandwidth.InHertz(centerFrequency, GetValue());
}
