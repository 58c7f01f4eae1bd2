/*
 * Writes down one trail in two places: a stream of events as they happen, which
 * `TrailMakingReplay` can play back, and one summary in the battery log. The static records say
 * which fields an event has and how each is read from the tuple that the methods below pass in.
 * `Begin` has to come first, because the replay takes settings and circles from the first record,
 * and `End` closes the sequence. In between, `SaveIntermediateSummary` may set aside the state at
 * a soft stop, which `End` then writes beside the final one.
 */
using System.Text.Json.Nodes;
using Brisel.Shell;
using Quarl.Scripting;
using Quarl.Utility;

namespace Brisel.Tasks.Paper;

/// <summary>What has ended a trail, as its log says it.</summary>
internal enum TrailEnd { LastCircle, TimeUp, TooManyErrors, Participant }

/// <summary>What a trail writes down: where the pen went, and what came of it. A replay needs no more than that.</summary>
internal sealed class TrailMakingLog
{
    /// <summary>
    /// `TrailMakingReplay` looks for this name between underscores in a file's name, so both must
    /// change together.
    /// </summary>
    private const string Name = "TrailMakingTaskEvents";

    /// <summary>
    /// The replay reads `t`, `Parameters` and `CircleInfo` by these names. The circles are cloned
    /// because a JSON node can have only one parent.
    /// </summary>
    private static readonly LogRecord<(TrailMakingTaskStageInfo Stage, JsonObject Circles)> Start =
        new(Name, "`Start`: the trail is shown.")
        {
            { "Event", "\"Start\".", _ => "Start" },
            { "t", "ms since 1970", "When.", _ => Epoch.Time },
            { "Parameters", "The stage's settings.", start => start.Stage.Serialize() },
            { "CircleInfo", "The size of the sheet and where its circles lie.", start => start.Circles.DeepClone() },
        };

    /// <summary>
    /// The replay acts on two of these words: at `Restart` it makes a new trail, and at `Pause` it
    /// skips the time until the next record. Spelled otherwise, they would pass unnoticed.
    /// </summary>
    private static readonly LogRecord<string> Plain = PenRecords.Plain(
        Name,
        "`Restart`: the participant began anew. `ErrorHelp`: the task showed where to go on. `TimeUp` and `TooManyErrors`: the task "
        + "stopped. `Pause` and `Resume`: it waited, as while somebody was asked whether to stop. `End`: the stage has ended.");

    private static readonly LogRecord<(PenAct Act, Pixel Place)> Touch = PenRecords.Touch(Name);

    private static readonly LogRecord<(Pixel Place, float Pressure)> Drag = PenRecords.Drag(Name);

    private static readonly LogRecord<(string Label, Pixel Place, bool Correct)> EnterCircle = new(Name, "`EnterCircle`: the pen came into a circle.")
    {
        { "Event", "\"EnterCircle\".", _ => "EnterCircle" },
        { "t", "ms since 1970", "When.", _ => Epoch.Time },
        { "label", "Its number or letter, from A to Z whatever the participant saw.", enter => enter.Label },
        { "x", "pixels", "Where.", enter => enter.Place.X },
        { "y", "pixels", "", enter => enter.Place.Y },
        { "correct", "Whether it was the next one. After an error, the way back to the circle before is `false` as well, and no error.", enter => enter.Correct },
    };

    private static readonly LogRecord<(string Label, Pixel Place)> ExitCircle = new(Name, "`ExitCircle`: the pen left it.")
    {
        { "Event", "\"ExitCircle\".", _ => "ExitCircle" },
        { "t", "ms since 1970", "When.", _ => Epoch.Time },
        { "label", "Its number or letter.", exit => exit.Label },
        { "x", "pixels", "Where.", exit => exit.Place.X },
        { "y", "pixels", "", exit => exit.Place.Y },
    };

    /// <summary>
    /// Two of the times come with a test for the last circle: after a stop or an early leave it is
    /// false, even if the data holds a time. The test for `StartDrawTime` is only that it is above
    /// 0. `EndedBy` is the name of the enum value, so renaming a `TrailEnd` changes what is logged.
    /// </summary>
    private static readonly LogRecord<(TrailMakingTaskStageInfo Stage, TrailMakingTaskSummaryData Data, JsonObject Intermediate, TrailEnd Reason)> Summary =
        new("BatteryLog", "`TrailMakingTask`: a trail has ended.")
        {
            {
                "StartDrawTime", "ms since 1970", "When the first circle was reached; 0 if it never was.",
                end => end.Data.StartDrawTime, end => end.Data.StartDrawTime > 0
            },
            {
                "EndDrawTime", "ms since 1970", "When the last one was reached, or the task stopped; else 0.",
                end => end.Data.EndDrawTime, end => end.Reason == TrailEnd.LastCircle
            },
            {
                "TimeCompleted", "ms", "How long it took from the one to the other, without the time that the task waited; else 0.",
                end => end.Data.TotalDrawTime, end => end.Reason == TrailEnd.LastCircle
            },
            { "Parameters", "The stage's settings.", end => end.Stage.Serialize() },
            { "Summary", "How things stood at a soft stop; empty without one.", end => end.Intermediate.DeepClone() },
            { "FinalSummary", "How things stood at the end.", end => TrailMakingTaskSummaryData.Fields.Of(end.Data) },
            {
                "EndedBy",
                "\"LastCircle\": the trail was drawn to its end. \"TimeUp\" and \"TooManyErrors\": the task stopped. \"Participant\": they went on before.",
                end => $"{end.Reason}"
            },
        };

    private readonly GeneralBriselLog log;
    private readonly TrailMakingTaskStageInfo stage;
    /// <summary>
    /// Set when the object is made, so the battery record counts from there and not from `Begin` or
    /// from the first circle.
    /// </summary>
    private readonly Moment startTime = Epoch.Time;
    /// <summary>
    /// Stays empty unless a soft stop fills it; `End` writes it in either case.
    /// </summary>
    private JsonObject intermediate = [];

    public TrailMakingLog(TrailMakingTaskStageInfo stage, GlobalRuntimeContext scriptContext)
    {
        this.stage = stage;
        log = LogManager.CreateGeneralLog(Name, stage.Serialize(), scriptContext.Serialize());
    }

    /// <summary>
    /// To be called once the circles are placed and before the pen can report anything, or `Start`
    /// won't be the first record.
    /// </summary>
    public void Begin(JsonObject circles) => log.Write(Start, (stage, circles));

    public void Write(string what) => log.Write(Plain, what);

    /// <summary>
    /// A drag is recorded with its pressure. The other acts share one kind of record, which names
    /// the act and leaves the pressure out.
    /// </summary>
    public void Sample(PenAct act, Pixel place, float pressure)
    {
        if (act == PenAct.Drag) log.Write(Drag, (place, pressure));
        else log.Write(Touch, (act, place));
    }

    public void Enter(string label, Pixel place, bool correct) => log.Write(EnterCircle, (label, place, correct));

    public void Exit(string label, Pixel place) => log.Write(ExitCircle, (label, place));

    /// <summary>Keeps what the participant has done until now apart from what may follow.</summary>
    public void SaveIntermediateSummary(TrailMakingTaskSummaryData data) => intermediate = TrailMakingTaskSummaryData.Fields.Of(data);

    /// <summary>
    /// The summary goes to the battery log and the closing event to the trail's own. The fields are
    /// read from `data` now, so nothing may change it before this call.
    /// </summary>
    public void End(TrailMakingTaskSummaryData data, TrailEnd reason)
    {
        LogManager.GetBatteryLog().Write("TrailMakingTask", startTime, Summary, (stage, data, intermediate, reason));
        Write("End");
    }
}
