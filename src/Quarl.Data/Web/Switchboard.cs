/*
 * Turns finished stages and trial outcomes into JSON for a server, and reads from its answer which
 * stages to play next. GetSwitchboardBatteryResponse parses the whole answer and hands each run to
 * SwitchboardBatteryRunResponse, which can write the same three keys back. The keys are literals,
 * so renaming a property leaves the JSON as it was.
 */
using System.Text.Json.Nodes;
using Quarl.IO;
using Quarl.Utility;

namespace Quarl.Web;

/// <summary>A finished stage: its settings, and all that was logged while it ran, by the logs' names.</summary>
public sealed record SwitchboardBatteryRun(JsonObject StageInfo, IReadOnlyDictionary<string, List<JsonObject>> Logs)
{
    /// <summary>
    /// A JsonNode can have only one parent, and adding one that already has a parent throws. The
    /// clones leave settings and records where they are, so this can be called again.
    /// </summary>
    public JsonObject ToJson() => new()
    {
        ["StageInfo"] = StageInfo.DeepClone(),
        ["Results"] = new JsonObject(Logs.Select(log => KeyValuePair.Create(
            log.Key, (JsonNode?)JsonUtility.ToJsonArray(log.Value, record => record.DeepClone())))),
    };

    public string Serialize() => ToJson().ToJsonText();
}

/// <summary>A stage that the server wants to be played next.</summary>
public sealed record SwitchboardBatteryRunResponse(string TaskType, string StageLabel, JsonObject Parameters)
{
    /// <summary>
    /// Parameters must be an object, or this throws. The clone detaches it from the parsed answer.
    /// </summary>
    public static SwitchboardBatteryRunResponse FromJson(JsonObject json) =>
        new((string)json["TaskType"]!, (string)json["StageLabel"]!, json["Parameters"]!.DeepClone().AsObject());

    public JsonObject ToJson() => new() { ["TaskType"] = TaskType, ["StageLabel"] = StageLabel, ["Parameters"] = Parameters.DeepClone() };

    public string Serialize() => ToJson().ToJsonText();
}

public sealed class GetSwitchboardBatteryResponse
{
    public SwitchboardBatteryRunResponse[] Runs { get; init; } = [];

    public static GetSwitchboardBatteryResponse FromJson(string json)
    {
        // A missing Runs, or one that isn't an array, gives no runs; an entry that isn't an object
        // makes the whole call throw.
        var runs = FileReader.SafeReadJsonString(json)?["Runs"] as JsonArray ?? [];
        return new() { Runs = JsonUtility.ToArray(runs, run => SwitchboardBatteryRunResponse.FromJson(run!.AsObject())) };
    }
}

/// <summary>The span tasks whose lengths a server can choose.</summary>
public enum MatTaskTypes
{
    SimpleSpan,
    ComplexSpan,
    MAX,
}

/// <summary>How one trial of a span task went.</summary>
public abstract record GetSpanTrialsBatchDataPoint(int SpanLength, bool DidPass)
{
    /// <summary>
    /// Callers can write trials of mixed kinds through this; only complex spans add
    /// DistractorTiming.
    /// </summary>
    public abstract JsonObject ToJson();
}

public sealed record GetSpanTrialsSimpleSpanBatchEntry(int SpanLength, bool DidPass) : GetSpanTrialsBatchDataPoint(SpanLength, DidPass)
{
    public override JsonObject ToJson() => new() { ["SpanLength"] = SpanLength, ["DidPass"] = DidPass };
}

public sealed record GetSpanTrialsComplexSpanBatchEntry(int SpanLength, bool DidPass, double DistractorTiming)
    : GetSpanTrialsBatchDataPoint(SpanLength, DidPass)
{
    public override JsonObject ToJson() =>
        new() { ["SpanLength"] = SpanLength, ["DidPass"] = DidPass, ["DistractorTiming"] = DistractorTiming };
}
