/*
 * Supplies the values that a ring trial asks for: width, light or dark, and the side of the gap.
 * Each has an interface with interchangeable variants, which are fixed, left to chance or
 * controlled by a procedure, and the task holds one of each. Most of the work is in the base
 * classes; the attributes give them defaults and limits.
 */
using Quarl.Parameters;

namespace Brisel.Tasks.Vision;

/// <summary>The width of the ring, in degrees.</summary>
[PropertyGroupTitle("Stimulus Size")]
[PropertyGroupInfo("How large the stimulus is.")]
public interface IStimulusSize : IVisualValue;

[DoubleFieldDisplay("Value", "Size", 0.5, 0, 1000, "degrees")]
public sealed class FixedStimulusSize : FixedValue, IStimulusSize;

/// <summary>
/// The defaults fit together: 0.5 with a radius of 0.25 gives the bounds 0.25 and 0.75.
/// </summary>
[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq23))]
[RovingDisplay("Size", 0.5, radius: 0.25, lower: 0.25, upper: 0.75, minimum: 0, maximum: 1000, "degrees")]
[DoubleFieldDisplay("RovingRadius", "Size Roving Radius", 0.25, 0, 6, "degrees")]
public sealed class RovingStimulusSize : RovingValue, IStimulusSize;

[ControlledDisplay("Size", 0.5, lowest: 0, highest: 2, step: 0.025, towards: 0, minimum: 0, maximum: 1000, "degrees")]
public sealed class ControlledStimulusSize : ControlledValue, IControlled, IStimulusSize
{
    /// <summary>
    /// A smaller ring has a smaller gap and is harder to read: at 0.5 degrees the gap is 0.1 wide.
    /// The procedure therefore has to go down to make it harder, in line with the 0 in towards.
    /// </summary>
    public bool? IsHardWhenHigh => false;
}

[PropertyGroupTitle("Stimulus Color")]
[PropertyGroupInfo("The colour of the ring.")]
public interface IStimulusColor : IPropertyGroup
{
    /// <summary>1 for a ring that is lighter than the mean, -1 for a darker one.</summary>
    int GetColor();
}

[PropertyChoiceTitle("Fixed")]
[PropertyChoiceInfo("Always the same.")]
public sealed class FixedStimulusColor : StimulusPropertyGroup, IStimulusColor
{
    [BoolDisplay("Light", true)]
    [FieldInfo("On: the ring is lighter than the screen. Off: it is darker.")]
    public bool IsLight { get; set; }

    /// <summary>
    /// The sign is multiplied with the contrast, so it must be 1 or -1.
    /// </summary>
    public int GetColor() => IsLight ? 1 : -1;
}

/// <summary>
/// Chance decides in InitiatePhase and GetColor only reports the result, so repeated calls within a
/// phase agree.
/// </summary>
public sealed class RandomizedStimulusColor : RandomizingStimulusPropertyGroup, IStimulusColor
{
    private bool isLight;

    [EnumDropdownDisplay("Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq23))]
    [FieldInfo("When chance chooses anew.")]
    public GenerationPhase GenerationFrequency { get; set; }

    public int GetColor() => isLight ? 1 : -1;

    public override void InitiatePhase(GenerationPhase phase)
    {
        // The start of the task draws too, whatever the frequency, so that a colour has been drawn
        // before the first of the shorter phases.
        if (phase == GenerationPhase.Task || phase == GenerationFrequency) isLight = Randomizer.NextDouble() <= 0.5;
    }
}

/// <summary>On which side the gap is.</summary>
[PropertyGroupTitle("Response Scheme")]
[PropertyGroupInfo("Which answer is right in a trial: on which side the gap is.")]
public interface IQuadResponseScheme : IPropertyGroup
{
    /// <summary>0 right, 1 up, 2 left, 3 down; drawn anew at each call where chance has a say.</summary>
    int GetResponse();
}

public sealed class RandomQuadResponseScheme : RandomizingStimulusPropertyGroup, IQuadResponseScheme
{
    /// <summary>
    /// The end is exclusive, so this gives 0 to 3, one number for each side. Each call draws again,
    /// and callers have to keep the result.
    /// </summary>
    public int GetResponse() => Randomizer.Next(4);
}

/// <summary>
/// The limits of 0 and 3 keep the value a valid side. A step of 1 leads to the next side
/// counterclockwise, such as from right to up.
/// </summary>
[IntFieldDisplay("BaseValue", "Base Value", 0, 0, 3)]
[IntFieldDisplay("Min", "Minimum", 0, 0, 3)]
[IntFieldDisplay("Max", "Maximum", 3, 0, 3)]
[IntFieldDisplay("BaseStepSize", "Step Size", 1, 0, 3)]
public sealed class ControlledQuadResponseScheme : ControlledSimpleIntProperty, IQuadResponseScheme
{
    public int GetResponse() => GetValue();
}
