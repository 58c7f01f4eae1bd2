using Quarl.Host;

namespace Brisel.Tasks.Psychoacoustic.Tests;

/// <summary>Somebody who sits in front of a yes-no task with headphones on, hears what is played, and says so.</summary>
/// <param name="thresholds">The softest tones that they hear, in dB HL, by their frequency.</param>
public sealed class HearingParticipant(HeadlessHost host, IReadOnlyDictionary<int, double> thresholds)
{
    private double answered;

    /// <summary>What was heard in a trial, and what was said to it. Without a sound the levels are -∞.</summary>
    public readonly record struct Memory(int Frequency, double Left, double Right, bool SaidYes, double Seconds);

    public List<Memory> Diary { get; } = [];

    /// <summary>How long an answer takes.</summary>
    public Func<double> Think { get; init; } = () => 0.6;

    /// <summary>Answers whenever there is something to answer.</summary>
    public void Play(Func<bool> until)
    {
        while (!until())
        {
            if (IsAsked) Answer();
            else host.StepFrame();
        }
    }

    public bool IsAsked => host.Scenes.GetAll<Button>().Any(button => button is { Running: true, Usable: true, Text: "Yes" });

    private void Answer()
    {
        var sound = host.PlayedWithin(host.Engine.Clock.Real - answered);
        var (left, right) = (LevelAt(sound, 0), LevelAt(sound, 1));
        var frequency = FrequencyOf(sound);
        var hears = Math.Max(left, right) >= thresholds.GetValueOrDefault(frequency, double.PositiveInfinity);
        var seconds = Think();
        host.PressAfter(seconds, hears ? "Yes" : "No");
        answered = host.Engine.Clock.Real;
        Diary.Add(new(frequency, left, right, hears, seconds));
    }

    /// <summary>The level in dB HL at headphones that nobody has calibrated: an RMS of 0.03125 counts as 110.</summary>
    private static double LevelAt(float[] stereo, int ear)
    {
        var sound = Trim(stereo, ear);
        return 110 + 10 * Math.Log10(sound.Select(sample => (double)sample * sample).DefaultIfEmpty().Average()) - 20 * Math.Log10(0.03125);
    }

    /// <summary>Counts the waves of the first tenth of a second, to the nearest 10 Hz.</summary>
    private static int FrequencyOf(float[] stereo)
    {
        var sound = Trim(stereo, 0);
        if (sound.Length == 0) return 0;
        var waves = Enumerable.Range(1, 4410).Count(i => sound[i - 1] <= 0 && sound[i] > 0);
        return 10 * waves;
    }

    /// <summary>One ear's samples from the first to the last that isn't silent.</summary>
    private static float[] Trim(float[] stereo, int ear)
    {
        var samples = stereo.Where((_, index) => index % 2 == ear).ToArray();
        var first = Array.FindIndex(samples, sample => sample != 0);
        return first < 0 ? [] : samples[first..(Array.FindLastIndex(samples, sample => sample != 0) + 1)];
    }
}
