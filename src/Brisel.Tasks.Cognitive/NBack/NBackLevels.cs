using Quarl.Data;

namespace Brisel.Tasks.Cognitive;

/// <summary>
/// How many items back the participant has to remember, and what follows when a block is over. A level is taken as reached when
/// its first block begins, whether it is passed or not.
/// </summary>
internal sealed class NBackLevels
{
    private const int HighestOfAll = 20;
    private const string HighestKey = "highestNBackLevelNearTransfer";

    private readonly NBackStageInfo stageInfo;

    public NBackLevels(NBackStageInfo stageInfo)
    {
        this.stageInfo = stageInfo;
        HighestLevel = Level = Math.Max(1, stageInfo.MinNLevel);
    }

    public int Level { get; private set; }

    public int HighestLevel { get; private set; }

    /// <summary>Whether the next block is there to practise. Nobody rises or falls by it.</summary>
    public bool IsPractice { get; private set; } = true;

    /// <summary>Whether the last block was the last.</summary>
    public bool IsDone { get; private set; }

    /// <summary>How many trials the next block has, beside the first ones that nothing can be compared with.</summary>
    public int Trials => Math.Max(0, IsPractice ? stageInfo.PracticeTrialBatchSize : stageInfo.TrialPerLevelAmount);

    public void EndBlock(int errors)
    {
        var before = Level;
        if (!IsPractice)
        {
            IsDone = Level >= Math.Min(stageInfo.MaxNLevel, HighestOfAll)
                || Level >= stageInfo.ThresholdToAdvance && errors >= stageInfo.ProgressCutoff;
            if (!IsDone) Level++;
        }
        IsPractice = !IsPractice && before < stageInfo.BlockProgressCutoff;

        PlayerData.SetInt("currentNBackLevelNearTransfer", Level);
        if (Level > HighestLevel)
        {
            HighestLevel = Level;
            PlayerData.SetInt(HighestKey, Math.Max(PlayerData.GetInt(HighestKey, 0), Level));
        }
        PlayerData.Save();
    }
}
