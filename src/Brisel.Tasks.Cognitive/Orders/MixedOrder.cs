using Quarl.Host;

namespace Brisel.Tasks.Cognitive;

/// <summary>Puts trials into an order that nobody can foresee, and that never lulls anybody into a rhythm.</summary>
public static class MixedOrder
{
    /// <summary>Far more than it takes until nothing is left of the first order.</summary>
    private const int SwapsForEachTrial = 50;

    /// <param name="trials">They come in an order that fits, though anybody would see through it.</param>
    /// <param name="longestRun">How often in a row any of the aspects may be the same.</param>
    /// <param name="aspects">What is compared, as a number.</param>
    public static void Mix<T>(T[] trials, int longestRun, params Func<T, int>[] aspects)
    {
        // Swaps that keep the order fitting lead to all fitting orders, each as often as the others. To shuffle until an order
        // fits does that too, but hundreds of trials would never fit.
        for (var swaps = SwapsForEachTrial * trials.Length; swaps > 0; swaps--)
        {
            var (one, other) = (Chance.Shared.Next(trials.Length), Chance.Shared.Next(trials.Length));
            (trials[one], trials[other]) = (trials[other], trials[one]);
            if (!Fits(one) || !Fits(other)) (trials[one], trials[other]) = (trials[other], trials[one]);
        }

        bool Fits(int place)
        {
            for (var first = Math.Max(0, place - longestRun); first <= place && first + longestRun < trials.Length; first++)
            {
                var run = trials[first..(first + longestRun + 1)];
                if (Array.Exists(aspects, aspect => Array.TrueForAll(run, trial => aspect(trial) == aspect(run[0])))) return false;
            }
            return true;
        }
    }
}
