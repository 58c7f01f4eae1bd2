using Quarl.Host;
using Quarl.Utility;

namespace Quarl.Audio;

/// <summary>
/// The player for everything that is heard. When a Pod is connected, it sets the box up for each sound, opens it while something
/// plays, and mutes it afterwards. It can play the Pod's own oscillator, too.
/// </summary>
public sealed class QuarlClipPlayer : StreamPlayer
{
    /// <summary>
    /// What the Pod attenuates, in dB, below an RMS. The stream becomes louder by as much, as far as its peaks have room, and
    /// loses fewer of its digits on the way.
    /// </summary>
    private static readonly (double RMS, double Attenuation)[] Ranges = [(0.00003125, 60), (0.0003125, 40), (0.003125, 20)];

    private PodGate? gate;

    /// <summary>What was prepared last and goes through the Pod, until the box is muted again.</summary>
    private PodUse? use;

    /// <summary>The last sound, if the Pod's oscillator made it.</summary>
    private PodTone? tone;

    /// <summary>Counts what was asked for, so that a sound that has to wait for the box doesn't come after its time.</summary>
    private int request;

    /// <summary>Whether a sound will begin as soon as the box is open.</summary>
    private bool waiting;

    /// <summary>Whether the sound had to end for another one.</summary>
    private bool gaveWay;

    /// <summary>
    /// Whether other sounds are to be heard at the same time. The Pod then attenuates nothing: it could not be opened further for one of them
    /// without ending the others.
    /// </summary>
    public bool IsBackground { get; init; }

    /// <summary>Whether something sounds, or is about to. With a Pod, also until that is muted again.</summary>
    public override bool IsPlaying => base.IsPlaying || waiting || IsOscillatorPlaying || use is { IsOver: true };

    /// <summary>Whether the oscillator sounds, or is about to.</summary>
    public bool IsOscillatorPlaying => tone is { IsPlaying: true };

    /// <inheritdoc/>
    public override double Gap => gaveWay || tone is { Failed: true } ? double.PositiveInfinity : base.Gap;

    /// <inheritdoc/>
    public override Moment Onset => tone?.Onset ?? base.Onset;

    public override void PlayStream(IQuarlStream? stream, bool disposeWhenComplete = false)
    {
        if (stream is null || !PodManager.Initialized)
        {
            base.PlayStream(stream, disposeWhenComplete);
            return;
        }

        PlayStreamAsync(stream, disposeWhenComplete).ContinueWith(
            played => Log.Error("The stream could not be played.", played.Exception), TaskContinuationOptions.OnlyOnFaulted);
    }

    /// <summary>Plays a stream. The task is done when it has begun, or was stopped before.</summary>
    public async Task PlayStreamAsync(IQuarlStream stream, bool disposeWhenComplete = false)
    {
        var preparation = PrepareStreamAsync(stream, disposeWhenComplete);
        var now = request;
        waiting = true;
        try
        {
            await preparation;
            if (now == request) Play();
        }
        finally
        {
            if (now == request) waiting = false;
        }
    }

    /// <summary>
    /// Makes everything ready for <see cref="Play"/>. A stream that can't have its level is refused here.
    /// </summary>
    public async Task PrepareStreamAsync(IQuarlStream stream, bool disposeWhenComplete = false)
    {
        // A noise without an end has no RMS to ask for, and behind other sounds nobody needs it.
        var rms = IsBackground ? double.NaN : stream.GetChannelRMS().Max();
        if (!PodManager.Initialized)
        {
            SetStream(stream, disposeWhenComplete);
            return;
        }

        var constraints = stream.GetPresentationConstraints();
        if (constraints.Any(constraint => constraint?.IsCompromise == true))
        {
            Log.Warning("Presentation features are the result of a compromise of incompatible types.");
        }
        var attenuation = IsBackground ? 0 : FindAttenuation(stream, rms);

        var now = ++request;
        await LeavePodAsync();
        var next = new PodUse(gate!, () => GiveWay(now));
        attenuation = await gate!.OpenAsync(next, attenuation, constraints[0], constraints[^1]);
        if (now != request)
        {
            await next.CloseAsync();
            return;
        }
        use = next;
        SetStream(attenuation > 0 ? stream.Scale(Decibels.ToFactor(attenuation)) : stream, disposeWhenComplete);
    }

    /// <summary>Makes the Pod's oscillator ready for <see cref="Play"/>.</summary>
    public async Task PrepareOscillatorAsync(OscillatorPresentation oscillatorPresentation)
    {
        if (!PodManager.Initialized) throw new StreamCompositionException("The oscillator is a part of the Pod, and no Pod is connected.");
        var now = ++request;
        await LeavePodAsync();
        var next = new PodTone(gate!, () => GiveWay(now), oscillatorPresentation);
        await gate!.PrepareAsync(next, oscillatorPresentation);
        if (now != request) await next.CloseAsync();
        else use = tone = next;
    }

    /// <summary>Plays the Pod's oscillator. The task is done when it can be heard.</summary>
    public async Task PlayOscillatorStimulusAsync(OscillatorPresentation oscillatorPresentation)
    {
        var preparation = PrepareOscillatorAsync(oscillatorPresentation);
        var now = request;
        await preparation;
        if (now != request) return;
        Play();
        if (tone?.Opening is { } opening) await opening;
    }

    /// <summary>Begins what was prepared. With a Pod, each sound is prepared once: the box may be set up for another one by now.</summary>
    public override void Play()
    {
        if (gate is not null && use is null or { IsOver: true })
        {
            Log.Error("The sound must be prepared anew before it can go through the Pod.");
            return;
        }
        if (use is PodTone prepared) prepared.Play();
        else base.Play();
    }

    /// <summary>Stops whatever plays. With a Pod, the subscribers hear of it once the box is muted.</summary>
    public override void Stop(bool invoke = false)
    {
        request++;
        waiting = false;
        base.Stop(invoke);
        use?.End();
    }

    protected override void PlaybackEnded()
    {
        base.PlaybackEnded();
        use?.End(); // by the next frame, the box is being muted: this may be the sound thread
    }

    protected override void OnFrame()
    {
        base.OnFrame();
        if (use?.Advance() == true) EndUse(use);
    }

    /// <summary>No frame comes any more that would end the oscillator's tone or mute the Pod.</summary>
    protected override void OnDisabled()
    {
        base.OnDisabled();
        if (use is null && !waiting) return;
        Stop();
        use?.CloseAsync();
    }

    private static double FindAttenuation(IQuarlStream stream, double rms)
    {
        var peak = stream.ChannelSamples == IQuarlStream.Endless ? 0 : stream.FindPeak();
        return Array.Find(Ranges, range => rms < range.RMS && peak * Decibels.ToFactor(range.Attenuation) <= 1).Attenuation;
    }

    /// <summary>Ends what this player has played last, so that the next sound finds a silent box.</summary>
    private async Task LeavePodAsync()
    {
        gate = PodManager.Gate;
        base.Stop();
        SetStream(null);
        if (use is { } last)
        {
            last.End();
            await Task.WhenAny(last.CloseAsync());
            EndUse(last);
        }
        (tone, gaveWay) = (null, false);
    }

    /// <summary>Another sound needs the Pod.</summary>
    /// <param name="asked">The request that has to give way.</param>
    private void GiveWay(int asked)
    {
        // This player's next sound may have taken the Pod from an older request of its own, which nobody wants any more.
        if (use is null && asked != request) return;
        Stop(invoke: true);
        SetStream(null);
        Forget();
        gaveWay = true;
    }

    private void EndUse(PodUse last)
    {
        if (use != last) return;
        Forget();
        playbackEndedNotifier?.Invoke();
    }

    private void Forget()
    {
        use?.Leave();
        use = null;
    }
}
