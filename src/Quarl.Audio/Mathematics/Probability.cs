using Quarl.Host;

namespace Quarl.Mathematics;

/// <summary>Random indices that are not all alike.</summary>
public static class Probability
{
    /// <summary>An index, as likely as its weight is large; any index when nothing has weight, and -1 when there is none.</summary>
    public static int GetRandomIndexBasedOnWeights(float[]? weights, bool verbose = false)
    {
        if (weights is not { Length: > 0 })
        {
            if (verbose) Log.Error(weights is null ? "Array is null and this function returned -1." : "Array is <= 0 and this function returned -1.");
            return -1;
        }

        var sum = weights.Sum();
        if (sum <= 0) return Chance.Shared.Next(weights.Length);
        var drawn = Chance.Shared.NextDouble() * sum;
        var index = 0;
        for (var reached = (double)weights[0]; drawn >= reached && index < weights.Length - 1; reached += weights[index]) index++;
        return index;
    }

    /// <summary>An index below a length, the previous one half as likely; the last one takes what that leaves over.</summary>
    public static int GetIndexWIthPreviousLowerProbability(float arrayLength, int previousIndex)
    {
        if (arrayLength <= 0) return -1;
        var drawn = Chance.Shared.NextDouble() * arrayLength;
        for (var i = 0; i < arrayLength; i++)
        {
            drawn -= i == previousIndex ? 0.5 : 1;
            if (drawn < 0) return i;
        }

        return (int)arrayLength - 1;
    }
}
