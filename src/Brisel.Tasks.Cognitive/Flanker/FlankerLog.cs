/*
 * Records the assessment in the task's own log and adds up the numbers from which one summary goes
 * to the battery's log. The constructor opens the log and writes the start record, LogTrial takes
 * the trials one by one, and LogEnd writes the summary and the end record. LogTrial has to be
 * called in the order in which the trials were shown, because a trial's number and its switch flag
 * depend on those counted before. The static tables pair field names with lambdas that read from
 * the log object or from an Answered.
 */
using Brisel.Shell;
using Quarl.Mathematics;
using Quarl.Scripting;
using Quarl.Utility;
using static Brisel.Tasks.Cognitive.FlankerSetMaker;

namespace Brisel.Tasks.Cognitive;

/// <summary>What the flanker task writes down: each trial of the assessment, and at the end a summary for the battery.</summary>
internal sealed class FlankerLog
{
    private static readonly LogRecord<FlankerLog> Start = new("Flanker", "When the task begins:")
    {
        { "Event", "\"Start\".", _ => "Start" },
        { "Time", "ms since 1970", "When it began.", log => log.startTime },
        { "parameters", "The stage's settings.", log => log.stageInfo.Serialize() },
    };

    /// <summary>
    /// Target and Response are put into words by the same method, so equal directions give equal
    /// texts. IsCorrect doesn't compare those texts but the directions themselves. The last lambda
    /// of ReactionTime tells a real answer from a wait that ran out.
    /// </summary>
    private static readonly LogRecord<Answered> Trial = new("Flanker", "After each trial of the assessment; practice isn't recorded:")
    {
        { "Event", "\"Trial\".", _ => "Trial" },
        { "Stage", "\"MixedAssessment\".", _ => "MixedAssessment" },
        { "Trial", "Number of the trial, from 0.", answer => answer.Number },
        { "ProblemType", "\"Congruent\" when all pictures faced the same way, else \"Incongruent\".", answer => $"{answer.Trial.Type}" },
        { "Target", "Where the middle picture faced.", answer => Describe(answer.Figure, answer.Trial.Direction) },
        { "Response", "The answer; \"MAX\" or \" Facing \" without one.", answer => Describe(answer.Figure, answer.Reaction.Response) },
        { "IsCorrect", "Whether they are the same.", answer => answer.IsHit },
        { "IsSwitchTrial", "Whether the trial before was of the other type.", answer => answer.IsSwitch },
        { "PresentationTime", "ms since 1970", "When the display showed the pictures.", answer => answer.Reaction.PresentationTime },
        { "ResponseTime", "ms since 1970", "When the answer was pressed.", answer => answer.Reaction.ResponseTime },
        {
            "ReactionTime", "ms", "From the one to the other; without an answer, how long it was waited for.",
            answer => answer.Reaction.ReactionTime, answer => answer.Reaction.Response is not null
        },
    };

    private static readonly LogRecord<FlankerLog> End = new("Flanker", "When the task ends:")
    {
        { "Event", "\"End\".", _ => "End" },
        { "Time", "ms since 1970", "When it ended.", _ => Epoch.Time },
    };

    private static readonly LogRecord<FlankerLog> Summary = new("BatteryLog", "`Flanker`: the flanker task has ended.")
    {
        { "Parameters", "The stage's settings.", log => log.stageInfo.Serialize() },
        { "Congruent", "trials in which all pictures faced the same way", log => log.congruent },
        { "Incongruent", "trials in which the middle picture faced the other way", log => log.incongruent },
        { "Switch", "trials after one of the other type", log => log.switches },
        { "NonSwitch", "the first trial and those after one of the same type", log => log.nonSwitches },
        { "Total", "all trials", log => log.total },
    };

    private readonly FlankerStageInfo stageInfo;
    private readonly GeneralBriselLog log;
    /// <summary>
    /// Taken before the constructor's body runs, so it lies before the log is opened. The start
    /// record and the battery's summary both use this one value.
    /// </summary>
    private readonly Moment startTime = Epoch.Time;
    /// <summary>
    /// A trial is counted in three of these: in the one for its type, in switches or nonSwitches,
    /// and in total. The two types together therefore come to the total, and so do switches and
    /// nonSwitches.
    /// </summary>
    private readonly TrialStats congruent = new();
    private readonly TrialStats incongruent = new();
    private readonly TrialStats switches = new();
    private readonly TrialStats nonSwitches = new();
    private readonly TrialStats total = new();
    /// <summary>
    /// Null until a trial was logged, which is why the first one counts as a non-switch.
    /// </summary>
    private TrialType? lastType;

    public FlankerLog(FlankerStageInfo stageInfo, GlobalRuntimeContext scriptContext)
    {
        this.stageInfo = stageInfo;
        log = LogManager.CreateGeneralLog("Flanker", stageInfo.Serialize(), scriptContext.Serialize());
        // The start record reads stageInfo and startTime from this object, so both have to be set
        // by now.
        log.Write(Start, this);
    }

    /// <summary>
    /// Congruent, Incongruent, Incongruent in a row get the numbers 0, 1, 2 and the switch flags
    /// false, true, false. The answer has to be put together before lastType changes and before the
    /// trial is counted, or both number and flag would already include this trial.
    /// </summary>
    public void LogTrial(Trial trial, FlankerFigure figure, Reaction<Direction> reaction)
    {
        // After a trial of the other type, people need a moment more.
        var answer = new Answered(total.Trials, trial, figure, reaction, IsSwitch: lastType is not null && lastType != trial.Type);
        lastType = trial.Type;
        log.Write(Trial, answer);
        reaction.CountIn(
            answer.IsHit, trial.Type == TrialType.Congruent ? congruent : incongruent, answer.IsSwitch ? switches : nonSwitches, total);
    }

    public void LogEnd()
    {
        // The summary reads the counts as they stand now, so the last trial has to be logged
        // before.
        LogManager.GetBatteryLog().Write("Flanker", startTime, Summary, this);
        log.Write(End, this);
    }

    /// <summary>Evaluations know a missing answer by "MAX" and " Facing ".</summary>
    private static string Describe(FlankerFigure figure, Direction? direction) => (figure, direction) switch
    {
        (FlankerFigure.Arrow, null) => "MAX",
        (FlankerFigure.Arrow, _) => $"{direction}",
        (_, null) => " Facing ",
        _ => $"{direction} Facing {figure}",
    };

    private readonly record struct Answered(int Number, Trial Trial, FlankerFigure Figure, Reaction<Direction> Reaction, bool IsSwitch)
    {
        /// <summary>
        /// A missing answer is null and equals no direction, so it counts as wrong.
        /// </summary>
        public bool IsHit => Reaction.Response == Trial.Direction;
    }
}
