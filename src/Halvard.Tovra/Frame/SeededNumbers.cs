namespace Halvard.Tovra;

/// <summary>Numbers that a seed decides: with the same one, an order of trials comes out the same.</summary>
internal sealed class SeededNumbers(int seed)
{
    private readonly Random random = new(seed);

    /// <summary>A whole number below an end. It is rounded, so the first and the last come half as often as the others.</summary>
    public int Draw(int from, int end) => (int)MathF.Round(from + (end - from - 1) * (float)random.NextDouble());

    public T[] Shuffle<T>(IEnumerable<T> values)
    {
        T[] shuffled = [.. values];
        for (var i = 0; i < shuffled.Length; i++)
        {
            var other = Draw(i, shuffled.Length);
            (shuffled[i], shuffled[other]) = (shuffled[other], shuffled[i]);
        }
        return shuffled;
    }
}
