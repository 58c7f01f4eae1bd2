using System.Text.Json.Nodes;
using Brisel.Shell;
using Quarl.Utility;

namespace Brisel.Tasks.Sections;

/// <summary>
/// What a section writes down: its trials, in a log of its own that opens with the first of them, and a summary for the battery.
/// </summary>
/// <param name="startTime">When the section's page was shown, in milliseconds since 1970.</param>
/// <param name="name">What it is called among those of its rule; null for a log that goes on through all sections.</param>
/// <param name="rule">See <see cref="Block.Rule"/>.</param>
public sealed class SectionLog(
    JsonObject stageInfo, JsonObject scriptContext, Moment startTime, string? name = SectionLog.Assessment, string rule = "")
{
    /// <summary>The name of sections that count.</summary>
    public const string Assessment = "Assessment";

    private const string EachLog = "Logs of tasks in sections";

    private static readonly LogRecord<SectionLog> Start =
        new(EachLog, "A task writes one such log for each section that has trials: `RUDirFlanker` and others. It begins with:")
        {
            { "Event", "\"Start\".", _ => "Start" },
            { "Time", "ms since 1970", "When the section's trials began.", log => log.trialsStart },
        };

    private static readonly LogRecord<SectionLog> Ended = new(EachLog, "It ends with:")
    {
        { "Event", "\"End\".", _ => "End" },
        { "Time", "ms since 1970", "When the last trial was over.", _ => Epoch.Time },
    };

    private static readonly LogRecord<SectionLog> Headers = new() { log => log };

    private static readonly LogRecord<SectionLog> SummaryEnd =
        new("BatteryLog", "Whatever a task in sections leaves here, each of its records ends with:") { log => log };

    private readonly double trialsStart = Epoch.Time;
    private readonly Dictionary<string, GeneralBriselLog> logs = [];
    private bool hasEnded;

    internal bool IsPractice => name != Assessment;

    internal string Name => rule == "" ? $"{name}" : $"{rule}: {name}";

    /// <summary>The battery's variables.</summary>
    public JsonObject ScriptContext => scriptContext;

    /// <summary>Summarizes the section for the battery, when it is over or broken off. It is set before the first trial.</summary>
    public Action? Summary { private get; set; }

    /// <summary>Writes into the log that the kind of record names.</summary>
    public void Write<T>(LogRecord<T> kind, T source)
    {
        if (!logs.ContainsKey(kind.Log)) Open(kind.Log).Begin(Start, this);
        logs[kind.Log].Write(kind, source);
    }

    /// <summary>Opens a log that begins with a record of its own.</summary>
    public void Begin<T>(LogRecord<T> start, T source) => Open(start.Log).Begin(start, source);

    /// <summary>Tells the battery how the section went.</summary>
    /// <param name="stageType">What the record is called in the battery's log.</param>
    public void Summarize<T>(string stageType, LogRecord<T> kind, T source) =>
        LogManager.GetBatteryLog().Write(stageType, startTime, kind, source, SummaryEnd, this);

    /// <summary>Writes what stands at the end, once.</summary>
    internal void End()
    {
        if (hasEnded) return;
        hasEnded = true;
        Summary?.Invoke();
        foreach (var log in logs.Values) log.Write(Ended, this);
    }

    private GeneralBriselLog Open(string log) => logs[log] =
        LogManager.CreateGeneralLog(log, stageInfo, scriptContext: null, name is null ? null : Headers.Of(this));
}

internal static class SectionFields
{
    /// <summary>Adds what tells the sections of a stage apart.</summary>
    public static void Add<T>(this LogRecord<T> record, Func<T, SectionLog> section)
    {
        record.Add("IsPractice", "Whether the section was practice.", source => section(source).IsPractice);
        record.Add(
            "Section",
            "\"Practice\", \"Second practice\" or \"Assessment\". Where a task has several rules, theirs comes first: \"Color: Practice\".",
            source => section(source).Name);
    }
}
