/*
 * Describes the two kinds of records the n-back writes and sends them to their logs. Trials go to
 * a log of the task's own, which the constructor opens with the settings and the script context,
 * while the summary of a block goes to the battery's log. NBackPanel calls LogTrial at the end of
 * a trial and LogBlock after a block. The columns are functions that read from what is handed
 * over, so the summary takes level and practice from the live NBackLevels.
 */
using Brisel.Shell;
using Quarl.Scripting;
using Quarl.Utility;

namespace Brisel.Tasks.Cognitive;

/// <summary>What the n-back writes down: each trial, and after each block a summary for the battery.</summary>
internal sealed class NBackLog
{
    private const string Name = "NearTransfer";

    /// <summary>
    /// Being static, the record knows only the result it is given, so whatever a new column needs
    /// has to be in NBackResult first.
    /// </summary>
    private static readonly LogRecord<NBackResult> Trial = new(Name, "After each trial of the n-back, also in practice blocks:")
    {
        { "block", "Number of the block, from 0.", result => result.Block },
        { "trial", "Number of the trial within its block, from 0.", result => result.Number },
        { "n_level", "How many items back the participant had to remember.", result => result.Level },
        { "is_correct", "Whether there was a tap where there should be one, and none elsewhere.", result => result.IsCorrect },
        {
            "stim_type",
            "\"Target\" (the same as n items before), \"Lure\" (the same as an item one or two places beside the one n before), \"NonTarget\", "
            + "or \"LessThanN\" for the first n.",
            result => $"{result.Type}"
        },
        { "image", "What was shown or heard.", result => result.Stimulus.Name },
        { "timed_out", "Whether there was no tap.", result => !result.Tapped },
        { "presentation_time", "ms since 1970", "When it was shown, or began to be heard.", result => result.PresentationTime },
        {
            "response_time", "ms since 1970", "When it was tapped; -1 without a tap.",
            result => result.Tapped ? result.ResponseTime : -1, result => result.Tapped
        },
        { "expire_time", "ms since 1970", "When the item before went, or the break ended.", result => result.ExpireTime },
        { "IsPractice", "Whether the block was practice.", result => result.IsPractice },
        {
            "attempt", "How many times the block had been begun before. Whoever is interrupted in a block begins it anew, and only the last attempt counts.",
            result => result.Attempt
        },
    };

    /// <summary>
    /// The log travels in the tuple because a static record couldn't reach the stage's settings
    /// otherwise. Hits and misses together give the targets of a finished block, for instance 6 in
    /// 20 trials, while false alarms can also come from the first n, which Trials leaves out.
    /// </summary>
    private static readonly LogRecord<(NBackLog Log, NBackLevels Levels, NBackScore Score)> Summary =
        new("BatteryLog", "`NBack`: a block of the n-back has ended. Its `Duration` counts from the beginning of the task, not of the block.")
        {
            { "Block", "Number of the block, from 0.", end => end.Score.Block },
            { "Trials", "How many trials it had, without the first n.", end => end.Levels.Trials },
            { "Hits", "Targets that were tapped.", end => end.Score.Hits },
            { "Misses", "Targets that weren't.", end => end.Score.Misses },
            { "FalseAlarms", "Other items that were tapped, also among the first n.", end => end.Score.FalseAlarms },
            { "CurrentNLevel", "The block's level: reached, whether it was passed or not.", end => end.Levels.Level },
            { "HighestNLevel", "The highest level so far, passed or not. With the usual settings everybody gets to level 3.", end => end.Levels.HighestLevel },
            { "NearTransferStimulusSet", "The set of pictures or sounds.", end => $"{end.Log.stageInfo.StimSet}" },
            { "IsPractice", "Whether the block was practice.", end => end.Levels.IsPractice },
        };

    private readonly NBackStageInfo stageInfo;
    private readonly GeneralBriselLog log;
    /// <summary>
    /// Taken once, when the log is made, and handed over with every summary, which is why the
    /// durations grow from block to block.
    /// </summary>
    private readonly Moment startTime = Epoch.Time;

    public NBackLog(NBackStageInfo stageInfo, GlobalRuntimeContext scriptContext)
    {
        this.stageInfo = stageInfo;
        // Settings and context are turned into text here, so what changes in them later doesn't
        // reach this log's opening.
        log = LogManager.CreateGeneralLog(Name, stageInfo.Serialize(), scriptContext.Serialize());
    }

    public void LogTrial(NBackResult result) => log.Write(Trial, result);

    public void LogBlock(NBackLevels levels, NBackScore score) =>
        LogManager.GetBatteryLog().Write("NBack", startTime, Summary, (this, levels, score));
}

/// <summary>What became of a trial. Times are in milliseconds since 1970.</summary>
internal sealed record NBackResult(
    int Block, int Attempt, bool IsPractice, int Number, int Level, StimulusType Type, NBackStimulus Stimulus,
    bool Tapped, double PresentationTime, double ResponseTime, double ExpireTime)
{
    /// <summary>
    /// Right in two cases: a target that was tapped, and anything else that was left alone. A lure
    /// or one of the first n counts as wrong when tapped, just as NBackPanel.Judge counts it.
    /// </summary>
    public bool IsCorrect => Tapped == (Type == StimulusType.Target);
}
