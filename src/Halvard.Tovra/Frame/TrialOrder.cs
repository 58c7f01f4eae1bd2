using Quarl.Host;

namespace Halvard.Tovra;

/// <summary>
/// Orders of trials that keep to a game's rules. Not every seed leads to one, so others are tried. What one seed allows is always
/// found, and what none does is refused before a battery begins.
/// </summary>
internal static class TrialOrder
{
    /// <summary>Enough for settings under which few seeds lead anywhere.</summary>
    public static readonly int[] AnySeed = [.. Enumerable.Range(0, 1000)];

    /// <param name="search">Null where a seed leads nowhere.</param>
    public static bool Exists<T>(Func<SeededNumbers, T[]?> search, int[] seeds) => Array.Exists(seeds, seed => search(new(seed)) is not null);

    /// <summary>Looks for an order beside the frames, since that may take a while.</summary>
    public static Task<T[]> Find<T>(Func<SeededNumbers, T[]?> search, int[] seeds)
    {
        var first = Chance.Shared.Next(seeds.Length);
        return Work.Run(() =>
            seeds[first..].Concat(seeds[..first]).Select(seed => search(new(seed))).FirstOrDefault(order => order is not null)
            ?? throw new InvalidOperationException("No order of trials keeps to the rules with these settings."));
    }
}
