/*
 * Records one run of the task with faces. The constructor writes the start row, LogTrial writes a
 * row for each trial and counts it, and LogEnd writes the battery summary and then the end row.
 * Start, trial and end rows go into the same log, where the Event column tells them apart. Trial
 * numbers come from the counter, so one object has to serve the whole assessment.
 */
using Brisel.Shell;
using Quarl.Mathematics;
using Quarl.Scripting;
using Quarl.Utility;
using static Brisel.Tasks.Cognitive.ER40SetMaker;

namespace Brisel.Tasks.Cognitive;

/// <summary>What the task with faces writes down: each trial of the assessment, and at the end a summary for the battery.</summary>
internal sealed class ER40Log
{
    private static readonly LogRecord<ER40Log> Start = new("ER40", "When the task begins:")
    {
        { "Event", "\"Start\".", _ => "Start" },
        { "Time", "ms since 1970", "When it began.", log => log.startTime },
        { "parameters", "The stage's settings.", log => log.stageInfo.Serialize() },
    };

    private static readonly LogRecord<Answered> Trial = new("ER40", "After each trial of the assessment; practice isn't recorded:")
    {
        { "Event", "\"Trial\".", _ => "Trial" },
        { "Stage", "\"ER40Assessment\".", _ => "ER40Assessment" },
        { "Trial", "Number of the trial, from 0.", answer => answer.Number },
        { "Target", "The emotion that the face showed.", answer => $"{answer.Target}" },
        { "Response", "The answer; \"MAX\" without one.", answer => answer.Reaction.Response is { } emotion ? $"{emotion}" : "MAX" },
        { "IsCorrect", "Whether they are the same.", answer => answer.IsHit },
        { "PresentationTime", "ms since 1970", "When the display showed the face.", answer => answer.Reaction.PresentationTime },
        { "ResponseTime", "ms since 1970", "When the answer was pressed.", answer => answer.Reaction.ResponseTime },
        {
            "ReactionTime", "ms", "From the one to the other; without an answer, how long it was waited for.",
            answer => answer.Reaction.ReactionTime, answer => answer.Reaction.Response is not null
        },
    };

    /// <summary>
    /// The time is read as the row is written, so it is that of the call to LogEnd.
    /// </summary>
    private static readonly LogRecord<ER40Log> End = new("ER40", "When the task ends:")
    {
        { "Event", "\"End\".", _ => "End" },
        { "Time", "ms since 1970", "When it ended.", _ => Epoch.Time },
    };

    private static readonly LogRecord<ER40Log> Summary = new("BatteryLog", "`ER40`: the task with faces has ended.")
    {
        { "Parameters", "The stage's settings.", log => log.stageInfo.Serialize() },
        { "Total", "the assessment", log => log.total },
    };

    private readonly ER40StageInfo stageInfo;
    private readonly GeneralBriselLog log;
    /// <summary>
    /// Set before the constructor's body runs, so the start row and the battery summary share the
    /// same moment.
    /// </summary>
    private readonly Moment startTime = Epoch.Time;
    private readonly TrialStats total = new();

    public ER40Log(ER40StageInfo stageInfo, GlobalRuntimeContext scriptContext)
    {
        this.stageInfo = stageInfo;
        log = LogManager.CreateGeneralLog("ER40", stageInfo.Serialize(), scriptContext.Serialize());
        // Start reads the settings from this object, so stageInfo has to be set before this line.
        log.Write(Start, this);
    }

    public void LogTrial(Emotion target, Reaction<Emotion> reaction)
    {
        // The counter is read before CountIn adds this trial, so the first trial gets 0 and the
        // second 1. Counting first would shift the numbers by one.
        var answer = new Answered(total.Trials, target, reaction);
        log.Write(Trial, answer);
        reaction.CountIn(answer.IsHit, total);
    }

    public void LogEnd()
    {
        LogManager.GetBatteryLog().Write("ER40", startTime, Summary, this);
        log.Write(End, this);
    }

    private readonly record struct Answered(int Number, Emotion Target, Reaction<Emotion> Reaction)
    {
        /// <summary>
        /// A missing answer is null and equals no emotion, so it is not a hit.
        /// </summary>
        public bool IsHit => Reaction.Response == Target;
    }
}
