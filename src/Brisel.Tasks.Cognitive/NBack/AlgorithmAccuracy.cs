namespace Brisel.Tasks.Cognitive;

/// <summary>Raises and lowers the level by how many of the answers in a block were right. Practice counts like all else.</summary>
internal sealed class AlgorithmAccuracy(string task, int lowest, int highest, double regressCutoff = 0.75, double progressCutoff = 0.85)
    : NBackLevel(task, lowest)
{
    /// <summary>Less of a block tells nothing.</summary>
    private const double LeastShare = 0.5;

    /// <param name="share">How much of the block was played, where somebody broke it off.</param>
    public void EndBlock(NBackScore score, double share = 1)
    {
        double answers = score.Hits + score.Errors;
        var counts = share >= LeastShare && answers > 0;
        MoveTo(counts && score.Hits / answers >= progressCutoff ? Math.Min(Level + 1, Math.Min(highest, HighestOfAll))
            : counts && score.Hits / answers < regressCutoff ? Math.Max(Level - 1, LowestLevel)
            : Level);
    }
}
