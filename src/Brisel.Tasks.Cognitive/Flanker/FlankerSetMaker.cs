using Quarl.Host;

namespace Brisel.Tasks.Cognitive;

/// <summary>Puts trials into an order that nobody can foresee, and that never lulls anybody into a rhythm.</summary>
public static class FlankerSetMaker
{
    private const int LongestRun = 3;

    /// <summary>Far more than it takes until nothing is left of the first order.</summary>
    private const int SwapsForEachTrial = 50;

    /// <summary>Whether the pictures on the sides face the same way as the one in the middle.</summary>
    public enum TrialType { Congruent, Incongruent }

    /// <param name="Direction">Where the picture in the middle faces, and so the right answer.</param>
    public readonly record struct Trial(TrialType Type, Direction Direction);

    /// <summary>Both types by themselves, so that they are understood, and then mixed.</summary>
    public static List<Trial> ConstructPracticeSet(int rounds = 1) =>
        [.. ConstructSet(true, false, rounds), .. ConstructSet(false, true, rounds), .. ConstructSet(true, true, rounds)];

    /// <param name="trialsForEachStimType">How often each type comes in each direction.</param>
    public static List<Trial> ConstructSet(bool usingCongruent, bool usingIncongruent, int trialsForEachStimType)
    {
        List<TrialType> types = [];
        if (usingCongruent) types.Add(TrialType.Congruent);
        if (usingIncongruent) types.Add(TrialType.Incongruent);
        Trial[] set =
        [
            .. from _ in Enumerable.Range(0, Math.Max(0, trialsForEachStimType))
               from direction in Enum.GetValues<Direction>()
               from type in types
               select new Trial(type, direction),
        ];

        // This order fits, but anybody would see through it. Swaps that keep it fitting lead to all fitting orders, each as
        // often as the others. To shuffle until an order fits does that too, but hundreds of trials would never fit.
        for (var swaps = SwapsForEachTrial * set.Length; swaps > 0; swaps--)
        {
            var (one, other) = (Chance.Shared.Next(set.Length), Chance.Shared.Next(set.Length));
            (set[one], set[other]) = (set[other], set[one]);
            if (!Fits(one) || !Fits(other)) (set[one], set[other]) = (set[other], set[one]);
        }
        return [.. set];

        bool Fits(int place)
        {
            for (var first = Math.Max(0, place - LongestRun); first <= place && first + LongestRun < set.Length; first++)
            {
                var run = set[first..(first + LongestRun + 1)];
                if (Array.TrueForAll(run, trial => trial.Direction == run[0].Direction)) return false;
                if (types.Count > 1 && Array.TrueForAll(run, trial => trial.Type == run[0].Type)) return false;
            }
            return true;
        }
    }
}
