using Quarl.Host;

namespace Brisel.Tasks.Psychoacoustic.Tests;

/// <summary>Somebody who sits in front of a yes-no task with headphones on, hears what is played, and says so.</summary>
/// <param name="thresholds">The softest tones that they hear, in dB, by their frequency.</param>
public sealed class HearingParticipant(HeadlessHost host, IReadOnlyDictionary<int, double> thresholds)
{
    private double answered;

    /// <summary>What was heard in a trial, and what was said to it. Without a sound the levels are -∞.</summary>
    public readonly record struct Memory(int Frequency, double Left, double Right, bool SaidYes, double Seconds);

    public List<Memory> Diary { get; } = [];

    /// <summary>
    /// What the headphones make of an RMS of 0.03125, in dB at each ear. Those that nobody has calibrated are taken to reach 110 dB HL.
    /// </summary>
    public (double Left, double Right) Headphones { get; init; } = (110, 110);

    /// <summary>How long an answer takes.</summary>
    public Func<double> Think { get; set; } = () => 0.6;

    /// <summary>Whether there is something to answer.</summary>
    public bool IsAsked => host.Scenes.GetAll<Button>().Any(button => button is { Running: true, Usable: true, Text: "Yes" });

    /// <summary>Answers whenever they are asked. What takes longer than an hour has stopped.</summary>
    public void Play(Func<bool> until) => host.RunUntil(
        () =>
        {
            if (until()) return true;
            if (IsAsked) Answer();
            return false;
        },
        limit: 3600);

    private void Answer()
    {
        var sound = Trim(host.PlayedWithin(host.Engine.Clock.Real - answered));
        var (frequency, left, right) = (
            FrequencyOf(sound), Headphones.Left + GainOf(sound, 0), Headphones.Right + GainOf(sound, 1));
        var hears = Math.Max(left, right) >= thresholds.GetValueOrDefault(frequency, double.PositiveInfinity);
        var seconds = Think();
        host.PressAfter(seconds, hears ? "Yes" : "No");
        answered = host.Engine.Clock.Real;
        Diary.Add(new(frequency, left, right, hears, seconds));
    }

    /// <summary>A stereo sound without the silence around it.</summary>
    private static ReadOnlySpan<float> Trim(ReadOnlySpan<float> stereo)
    {
        var first = stereo.IndexOfAnyExcept(0) & ~1;
        var end = (stereo.LastIndexOfAnyExcept(0) | 1) + 1;
        return first < 0 ? [] : stereo[first..end];
    }

    /// <summary>How far, in dB, the RMS of the tone at an ear lies above 0.03125. Pauses make it no softer.</summary>
    private static double GainOf(ReadOnlySpan<float> stereo, int ear)
    {
        var peak = 0f;
        for (var i = ear; i < stereo.Length; i += 2) peak = Math.Max(peak, Math.Abs(stereo[i]));
        return 20 * Math.Log10(peak / Math.Sqrt(2) / 0.03125);
    }

    /// <summary>Counts the waves of a tenth of a second, and so knows the frequency to the nearest 10 Hz.</summary>
    private static int FrequencyOf(ReadOnlySpan<float> stereo)
    {
        // A few frames more, so that the last wave is a whole one.
        const int frames = 4410 + 4;
        var waves = 0;
        for (var i = 2; i < Math.Min(stereo.Length, 2 * frames); i += 2)
            if (stereo[i - 2] <= 0 && stereo[i] > 0) waves++;
        return 10 * waves;
    }
}
