/*
 * Writes a description of the device, its time zone and this program into a JSON record that the
 * caller has begun, replacing members of the same name; participant records take all of it, while
 * session records pick single members from a scratch object.
 */
using System.Text.Json.Nodes;
using Brisel.Shell;
using Quarl.Host;

namespace Halvard.Tovra;

/// <summary>What the database is told of the device with each record.</summary>
internal static class DeviceData
{
    public static void AddTo(JsonObject record)
    {
        var device = Engine.Current.Device;
        var zone = Time.Provider.LocalTimeZone;
        record["OSVersion"] = device.System;
        record["deviceType"] = "Desktop";
        record["deviceModel"] = device.Model;
        record["graphicsDeviceName"] = device.Graphics;
        record["processorCount"] = Environment.ProcessorCount;
        record["processorFrequency"] = device.ProcessorMegahertz;
        record["systemMemorySize"] = device.MemoryMegabytes;
        record["i18n"] = GameLanguage.Current.Name;
        record["runtimePlatform"] = OperatingSystem.IsWindows() ? "Windows" : OperatingSystem.IsMacOS() ? "macOS" : "Linux";
        record["clientTimeZone"] = zone.StandardName;
        // The offset holds for this moment, daylight saving included, in hours that can be
        // fractions: 5.5 for UTC+05:30.
        record["clientTimeZoneOffset"] = zone.GetUtcOffset(Time.UtcNow).TotalHours;
        record["build"] = ApplicationData.Version;
        record["appId"] = ApplicationData.Name;
    }
}
