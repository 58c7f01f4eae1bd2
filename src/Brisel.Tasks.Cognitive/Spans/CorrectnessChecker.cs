namespace Brisel.Tasks.Cognitive;

/// <param name="InPlace">How many places were tapped at their turn.</param>
/// <param name="OutOfPlace">How many others belonged to the sequence too.</param>
public readonly record struct Correctness(bool IsPerfect, int InPlace, int OutOfPlace)
{
    public static Correctness operator +(Correctness one, Correctness other) =>
        new(one.IsPerfect && other.IsPerfect, one.InPlace + other.InPlace, one.OutOfPlace + other.OutOfPlace);
}

/// <summary>Compares what was tapped with what was shown.</summary>
public static class CorrectnessChecker
{
    /// <param name="stopsAtStranger">
    /// Whether the count of places out of place ends with the first, from the end, that doesn't belong to the sequence. One of the two
    /// generations of the test has always counted so, and the other not.
    /// </param>
    public static Correctness Check(IReadOnlyList<int> target, IReadOnlyList<int> taps, bool stopsAtStranger)
    {
        List<int> missing = [.. target], others = [.. taps];
        for (var i = Math.Min(target.Count, taps.Count) - 1; i >= 0; i--)
        {
            if (target[i] != taps[i]) continue;
            missing.RemoveAt(i);
            others.RemoveAt(i);
        }
        var inPlace = target.Count - missing.Count;
        var outOfPlace = 0;
        foreach (var other in Enumerable.Reverse(others))
        {
            if (missing.Remove(other)) outOfPlace++;
            else if (stopsAtStranger) break;
        }
        return new(inPlace == target.Count && inPlace == taps.Count, inPlace, outOfPlace);
    }
}
