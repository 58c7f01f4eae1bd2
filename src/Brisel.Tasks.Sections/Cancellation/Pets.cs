using Quarl.DataStructures.Generic;

namespace Brisel.Tasks.Sections;

/// <summary>Which pets are to be found.</summary>
internal enum Pets { Dogs, Cats, DogsAndCats }

internal static class PetNumbers
{
    /// <summary>The pets to find, by their numbers among the <see cref="Cognitive.LookAlikes"/>.</summary>
    public static int[] ToFind(this Pets pets) => pets switch
    {
        Pets.Dogs => [0],
        Pets.Cats => [1],
        _ => [0, 1],
    };

    /// <summary>The pets that only look like them.</summary>
    public static int[] Others(this Pets pets) => pets switch
    {
        Pets.Dogs => [2, 3, 4],
        Pets.Cats => [5, 6, 7],
        _ => [2, 3, 4, 5, 6, 7],
    };

    /// <summary>Puts pets into a row. None comes back there before all others of its kind have come.</summary>
    public static int[] Fill(this Pets pets, bool[] pattern)
    {
        var toFind = new DepletableBag<int>(pets.ToFind(), autoRefill: true);
        var others = new DepletableBag<int>(pets.Others(), autoRefill: true);
        return Array.ConvertAll(pattern, isTarget => (isTarget ? toFind : others).PopNext());
    }
}
