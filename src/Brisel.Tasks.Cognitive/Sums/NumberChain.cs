using Quarl.Host;

namespace Brisel.Tasks.Cognitive;

/// <summary>
/// The numbers of a serial addition: each is added to the one before it. No number and no sum comes twice in a row, so that nobody can
/// repeat an answer.
/// </summary>
public sealed class NumberChain(int minSum, int maxSum)
{
    /// <summary>-1 before the second number.</summary>
    public int Previous { get; private set; } = -1;

    /// <summary>-1 before the first number.</summary>
    public int Current { get; private set; } = -1;

    public int Sum => Previous + Current;

    public bool IsFirst => Previous < 0;

    /// <summary>Draws the next number. The first is as large as if -1 had come before it, so that any second one fits.</summary>
    public void Next()
    {
        var lastSum = Sum;
        Previous = Current;
        do Current = Chance.Shared.Next(1, maxSum - 1);
        while (Current == Previous || Sum == lastSum || Sum < minSum || Sum > maxSum);
    }
}
