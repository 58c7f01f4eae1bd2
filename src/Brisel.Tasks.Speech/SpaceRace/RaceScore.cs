using Brisel.Stimuli.SpatialRelease;

namespace Brisel.Tasks.Speech;

/// <summary>What the answers of one race are worth. Who mixes up the sentences gets less than who hears half of the right one.</summary>
internal sealed class RaceScore
{
    /// <summary>What an answer brings on average.</summary>
    private const float Average = 6.83f;

    private const int MostPoints = 10;

    /// <summary>The share of the route that is expected to be found by listening.</summary>
    private const float ShareOfListening = 0.75f;

    private readonly int needed;
    private int points;
    private float told;

    public RaceScore(PipeGrid grid)
    {
        var length = grid.Route.Count();
        var wrong = (float)grid.Route.Count(cell => cell.Laid != cell.Solution) / length;
        ExpectedAnswers = (int)((wrong + 1) * length * ShareOfListening / 0.815f);
        needed = (int)(Average * ExpectedAnswers * 1.05f) + (int)((1 - ShareOfListening) * (MostPoints * length));
    }

    /// <summary>How many answers come before the boost at the latest.</summary>
    public int ExpectedAnswers { get; }

    /// <summary>The share of the race that the answers were good for.</summary>
    public float Progress => (float)points / needed;

    /// <summary>What an average answer adds to that.</summary>
    public float AverageStep => Average / needed;

    public void Add(NamedPlace answer, SpatialReleaseTrackInfo target, params ReadOnlySpan<SpatialReleaseTrackInfo> maskers)
    {
        var (color, number) = (answer.Color == target.Color, answer.Number == target.Number);
        var (otherColor, otherNumber) = (false, false);
        foreach (var masker in maskers)
        {
            otherColor |= answer.Color == masker.Color;
            otherNumber |= answer.Number == masker.Number;
        }
        points += (color, number) switch
        {
            (true, true) => MostPoints,
            (true, false) or (false, true) => 6,
            _ when otherColor && otherNumber => 0,
            _ when otherColor || otherNumber => 2,
            _ => 4,
        };
    }

    /// <summary>The progress since this was last asked.</summary>
    public float TakeProgress()
    {
        var step = Progress - told;
        told = Progress;
        return step;
    }
}
