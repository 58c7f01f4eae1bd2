using Quarl.Host;

namespace Brisel.Tasks.Cognitive;

/// <summary>Puts trials into an order that nobody can foresee, and that never lulls anybody into a rhythm.</summary>
public static class FlankerSetMaker
{
    private const int LongestRun = 3;

    /// <summary>Whether the pictures on the sides face the same way as the one in the middle.</summary>
    public enum TrialType { Congruent, Incongruent }

    public enum Direction { Left, Right }

    /// <param name="Direction">Where the picture in the middle faces, and so the right answer.</param>
    public readonly record struct Trial(TrialType Type, Direction Direction);

    /// <summary>Both types by themselves, so that they are understood, and then mixed.</summary>
    public static List<Trial> ConstructPracticeSet() =>
        [.. ConstructSet(true, false, 1), .. ConstructSet(false, true, 1), .. ConstructSet(true, true, 1)];

    /// <param name="trialsForEachStimType">How often each type comes in each direction.</param>
    public static List<Trial> ConstructSet(bool usingCongruent, bool usingIncongruent, int trialsForEachStimType)
    {
        List<TrialType> types = [];
        if (usingCongruent) types.Add(TrialType.Congruent);
        if (usingIncongruent) types.Add(TrialType.Incongruent);
        Trial[] all =
        [
            .. from type in types
               from direction in Enum.GetValues<Direction>()
               from _ in Enumerable.Range(0, Math.Max(0, trialsForEachStimType))
               select new Trial(type, direction),
        ];

        while (true)
        {
            // To draw the whole set until it fits would take for ever with hundreds of trials.
            List<Trial> left = [.. all], set = [];
            while (left.FindAll(Fits) is { Count: > 0 } fitting)
            {
                var next = fitting[Chance.Shared.Next(fitting.Count)];
                left.Remove(next);
                set.Add(next);
            }
            // What is left at the end may be all alike.
            if (left.Count == 0) return set;

            bool Fits(Trial next)
            {
                if (set.Count < LongestRun) return true;
                var last = set[^LongestRun..];
                return last.Exists(trial => trial.Direction != next.Direction)
                    && (types.Count < 2 || last.Exists(trial => trial.Type != next.Type));
            }
        }
    }
}
