namespace Quarl.Audio;

/// <summary>
/// The Pod: a box between the computer and the headphones, with attenuators, filters and an oscillator of its own. Each
/// task is done when the box has taken it over.
/// </summary>
public interface IPodDevice
{
    Task SetMuteStateAsync(AudioChannel channel, bool mute);

    /// <summary>Lets the computer's sound through, with the filters that suit what each channel plays.</summary>
    /// <param name="attenuation">dB, on both channels.</param>
    Task PrepareAudioAsync(double attenuation, PresentationConstraints? left, PresentationConstraints? right);

    /// <summary>Sets up the oscillator. It is heard on the channels that are not muted.</summary>
    Task PrepareOscillatorAsync(OscillatorPresentation presentation);
}
