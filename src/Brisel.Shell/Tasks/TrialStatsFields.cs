using Quarl.Mathematics;

namespace Brisel.Shell;

public static class TrialStatsFields
{
    /// <summary>Adds the five counts with which a task's summary describes one kind of its trials.</summary>
    /// <param name="name">What the fields' names begin with.</param>
    /// <param name="trials">Which trials are counted, for the sentence "Right answers in …".</param>
    public static void Add<T>(this LogRecord<T> record, string name, string trials, Func<T, TrialStats> stats)
    {
        record.Add($"{name}Hits", $"Right answers in {trials}.", source => stats(source).Hits);
        record.Add($"{name}Misses", $"Wrong answers in {trials}.", source => stats(source).Misses);
        record.Add($"{name}NoResponses", $"How often there was no answer in {trials}.", source => stats(source).NoResponses);
        record.Add(
            $"{name}HitAccuracy", $"Share of right answers in {trials}, from 0 to 1.", source => stats(source).HitAccuracy,
            source => stats(source).Trials > 0);
        record.Add(
            $"{name}HitAverageReactionTime", "ms", $"Average reaction time of right answers in {trials}; 0 without any.",
            source => stats(source).HitAverageReactionTime, source => stats(source).Hits > 0);
    }
}
