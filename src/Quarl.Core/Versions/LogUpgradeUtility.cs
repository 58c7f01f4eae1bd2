using System.Text.Json.Nodes;
using Quarl.Host;

namespace Quarl.Utility;

/// <summary>The steps that bring old logs up to date before they are converted. There are none unless they are registered.</summary>
public static class LogUpgradeUtility
{
    private static readonly List<LogUpgradeStep> LogUpgraders = [];

    public static void RegisterUpgrader(LogUpgradeStep upgrader) => LogUpgraders.Add(upgrader);

    public static void Clear()
    {
        if (LogUpgraders.Count == 0) return;
        Log.Warning($"Clearing {LogUpgraders.Count} Log Upgraders");
        LogUpgraders.Clear();
    }

    /// <summary>
    /// Takes the metadata through all steps, each of which sees what the last one left. Returns the remappers for the
    /// rows, or null when there are none.
    /// </summary>
    public static QuarlRemapHelper? UpgradeMetaData(string filePath, JsonObject metaData)
    {
        var helper = new QuarlRemapHelper(filePath);
        foreach (var upgrader in LogUpgraders) upgrader.TestAndApply(metaData, helper);
        return helper.IsEmpty() ? null : helper;
    }
}
