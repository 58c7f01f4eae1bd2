namespace Brisel.Tasks.Cognitive;

/// <summary>The trials of both flanker tasks, and their order.</summary>
public static class FlankerSetMaker
{
    private const int LongestRun = 3;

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

        // This order fits, but anybody would see through it.
        if (types.Count > 1) RuledShuffle.Shuffle(set, LongestRun, trial => (int)trial.Direction, trial => (int)trial.Type);
        else RuledShuffle.Shuffle(set, LongestRun, trial => (int)trial.Direction);
        return [.. set];
    }
}
