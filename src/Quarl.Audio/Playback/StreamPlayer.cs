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
    private readonly ReadAhead samples = new();

    /// <summary>
    /// Held while the sound thread plays, and when it shall stop. Whoever has it never waits for a stream, so the sound thread gets it long
    /// before the device has played what it has in reserve.
    /// </summary>
    private readonly Lock gate = new();

    /// <summary>What is still heard of a sound that was stopped: a few milliseconds, in which it fades away.</summary>
    private readonly float[] tail = new float[2 * SoundOutput.FadeFrames];

    private int tailHeard = 2 * SoundOutput.FadeFrames;
    private readonly SoundOnset onset = new();
    private readonly DeviceGap deviceGap = new();

    /// <summary>The sound thread's own: the device has all samples, and what it still has to play is heard.</summary>
    private bool isEnding;

    /// <summary>How long the sound that plays is to fade, in frames, and how much of that is left; 0 unless somebody has asked for it.</summary>
    private int fadeFrames, fadeLeft;

    private IQuarlStream? stream;
    private bool disposeStream;
    private volatile bool playing;
    private bool gapReported;
    private SoundPlayer? output;
    private SoundOutput? sound;

    /// <summary>What a subscriber threw on the sound thread, until the main thread logs it.</summary>
    private Exception? subscriberFailure;

    /// <summary>Runs when a stream has been played to its end, or stopped with notice.</summary>
    public PlaybackStopped? playbackEndedNotifier;

    public virtual bool IsPlaying => playing;

    /// <summary>Seconds of the whole stream; 0 without one.</summary>
    public double Duration => stream?.Duration() ?? 0;

    /// <summary>
    /// Seconds of silence that were heard within the stream because it couldn't be made fast enough, or because the device stood still. A trial
    /// whose sound has a gap is no good: ask when the sound has ended.
    /// </summary>
    public virtual double Gap => StreamGap + deviceGap.Seconds + (playing && sound is { } device ? device.Standstill : 0);

    /// <summary>What of the gap is the stream's own fault: it couldn't be made fast enough.</summary>
    internal double StreamGap => samples.Gap;

    /// <summary>
    /// When the first sample after the latest <see cref="Play"/> is heard, in milliseconds since 1970 as in all logs; not a number until the
    /// device has taken it.
    /// </summary>
    public virtual Moment Onset => onset.Value;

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
        Begin();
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
        if (!playing) onset.Forget();
        playing = true;
    }

    /// <summary>Stops; the subscribers hear of it only if asked to be told.</summary>
    public virtual void Stop(bool invoke = false)
    {
        if (!Silence()) return;
        PlaybackEnded();
        if (invoke) playbackEndedNotifier?.Invoke();
    }

    /// <summary>Lets the sound become softer, and end after so many seconds.</summary>
    public void FadeOut(double seconds)
    {
        for (var turn = new SpinWait(); !gate.TryEnter();) turn.SpinOnce();
        if (playing && fadeFrames == 0) fadeFrames = fadeLeft = Math.Max(1, (int)(seconds * IQuarlStream.StandardRate));
        gate.Exit();
    }

    /// <summary>Rewinds the stream. One that is playing goes on from its beginning.</summary>
    public void ResetClip()
    {
        var wasPlaying = Halt();
        stream?.Reset();
        Begin();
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

    protected override void OnEnabled()
    {
        // What faded when the player was disabled is long over, and may have been made for another attenuation of the Pod.
        tailHeard = tail.Length;
        sound = Engine.Sound;
        output = sound.Play(Fill);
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
        var wasPlaying = Silence();
        samples.Halt();
        ReportTrouble();
        return wasPlaying;
    }

    /// <summary>Keeps the sound thread out, and tells whether it was playing.</summary>
    private bool Silence()
    {
        // It is in there for microseconds. Had we gone to sleep, it would have to wake us, and that takes time.
        for (var turn = new SpinWait(); !gate.TryEnter();) turn.SpinOnce();
        var wasPlaying = playing;
        playing = false;
        if (wasPlaying && onset.IsKnown)
        {
            deviceGap.Break(sound!.Standstill);
            Array.Clear(tail);
            Read(tail);
            SoundOutput.FadeOut(tail);
            tailHeard = 0;
        }

        fadeFrames = 0;
        isEnding = false;
        gate.Exit();
        return wasPlaying;
    }

    /// <summary>Reads on, and tells whether there is more to hear.</summary>
    private bool Read(Span<float> output)
    {
        var goesOn = samples.Play(output);
        if (fadeFrames == 0) return goesOn;
        for (var i = 0; i < output.Length; i++) output[i] *= Math.Max(0, fadeLeft - i / 2) / (float)fadeFrames;
        fadeLeft -= output.Length / 2;
        return goesOn && fadeLeft > 0;
    }

    private void Begin()
    {
        gapReported = false;
        deviceGap.Forget();
        samples.Begin(stream);
    }

    private void ReportTrouble()
    {
        if (samples.TakeFailure() is { } failure) Log.Error($"Error in stream reading task: {failure}");
        if (gapReported || StreamGap + deviceGap.Seconds == 0) return;
        gapReported = true;
        Log.Error("There was a gap in the sound: this device is too slow or too busy to make it. The trial should be repeated.");
    }

    /// <summary>The sound thread's part.</summary>
    private void Fill(Span<float> output)
    {
        // It would click if the wave had a hole before it fades.
        for (var turn = new SpinWait(); !gate.TryEnter();) turn.SpinOnce();

        var ended = false;
        try
        {
            if (playing)
            {
                var flow = sound!.Flow;
                if (!onset.IsKnown)
                {
                    onset.Note(flow.Delay);
                    deviceGap.Begin(flow);
                }
                if (!isEnding && !Read(output))
                {
                    isEnding = true;
                    deviceGap.End(flow);
                }
                ended = deviceGap.Follow(flow) && isEnding;
                if (ended) (playing, isEnding, fadeFrames) = (false, false, 0);
            }

            for (var i = 0; i < output.Length && tailHeard < tail.Length; i++) output[i] += tail[tailHeard++];
        }
        finally
        {
            gate.Exit();
        }

        if (!ended) return;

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
