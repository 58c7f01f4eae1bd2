namespace Quarl.Host;

/// <summary>The shared random generator. Safe on every thread; a test seeds it and gets the same run again.</summary>
public static class Chance
{
    public static Random Shared => Ambience.Current.Random;

    /// <summary>Makes every later draw of the running host repeatable.</summary>
    public static void Seed(int seed) => Ambience.Current.Random = new SeededRandom(seed);

    /// <summary>A seeded generator that several threads may draw from.</summary>
    private sealed class SeededRandom(int seed) : Random(0)
    {
        private readonly Random random = new(seed);
        private readonly Lock gate = new();

        public override int Next() { lock (gate) return random.Next(); }

        public override int Next(int maxValue) { lock (gate) return random.Next(maxValue); }

        public override int Next(int minValue, int maxValue) { lock (gate) return random.Next(minValue, maxValue); }

        public override long NextInt64() { lock (gate) return random.NextInt64(); }

        public override long NextInt64(long maxValue) { lock (gate) return random.NextInt64(maxValue); }

        public override long NextInt64(long minValue, long maxValue) { lock (gate) return random.NextInt64(minValue, maxValue); }

        public override float NextSingle() { lock (gate) return random.NextSingle(); }

        public override double NextDouble() { lock (gate) return random.NextDouble(); }

        public override void NextBytes(byte[] buffer) { lock (gate) random.NextBytes(buffer); }

        public override void NextBytes(Span<byte> buffer) { lock (gate) random.NextBytes(buffer); }
    }
}
