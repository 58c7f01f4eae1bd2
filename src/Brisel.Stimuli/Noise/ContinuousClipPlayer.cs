using Quarl.Audio;
using Quarl.Host;

namespace Brisel.Stimuli;

/// <summary>
/// Plays the threshold-equalizing noise behind the trials, without an end. The latest of these players is the one that the static
/// members mean; without one they do nothing.
/// </summary>
public sealed class ContinuousClipPlayer : Component
{
    private static readonly PerHost<Slot> Current = new(() => new());

    private readonly QuarlClipPlayer clipPlayer = new() { IsBackground = true };
    private IQuarlStream? noise;

    /// <summary>What the noise in the player was made for.</summary>
    private (double Level, AudioChannel Channel)? made;

    /// <summary>Whether the noise was stopped. The player still counts as playing while the Pod is being muted.</summary>
    private bool stopped;

    /// <summary>Begins, or goes on as before when nothing has changed.</summary>
    /// <param name="level">dB SPL.</param>
    public static void Play(double level, AudioChannel channel)
    {
        if (Current.Value.Player is not { } player) return;
        player.Prepare(level, channel);
        if (player.stopped || !player.clipPlayer.IsPlaying) player.clipPlayer.PlayStream(player.noise);
        player.stopped = false;
    }

    public static void Stop() => Current.Value.Player?.Pause();

    /// <summary>Stops, and lets go of the noise.</summary>
    public static void Clear()
    {
        if (Current.Value.Player is not { } player) return;
        player.clipPlayer.Clear();
        player.made = null;
    }

    protected override void OnCreated()
    {
        Node.Add(clipPlayer);
        Current.Value.Player = this;
    }

    protected override void OnDestroyed()
    {
        if (Current.Value.Player == this) Current.Value.Player = null;
    }

    private void Prepare(double level, AudioChannel channel)
    {
        if (made == (level, channel)) return;
        Normalization.GetAmplitudeFactors(
            level, level, out var left, out var right, Calibration.Source.Custom, OutputSettings.Cached.SafetyLimit);
        Pause();
        noise = new CrossFadingRefClip(
            Current.Value.Samples ??= LoadNoise(), channel == AudioChannel.Right ? 0 : left, channel == AudioChannel.Left ? 0 : right);
        made = (level, channel);
    }

    private void Pause()
    {
        clipPlayer.Stop();
        stopped = true;
    }

    /// <summary>The recording, with an RMS of 1.</summary>
    private static float[] LoadNoise()
    {
        if (ModuleLibrary.Get(ModuleType.TENoise).Find("TEN noise HDA-200.wav") is not { } path
            || !WaveEncoding.LoadFile(path, out _, out float[]? samples))
        {
            throw new StreamCompositionException("The threshold-equalizing noise is missing or can't be read.");
        }
        Normalization.NormalizeRMSMono(samples);
        return samples;
    }

    private sealed class Slot
    {
        public ContinuousClipPlayer? Player { get; set; }

        /// <summary>Read once: it is long.</summary>
        public float[]? Samples { get; set; }
    }
}
