using Quarl.Host;

namespace Quarl.Audio;

public delegate void PlaybackStopped();

/// <summary>
/// Plays one stream. Two buffers take turns: the sound thread plays one while a worker reads the other. Everything here
/// is called on the main thread, except for <see cref="PlaybackEnded"/> and the subscribers at the end of a stream,
/// which run on the sound thread.
/// </summary>
public class QuarlClipPlayer : Component
{
    private readonly SampleBuffer[] buffers = [new(), new()];

    /// <summary>
    /// Held while the state changes and while the sound thread plays. The sound thread doesn't wait for it: a state that
    /// is changing is one in which nothing should be heard.
    /// </summary>
    private readonly Lock gate = new();

    private IQuarlStream? stream;
    private bool disposeStream;
    private ReadAhead? reader;
    private int current;
    private volatile bool playing;
    private SoundPlayer? output;

    /// <summary>What a subscriber threw on the sound thread, until the main thread logs it.</summary>
    private Exception? subscriberFailure;

    /// <summary>Runs when a stream has been played to its end, or stopped with notice.</summary>
    public PlaybackStopped? playbackEndedNotifier;

    public virtual bool IsPlaying => playing;

    /// <summary>Seconds of the whole stream; 0 without one.</summary>
    public double Duration => stream?.Duration() ?? 0;

    /// <summary>Takes a stream of one or two channels and makes it ready, from where it stands.</summary>
    public void SetStream(IQuarlStream? stream, bool disposeWhenComplete = false)
    {
        Halt();
        if (disposeStream && this.stream != stream) this.stream?.Dispose();
        if (stream is { Channels: not (1 or 2) })
        {
            Log.Error($"Completely unexpected stream channel count: {stream.Channels}");
            if (disposeWhenComplete) stream.Dispose();
            (stream, disposeWhenComplete) = (null, false);
        }

        this.stream = stream;
        disposeStream = disposeWhenComplete;
        WarmUp();
    }

    public virtual void PlayStream(IQuarlStream? stream, bool disposeWhenComplete = false)
    {
        SetStream(stream, disposeWhenComplete);
        Play();
    }

    /// <summary>Begins, or goes on after a stop.</summary>
    public void Play()
    {
        if (stream is null) Log.Error("AudioClip was null");
        playing = true;
    }

    /// <summary>Stops; the subscribers hear of it only if asked to be told.</summary>
    public virtual void Stop(bool invoke = false)
    {
        lock (gate)
        {
            if (!playing) return;
            playing = false;
        }

        PlaybackEnded();
        if (invoke) playbackEndedNotifier?.Invoke();
    }

    /// <summary>Rewinds the stream. One that is playing goes on from its beginning.</summary>
    public void ResetClip()
    {
        var wasPlaying = playing;
        Halt();
        stream?.Reset();
        WarmUp();
        playing = wasPlaying;
    }

    /// <summary>Stops, lets go of the stream and forgets the subscribers.</summary>
    public void Clear()
    {
        Stop();
        playbackEndedNotifier = null;
        SetStream(null);
    }

    /// <summary>Runs whenever playing ends, on whichever thread ended it.</summary>
    protected virtual void PlaybackEnded() { }

    protected override void OnEnabled() => output = Engine.Sound.Play(Fill);

    protected override void OnDisabled() => output?.Dispose();

    protected override void OnDestroyed() => Clear();

    protected override void OnFrame()
    {
        ReportStreamFailure();
        if (Interlocked.Exchange(ref subscriberFailure, null) is { } failure) Log.Error("A subscriber to the end of playback failed.", failure);
    }

    /// <summary>Makes sure that nobody but the caller uses the stream and the buffers.</summary>
    private void Halt()
    {
        lock (gate) playing = false;
        reader?.Wait();
        ReportStreamFailure();
    }

    private void ReportStreamFailure()
    {
        if (reader?.TakeFailure() is { } failure) Log.Error($"Error in stream reading task: {failure}");
    }

    private void WarmUp()
    {
        current = 0;
        foreach (var buffer in buffers) buffer.Clear();
        reader = null;
        if (stream is null) return;
        buffers[0].Fill(stream);
        reader = new(stream);
        if (buffers[0].IsFull) reader.Begin(buffers[1]);
    }

    /// <summary>The sound thread's part.</summary>
    private void Fill(Span<float> output)
    {
        if (!playing || !gate.TryEnter()) return;
        try
        {
            if (!playing || PlayBuffers(output)) return;
            playing = false;
        }
        finally
        {
            gate.Exit();
        }

        try
        {
            PlaybackEnded();
            playbackEndedNotifier?.Invoke();
        }
        catch (Exception failure)
        {
            subscriberFailure = failure;
        }
    }

    /// <summary>Whether there was enough to fill the output.</summary>
    private bool PlayBuffers(Span<float> output)
    {
        while (true)
        {
            output = output[buffers[current].MoveTo(output)..];
            if (output.Length == 0) return true;
            if (!buffers[current].IsFull) return false;
            reader!.Wait();
            var drained = buffers[current];
            current = 1 - current;
            if (buffers[current].IsFull) reader.Begin(drained);
        }
    }
}
