namespace Halvard.Tovra;

/// <summary>How many stars a score is worth.</summary>
public static class Stars
{
    public const int Most = 5;

    /// <summary>Whoever comes to the end has earned so many.</summary>
    public const int Least = 3;

    /// <param name="thresholds">Scores from the lowest to the highest. Only the highest count, as many as there are stars to be won.</param>
    public static int For(int score, ReadOnlySpan<int> thresholds)
    {
        var stars = Least;
        foreach (var threshold in thresholds[^Math.Min(thresholds.Length, Most - Least)..])
            if (score > threshold) stars++;
        return stars;
    }
}
