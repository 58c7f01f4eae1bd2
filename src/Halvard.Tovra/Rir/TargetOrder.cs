namespace Halvard.Tovra.Rir;

/// <summary>Decides in which trials there is something to press for. The rarer kind is spread over the game, never three in a row.</summary>
internal static class TargetOrder
{
    private const int BlockLength = 10;

    /// <summary>A block in which nothing fits after so many draws is given up.</summary>
    private const int MostDraws = 1000;

    /// <summary>Of a hundred draws, those above this put one into a trial at once.</summary>
    private const int Threshold = 75;

    /// <summary>Whether each trial is a target; null where the numbers lead to no order.</summary>
    public static bool[]? Find(UFOStageInfo settings, SeededNumbers numbers)
    {
        var count = settings.NumberOfTrials;
        var targets = (int)MathF.Round((float)settings.TargetFrequency * count);
        var toPlace = settings.HasRareTargets ? targets : count - targets;
        if (toPlace < 0) return null;
        var quota = toPlace / Math.Max(1, count / BlockLength);
        // Too few for the blocks to share: there would be none to wait for.
        if (settings.HasRareTargets && quota == 0) return null;
        var rare = new List<bool>();
        for (var start = 0; start < count; start += BlockLength)
        {
            var length = Math.Min(BlockLength, count - start);
            var placed = AddBlock(rare, length, Math.Min(quota, toPlace), numbers);
            if (placed is null) return null;
            toPlace -= placed.Value;
        }
        return [.. rare.Select(isRare => isRare == settings.HasRareTargets)];
    }

    private static int? AddBlock(List<bool> rare, int length, int quota, SeededNumbers numbers)
    {
        var (start, placed, draws) = (rare.Count, 0, 0);
        for (var done = 1; done <= length; done++)
        {
            rare.Add(false);
            if (placed < quota && numbers.Draw(0, 100) > Threshold) TryPlace(rare.Count - 1);
            // As soon as the rest of the block is just long enough, those that are missing go to places before it.
            while (placed < quota && length - done == quota - placed)
            {
                if (++draws > MostDraws) return null;
                TryPlace(start + numbers.Draw(0, done));
            }
        }
        return placed;

        void TryPlace(int place)
        {
            if (rare[place] || MakesRunOfThree(rare, place)) return;
            rare[place] = true;
            placed++;
        }
    }

    /// <summary>Looks at the two places before and the one after.</summary>
    private static bool MakesRunOfThree(List<bool> rare, int place)
    {
        var run = 0;
        for (var i = Math.Max(0, place - 2); i <= Math.Min(place + 1, rare.Count - 1); i++)
        {
            run = i == place || rare[i] ? run + 1 : 0;
            if (run == 3) return true;
        }
        return false;
    }
}
