using Brisel.Stimuli.SpatialRelease;

namespace Brisel.Tasks.Speech;

/// <summary>What the answers of one race are worth.</summary>
internal sealed class RaceScore
{
    /// <summary>The share of the route that is expected to be found by listening.</summary>
    private const float ShareOfListening = 0.75f;

    private readonly ScoringRule rule;
    private readonly int needed;
    private int points;
    private float told;

    public RaceScore(PipeGrid grid, ScoringRule rule)
    {
        this.rule = rule;
        var length = grid.Route.Count();
        var wrong = (float)grid.Route.Count(cell => cell.Laid != cell.Solution) / length;
        ExpectedAnswers = (int)((wrong + 1) * length * ShareOfListening / 0.815f);
        needed = (int)(rule.Average * ExpectedAnswers * 1.05f) + (int)((1 - ShareOfListening) * (rule.PureCorrect * length));
    }

    /// <summary>How many answers come before the boost at the latest.</summary>
    public int ExpectedAnswers { get; }

    /// <summary>The share of the race that the answers were good for.</summary>
    public float Progress => (float)points / needed;

    /// <summary>What an average answer adds to that.</summary>
    public float AverageStep => rule.Average / needed;

    public void Add(NamedPlace answer, SpatialReleaseTrackInfo target, params ReadOnlySpan<SpatialReleaseTrackInfo> maskers)
    {
        var (color, number) = (ScoringRule.NoSentence, ScoringRule.NoSentence);
        for (var masker = maskers.Length; masker > 0; masker--)
        {
            if (answer.Color == maskers[masker - 1].Color) color = masker;
            if (answer.Number == maskers[masker - 1].Number) number = masker;
        }
        if (answer.Color == target.Color) color = ScoringRule.Target;
        if (answer.Number == target.Number) number = ScoringRule.Target;
        points += rule.GetScore(color, number);
    }

    /// <summary>The progress since this was last asked.</summary>
    public float TakeProgress()
    {
        var step = Progress - told;
        told = Progress;
        return step;
    }
}
