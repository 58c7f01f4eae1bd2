/*
 * Gives the phase of a patch's stripes in cycles, from settings that people enter in multiples of
 * π. A whole cycle is 2 π, so the classes with a set phase halve it before they pass it to
 * Polarity.Shift, which may add half a cycle. Where chance has a say, two calls of GetPhase can
 * differ, so a caller that needs the same phase twice has to keep the first result.
 */
using Quarl.Parameters;

namespace Brisel.Tasks.Vision;

/// <summary>Where the stripes lie within their window.</summary>
[PropertyGroupTitle("Gabor Phase")]
[PropertyGroupInfo(
    "Gabor cycle phase. A phase of 0 π corresponds to a contrast crossing in the center. "
    + "A phase of 0.5 π corresponds to a white peak in the center. A phase of 1.5 π corresponds to a dark peak in the center.")]
public interface IGaborPhase : IPropertyGroup
{
    /// <summary>In cycles, drawn anew at each call where chance has a say.</summary>
    double GetPhase();
}

[PropertyChoiceInfo("Phases are completely randomized.")]
public sealed class RandomGaborPhase : RandomizingStimulusPropertyGroup, IGaborPhase
{
    /// <summary>
    /// From 0 up to but not including 1, which covers a whole cycle evenly, so exchanging light and
    /// dark as well would add nothing.
    /// </summary>
    public double GetPhase() => Randomizer.NextDouble();
}

[PropertyChoiceTitle("Fixed")]
[PropertyChoiceInfo("Phases are fixed, with the option to randomize polarity (randomly add a phase shift of π).")]
public sealed class FixedGaborPhase : RandomizingStimulusPropertyGroup, IGaborPhase
{
    [DoubleFieldDisplay("Phase", 0, 0, 2, "π")]
    [FieldInfo("Where in the patch the stripes begin. 2 is a whole cycle: a light stripe and a dark one. Usually 0.")]
    public double Phase { get; set; }

    [BoolDisplay("Randomize Polarity", true)]
    [OverrideDefaultOrdering(2)]
    [FieldInfo(Explained.Polarity)]
    public bool RandomizePolarity { get; set; }

    /// <summary>
    /// A Phase of 0.5 is 0.25 cycles, a white peak in the center; with light and dark exchanged it
    /// is 0.75 cycles, or 1.5 π, a dark one.
    /// </summary>
    public double GetPhase() => Polarity.Shift(Phase / 2, RandomizePolarity, Randomizer);
}

[PropertyChoiceInfo("Phases randomized within a range, with the option to randomize polarity (randomly add a phase shift of π).")]
[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq023))]
[RovingDisplay("Phase", 1, radius: 0.5, lower: 0, upper: 2, minimum: 0, maximum: 2, "π")]
public sealed class RovingGaborPhase : RovingValue, IGaborPhase
{
    [BoolDisplay("Randomize Polarity", true)]
    [OverrideDefaultOrdering(2)]
    [FieldInfo(Explained.Polarity)]
    public bool RandomizePolarity { get; set; }

    public double GetPhase() => Polarity.Shift(GetValue() / 2, RandomizePolarity, Randomizer);
}

[PropertyChoiceInfo("Controlled gabor phases, with the option to randomize polarity (randomly add a phase shift of π).")]
[ControlledDisplay("Phase", 0.25, lowest: 0, highest: 0.5, step: 0.01, towards: 0, minimum: 0, maximum: 2, "π")]
public sealed class ControlledGaborPhase : ControlledValue, IGaborPhase, IRandomizer
{
    private Func<Random>? randomizer;

    [BoolDisplay("Randomize Polarity", true)]
    [OverrideDefaultOrdering(2)]
    [FieldInfo(Explained.Polarity)]
    public bool RandomizePolarity { get; set; }

    public void AssignRandomizer(Func<Random> randomizerGetter) => randomizer = randomizerGetter;

    /// <summary>
    /// The getter is called even where polarity isn't randomized, so AssignRandomizer has to come
    /// first; without it this throws a NullReferenceException.
    /// </summary>
    public double GetPhase() => Polarity.Shift(GetValue() / 2, RandomizePolarity, randomizer!());
}

/// <summary>
/// The sum isn't wrapped: a phase of 2 π is 1 cycle and can become 1.5. No number is drawn when
/// isRandom is false, so the random sequence stays where it was.
/// </summary>
internal static class Polarity
{
    /// <summary>Exchanges light and dark in half of all cases, where that is wanted.</summary>
    /// <param name="phase">In cycles.</param>
    public static double Shift(double phase, bool isRandom, Random random) => isRandom && random.NextDouble() <= 0.5 ? phase + 0.5 : phase;
}
