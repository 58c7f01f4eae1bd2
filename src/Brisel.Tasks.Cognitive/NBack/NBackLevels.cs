namespace Brisel.Tasks.Cognitive;

/// <summary>
/// How many items back the participant has to remember, and what follows when a block is over. A level is taken as reached when
/// its first block begins, whether it is passed or not.
/// </summary>
internal sealed class NBackLevels(NBackStageInfo stageInfo) : NBackLevel("NearTransfer", stageInfo.MinNLevel)
{
    /// <summary>Whether the next block is there to practise. Nobody rises or falls by it.</summary>
    public bool IsPractice { get; private set; } = true;

    /// <summary>Whether the last block was the last.</summary>
    public bool IsDone { get; private set; }

    /// <summary>How many trials the next block has, beside the first ones that nothing can be compared with.</summary>
    public int Trials => Math.Max(0, IsPractice ? stageInfo.PracticeTrialBatchSize : stageInfo.TrialPerLevelAmount);

    public void EndBlock(int errors)
    {
        var wasPractice = IsPractice;
        IsPractice = !wasPractice && Level < stageInfo.BlockProgressCutoff;
        IsDone = !wasPractice
            && (Level >= Math.Min(stageInfo.MaxNLevel, HighestOfAll)
                || Level >= stageInfo.ThresholdToAdvance && errors >= stageInfo.ProgressCutoff);
        MoveTo(wasPractice || IsDone ? Level : Level + 1);
    }
}
