using Quarl.Host;
using Quarl.Mathematics;
using Quarl.Utility;

namespace Quarl.Audio;

/// <summary>A tone that the Pod's own oscillator makes, with the silence before and after it.</summary>
internal sealed class PodTone(PodGate gate, Action giveWay, OscillatorPresentation presentation) : PodUse(gate, giveWay)
{
    /// <summary>When the tone begins, ends, and when the silence after it ends, on the frame clock. Not a number while it isn't played.</summary>
    private double begin, end = double.NaN, silenceEnd = double.NaN;

    private Moment? onset;

    /// <summary>Whether it sounds, or is about to.</summary>
    public bool IsPlaying => !double.IsNaN(silenceEnd);

    public bool Failed { get; private set; }

    /// <summary>When it was heard to begin.</summary>
    public Moment Onset => onset ?? Gate.Onset;

    /// <summary>Done when it can be heard. There is none before its time has come.</summary>
    public Task? Opening { get; private set; }

    public void Play()
    {
        if (IsPlaying) return;
        begin = Time.Now + Conversion.MSToSeconds(presentation.LeadMS);
        (end, silenceEnd) = (double.PositiveInfinity, double.PositiveInfinity);
        LetOut();
    }

    public override void End()
    {
        (end, silenceEnd) = (double.NaN, double.NaN);
        base.End();
    }

    public override bool Advance()
    {
        if (IsPlaying)
        {
            LetOut();
            if (Time.Now >= end) base.End();
            if (Time.Now >= silenceEnd) silenceEnd = double.NaN;
        }
        return base.Advance() && !IsPlaying; // the silence after a tone belongs to it
    }

    public override void Leave()
    {
        base.Leave();
        onset = Gate.Onset;
    }

    private void LetOut()
    {
        if (Opening is null && Time.Now >= begin) Opening = LetOutAsync();
    }

    private async Task LetOutAsync()
    {
        try
        {
            if (presentation.IsSilent) Log.Error("Submitted fully null oscillator stimulus");
            else await Gate.LetOutAsync(this, presentation.TargetChannel);
        }
        catch (Exception failure)
        {
            Log.Error("The oscillator could not be played.", failure);
            Failed = true;
        }
        if (!IsPlaying) return;
        end = Failed ? Time.Now : Time.Now + Conversion.MSToSeconds(presentation.DurationMS);
        silenceEnd = end + Conversion.MSToSeconds(presentation.TrailMS);
    }
}
