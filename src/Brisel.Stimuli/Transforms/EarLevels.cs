/*
 * Supplies one level for each ear of a sound that is louder on one side. The level of the louder
 * ear has to be known first, since it is an argument of the softer ear's GetLevel. Only
 * RatioSofterEarLevel makes use of it; the others answer from their own settings, or with silence.
 */
using Quarl.Parameters;

namespace Brisel.Stimuli.Transforms;

/// <summary>The level, in dB SPL, at the ear that hears a sound louder.</summary>
[PropertyGroupTitle("Louder Ear Level")]
[PropertyGroupInfo("The level at the ear that hears the sound louder.")]
public interface ILouderEarLevel : IPropertyGroup
{
    double GetLevel();
}

[DoubleFieldDisplay("Value", "Tone Level", 50, -100, 200, "dB")]
public sealed class FixedLouderEarLevel : SimpleValueStore<double>, ILouderEarLevel, IVerifiedGroup
{
    public double GetLevel() => Value;

    /// <summary>
    /// The label is the one shown at the field, so that a fault points to the setting it is about.
    /// </summary>
    public SettingsFault? FindFault() => SoundCheck.FindExcess("Tone Level", Value);
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq023))]
[RovingDisplay("Tone Level", 50, radius: 3, lower: 47, upper: 53, minimum: -100, maximum: 200, "dB")]
public sealed class RovingLouderEarLevel : RandomizingDoubleProperty, ILouderEarLevel, IVerifiedGroup
{
    public double GetLevel() => DoubleValue;

    /// <summary>
    /// Hands over the whole group and not one number, because a roved level covers a range: the
    /// presets reach from 47 to 53 dB.
    /// </summary>
    public SettingsFault? FindFault() => this.FindExcess();
}

/// <summary>
/// With the preset step of 2 dB, the lowest level lies 35 steps below the start and the highest 20
/// above it.
/// </summary>
[ControlledDisplay("Tone Level", 50, lowest: -20, highest: 90, step: 2, towards: 0, minimum: -100, maximum: 200, "dB")]
[DoubleFieldDisplay("StepsToMajorFactor", "Steps To Major Factor", 10, 1, 200)]
[DoubleFieldDisplay("BaseMajorFactor", "Base Major Factor", 2, 1, 200)]
public sealed class ControlledLouderEarLevel : ControlledLevel, ILouderEarLevel
{
    public double GetLevel() => GetValue();
}

/// <summary>The level, in dB SPL, at the other ear.</summary>
[PropertyGroupTitle("Softer Ear Level")]
[PropertyGroupInfo("The level at the other ear.")]
public interface ISofterEarLevel : IPropertyGroup
{
    /// <param name="targetLevel">The level at the louder ear.</param>
    double GetLevel(double targetLevel);
}

[PropertyChoiceTitle("Fixed Ratio")]
[PropertyChoiceInfo("So many dB softer than the louder ear.")]
[DoubleFieldDisplay("Value", "Softer/Louder Target Level Ratio", -10, -100, 200, "dB")]
public sealed class RatioSofterEarLevel : SimpleValueStore<double>, ISofterEarLevel
{
    /// <summary>
    /// Decibels are logarithmic, so a ratio is added, not multiplied: 50 dB with -10 gives 40 dB,
    /// about 0.32 times the sound pressure. The softer ear thus follows a louder one that roves.
    /// </summary>
    public double GetLevel(double targetLevel) => targetLevel + Value;
}

[DoubleFieldDisplay("Value", "Softer Tone Level", 50, -100, 200, "dB")]
public sealed class FixedSofterEarLevel : SimpleValueStore<double>, ISofterEarLevel, IVerifiedGroup
{
    /// <summary>
    /// The target is ignored, so the difference between the ears changes when the louder one roves:
    /// 53 dB against 50 gives 3 dB, 51 gives 1.
    /// </summary>
    public double GetLevel(double targetLevel) => Value;

    public SettingsFault? FindFault() => SoundCheck.FindExcess("Softer Tone Level", Value);
}

/// <summary>The ear hears nothing.</summary>
[PropertyChoiceTitle("Disabled")]
[PropertyChoiceInfo("This ear hears nothing.")]
public sealed class DisabledSofterEarLevel : StimulusPropertyGroup, ISofterEarLevel
{
    /// <summary>
    /// Minus infinity decibels is a factor of exactly 0. Take care with arithmetic on it: the
    /// difference of two such levels is NaN.
    /// </summary>
    public double GetLevel(double targetLevel) => double.NegativeInfinity;
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq023))]
[RovingDisplay("Softer Tone Level", 50, radius: 3, lower: 47, upper: 53, minimum: -100, maximum: 200, "dB")]
[DoubleFieldDisplay("LowerBound", "Softer Tone Lower Bound", 47, -100, 200, "dB")]
public sealed class RovingSofterEarLevel : RandomizingDoubleProperty, ISofterEarLevel, IVerifiedGroup
{
    /// <summary>
    /// Drawn apart from the louder ear's level: with the presets, two roving ears can lie up to 6
    /// dB apart.
    /// </summary>
    public double GetLevel(double targetLevel) => DoubleValue;

    public SettingsFault? FindFault() => this.FindExcess();
}

[ControlledDisplay("Softer Tone Level", 50, lowest: -20, highest: 90, step: 2, towards: 0, minimum: -100, maximum: 200, "dB")]
[DoubleFieldDisplay("StepsToMajorFactor", "Steps To Major Factor", 10, 1, 200)]
[DoubleFieldDisplay("BaseMajorFactor", "Base Major Factor", 2, 1, 200)]
public sealed class ControlledSofterEarLevel : ControlledLevel, ISofterEarLevel
{
    /// <summary>
    /// What is tracked is the level itself, not its distance from the louder ear.
    /// </summary>
    public double GetLevel(double targetLevel) => GetValue();
}
