/*
 * Turns what happens in the cancellation test into records in two logs of its own and one summary
 * in the battery's log. Creating it opens both logs and writes their first records; taps, arrows
 * and time-outs then go to one, scored rows to the other, and LogEnd finishes all three. The
 * records are tables of columns whose values are computed from the trial or from this object when
 * they are written. So a tap must be logged before it is marked, and a row only once its marks are
 * final. Each logged row also adds to the running score, from which the summary is made.
 */
using System.Text.Json.Nodes;
using Brisel.Shell;
using Quarl.Scripting;
using Quarl.Utility;

namespace Brisel.Tasks.Cognitive;

/// <summary>
/// What the cancellation test writes down: whatever is pressed, in one log; each row that is scored, in another; and at the end a
/// summary for the battery.
/// </summary>
internal sealed class D2Log
{
    /// <summary>
    /// Each name serves both to open the log and to describe its records, so the two stay in step.
    /// </summary>
    private const string ActionLogName = "CancellationLogAction";
    private const string RowLogName = "CancellationLog";

    /// <summary>
    /// Shared by the first records of both logs, so a column added here appears in each. It must
    /// stand above ActionStart and RowStart: static fields are initialized from top to bottom, and
    /// those two would otherwise be handed null.
    /// </summary>
    private static readonly LogRecord<D2Log> Start = new()
    {
        { "Event", "\"Start\".", _ => "Start" },
        { "Time", "ms since 1970", "When it began.", _ => Epoch.Time },
        { "stimSet", "\"Letters\", \"DogsAndMonkeys\" or \"MonkeysOnly\".", log => $"{log.stageInfo.StimSet}" },
        { "parameters", "The stage's settings.", log => log.stageInfo.Serialize() },
    };

    /// <summary>
    /// Shared by both last records, and must stand above ActionEnd and RowEnd for the same reason
    /// as Start.
    /// </summary>
    private static readonly LogRecord<D2Log> End = new()
    {
        { "Event", "\"End\".", _ => "End" },
        { "Time", "ms since 1970", "When it ended.", _ => Epoch.Time },
    };

    private static readonly LogRecord<D2Log> ActionStart =
        new(ActionLogName, "When the cancellation test begins. With letters, `meta_data` says what each character stands for:") { Start };

    /// <summary>
    /// The columns about distance and time look at the trial as it was before this tap. With the
    /// last mark at place 3, a tap on place 7 gives action 1 and 4 places; a tap on place 2 gives
    /// action -1, and -1 for both distance and time. The arrow and the time-out have no place,
    /// which is why they alone carry the row's number.
    /// </summary>
    private static readonly LogRecord<Action> Pressed = new(
        ActionLogName,
        "Whenever something in a row is tapped, also in practice, and whenever a row ends. What is marked already, and what practice "
        + "doesn't let anybody mark, leaves no record. What was tapped in a row before an interruption stays here, though the row was begun anew: "
        + "the first record of the new one has `Interruptions`:")
    {
        { "Event", "\"Action\".", _ => "Action" },
        { "stateName", "The part of the test, as \"Dog Practice\" or \"Mixed Assessment\".", action => action.Trial.State },
        {
            "action", "1: something was marked. -1: it wasn't, since it lies left of the last mark. 8: the arrow was pressed. 9: the time was up.",
            action => action.Kind
        },
        {
            "row", "With 8 and 9 the number of the row, from 0; else 0.",
            action => action.Place is null ? action.Trial.Number : 0, action => action.Place is null
        },
        {
            "characterPosition", "The place that was tapped, from 0; -1 with 8 and 9.",
            action => action.Place ?? -1, action => action.Place is not null
        },
        {
            "itemsProcessedSinceLastAction", "Places from the last mark, or from the row's first place, to this one; -1 without a new mark.",
            action => action.Kind == 1 ? action.Place - action.Trial.LastPlace : -1, action => action.Kind == 1
        },
        {
            "timeSinceLastSelectionOrRowStart", "ms", "From the last mark, or from the beginning of the row; -1 without a new mark.",
            action => action.Kind == 1 ? action.Trial.Row.Age - action.Trial.LastAge : -1, action => action.Kind == 1
        },
        {
            "stimSelected", "The animal or letter that was tapped; \"NEXT\" or \"TIMEOUT\" with 8 and 9.",
            action => action.Stimulus?.Name ?? (action.Kind == 8 ? "NEXT" : "TIMEOUT")
        },
        { "selectionIsTarget", "Whether it is one to find.", action => action.Stimulus?.IsTarget ?? false },
        { "actionTime", "ms since 1970", "When it happened.", _ => Epoch.Time },
    };

    private static readonly LogRecord<D2Log> ActionEnd = new(ActionLogName, "When the results are shown:") { End };

    private static readonly LogRecord<D2Log> RowStart =
        new(RowLogName, "When the cancellation test begins. With letters, `meta_data` says what each character stands for:") { Start };

    /// <summary>
    /// Targets and responses have one digit for each place, in the same order, so they can be
    /// compared digit by digit: targets 101 with responses 110 mean one hit, one miss and one false
    /// alarm. A last place of 0 can mean the first place or no mark at all; the hits and false
    /// alarms tell which.
    /// </summary>
    private static readonly LogRecord<Scored> Row = new(
        RowLogName,
        "After each row that is scored: those with dogs and monkeys together, with letters, or with monkeys in a test that has nothing "
        + "else. If another block follows, the row in which the time of a block runs out isn't scored:")
    {
        { "Event", "\"Trial\".", _ => "Trial" },
        { "stateName", "The part of the test.", row => row.Trial.State },
        { "row", "The number of the row in its block, from 0.", row => row.Trial.Number },
        {
            "lastInteractedCharacter", "The place of the last mark, from 0; 0 without any.",
            row => row.Trial.LastPlace, row => row.Score is { Hits: > 0 } or { FalseAlarms: > 0 }
        },
        { "hits", "How many targets were marked.", row => row.Score.Hits },
        { "misses", "How many weren't.", row => row.Score.Misses },
        { "falseAlarms", "How many others were marked.", row => row.Score.FalseAlarms },
        { "correctRejections", "How many weren't.", row => row.Score.CorrectRejections },
        {
            "stimSequence",
            "What stood in the row. Animals are numbers: 0 and 1 are the dog and the monkey to find, 2 to 4 other dogs, 5 to 7 other monkeys.",
            row => string.Concat(row.Trial.Stimuli.Select(stimulus => stimulus.Sign))
        },
        { "targetSequence", "1 for each target, 0 for each other.", row => string.Concat(row.Trial.Stimuli.Select(stimulus => stimulus.IsTarget ? 1 : 0)) },
        { "responses", "1 for each that was marked, 0 for each other.", row => string.Concat(row.Trial.Stimuli.Select((_, place) => row.Trial.IsMarked(place) ? 1 : 0)) },
        { "hitAccuracy", "Hits by hits, misses and false alarms, from 0 to 1.", row => row.Score.HitAccuracy, row => row.Score.HasAccuracy },
        { "trialStartTime", "ms since 1970", "When the display showed the row.", row => row.EndTime - row.Duration },
        { "trialEndTime", "ms since 1970", "When the arrow was pressed or the time was up.", row => row.EndTime },
        { "processingTime", "ms", "From the one to the other.", row => row.Duration },
    };

    private static readonly LogRecord<D2Log> RowEnd = new(RowLogName, "When the results are shown:") { End };

    /// <summary>
    /// Reads the totals in Score, so rows that never went through LogRow, such as those of
    /// practice, don't count here.
    /// </summary>
    private static readonly LogRecord<D2Log> Summary =
        new("BatteryLog", "`Cancellation`: the cancellation test has ended. `StartTime` is that of its last block, or of the task before the first.")
    {
        { "StimSet", "\"Letters\", \"DogsAndMonkeys\" or \"MonkeysOnly\".", log => $"{log.stageInfo.StimSet}" },
        { "Hits", "How many targets were marked in all scored rows.", log => log.Score.Hits },
        { "Misses", "How many weren't.", log => log.Score.Misses },
        { "FalseAlarms", "How many others were marked.", log => log.Score.FalseAlarms },
        { "CorrectRejections", "How many weren't.", log => log.Score.CorrectRejections },
        { "TotalHitAccuracy", "Hits by hits, misses and false alarms, from 0 to 1.", log => log.Score.HitAccuracy, log => log.Score.HasAccuracy },
        { "ConcentrationPerformance", "Hits less false alarms.", log => log.Score.ConcentrationPerformance },
        { "TotalPerformance", "All that stood in the rows, less misses and false alarms.", log => log.Score.TotalPerformance },
        { "TotalPerfectRows", "Rows without any mistake.", log => log.Score.PerfectRows },
        { "Parameters", "The stage's settings.", log => log.stageInfo.Serialize() },
        { "EventLogName", "The file with whatever was pressed.", log => log.actions.JsonFilename },
        { "TrialLogName", "The file with the rows.", log => log.rows.JsonFilename },
    };

    private readonly CancellationTaskStageInfo stageInfo;
    private readonly GeneralBriselLog actions;
    private readonly GeneralBriselLog rows;
    /// <summary>
    /// Starts as the time this object is created, so the summary has a start time even if no block
    /// begins. Each block then overwrites it.
    /// </summary>
    private Moment blockTime = Epoch.Time;

    public D2Log(CancellationTaskStageInfo stageInfo, GlobalRuntimeContext scriptContext)
    {
        // Has to come first: opening the logs serializes these settings, and the first records
        // read them again through this object.
        this.stageInfo = stageInfo;
        actions = Open(ActionLogName);
        rows = Open(RowLogName);
        actions.Write(ActionStart, this);
        rows.Write(RowStart, this);

        // Only letters need a legend, so with animals the last argument is null.
        GeneralBriselLog Open(string name) => LogManager.CreateGeneralLog(
            name, stageInfo.Serialize(), scriptContext.Serialize(), stageInfo.StimSet == D2Panel.StimSet.Letters ? DescribeLetters() : null);
    }

    /// <summary>Of all scored rows so far.</summary>
    public CancellationScore Score { get; private set; }

    public void BeginBlock() => blockTime = Epoch.Time;

    /// <summary>Called before the tap marks anything.</summary>
    public void LogTap(D2Trial trial, int place) => actions.Write(Pressed, new(trial, place < trial.LastPlace ? -1 : 1, place));

    /// <summary>
    /// The arrow is logged without a place. The columns then give -1 for the position, "NEXT" for
    /// the stimulus and false for the target.
    /// </summary>
    public void LogNext(D2Trial trial) => actions.Write(Pressed, new(trial, 8));

    public void LogTimeOut(D2Trial trial) => actions.Write(Pressed, new(trial, 9));

    /// <param name="duration">In milliseconds.</param>
    public void LogRow(D2Trial trial, double duration)
    {
        // The total grows by the same score that goes into the row's record, so calling this twice
        // for one row would count it twice.
        Score += trial.Score;
        // The end is worked out from the row's own start, not from the clock at this moment, so it
        // doesn't matter how late the record is written. With a start of 1000 and a duration of
        // 4200, the end is 5200, and the start column gets back 1000 by subtracting.
        rows.Write(Row, new(trial, trial.Score, trial.Row.StartTime + duration, duration));
    }

    public void LogEnd()
    {
        // The summary takes the start of the last block begun, along with the names of both logs.
        LogManager.GetBatteryLog().Write("Cancellation", blockTime, Summary, this);
        actions.Write(ActionEnd, this);
        rows.Write(RowEnd, this);
    }

    /// <summary>
    /// Joins the target and other letters into one string and makes an entry for each character. A
    /// character that occurred twice would be a duplicate key, which JsonObject refuses with an
    /// exception.
    /// </summary>
    private static JsonObject DescribeLetters() => new()
    {
        ["Letters"] = new JsonObject((D2Stimulus.TargetLetters + D2Stimulus.OtherLetters)
            .Select(sign => KeyValuePair.Create($"{sign}", (JsonNode?)D2Stimulus.Describe(sign)))),
    };

    /// <summary>
    /// Place is null for the arrow and the time-out, and the columns tell them from taps by that.
    /// Kind holds the number written as `action`: 1, -1, 8 or 9.
    /// </summary>
    private readonly record struct Action(D2Trial Trial, int Kind, int? Place = null)
    {
        /// <summary>
        /// Looked up by place in the trial's stimuli, so the place must lie within the row.
        /// </summary>
        public D2Stimulus? Stimulus => Place is { } place ? Trial.Stimuli[place] : null;
    }

    private readonly record struct Scored(D2Trial Trial, CancellationScore Score, double EndTime, double Duration);
}
