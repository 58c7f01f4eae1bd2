/*
 * Follows the pen through one drawing stage and writes two logs: pen events go to a log of their
 * own as they happen, and a summary goes to the battery's log at the end. Begin must come before
 * strokes, saves and clears, as it sets the canvas and the statistics. The fields start, end and
 * stats describe only the drawing in progress; Save turns them into an entry of drawings, and
 * BeginDrawing resets them for the next.
 */
using System.Text.Json.Nodes;
using Brisel.Shell;
using Quarl.Host;
using Quarl.Scripting;
using Quarl.Utility;

namespace Brisel.Tasks.Paper;

/// <summary>What a drawing task keeps: where the pen went, a picture of each drawing, and how it was drawn.</summary>
internal sealed class DrawingLog(DrawingTaskStageInfo stage)
{
    private const string Name = "DrawingTaskEvents";

    private static readonly LogRecord<DrawingTaskStageInfo> Start = new(Name, "`Start`: the participant can draw.")
    {
        { "Event", "\"Start\".", _ => "Start" },
        { "t", "ms since 1970", "When.", _ => Epoch.Time },
        { "Parameters", "The stage's settings.", stage => stage.Serialize() },
    };

    private static readonly LogRecord<string> Plain = PenRecords.Plain(
        Name,
        "`Clear`: the participant cleared the sheet. `Submit`: they handed in a drawing, and went on with another. `Pause` and `Resume`: "
        + "the task waited, as while somebody was asked whether to stop. `End`: the stage has ended.");

    private static readonly LogRecord<(PenAct Act, Pixel Place)> Touch = PenRecords.Touch(Name);

    private static readonly LogRecord<(Pixel Place, float Pressure)> Drag = PenRecords.Drag(Name);

    /// <summary>
    /// A JSON node can have only one parent, so the record gets a clone of the list.
    /// </summary>
    private static readonly LogRecord<DrawingLog> Summary = new("BatteryLog", "`DrawingTask`: a drawing task has ended.")
    {
        { "Parameters", "The stage's settings.", log => log.Stage.Serialize() },
        { "Drawings", "Each drawing that was handed in or cleared.", log => log.drawings.DeepClone() },
    };

    private static readonly LogRecord<PenStats> Stats = new("BatteryLog", "The `Stats` of a drawing hold:")
    {
        { "PauseDuration", "ms", "pauses over 100 ms with the pen on the sheet", stats => stats.Pauses },
        { "LiftDuration", "ms", "the times from lifting the pen to the next touch", stats => stats.Lifts },
        { "DrawSpeed", "cm/s", "the pen's speed", stats => stats.Speed },
        { "TouchPressure", "", "the pressure from 0 to 1; a mouse has none", stats => stats.Pressure, pressure => pressure.Mean > 0 },
    };

    private static readonly LogRecord<(DrawingLog Log, bool IsCleared, string Filename)> Saved =
        new("BatteryLog", "In a record of `DrawingTask`, each of the `Drawings` holds:")
        {
            { "Type", "\"Submit\" or \"Clear\".", drawing => drawing.IsCleared ? "Clear" : "Submit" },
            { "Time", "ms since 1970", "When that was.", _ => Epoch.Time },
            { "DrawStartTime", "ms since 1970", "When its first line was begun.", drawing => drawing.Log.start.Epoch },
            { "DrawEndTime", "ms since 1970", "When the pen was lifted last.", drawing => drawing.Log.end.Epoch },
            { "DrawDuration", "ms", "From the one to the other, without the time that the task waited.", drawing => drawing.Log.end - drawing.Log.start },
            { "Filename", "The picture, below `Logs/Permanent`.", drawing => drawing.Filename },
            { "Stats", "How it was drawn.", drawing => Stats.Of(drawing.Log.stats) },
        };

    private readonly Moment startTime = Epoch.Time;
    private readonly JsonArray drawings = [];
    /// <summary>
    /// Null until Begin. Write then does nothing and End saves no drawing, so a stage that stops
    /// before anybody could draw still gets its summary.
    /// </summary>
    private GeneralBriselLog? events;
    private DrawingCanvas canvas = null!;
    private PenStats stats = null!;
    private PenMoment start;
    private PenMoment end;

    private DrawingTaskStageInfo Stage => stage;

    /// <summary>The participant can draw from now on.</summary>
    public void Begin(Pen pen, GlobalRuntimeContext scriptContext)
    {
        canvas = pen.Canvas;
        events = LogManager.CreateGeneralLog(Name, stage.Serialize(), scriptContext.Serialize());
        events.Write(Start, stage);
        BeginDrawing();
        // The handlers look up the stats field at each call, so one subscription serves all
        // drawings, although BeginDrawing replaces the object.
        pen.Passed += place => stats.Pass(place);
        pen.Lifted += place =>
        {
            // Each lift overwrites the last, so at Save this is the end of the final stroke.
            end = PenMoment.Now;
            stats.Lift(place);
        };
        pen.Sampled += (act, place, pressure) =>
        {
            stats.Sample(act, place, pressure);
            if (act == PenAct.Drag) events.Write(Drag, (place, pressure));
            else events.Write(Touch, (act, place));
        };
    }

    public void BeginStroke(Pixel place)
    {
        // The default value means that no stroke has begun, so later strokes of the same drawing
        // leave the start alone.
        if (start == default) start = PenMoment.Now;
        stats.Touch(place);
    }

    public void Write(string what) => events?.Write(Plain, what);

    /// <summary>Keeps what is on the sheet.</summary>
    /// <returns>The drawing, or null if there is none.</returns>
    public Picture? Save(bool isCleared = false)
    {
        // An empty canvas leaves no file and no entry, and the measurements are not reset either.
        if (canvas.GetCroppedPicture() is not { } picture) return null;
        // Submitted and cleared drawings share one count, which is also the index in the list:
        // submit, clear, submit gives 0, 1, 2.
        var path = LogManager.GetBinaryFileWritePath(drawings.Count, isCleared ? "ClearedDrawing" : "SubmittedDrawing", ".png");
        LogManager.LogBinaryFile(picture.ToPng(), path);
        // Reads start, end and stats at once, so it must come before BeginDrawing resets them.
        drawings.Add(Saved.Of((this, isCleared, Path.GetFileName(path))));
        BeginDrawing();
        return picture;
    }

    /// <summary>Keeps what is cleared. What follows begins anew, also after a drawing of which nothing was left.</summary>
    public void Clear()
    {
        // Reads the canvas, so Clear has to be called while the strokes are still on it.
        Save(isCleared: true);
        Write("Clear");
        // Save resets only when it found a picture. If somebody drew a line and rubbed it out, the
        // next drawing would otherwise count from that line.
        BeginDrawing();
    }

    /// <summary>Keeps the last drawing, and hands everything to the battery's log.</summary>
    public void End()
    {
        // Without Begin there is no canvas to read. The last drawing must be in the list before
        // the summary is written.
        if (events is not null) Save();
        LogManager.GetBatteryLog().Write("DrawingTask", startTime, Summary, this);
        Write("End");
    }

    private void BeginDrawing()
    {
        (start, end) = (default, default);
        // Needs the canvas, which is why Begin sets it first.
        stats = new(canvas.DotsPerInch);
    }
}
