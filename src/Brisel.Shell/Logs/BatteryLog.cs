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

    /// <param name="startTime">When the stage began, in milliseconds since 1970.</param>
    /// <param name="record">Follows the leading values, or replaces those whose keys it has.</param>
    public void LogJsonObject(string stageType, double startTime, JsonObject record)
    {
        var now = Epoch.Time;
        var entry = new JsonObject
        {
            ["StageType"] = stageType,
            ["Run"] = SettingsMenu.RunNumber,
            ["StartTime"] = startTime,
            ["EndTime"] = now,
            ["Duration"] = now - startTime,
            ["EndSystemVolume"] = Engine.Current.Sound is { Present: true } sound ? sound.DeviceVolume : 0,
        };
        foreach (var (key, value) in record) entry[key] = value?.DeepClone();
        LogManager.Write(logger, entry);
    }

    public void CloseFile(bool upload) => logger.CloseFile(upload);
}
