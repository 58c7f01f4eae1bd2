namespace Halvard.Tovra;

/// <summary>How many stars a score is worth.</summary>
public static class Stars
{
    public const int Most = 5;

    /// <summary>Whoever comes to the end has earned so many, unless a study has set it otherwise for games from the map.</summary>
    public const int Least = 3;

    /// <param name="thresholds">Scores from the lowest to the highest. Only the highest count, as many as there are stars to be won.</param>
    public static int For(int score, ReadOnlySpan<int> thresholds, int least = Least)
    {
        var stars = least;
        foreach (var threshold in thresholds[^Math.Min(thresholds.Length, Most - least)..])
            if (score > threshold) stars++;
        return stars;
    }

    /// <summary>What a score is worth on the map.</summary>
    public static int OnMap(int score, GameTitle game) => For(score, game.StarThresholds, GlobalConfig.MinimumStars);
}
