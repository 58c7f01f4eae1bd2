/*
 * Passes each draw to the wrapped generator while holding a lock on it, so threads take turns and
 * its state stays whole. The seed given to the base class doesn't affect these draws. With a
 * seeded generator the sequence repeats, but which thread gets which number depends on their
 * timing.
 */
namespace Quarl.Host;

/// <summary>Lets several threads draw from one generator that isn't made for it.</summary>
public sealed class SharedRandom(Random random) : Random(0)
{
    public override int Next() { lock (random) return random.Next(); }

    public override int Next(int maxValue) { lock (random) return random.Next(maxValue); }

    public override int Next(int minValue, int maxValue) { lock (random) return random.Next(minValue, maxValue); }

    public override long NextInt64() { lock (random) return random.NextInt64(); }

    public override long NextInt64(long maxValue) { lock (random) return random.NextInt64(maxValue); }

    public override long NextInt64(long minValue, long maxValue) { lock (random) return random.NextInt64(minValue, maxValue); }

    public override float NextSingle() { lock (random) return random.NextSingle(); }

    public override double NextDouble() { lock (random) return random.NextDouble(); }

    public override void NextBytes(byte[] buffer) { lock (random) random.NextBytes(buffer); }

    /// <summary>
    /// One lock covers the whole buffer, so no other thread's draw falls between its bytes.
    /// </summary>
    public override void NextBytes(Span<byte> buffer) { lock (random) random.NextBytes(buffer); }
}
