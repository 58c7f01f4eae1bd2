using Brisel.Stimuli;
using Quarl.Audio;
using Quarl.Audio.Synthesis;

namespace Brisel.Tasks.Vision;

/// <summary>What announces the place of a patch, truly or not.</summary>
internal sealed class PeripheryCue
{
    private const double Level = 75;
    private const double WidestAzimuth = 70;

    /// <summary>In Hz. The pitch falls from the first place to the opposite one, and rises again.</summary>
    private static readonly double[] Tones = [1000, 1250, 1500, 2000, 2500];

    private readonly int slots;
    private readonly (double Frequency, double Azimuth)? tone;

    /// <param name="position">The place of the patch; -1 in the middle.</param>
    public PeripheryCue(PeripheryTask task, SlotRing ring, int position)
    {
        slots = ring.Slots.Count;
        Seconds = task.CueProperties.GetCueDuration();
        var visual = task.CueProperties.GetVisualCueType();
        Dot = visual switch
        {
            VisualCueType.Congruent when position >= 0 => ring.Slots[position],
            VisualCueType.Incongruent when position >= 0 => ring.Slots[Opposite(position)],
            VisualCueType.None or VisualCueType.Letters => null,
            _ => ring.Centre,
        };
        Letters = (visual, position) switch
        {
            (VisualCueType.Letters, -1) => "CT",
            (VisualCueType.Letters, 0) => "UR",
            (VisualCueType.Letters, 1) => "LL",
            _ => "",
        };
        tone = task.CueProperties.GetAuditoryCueType() switch
        {
            AuditoryCueType.None => null,
            AuditoryCueType.Congruent when position >= 0 => (ToneOf(position), AzimuthOf(position)),
            AuditoryCueType.Incongruent when position >= 0 => (ToneOf(Opposite(position)), -AzimuthOf(position)),
            _ => (Tones[2], 0),
        };

        double ToneOf(int slot) => Tones[Math.Abs(slot - slots / 2)];

        double AzimuthOf(int slot) => WidestAzimuth * Math.Cos(SlotRing.GetAngle(task, slot) * Math.PI / 180);
    }

    public double Seconds { get; }

    /// <summary>The place whose dot appears.</summary>
    public PeripheryCircle? Dot { get; }

    public string Letters { get; }

    /// <summary>A tone that swells and fades, as long as the cue. Made before the trial begins, so that it doesn't come late.</summary>
    public IQuarlStream? CreateTone() => tone is var (frequency, azimuth) && Seconds > 0
        ? FinishedSound.AtLevel(
            new SineWave(1, frequency).Window(Seconds, Windowing.Function.Hamming, int.MaxValue).Spatialize(azimuth), Level)
        : null;

    private int Opposite(int slot) => (slot + slots / 2) % slots;
}
