using Quarl.Audio;

namespace Brisel.Stimuli;

/// <summary>How much of a sound is built when nobody is to hear it.</summary>
internal static class RehearsedLength
{
    /// <summary>Two minutes. Whoever wants more on purpose mostly knows the sound, and to rehearse it would take seconds.</summary>
    public const int MostFrames = 120 * StimulusBase.SamplingRate;

    /// <summary>Gives up on a sound that is too long for a rehearsal. What has no end yet gets one from its transforms.</summary>
    public static IQuarlStream Within(this IQuarlStream sound, int mostFrames) =>
        sound.ChannelSamples is not IQuarlStream.Endless and var frames && frames > mostFrames ? throw new SoundTooLongException() : sound;

    /// <summary>The whole sound, or as much as shows what is wrong with one that has no end.</summary>
    public static IQuarlStream Shorten(this IQuarlStream sound) =>
        sound.ChannelSamples == IQuarlStream.Endless ? sound.Truncate(1.0) : sound.Within(MostFrames);
}

internal sealed class SoundTooLongException : Exception;
