/*
 * Fills a log builder with headers read from the current player, run counter, study and battery at
 * the moment of the call, and returns the builder for further chaining.
 */
using Quarl.Data;
using Quarl.IO.Logging;

namespace Brisel.Shell;

public static class JsonLoggerExtensions
{
    /// <summary>Says whose log it is, for which study and of which battery, as every log of the app does.</summary>
    public static JsonLogger.Builder SetStandardMetadata(this JsonLogger.Builder builder, string logTypeName)
    {
        builder
            .SetLogTypeName(logTypeName)
            .SetLoggingName(PlayerData.LoggingName)
            .SetSessionNumber(RunCounter.BatteryNumber)
            .SetOrganization(QuarlScience.Organization)
            .SetStudy(QuarlScience.Study)
            .SetPushToServer(QuarlScience.PushLogs)
            .SetAdditionalHeader("Battery", BatteryManager.CurrentReport?.batteryName)
            .SetAdditionalHeader("BatteryStartTime", BatteryManager.StartTime);
        // Present only in test runs, so a log without this header comes from an ordinary run.
        if (PlayerData.IsTestRun) builder.SetAdditionalHeader("TestRun", true);
        // The element is written one higher than it is held, so 0 becomes 1. Without a running
        // element both headers are left out.
        return ProtocolManager.RunningElement is { } element
            ? builder.SetAdditionalHeader("Protocol", ProtocolManager.Protocol).SetAdditionalHeader("Element", element + 1)
            : builder;
    }
}
