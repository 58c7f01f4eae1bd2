using Quarl.Host;
using Quarl.Utility;

namespace Quarl.Audio;

public delegate void PlaybackStopped();

/// <summary>
/// What <see cref="QuarlClipPlayer"/> plays a stream with. Everything here is called on the main thread, except for <see cref="PlaybackEnded"/> and the
/// subscribers at the end of a stream, which run on the sound thread.
/// </summary>
public abstract class StreamPlayer : Component
{
    private readonly StreamPlayback playback = new();
    private IQuarlStream? stream;
    private bool disposeStream;
    private bool gapReported;
    private SoundPlayer? output;

    /// <summary>What a subscriber threw on the sound thread, until the main thread logs it.</summary>
    private Exception? subscriberFailure;

    /// <summary>Runs when a stream has been played to its end, or stopped with notice.</summary>
    public PlaybackStopped? playbackEndedNotifier;

    public virtual bool IsPlaying => playback.IsPlaying;

    /// <summary>Seconds of the whole stream; 0 without one.</summary>
    public double Duration => stream?.Duration() ?? 0;

    /// <summary>
    /// Seconds of silence that were heard within the stream because it couldn't be made fast enough, or because the device stood still. A trial
    /// whose sound has a gap is no good: ask when the sound has ended.
    /// </summary>
    public virtual double Gap => playback.Gap + playback.Standstill;

    /// <summary>What of the gap is the stream's own fault: it couldn't be made fast enough.</summary>
    internal double StreamGap => playback.StreamGap;

    /// <summary>
    /// When the first sample after the latest <see cref="Play"/> is heard, in milliseconds since 1970 as in all logs; not a number until the
    /// device has taken it.
    /// </summary>
    public virtual Moment Onset => playback.Onset;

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
        Begin(isPlaying: false);
    }

    public virtual void PlayStream(IQuarlStream? stream, bool disposeWhenComplete = false)
    {
        SetStream(stream, disposeWhenComplete);
        Play();
    }

    /// <summary>Plays a stream from its beginning, also one that this player has just played, or still plays.</summary>
    public void PlayAnew(IQuarlStream stream)
    {
        SetStream(null);
        stream.Reset();
        PlayStream(stream);
    }

    /// <summary>Begins, or goes on after a stop.</summary>
    public virtual void Play()
    {
        if (stream is null) Log.Error("AudioClip was null");
        playback.Play();
    }

    /// <summary>Stops; the subscribers hear of it only if asked to be told.</summary>
    public virtual void Stop(bool invoke = false)
    {
        if (!playback.Stop()) return;
        PlaybackEnded();
        if (invoke) playbackEndedNotifier?.Invoke();
    }

    /// <summary>Lets the sound become softer, and end after so many seconds.</summary>
    public void FadeOut(double seconds) => playback.FadeOut(seconds);

    /// <summary>Rewinds the stream. One that is playing goes on from its beginning.</summary>
    public void ResetClip()
    {
        var wasPlaying = Halt();
        stream?.Reset();
        Begin(wasPlaying);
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

    protected override void OnEnabled()
    {
        playback.Open(Engine.Sound);
        output = Engine.Sound.Play(Fill);
    }

    protected override void OnDisabled() => output?.Dispose();

    protected override void OnDestroyed() => Clear();

    protected override void OnFrame()
    {
        ReportTrouble();
        if (Interlocked.Exchange(ref subscriberFailure, null) is { } failure) Log.Error("A subscriber to the end of playback failed.", failure);
    }

    /// <summary>Makes sure that nobody but the caller uses the stream, and tells whether it was playing.</summary>
    private bool Halt()
    {
        var wasPlaying = playback.Halt();
        ReportTrouble();
        return wasPlaying;
    }

    private void Begin(bool isPlaying)
    {
        gapReported = false;
        playback.Begin(stream, isPlaying);
    }

    private void ReportTrouble()
    {
        if (playback.TakeFailure() is { } failure) Log.Error($"Error in stream reading task: {failure}");
        if (gapReported || playback.Gap == 0) return;
        gapReported = true;
        Log.Error("There was a gap in the sound: this device is too slow or too busy to make it. The trial should be repeated.");
    }

    /// <summary>The sound thread's part.</summary>
    private void Fill(Span<float> output)
    {
        if (!playback.Fill(output)) return;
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
}
