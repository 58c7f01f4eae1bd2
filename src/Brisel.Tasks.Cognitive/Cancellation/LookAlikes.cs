using Quarl.Host;

namespace Brisel.Tasks.Cognitive;

/// <summary>
/// The animals in the rows of cancellation tasks, by their numbers in the logs. 0 and 1 are the ones to find. 2 to 4 look like the
/// first of them but for one detail, 5 to 7 like the second.
/// </summary>
public static class LookAlikes
{
    public static IReadOnlyList<VectorPicture> DogsAndCats { get; } = Load(
        "DogToFind", "CatToFind",
        "DogWithOtherEars", "DogWithOtherTail", "DogWithOtherSpots",
        "CatWithOtherEars", "CatWithOtherTail", "CatWithOtherStripes");

    public static IReadOnlyList<VectorPicture> DogsAndMonkeys { get; } = Load(
        "DogToFind", "MonkeyToFind",
        "DogWithOtherEars", "DogWithOtherTail", "DogWithOtherSpots",
        "MonkeyWithOtherEars", "MonkeyWithOtherTail", "MonkeyWithOtherHair");

    private static VectorPicture[] Load(params string[] names) =>
        Array.ConvertAll(names, name => VectorPicture.Load(typeof(LookAlikes).Assembly, name));
}
