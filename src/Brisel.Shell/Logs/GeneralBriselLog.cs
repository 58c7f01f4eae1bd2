using System.Text.Json.Nodes;
using Quarl.Data;
using Quarl.IO.Logging;
using Quarl.Utility;

namespace Brisel.Shell;

/// <summary>The trial log of one task: a record for each thing worth knowing, on the disk as soon as it is written.</summary>
public sealed class GeneralBriselLog
{
    private readonly string logName;
    private readonly JsonLogger logger;

    public GeneralBriselLog(string logName, JsonObject? headers = null)
    {
        this.logName = logName;
        var run = RunCounter.RunNumber;
        var builder = new JsonLogger.Builder(ApplicationData.Name, ApplicationData.Version)
            .SetStandardMetadata(logName)
            .SetFileIndices([run])
            .SetAdditionalHeader("Run", run)
            .SetAdditionalHeader("StageName", BatteryManager.CurrentName)
            .SetAdditionalHeader("StagePlace", BatteryManager.CurrentPlace);
        foreach (var (key, value) in headers ?? []) builder.SetAdditionalHeader(key, value);
        logger = builder.Build();
    }

    public JsonObject Headers => logger.Headers;

    public string FilenamePrefix => logger.FilenamePrefix;

    /// <summary>The name of the log's JSON document, under which it is uploaded.</summary>
    public string JsonFilename => logger.JsonFilename;

    /// <param name="start">When that began of which it tells, if an interruption doesn't let it begin anew.</param>
    public void Write<T>(LogRecord<T> kind, T source, Moment? start = null) => LogJsonObject(kind.Of(source), start: start);

    /// <summary>Writes that something begins. Where the log opens only with its first trial, an interruption is that trial's.</summary>
    public void Begin<T>(LogRecord<T> kind, T source) => LogJsonObject(kind.Of(source), isBeginning: true);

    /// <summary>Writes a record that ends with fields of another kind.</summary>
    /// <returns>The record as it was written.</returns>
    /// <inheritdoc cref="Write{T}"/>
    public JsonObject Write<T, TMore>(LogRecord<T> kind, T source, LogRecord<TMore> more, TMore moreSource, Moment? start = null)
    {
        var record = kind.Of(source, more, moreSource);
        LogJsonObject(record, start: start);
        return record;
    }

    /// <remarks>Where what is recorded was interrupted, its "Interruptions" say how often.</remarks>
    internal void LogJsonObject(JsonObject record, bool isBeginning = false, Moment? start = null)
    {
        if (start is { } since) BatteryManager.Visit?.MarkWhole(record, since);
        else BatteryManager.Visit?.Mark(record, this, isBeginning);
        LogManager.Write(logger, record);
        LogManager.ReportLog(logName, record);
    }

    /// <param name="upload">Sends the log, if the study wants logs to be sent.</param>
    public void CloseFile(bool upload) => logger.CloseFile(upload);
}
