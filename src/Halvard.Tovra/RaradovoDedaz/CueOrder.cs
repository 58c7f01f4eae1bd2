using Quarl.Mathematics;

namespace Halvard.Tovra.RaradovoDedaz;

/// <summary>
/// Finds an order in which those that are left can always be parted: no more than two pictures to tap for in a row, and no more than
/// two others.
/// </summary>
internal sealed class CueOrder : SequenceGenerator<CueKind>
{
    private const int LongestRun = 2;

    private static readonly CueKind[] Kinds = Enum.GetValues<CueKind>();

    private readonly SeededNumbers numbers;
    private readonly int[] left;
    private int othersLeft;

    private CueOrder(int count, RaradovoDedazStageInfo settings, SeededNumbers numbers)
    {
        this.numbers = numbers;
        var targets = CountTargets(count, settings);
        othersLeft = count - targets;
        var sameColor = Math.Min(othersLeft, (int)MathF.Round((float)settings.PercentageOfHclCues * count));
        left = [targets, sameColor, othersLeft - sameColor];
    }

    public static int CountTargets(int count, RaradovoDedazStageInfo settings) =>
        (int)MathF.Ceiling((float)settings.PercentageOfTargetCues * count);

    /// <summary>Null where the numbers lead to no order.</summary>
    public static CueKind[]? Find(int count, RaradovoDedazStageInfo settings, SeededNumbers numbers)
    {
        if (new CueOrder(count, settings, numbers).Generate(count) is not { } order) return null;
        // It was found from its end, which is a picture to tap for wherever that is possible.
        order.Reverse();
        return [.. order];
    }

    protected override Queue<CueKind> GetShuffledNextOptions() => new(CurrentSequence.Count == 0 ? Kinds : numbers.Shuffle(Kinds));

    protected override bool TryPushElement(CueKind next)
    {
        if (left[(int)next] == 0) return false;
        Take(next, 1);
        if (CanBeParted(left[0], othersLeft) && CanBeParted(othersLeft, left[0])) return base.TryPushElement(next);
        Take(next, -1);
        return false;
    }

    protected override CueKind PopElement()
    {
        var last = base.PopElement();
        Take(last, -1);
        return last;
    }

    private void Take(CueKind kind, int count)
    {
        left[(int)kind] -= count;
        if (kind != CueKind.Target) othersLeft -= count;
    }

    private static bool CanBeParted(int trials, int others) => trials <= LongestRun || others * LongestRun >= trials - LongestRun;
}
