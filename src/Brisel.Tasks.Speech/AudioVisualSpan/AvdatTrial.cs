using Quarl.Utility;

namespace Brisel.Tasks.Speech;

/// <summary>One sequence, and what came back of it. All times are in milliseconds since 1970.</summary>
/// <param name="number">From 1.</param>
/// <param name="expected">What is to be typed.</param>
/// <param name="distractor">What was to be heard or seen beside it; empty without anything.</param>
internal sealed class AvdatTrial(int number, AvdatTrialKind kind, string expected, string distractor)
{
    private readonly List<(Moment Time, string Key)> keyPresses = [];

    public int Number => number;

    public AvdatTrialKind Kind => kind;

    public string Expected => expected;

    public string Distractor => distractor;

    public IReadOnlyList<(Moment Time, string Key)> KeyPresses => keyPresses;

    public string Input { get; private set; } = "";

    public Moment LastItemTime { get; set; }

    public Moment InputPresentTime { get; set; }

    /// <summary>The first key, or the end of the time without any.</summary>
    public Moment InputStartTime => keyPresses[0].Time;

    public Moment InputEndTime => keyPresses[^1].Time;

    /// <summary>Whether the answer has been submitted, or the time for it was over.</summary>
    public bool HasEnded { get; private set; }

    public bool TimedOut => HasEnded && keyPresses[^1].Key == "Timeout";

    public bool IsCorrect => Input == expected;

    public void Type(char character)
    {
        Note($"{character}");
        Input += character;
    }

    public void Delete()
    {
        Note("Delete");
        Input = Input[..^1];
    }

    public void End(bool timedOut)
    {
        Note(timedOut ? "Timeout" : "Submit");
        HasEnded = true;
    }

    /// <summary>Whether a key was pressed before the one that ends the answer.</summary>
    public bool HasKeys => keyPresses.Count > 1;

    /// <summary>Whether there was any time from key to key.</summary>
    public bool HasProcessingTimes => keyPresses.Count > (TimedOut ? 2 : 1);

    /// <summary>The times from key to key. What was still to come when the time was over isn't one.</summary>
    public double[] GetProcessingTimes()
    {
        Moment[] times = [.. keyPresses.Select(press => press.Time).SkipLast(TimedOut ? 1 : 0)];
        return [.. times.Zip(times.Skip(1), (one, next) => next - one)];
    }

    public double GetMedianProcessingTime()
    {
        if (!HasProcessingTimes) return 0;
        double[] times = [.. GetProcessingTimes().Order()];
        return (times[(times.Length - 1) / 2] + times[times.Length / 2]) / 2;
    }

    private void Note(string key) => keyPresses.Add((Epoch.Time, key));
}
