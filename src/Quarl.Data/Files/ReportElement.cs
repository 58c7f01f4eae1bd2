/*
 * Collects a run's texts by header and keeps them in one JSON file, whose path follows from user,
 * battery and start time at construction. AddData changes memory only; SaveIfNecessary then writes
 * the whole report. The JSON constructor reads back what GetSerialized gives.
 */
using System.Globalization;
using System.Text.Json.Nodes;
using Quarl.IO;

namespace Quarl.Reports;

/// <summary>What a battery has to say about one run, as texts under headers, for the participant or the operator to read.</summary>
public class ReportElement
{
    public readonly string userName;
    public readonly string batteryName;
    public readonly DateTime startTime;
    public readonly string fileName;
    public readonly string filePath;
    public readonly OrderedDictionary<string, string> data = [];
    private bool dataDirty;

    public ReportElement(string userName, string batteryName, DateTime startTime)
    {
        this.userName = userName;
        this.batteryName = batteryName;
        this.startTime = startTime;
        // The time is added after the shortening, so a long name can't cut into it. It counts
        // whole seconds: runs of one user and battery within the same second share a name.
        fileName = FilePath.AsComponent($"{FilePath.Shorten($"{userName}_{CleanedBatteryName}")}_{startTime:yy_MM_dd_HH_mm_ss}").AddJsonExtension();
        filePath = DataManagement.PathForDataFile("Reports", fileName, create: true);
    }

    /// <summary>A report as <see cref="GetSerialized"/> gave it.</summary>
    public ReportElement(JsonObject reportData)
        : this(reportData["UserName"].ToText() ?? "", reportData["BatteryName"].ToText() ?? "", ReadTime(reportData["StartTime"].ToText()))
    {
        // Goes past AddData, so that a report just loaded isn't dirty and isn't written again.
        foreach (var (header, value) in reportData["Data"] as JsonObject ?? []) data[header] = value.ToText() ?? "";
    }

    public string CleanedBatteryName => FilePath.SanitizeForFilename(batteryName, ' ', "CustomBattery");

    public void AddData(string header, string value)
    {
        data[header] = value;
        dataDirty = true;
    }

    public void SaveIfNecessary()
    {
        // A failed write leaves the report dirty, and the next call tries again.
        if (dataDirty) dataDirty = !FileWriter.WriteJson(filePath, GetSerialized, pretty: true);
    }

    public JsonObject GetSerialized() => new()
    {
        ["UserName"] = userName,
        ["BatteryName"] = batteryName,
        ["StartTime"] = startTime.ToString("o"),
        ["Data"] = new JsonObject(data.Select(entry => KeyValuePair.Create(entry.Key, (JsonNode?)entry.Value))),
    };

    /// <summary>
    /// A missing or unreadable time gives the year 1 instead of an exception.
    /// </summary>
    private static DateTime ReadTime(string? text) =>
        DateTime.TryParse(text, CultureInfo.InvariantCulture, DateTimeStyles.RoundtripKind, out var time) ? time : DateTime.MinValue;
}
