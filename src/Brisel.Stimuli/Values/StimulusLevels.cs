/*
 * Gives the level at which a stimulus plays, as one number for both ears or as a pair. The fixed,
 * roving and controlled kinds supply only GetStimulusLevel and inherit the interface's defaults,
 * which answer false to IsDichotic and repeat that one number for left and right. The dichotic
 * kind overrides both defaults and builds its pair from three nested settings: which ear leads,
 * its level, and the softer level. GetStimulusLevels therefore works for every kind here, while
 * GetStimulusLevel has a usable number only where IsDichotic is false.
 */
using Brisel.Stimuli.Transforms;
using Quarl.Audio;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Stimuli;

/// <summary>How loud a stimulus is, in dB SPL: on both ears, or on each.</summary>
[PropertyGroupTitle("Stimulus Level")]
[PropertyGroupInfo("How loud the sound is in dB SPL. Speech at a table has about 60.")]
public interface IStimulusLevel : IPropertyGroup
{
    /// <summary>
    /// The default GetStimulusLevels calls this twice, so the ears are equal only while it returns
    /// the same number from one call to the next.
    /// </summary>
    double GetStimulusLevel();

    /// <summary>Whether the ears have levels of their own.</summary>
    bool IsDichotic() => false;

    (double Left, double Right) GetStimulusLevels() => (GetStimulusLevel(), GetStimulusLevel());
}

[DoubleFieldDisplay("Value", "Presentation Level", 50, -100, 200, "dB")]
public sealed class FixedStimulusLevel : SimpleValueStore<double>, IStimulusLevel, IVerifiedGroup
{
    public double GetStimulusLevel() => Value;

    public SettingsFault? FindFault() => SoundCheck.FindExcess("Presentation Level", Value);
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Interval, nameof(SetupMethods.GenFreq123))]
[RovingDisplay("Presentation Level", 50, radius: 3, lower: 47, upper: 53, minimum: -100, maximum: 200, "dB")]
public sealed class RovingStimulusLevel : RandomizingDoubleProperty, IStimulusLevel, IVerifiedGroup
{
    public double GetStimulusLevel() => DoubleValue;

    public SettingsFault? FindFault() => this.FindExcess();
}

[ControlledDisplay("Presentation Level", 50, lowest: -20, highest: 90, step: 2, towards: 0, minimum: -100, maximum: 200, "dB")]
[DoubleFieldDisplay("StepsToMajorFactor", "Steps To Major Factor", 10, 1, 200)]
[DoubleFieldDisplay("BaseMajorFactor", "Base Major Factor", 2, 1, 200)]
public sealed class ControlledStimulusLevel : ControlledLevel, IStimulusLevel
{
    public double GetStimulusLevel() => GetValue();
}

[PropertyChoiceTitle("Dichotic Level")]
[PropertyChoiceInfo("Each ear has a level of its own.")]
public sealed class DichoticStimulusLevel : StimulusPropertyGroup, IStimulusLevel, IVerifiedGroup
{
    [PropertyGroupTitle("Louder Ear")]
    [PropertyGroupInfo("The ear that hears the sound louder.")]
    [AppendSelection(typeof(LeftLeadingEar), typeof(RightLeadingEar), typeof(RandomLeadingEar))]
    public ILeadingEar LouderEar { get; set; } = null!;

    [AppendSelection(typeof(FixedLouderEarLevel), typeof(RovingLouderEarLevel), typeof(ControlledLouderEarLevel))]
    public ILouderEarLevel LouderEarLevel { get; set; } = null!;

    [AppendSelection(
        typeof(RatioSofterEarLevel), typeof(FixedSofterEarLevel), typeof(DisabledSofterEarLevel), typeof(RovingSofterEarLevel),
        typeof(ControlledSofterEarLevel))]
    public ISofterEarLevel SofterEarLevel { get; set; } = null!;

    /// <summary>
    /// No single number fits two ears. NaN spreads through sums, and comparisons such as level &gt;
    /// 90 are false for it, so a limit check on this value would not trip; ask IsDichotic first.
    /// </summary>
    public double GetStimulusLevel() => double.NaN;

    public bool IsDichotic() => true;

    public (double Left, double Right) GetStimulusLevels()
    {
        // The louder level is read first and once, because the softer one may be derived from it,
        // and both ears must rest on the same reading.
        var louder = LouderEarLevel.GetLevel();
        var softer = SofterEarLevel.GetLevel(louder);
        switch (LouderEar.Channel())
        {
            case AudioChannel.Left:
                return (louder, softer);
            case AudioChannel.Right:
                return (softer, louder);
            // An unknown channel is logged and both ears get the louder level, so the caller still
            // receives two numbers instead of an exception.
            case var other:
                Log.Error($"Unexpected AudioChannel: {other}");
                return (louder, louder);
        }
    }

    /// <summary>
    /// Only a ratio above 0 is checked, and only when it and the louder level are both known
    /// beforehand; otherwise the result is null. The level tested comes from the same GetLevel call
    /// that GetStimulusLevels makes.
    /// </summary>
    public SettingsFault? FindFault() => SofterEarLevel is RatioSofterEarLevel { Value: > 0 } ratio && ratio.IsKnown() && LouderEarLevel.IsKnown()
        ? SoundCheck.FindExcess("Tone Level with the Softer/Louder Target Level Ratio", ratio.GetLevel(LouderEarLevel.GetLevel()))
        : null;
}
