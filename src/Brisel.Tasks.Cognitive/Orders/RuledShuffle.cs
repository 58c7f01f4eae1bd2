using Quarl.Host;

namespace Brisel.Tasks.Cognitive;

/// <summary>
/// Shuffles an order that keeps to a rule so that it still does. Swaps that break nothing lead to all orders that fit, each as often as
/// the others. To shuffle anew until an order fits does that too, but hundreds of trials would never fit.
/// </summary>
public static class RuledShuffle
{
    /// <summary>Far more than it takes until nothing is left of the first order.</summary>
    private const int SwapsForEachElement = 50;

    /// <param name="fits">Whether the rule holds around a place of the order.</param>
    public static void Shuffle<T>(T[] order, Func<int, bool> fits)
    {
        for (var swaps = SwapsForEachElement * order.Length; swaps > 0; swaps--)
        {
            var (one, other) = (Chance.Shared.Next(order.Length), Chance.Shared.Next(order.Length));
            (order[one], order[other]) = (order[other], order[one]);
            if (!fits(one) || !fits(other)) (order[one], order[other]) = (order[other], order[one]);
        }
    }

    /// <summary>Keeps trials from being alike too often in a row.</summary>
    /// <param name="longestRun">How often in a row they may be the same in any aspect.</param>
    /// <param name="aspects">What is compared, as a number.</param>
    public static void Shuffle<T>(T[] order, int longestRun, params Func<T, int>[] aspects)
    {
        Shuffle(order, Fits);

        bool Fits(int place)
        {
            for (var first = Math.Max(0, place - longestRun); first <= place && first + longestRun < order.Length; first++)
            {
                var run = order[first..(first + longestRun + 1)];
                if (Array.Exists(aspects, aspect => Array.TrueForAll(run, trial => aspect(trial) == aspect(run[0])))) return false;
            }
            return true;
        }
    }
}
