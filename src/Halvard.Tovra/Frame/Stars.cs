namespace Halvard.Tovra;

/// <summary>How many stars a score is worth.</summary>
public static class Stars
{
    public const int Most = 5;

    /// <summary>Whoever comes to the end has earned so many, unless a study has set it otherwise.</summary>
    public const int Least = 3;

    /// <summary>Only the highest thresholds count, as many as there are stars to be won.</summary>
    public static int For(int score, GameTitle game)
    {
        var (stars, thresholds) = (GlobalConfig.MinimumStars, game.StarThresholds);
        foreach (var threshold in thresholds[^Math.Min(thresholds.Length, Most - stars)..])
            if (score > threshold) stars++;
        return stars;
    }
}
