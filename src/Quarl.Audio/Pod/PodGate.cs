using Quarl.Host;
using Quarl.Utility;

namespace Quarl.Audio;

/// <summary>
/// Lets all players share the Pod. Its attenuator changes only in silence: a faint sound is sent to the box up to 1000 times as
/// loud as it shall be, and would be heard so if the attenuator opened for the next one.
/// </summary>
internal sealed class PodGate(IPodDevice pod)
{
    private readonly SemaphoreSlim turn = new(1, 1);
    private readonly List<PodUse> uses = [];

    /// <summary>dB; none while the oscillator plays, or nothing.</summary>
    private double? attenuation;

    /// <summary>Nobody knows what a box does that has just been connected.</summary>
    private bool muted;

    /// <summary>When the oscillator was last heard to begin.</summary>
    public Moment Onset => pod.Onset;

    /// <summary>Opens the box for a sound of the computer.</summary>
    /// <param name="wanted">What the box shall attenuate, in dB.</param>
    /// <returns>What it attenuates: no more than that, and less where it can't be changed without ending another sound.</returns>
    public async Task<double> OpenAsync(PodUse use, double wanted, PresentationConstraints? left, PresentationConstraints? right)
    {
        await turn.WaitAsync();
        try
        {
            if (uses.Count == 0 || !(attenuation <= wanted))
            {
                await SilenceAsync();
                await pod.PrepareAudioAsync(wanted, left, right);
                muted = false;
                await pod.SetMuteStateAsync(AudioChannel.Both, false);
                attenuation = wanted;
            }
            uses.Add(use);
            return attenuation!.Value;
        }
        finally
        {
            turn.Release();
        }
    }

    /// <summary>Sets the oscillator up. It sounds when it is let out.</summary>
    public async Task PrepareAsync(PodUse use, OscillatorPresentation presentation)
    {
        await turn.WaitAsync();
        try
        {
            await SilenceAsync();
            await pod.PrepareOscillatorAsync(presentation);
            uses.Add(use);
        }
        finally
        {
            turn.Release();
        }
    }

    /// <summary>Lets the oscillator out, unless another sound has taken its place.</summary>
    public async Task LetOutAsync(PodUse use, AudioChannel channel)
    {
        await turn.WaitAsync();
        try
        {
            if (!uses.Contains(use)) return;
            muted = false;
            await pod.SetMuteStateAsync(channel, false);
        }
        finally
        {
            turn.Release();
        }
    }

    /// <summary>Mutes the box, unless somebody else still plays.</summary>
    public async Task CloseAsync(PodUse use)
    {
        await turn.WaitAsync();
        try
        {
            if (!uses.Remove(use) || uses.Count > 0) return;
            // The end of the sound is still on its way.
            if (attenuation is not null) await Task.Delay(pod.Latency, Time.Provider);
            await MuteAsync();
        }
        finally
        {
            turn.Release();
        }
    }

    /// <summary>Ends whatever sounds, also what is still on its way.</summary>
    private async Task SilenceAsync()
    {
        foreach (var use in uses) use.GiveWay();
        uses.Clear();
        var onItsWay = !muted;
        await MuteAsync();
        if (onItsWay) await Task.Delay(pod.Latency, Time.Provider);
    }

    private async Task MuteAsync()
    {
        attenuation = null;
        await pod.SetMuteStateAsync(AudioChannel.Both, true);
        muted = true;
    }
}
