using Quarl.Host;
using Quarl.Utility;

namespace Quarl.Audio;

/// <summary>
/// What is heard of a stream: all that the sound thread and the main thread share. While it plays, whoever changes something holds the
/// lock. While it doesn't, the sound thread touches nothing but the tail, and the main thread needs no lock for the rest.
/// </summary>
internal sealed class StreamPlayback
{
    /// <summary>
    /// Whoever has it never waits for a stream, so the sound thread gets it long before the device has played what it has in reserve.
    /// </summary>
    private readonly Lock gate = new();

    private readonly ReadAhead samples = new();
    private readonly SoundOnset onset = new();
    private readonly DeviceGap deviceGap = new();

    /// <summary>What is still heard of a sound that was stopped: a few milliseconds, in which it fades away.</summary>
    private readonly float[] tail = new float[2 * SoundOutput.FadeFrames];

    private int tailHeard = 2 * SoundOutput.FadeFrames;

    /// <summary>
    /// How long the sound that plays is to fade, in frames, and how much of that is left; 0 unless somebody has asked for it.
    /// </summary>
    private int fadeFrames, fadeLeft;

    private volatile bool playing;
    private SoundOutput? sound;

    public bool IsPlaying => playing;

    public Moment Onset => onset.Value;

    /// <summary>Seconds of silence that were heard within the stream because it couldn't be made fast enough.</summary>
    public double StreamGap => samples.Gap;

    /// <summary>Seconds of silence that were heard within the stream so far, for whatever reason.</summary>
    public double Gap => StreamGap + deviceGap.Seconds;

    /// <summary>For how many seconds the device has played nothing of the stream; 0 while it goes on.</summary>
    public double Standstill => playing && sound is { } device ? device.Standstill : 0;

    /// <summary>The sound thread is about to ask for samples.</summary>
    public void Open(SoundOutput sound)
    {
        using var _ = Enter();
        this.sound = sound;
        // What faded when the player was disabled is long over, and may have been made for another attenuation of the Pod.
        tailHeard = tail.Length;
    }

    /// <summary>Reads the first samples. Until <see cref="Halt"/>, nobody else may use the stream.</summary>
    public void Begin(IQuarlStream? stream, bool isPlaying)
    {
        deviceGap.Forget();
        samples.Begin(stream);
        playing = isPlaying;
    }

    public void Play()
    {
        if (playing) return;
        onset.Forget();
        playing = true;
    }

    public void FadeOut(double seconds)
    {
        using var _ = Enter();
        if (playing && fadeFrames == 0) fadeFrames = fadeLeft = Math.Max(1, (int)(seconds * IQuarlStream.StandardRate));
    }

    /// <summary>Tells whether it was playing.</summary>
    public bool Stop()
    {
        using var _ = Enter();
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
        return wasPlaying;
    }

    /// <summary>Stops, and returns when nobody reads the stream any more. Tells whether it was playing.</summary>
    public bool Halt()
    {
        var wasPlaying = Stop();
        samples.Halt();
        return wasPlaying;
    }

    /// <inheritdoc cref="ReadAhead.TakeFailure"/>
    public Exception? TakeFailure() => samples.TakeFailure();

    /// <summary>The sound thread's part. Tells whether the stream has been heard to its end just now.</summary>
    public bool Fill(Span<float> output)
    {
        // It would click if the wave had a hole before it fades.
        using var _ = Enter();
        var hasEnded = playing && GoOn(output, sound!.Flow);
        for (var i = 0; i < output.Length && tailHeard < tail.Length; i++) output[i] += tail[tailHeard++];
        return hasEnded;
    }

    /// <summary>
    /// Holds the lock until the end of the block. The other thread has it for microseconds. Had we gone to sleep, it would have to wake us, and that
    /// takes time.
    /// </summary>
    private Turn Enter()
    {
        for (var wait = new SpinWait(); !gate.TryEnter();) wait.SpinOnce();
        return new(gate);
    }

    private bool GoOn(Span<float> output, SoundFlow flow)
    {
        if (!onset.IsKnown)
        {
            onset.Note(flow.Delay);
            deviceGap.Begin(flow);
        }
        // What the device still has to play is heard after the end of the stream.
        if (!deviceGap.HasAll && !Read(output)) deviceGap.End(flow);
        if (!deviceGap.Follow(flow)) return false;
        (playing, fadeFrames) = (false, 0);
        return true;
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

    private readonly ref struct Turn(Lock gate)
    {
        public void Dispose() => gate.Exit();
    }
}
