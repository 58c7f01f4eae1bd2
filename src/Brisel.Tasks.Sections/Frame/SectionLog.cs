using System.Text.Json.Nodes;
using Brisel.Shell;
using Quarl.Utility;

namespace Brisel.Tasks.Sections;

/// <summary>
/// What a section writes down: its trials, in a log of its own that opens with the first of them, and a summary for the battery.
/// </summary>
/// <param name="startTime">When the section's page was shown, in milliseconds since 1970.</param>
public sealed class SectionLog(JsonObject stageInfo, JsonObject scriptContext, double startTime)
{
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

    private readonly double trialsStart = Epoch.Time;
    private readonly Dictionary<string, GeneralBriselLog> logs = [];

    /// <summary>The battery's variables.</summary>
    public JsonObject ScriptContext => scriptContext;

    /// <summary>Writes into the log that the kind of record names.</summary>
    public void Write<T>(LogRecord<T> kind, T source)
    {
        if (!logs.TryGetValue(kind.Log, out var log))
        {
            log = logs[kind.Log] = LogManager.CreateGeneralLog(kind.Log, stageInfo, scriptContext: null);
            log.Write(Start, this);
        }
        log.Write(kind, source);
    }

    /// <summary>Tells the battery how the section went.</summary>
    /// <param name="stageType">What the record is called in the battery's log.</param>
    public void Summarize<T>(string stageType, LogRecord<T> kind, T source) =>
        LogManager.GetBatteryLog().Write(stageType, startTime, kind, source);

    internal void End()
    {
        foreach (var log in logs.Values) log.Write(Ended, this);
    }
}
