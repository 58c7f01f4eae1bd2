namespace Halvard.Tovra.Tests;

/// <summary>Numbers of trials for which orders are sought.</summary>
internal static class TrialCounts
{
    private const int Most = 400;

    /// <summary>Small ones, where rules are hard to keep, a sample of the others, and the most that can be set. All of them take minutes: EVERY_COUNT=1 tries them.</summary>
    public static IEnumerable<int> Tried { get; } = Enumerable.Range(1, Most)
        .Where(count => count <= 24 || count % 41 == 0 || count == Most || Environment.GetEnvironmentVariable("EVERY_COUNT") == "1");
}
