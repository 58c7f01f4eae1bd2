using Quarl.Audio.Filters;

namespace Quarl.Audio;

public static partial class QuarlStreamExtensions
{
    /// <summary>Plays two sounds at the same time.</summary>
    public static IQuarlStream AddWith(this IQuarlStream stream, IQuarlStream other) => new StreamAdder(stream, other);

    /// <summary>Plays the sound together with others, if there are any.</summary>
    public static IQuarlStream AddWith(this IQuarlStream stream, params IQuarlStream[] others) =>
        others.Length == 0 ? stream : new StreamAdder([stream, .. others]);

    /// <summary>Plays all sounds at the same time.</summary>
    public static IQuarlStream AddTogether(this IEnumerable<IQuarlStream> streams)
    {
        IQuarlStream[] all = [.. streams];
        return all.Length == 1 ? all[0] : new StreamAdder(all);
    }

    /// <summary>One channel of the sound.</summary>
    public static IQuarlStream IsolateChannel(this IQuarlStream stream, int channelIndex) =>
        new ChannelIsolatorFilter(stream, channelIndex);

    /// <summary>Copies a mono sound to several channels.</summary>
    public static IQuarlStream UpChannel(this IQuarlStream stream, int channelCount = 2) => new UpChannelMonoFilter(stream, channelCount);

    /// <summary>Makes a mono sound stereo; a stereo one stays as it is.</summary>
    public static IQuarlStream SafeStereoUpChannel(this IQuarlStream stream) => stream.Channels switch
    {
        1 => stream.UpChannel(),
        2 => stream,
        _ => throw new StreamCompositionException($"Cannot Stereo upchannel a stream with {stream.Channels} channels"),
    };

    /// <summary>Makes a mono sound stereo, for one ear or for both.</summary>
    public static IQuarlStream SelectiveUpChannel(this IQuarlStream stream, AudioChannel channels) =>
        new StreamSelectiveUpChanneler(stream, channels);

    /// <summary>Lets two branches hear the same sound: the result and <paramref name="forkedStream"/>.</summary>
    public static IQuarlStream Fork(this IQuarlStream stream, out IQuarlStream forkedStream) => new StreamFork(stream, out forkedStream);

    /// <summary>The left channel of a stereo sound, and the right one as <paramref name="splitStream"/>.</summary>
    public static IQuarlStream Split(this IQuarlStream stream, out IQuarlStream splitStream) =>
        new StreamChannelSplitter(stream, out splitStream);

    /// <summary>Prepares the sound on a worker thread.</summary>
    public static IQuarlStream ParallelInitialize(this IQuarlStream stream) => new ParallelInitializer(stream);
}
