namespace Quarl.Host;

/// <summary>The shared random generator. Safe on every thread; a test seeds it and gets the same run again.</summary>
public static class Chance
{
    public static Random Shared => Ambience.Current.Random;

    /// <summary>Makes every later draw of the running host repeatable.</summary>
    public static void Seed(int seed) => Ambience.Current.Random = new SharedRandom(new Random(seed));
}
