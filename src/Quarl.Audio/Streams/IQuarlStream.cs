using Quarl.Host;

namespace Quarl.Audio;

/// <summary>
/// A sound that is pulled sample by sample. Samples are interleaved by frame (left first), nominally within ±1, at
/// 44100 frames a second. One consumer reads at a time; a stream that wraps others owns and disposes them.
/// </summary>
public interface IQuarlStream : ISampleSource<float>, IDisposable
{
    /// <summary>The length, in frames and in samples, of a stream that never ends.</summary>
    const int Endless = int.MaxValue;

    /// <summary>A length that was reckoned from others: what an endless one adds to is endless.</summary>
    static int Length(long samples) => (int)Math.Min(Endless, samples);

    /// <summary>Frames a second of every sound that is made here: those of the sound device.</summary>
    const int StandardRate = SoundOutput.SampleRate;

    int Channels { get; }

    /// <summary>Samples over all channels, or <see cref="Endless"/>.</summary>
    int TotalSamples { get; }

    /// <summary>Frames, or <see cref="Endless"/>.</summary>
    int ChannelSamples { get; }

    /// <summary>Frames a second.</summary>
    float SamplingRate { get; }

    /// <summary>
    /// The RMS of each channel over the whole stream; NaN where an endless stream can't tell. It may read the
    /// stream to find out, so ask before reading, or seek again afterwards.
    /// </summary>
    IReadOnlyList<double> GetChannelRMS();

    /// <summary>For each channel, the calibration that its level refers to, or null.</summary>
    IReadOnlyList<PresentationConstraints?> GetPresentationConstraints();
}
