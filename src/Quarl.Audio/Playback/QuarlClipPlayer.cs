using Quarl.Host;
using Quarl.Mathematics;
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

    private OscillatorPresentation? tone;

    /// <summary>When the oscillator begins, ends, and when the silence after it ends, on the frame clock. Not a number while it isn't played.</summary>
    private double toneBegin, toneEnd = double.NaN, silenceEnd = double.NaN;

    /// <summary>When the last sound began, if it was a tone.</summary>
    private Moment? toneOnset;

    private bool toneFailed;
    private Task? opening;

    /// <summary>Counts what was asked for, so that a sound that has to wait for the box doesn't come after its time.</summary>
    private int request;

    /// <summary>Whether a sound will begin as soon as the box is open.</summary>
    private bool waiting;

    /// <summary>Whether the sound had to end for another one.</summary>
    private bool gaveWay;

    /// <summary>Whether the sound is over, so that the box is to be muted. The sound thread may say so.</summary>
    private volatile bool ended;

    private Task? closing;
    private double closingSince;

    /// <summary>
    /// Whether other sounds are to be heard at the same time. The Pod then attenuates nothing: it could not be opened further for one of them
    /// without ending the others.
    /// </summary>
    public bool IsBackground { get; init; }

    /// <summary>Also while the Pod is still being muted.</summary>
    public override bool IsPlaying => base.IsPlaying || waiting || IsOscillatorPlaying || ended && use is not null;

    /// <summary>Whether the oscillator sounds, or is about to.</summary>
    public bool IsOscillatorPlaying => !double.IsNaN(silenceEnd);

    /// <inheritdoc/>
    public override double Gap => gaveWay || toneFailed ? double.PositiveInfinity : base.Gap;

    /// <inheritdoc/>
    public override Moment Onset => tone is null ? toneOnset ?? base.Onset : gate!.Onset;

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
        var next = new PodUse(() => GiveWay(now));
        await LeavePodAsync();
        attenuation = await gate!.OpenAsync(next, attenuation, constraints[0], constraints[^1]);
        if (now != request)
        {
            await gate.CloseAsync(next);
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
        var next = new PodUse(() => GiveWay(now));
        await LeavePodAsync();
        await gate!.PrepareAsync(next, oscillatorPresentation);
        if (now != request) await gate.CloseAsync(next);
        else (use, tone) = (next, oscillatorPresentation);
    }

    /// <summary>Plays the Pod's oscillator. The task is done when it can be heard.</summary>
    public async Task PlayOscillatorStimulusAsync(OscillatorPresentation oscillatorPresentation)
    {
        var preparation = PrepareOscillatorAsync(oscillatorPresentation);
        var now = request;
        await preparation;
        if (now != request) return;
        Play();
        if (opening is not null) await opening;
    }

    /// <summary>Begins what was prepared. With a Pod, each sound is prepared once: the box may be set up for another one by now.</summary>
    public override void Play()
    {
        if (gate is not null && (use is null || ended))
        {
            Log.Error("The sound must be prepared anew before it can go through the Pod.");
            return;
        }
        if (tone is null)
        {
            base.Play();
            return;
        }
        toneBegin = Time.Now + Conversion.MSToSeconds(tone.LeadMS);
        (toneEnd, silenceEnd) = (double.PositiveInfinity, double.PositiveInfinity);
        LetToneOut();
    }

    /// <summary>Stops whatever plays. With a Pod, the subscribers hear of it once the box is muted.</summary>
    public override void Stop(bool invoke = false)
    {
        request++;
        waiting = false;
        base.Stop(invoke);
        if (use is null) return;
        (toneEnd, silenceEnd) = (double.NaN, double.NaN);
        ended = true;
    }

    protected override void PlaybackEnded()
    {
        base.PlaybackEnded();
        ended = true; // by the next frame, the box is being muted: this may be the sound thread
    }

    protected override void OnFrame()
    {
        base.OnFrame();
        if (IsOscillatorPlaying)
        {
            LetToneOut();
            if (Time.Now >= toneEnd) ended = true;
            if (Time.Now >= silenceEnd) silenceEnd = double.NaN;
        }
        if (!ended || use is null) return;

        if (closing is null) closingSince = Time.Real;
        closing ??= gate!.CloseAsync(use);
        if (closing.IsCompleted)
        {
            EndClosing();
        }
        else if (Time.Real > closingSince + 1)
        {
            Log.Error("Still waiting for muting task.");
            closingSince = Time.Real;
        }
    }

    /// <summary>No frame comes any more that would end the oscillator's tone or mute the Pod.</summary>
    protected override void OnDisabled()
    {
        base.OnDisabled();
        if (use is null && !waiting) return;
        Stop();
        if (use is not null) closing ??= gate!.CloseAsync(use);
    }

    private static double FindAttenuation(IQuarlStream stream, double rms)
    {
        var peak = stream.ChannelSamples == IQuarlStream.Endless ? 0 : stream.FindPeak();
        return Array.Find(Ranges, range => rms < range.RMS && peak * Decibels.ToFactor(range.Attenuation) <= 1).Attenuation;
    }

    private void LetToneOut()
    {
        if (opening is not null || Time.Now < toneBegin) return;
        opening = LetOutAsync(use!, tone!);

        async Task LetOutAsync(PodUse use, OscillatorPresentation tone)
        {
            try
            {
                if (tone.IsSilent) Log.Error("Submitted fully null oscillator stimulus");
                else await gate!.LetOutAsync(use, tone.TargetChannel);
            }
            catch (Exception failure)
            {
                Log.Error("The oscillator could not be played.", failure);
                toneFailed = true;
            }
            if (this.use != use || double.IsNaN(silenceEnd)) return;
            toneEnd = toneFailed ? Time.Now : Time.Now + Conversion.MSToSeconds(tone.DurationMS);
            silenceEnd = toneEnd + Conversion.MSToSeconds(tone.TrailMS);
        }
    }

    /// <summary>Ends what this player has played last, so that the next sound finds a silent box.</summary>
    private async Task LeavePodAsync()
    {
        gate = PodManager.Gate;
        base.Stop();
        SetStream(null);
        if (use is not null)
        {
            (ended, silenceEnd) = (true, double.NaN);
            closing ??= gate!.CloseAsync(use);
            await Task.WhenAny(closing);
            EndClosing();
        }
        (ended, gaveWay, toneFailed, toneOnset) = (false, false, false, null);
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

    private void EndClosing()
    {
        if (use is null) return;
        if (Time.Now < silenceEnd) return; // the silence after a tone belongs to it
        if (closing?.Exception is { } failure) Log.Error("The Pod could not be muted.", failure);
        Forget();
        playbackEndedNotifier?.Invoke();
    }

    private void Forget()
    {
        if (tone is not null) toneOnset = gate!.Onset;
        (use, tone, opening, closing, ended) = (null, null, null, null, false);
        (toneEnd, silenceEnd) = (double.NaN, double.NaN);
    }
}
