/*
 * Defines what goes into the log for each picture and each traced figure, and the names under
 * which the parts of the game appear there. RaradovoDedazGame fills a PlayedCue after each picture
 * and a TracedFigure after each completed figure, and writes them with the Record beside each
 * type, whose entries pair a column with the function that reads its value. Part supplies two
 * names: Condition goes into a column, while Stage begins the path under which the game files the
 * record.
 */
using System.Numerics;
using System.Text.Json.Nodes;
using Brisel.Shell;

namespace Halvard.Tovra.RaradovoDedaz;

/// <summary>What the hands have to do.</summary>
internal enum Part { Tap, TapAndTrace, Trace }

/// <summary>
/// Both switches leave tracing to the default arm, so a new member of Part would be logged as
/// tracing until it gets an arm of its own.
/// </summary>
internal static class Parts
{
    /// <summary>As evaluations call it.</summary>
    public static string Condition(this Part part) => part switch
    {
        Part.Tap => "Tap Only",
        Part.TapAndTrace => "Tap & Trace",
        _ => "Trace Only",
    };

    /// <summary>As the records of sessions call it.</summary>
    public static string Stage(this Part part) => part switch
    {
        Part.Tap => "discriminationOnlyStage",
        Part.TapAndTrace => "discriminationAndTraceStage",
        _ => "traceOnlyStage",
    };
}

/// <summary>What is written down about one picture. Times are in milliseconds.</summary>
/// <param name="ResponseTime">Null if nothing was pressed.</param>
internal sealed record PlayedCue(Part Part, CueKind Kind, Cue Cue, int Window, int? ResponseTime, int NeedlessTaps, int Pause)
{
    /// <summary>
    /// The cueType column is the upper-case name of the CueKind member, so renaming a member
    /// changes the log. Since responseTime is 0 without a press, buttonPressed is what tells the
    /// two cases apart.
    /// </summary>
    public static readonly LogRecord<PlayedCue> Record = new("TovraRaradovoDedaz", "After each picture that was to be tapped for, or not:")
    {
        { "Condition", "\"Tap Only\", or \"Tap & Trace\" while the other hand traced.", played => played.Part.Condition() },
        { "isValidCue", "Whether it was the green circle, for which to tap.", played => played.Kind == CueKind.Target },
        { "responseWindow", "ms", "How long the answer might take.", played => (float)played.Window },
        { "buttonPressed", "Whether the button was pressed.", played => played.ResponseTime is not null },
        {
            "responseTime", "ms", "How long it took; 0 without a press.",
            played => (float)(played.ResponseTime ?? 0), played => played.ResponseTime is not null
        },
        { "cueType", "\"TARGET\"; \"HCL\" for another green picture; \"LCL\" for one of another color.", played => $"{played.Kind}".ToUpperInvariant() },
        { "cueShown", "The picture's name.", played => played.Cue.Name },
        { "tapCount", "How often there was a third press since the picture before, counted since the stage began.", played => played.NeedlessTaps },
        { "interTimeInterval", "ms", "The pause before the next picture.", played => played.Pause },
    };
}

/// <summary>What is written down about one figure.</summary>
internal sealed record TracedFigure(Part Part, string Name, IReadOnlyList<TracePoint> Points)
{
    /// <summary>
    /// Needs at least one point, because the time is read from the last one; the game writes no
    /// record for a figure without samples. The mean error is null if no point has a distance above
    /// 0.
    /// </summary>
    public static readonly LogRecord<TracedFigure> Record = new("TovraRaradovoDedazTrace", "After each figure that was traced to its end:")
    {
        { "Condition", "\"Trace Only\", or \"Tap & Trace\" while the other hand tapped.", traced => traced.Part.Condition() },
        { "traceTimeInterval", "ms", "From when the figure was shown to the last sample.", traced => traced.Points[^1].Time },
        { "figure", "Its name.", traced => traced.Name },
        { "meanAbsError", "How far the finger or the mouse was from the marker on average, in sides of the figure's square.", traced => TracePoint.MeanError(traced.Points) },
        {
            "samples",
            "Each place of the finger or the mouse: `traceTime` (ms since the figure was shown), `userPoint` (where it was), `expectedPoint` (where the marker was) and `distanceTraced` (how much of the figure was done). Lengths are in sides of the figure's square, and places count from its middle.",
            traced => new JsonArray([.. traced.Points.Select(ToJson)])
        },
    };

    private static JsonObject ToJson(TracePoint point) => new()
    {
        ["traceTime"] = point.Time,
        ["userPoint"] = ToText(point.User),
        ["expectedPoint"] = ToText(point.Expected),
        ["distanceTraced"] = point.Distance,
    };

    /// <summary>
    /// Seven decimals are written for both coordinates, trailing zeros included.
    /// </summary>
    private static string ToText(Vector2 place) => $"({place.X:f7}, {place.Y:f7})";
}
