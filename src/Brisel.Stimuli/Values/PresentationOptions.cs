using Quarl.Audio;
using Quarl.Parameters;

namespace Brisel.Stimuli;

/// <summary>Which ears hear a stimulus.</summary>
[PropertyGroupTitle("Presentation")]
public interface IPresentationOptions : IPropertyGroup
{
    AudioChannel GetAudioChannel();
}

[PropertyChoiceTitle("Fixed", "Fixed Lateralization")]
[EnumDropdownDisplay("Value", "Presentation", AudioChannel.Both, nameof(SetupMethods.AudioChannelPresentationNames))]
public sealed class FixedLateralization : SimpleValueStore<AudioChannel>, IPresentationOptions
{
    public AudioChannel GetAudioChannel() => Value;
}

[PropertyChoiceTitle("Monaural Left")]
public sealed class MonauralLeftPresentation : StimulusPropertyGroup, IPresentationOptions
{
    public AudioChannel GetAudioChannel() => AudioChannel.Left;
}

[PropertyChoiceTitle("Monaural Right")]
public sealed class MonauralRightPresentation : StimulusPropertyGroup, IPresentationOptions
{
    public AudioChannel GetAudioChannel() => AudioChannel.Right;
}

[PropertyChoiceTitle("Binaural")]
public sealed class BinauralPresentation : StimulusPropertyGroup, IPresentationOptions
{
    public AudioChannel GetAudioChannel() => AudioChannel.Both;
}

[PropertyChoiceTitle("Randomized Lateralization", "Random")]
[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq123))]
public sealed class RandomizedLateralization : RandomizingProperty<AudioChannel>, IPresentationOptions
{
    [BoolDisplay("Monaural Only", true)]
    public bool MonauralOnly { get; set; }

    public AudioChannel GetAudioChannel() => Current;

    public override AudioChannel GetRandomValue() => (AudioChannel)Randomizer.Next(MonauralOnly ? 2 : 3);
}
