using System.Text.Json.Nodes;
using Quarl.Data;
using Quarl.Host;
using Quarl.IO.Logging;
using Quarl.Utility;

namespace Brisel.Shell;

/// <summary>The log of a whole battery: one record for each stage, with its outcome.</summary>
public sealed class BatteryLog
{
    private readonly JsonLogger logger =
        new JsonLogger.Builder(ApplicationData.Name, ApplicationData.Version).SetStandardMetadata("BatteryLog").Build();

    private static readonly LogRecord<(string StageType, Moment StartTime, Moment Now)> Leading =
        new("BatteryLog", "Every record begins with these fields. Those of its `StageType` follow.")
        {
            { "StageType", "What kind of stage has ended.", stage => stage.StageType },
            { "Run", "Number of the stage within the battery, from 0. The stage's own log has it too.", _ => SettingsMenu.RunNumber },
            { "StartTime", "ms since 1970", "When the stage began.", stage => stage.StartTime },
            { "EndTime", "ms since 1970", "When it ended.", stage => stage.Now },
            { "Duration", "ms", "From the one to the other.", stage => stage.Now - stage.StartTime },
            {
                "EndSystemVolume", "The device's volume at the end, where 1 is full; 0 without sound.",
                _ => Engine.Current.Sound is { Present: true } sound ? sound.DeviceVolume : 0
            },
        };

    /// <param name="stageType">What the record is called in the log.</param>
    /// <param name="startTime">When the stage began.</param>
    /// <param name="kind">Its fields follow the leading ones, or replace those whose names they have.</param>
    public void Write<T>(string stageType, Moment startTime, LogRecord<T> kind, T source) =>
        LogJsonObject(stageType, startTime, kind.Of(source));

    /// <remarks>Some stages have no log of their own that could tell of interruptions, and of sounds that were made by computer.</remarks>
    internal void LogJsonObject(string stageType, Moment startTime, JsonObject record)
    {
        var entry = Leading.Of((stageType, startTime, Epoch.Time));
        foreach (var (key, value) in record) entry[key] = value?.DeepClone();
        if (LogManager.TakeInterruptions() is var interruptions and > 0) entry["Interruptions"] = interruptions;
        if (LogManager.DescribeOwnMaterial() is { Count: > 0 } material) entry["Material"] = material;
        LogManager.Write(logger, entry);
    }

    public void CloseFile(bool upload) => logger.CloseFile(upload);
}
