using Quarl.Data;
using Quarl.Host;
using Quarl.Mathematics;

namespace Quarl.Audio;

/// <summary>
/// A player that makes use of the Pod when one is connected: it sets the box up for each sound, opens it while something
/// plays, and mutes it afterwards. It can play the Pod's own oscillator, too.
/// </summary>
public class PodAwareClipPlayer : QuarlClipPlayer
{
    /// <summary>
    /// What the Pod attenuates, in dB, below an RMS. The stream becomes louder by as much, as far as its peaks have room, and
    /// loses fewer of its digits on the way.
    /// </summary>
    private static readonly (double RMS, double Attenuation)[] Ranges = [(0.00003125, 60), (0.0003125, 40), (0.003125, 20)];

    /// <summary>The box that plays what was prepared last.</summary>
    private IPodDevice? pod;

    private volatile OscillatorState oscillatorState = OscillatorState.Stopped;
    private double endStimulusTime;

    /// <summary>Whether what has ended came from the computer, and may still be on its way through the box.</summary>
    private volatile bool streamEnded;

    private Task? mutingTask;
    private long mutingTaskStartTimestamp;

    private enum OscillatorState { Playing, Muting, Stopped }

    public override bool IsPlaying => base.IsPlaying || IsOscillatorPlaying;

    /// <summary>Whether the oscillator sounds, or the Pod is still being muted after any sound.</summary>
    public bool IsOscillatorPlaying => oscillatorState != OscillatorState.Stopped;

    public override void PlayStream(IQuarlStream? stream, bool disposeWhenComplete = false)
    {
        if (stream is null || !PodManager.Initialized)
        {
            pod = null;
            base.PlayStream(stream, disposeWhenComplete);
            return;
        }

        Log.Warning("Should be using async version with Pod");
        PlayStreamAsync(stream, disposeWhenComplete).ContinueWith(
            played => Log.Error("The stream could not be played.", played.Exception), TaskContinuationOptions.OnlyOnFaulted);
    }

    public async Task PlayStreamAsync(IQuarlStream stream, bool disposeWhenComplete = false)
    {
        await PrepareStreamAsync(stream, disposeWhenComplete);
        Play();
    }

    /// <summary>
    /// Makes everything ready for <see cref="QuarlClipPlayer.Play"/>. A stream that can't have its level is refused here.
    /// </summary>
    public async Task PrepareStreamAsync(IQuarlStream stream, bool disposeWhenComplete = false)
    {
        var rms = stream.GetChannelRMS().Max();
        pod = PodManager.Pod;
        if (pod is not null && !double.IsNaN(rms))
        {
            var constraints = stream.GetPresentationConstraints();
            if (constraints.Any(constraint => constraint?.IsCompromise == true))
            {
                Log.Warning("Presentation features are the result of a compromise of incompatible types.");
            }
            var peak = stream.ChannelSamples == IQuarlStream.Endless ? 0 : stream.FindPeak();
            var attenuation = Array.Find(
                Ranges, range => rms < range.RMS && peak * Decibels.ToFactor(range.Attenuation) <= 1).Attenuation;
            if (attenuation > 0) stream = stream.Scale(Decibels.ToFactor(attenuation));

            await FinishMutingAsync();
            await pod.PrepareAudioAsync(attenuation, constraints[0], constraints[^1]);
            await pod.SetMuteStateAsync(AudioChannel.Both, false);
        }

        SetStream(stream, disposeWhenComplete);
    }

    /// <summary>Plays the Pod's oscillator. The task is done when it can be heard.</summary>
    public async Task PlayOscillatorStimulusAsync(OscillatorPresentation oscillatorPresentation)
    {
        pod = PodManager.Pod;
        if (pod is null)
        {
            Log.Error("Unable to play a pod stimulus - the pod is not initialized");
            return;
        }

        if (oscillatorPresentation is { LeftStimulus: null, RightStimulus: null })
        {
            Log.Error("Submitted fully null oscillator stimulus");
            return;
        }

        await FinishMutingAsync();
        await pod.SetMuteStateAsync(AudioChannel.Both, true);
        await pod.PrepareOscillatorAsync(oscillatorPresentation);
        await pod.SetMuteStateAsync(oscillatorPresentation.TargetChannel, false);
        endStimulusTime = Time.Now + Conversion.MSToSeconds(oscillatorPresentation.DurationMS);
        oscillatorState = OscillatorState.Playing;
    }

    /// <summary>Stops whatever plays. The subscribers hear of the oscillator's end once the Pod is muted.</summary>
    public override void Stop(bool invoke = false)
    {
        if (base.IsPlaying) base.Stop(invoke);
        else if (oscillatorState == OscillatorState.Playing) PlaybackEnded();
    }

    protected override void PlaybackEnded()
    {
        base.PlaybackEnded();
        if (pod is null) return;
        streamEnded = oscillatorState != OscillatorState.Playing;
        oscillatorState = OscillatorState.Muting; // by the next frame: this may be the sound thread
    }

    protected override void OnFrame()
    {
        base.OnFrame();
        if (oscillatorState == OscillatorState.Playing && Time.Now >= endStimulusTime) PlaybackEnded();
        if (oscillatorState != OscillatorState.Muting) return;

        mutingTask ??= MuteAsync();
        if (mutingTask.IsCompleted)
        {
            EndMuting();
        }
        else if (Time.EpochMilliseconds - mutingTaskStartTimestamp > 1000)
        {
            Log.Error("Still waiting for muting task.");
            mutingTaskStartTimestamp = Time.EpochMilliseconds;
        }
    }

    /// <summary>No frame comes any more that would end the oscillator's tone or mute the Pod.</summary>
    protected override void OnDisabled()
    {
        base.OnDisabled();
        if (pod is null) return;
        Stop();
        if (oscillatorState == OscillatorState.Muting) mutingTask ??= MuteAsync();
    }

    private async Task MuteAsync()
    {
        mutingTaskStartTimestamp = Time.EpochMilliseconds;
        if (streamEnded) await Task.Delay(TimeSpan.FromMilliseconds(BaseSettingsMenu.GetSettingInt("PodEstimatedLatency")), Time.Provider);
        await pod!.SetMuteStateAsync(AudioChannel.Both, true);
    }

    /// <summary>A mute that is still to come would silence the next sound.</summary>
    private async Task FinishMutingAsync()
    {
        if (oscillatorState != OscillatorState.Muting) return;
        await (mutingTask ??= MuteAsync());
        EndMuting();
    }

    private void EndMuting()
    {
        if (oscillatorState != OscillatorState.Muting) return;
        if (mutingTask?.Exception is { } failure) Log.Error("The Pod could not be muted.", failure);
        mutingTask = null;
        oscillatorState = OscillatorState.Stopped;
        playbackEndedNotifier?.Invoke();
    }
}
