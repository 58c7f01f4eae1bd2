/*
 * Picks the ear that a sound favors: left, right or drawn by chance. Callers ask Channel and need
 * not know which kind was chosen. The random kinds return the ear drawn last, so repeated calls
 * agree until there is a new draw.
 */
using Quarl.Audio;
using Quarl.Parameters;

namespace Brisel.Stimuli;

/// <summary>The ear that is treated differently from the other one: it hears a sound first, louder, or alone.</summary>
[PropertyGroupTitle("Leading Ear")]
[PropertyGroupInfo("The ear that is treated differently from the other one.")]
public interface ILeadingEar : IPropertyGroup
{
    AudioChannel Channel();
}

[PropertyChoiceTitle("Left")]
[PropertyChoiceInfo("Always the left ear.")]
public sealed class LeftLeadingEar : StimulusPropertyGroup, ILeadingEar
{
    public AudioChannel Channel() => AudioChannel.Left;
}

[PropertyChoiceTitle("Right")]
[PropertyChoiceInfo("Always the right ear.")]
public sealed class RightLeadingEar : StimulusPropertyGroup, ILeadingEar
{
    public AudioChannel Channel() => AudioChannel.Right;
}

[PropertyChoiceTitle("Random")]
[PropertyChoiceInfo("Chance decides between the ears.")]
public abstract class DrawnLeadingEar : RandomizingProperty<AudioChannel>, ILeadingEar
{
    public AudioChannel Channel() => Current;

    /// <summary>
    /// Next(2) gives 0 or 1, so this relies on these being the values of the two single ears in
    /// AudioChannel; the bound keeps Both out, as only one ear can lead.
    /// </summary>
    public override AudioChannel GetRandomValue() => (AudioChannel)Randomizer.Next(2);
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq0123))]
public sealed class RandomLeadingEar : DrawnLeadingEar;

/// <summary>For what needs the same ear throughout an interval.</summary>
[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq123))]
public sealed class ReducedRandomLeadingEar : DrawnLeadingEar;
