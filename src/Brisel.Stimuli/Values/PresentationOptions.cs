/*
 * Decides whether the left ear, the right ear or both hear a stimulus. Callers ask
 * GetAudioChannel: FixedLateralization answers from a setting, three classes each answer with one
 * constant, and RandomizedLateralization returns the channel drawn last.
 */
using Quarl.Audio;
using Quarl.Parameters;

namespace Brisel.Stimuli;

/// <summary>Which ears hear a stimulus.</summary>
[PropertyGroupTitle("Presentation")]
[PropertyGroupInfo("Which ears hear the sound.")]
public interface IPresentationOptions : IPropertyGroup
{
    AudioChannel GetAudioChannel();
}

[PropertyChoiceTitle("Fixed", "Fixed Lateralization")]
[PropertyChoiceInfo("Always the same ears.")]
[EnumDropdownDisplay("Value", "Presentation", AudioChannel.Both, nameof(SetupMethods.AudioChannelPresentationNames))]
public sealed class FixedLateralization : SimpleValueStore<AudioChannel>, IPresentationOptions
{
    public AudioChannel GetAudioChannel() => Value;
}

[PropertyChoiceTitle("Monaural Left")]
[PropertyChoiceInfo("Only the left ear.")]
public sealed class MonauralLeftPresentation : StimulusPropertyGroup, IPresentationOptions
{
    public AudioChannel GetAudioChannel() => AudioChannel.Left;
}

[PropertyChoiceTitle("Monaural Right")]
[PropertyChoiceInfo("Only the right ear.")]
public sealed class MonauralRightPresentation : StimulusPropertyGroup, IPresentationOptions
{
    public AudioChannel GetAudioChannel() => AudioChannel.Right;
}

[PropertyChoiceTitle("Binaural")]
[PropertyChoiceInfo("Both ears.")]
public sealed class BinauralPresentation : StimulusPropertyGroup, IPresentationOptions
{
    public AudioChannel GetAudioChannel() => AudioChannel.Both;
}

[PropertyChoiceTitle("Randomized Lateralization", "Random")]
[PropertyChoiceInfo("One ear, and chance decides which.")]
[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq123))]
public sealed class RandomizedLateralization : RandomizingProperty<AudioChannel>, IPresentationOptions
{
    /// <summary>
    /// Read at each draw, so a change takes effect with the next draw and leaves the Current
    /// channel as it is.
    /// </summary>
    [BoolDisplay("Monaural Only", true)]
    public bool MonauralOnly { get; set; }

    public AudioChannel GetAudioChannel() => Current;

    /// <summary>
    /// The bound is exclusive: 2 draws from the values 0 and 1, the single ears, while 3 adds the
    /// value 2, Both, and gives each a chance of one in three. This depends on the order of
    /// AudioChannel.
    /// </summary>
    public override AudioChannel GetRandomValue() => (AudioChannel)Randomizer.Next(MonauralOnly ? 2 : 3);
}
