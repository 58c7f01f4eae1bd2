using Quarl.Data;
using Quarl.Utility;

namespace Quarl.Audio;

/// <summary>
/// The Pod: a box between the computer and the headphones, with attenuators, filters and an oscillator of its own. Each
/// task is done when the box has taken it over.
/// </summary>
public interface IPodDevice
{
    /// <summary>How long the computer's sound is on its way through the box.</summary>
    TimeSpan Latency => TimeSpan.FromMilliseconds(StandardSettings.PodLatency.ReadNumber());

    /// <summary>When the oscillator was last heard to begin, in milliseconds since 1970; not a number until it is.</summary>
    Moment Onset { get; }

    /// <summary>A muted channel is silent when the task is done.</summary>
    Task SetMuteStateAsync(AudioChannel channel, bool mute);

    /// <summary>Lets the computer's sound through, with the filters that suit what each channel plays. Both channels are muted.</summary>
    /// <param name="attenuation">dB, on both channels.</param>
    Task PrepareAudioAsync(double attenuation, PresentationConstraints? left, PresentationConstraints? right);

    /// <summary>Sets up the oscillator, while both channels are muted. It begins when one of them is opened.</summary>
    Task PrepareOscillatorAsync(OscillatorPresentation presentation);
}
