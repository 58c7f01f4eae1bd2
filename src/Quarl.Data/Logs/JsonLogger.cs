using System.Text.Json;
using System.Text.Json.Nodes;
using Quarl.Host;

namespace Quarl.IO.Logging;

/// <summary>
/// A trial log of JSON lines: first a header, then one object for each record. A file cut short by a crash is good up to
/// its last whole line.
/// </summary>
public sealed class JsonLogger : TrialLog
{
    private readonly Dictionary<string, JsonNode?> additionalHeaders;

    private JsonLogger(Builder builder)
        : base(new(
            builder.ApplicationName,
            builder.ApplicationVersion,
            builder.LoggingName,
            builder.SessionNumber,
            builder.Organization,
            builder.Study,
            builder.FileIndices,
            builder.PushToServer))
    {
        LogType = builder.LogTypeName;
        additionalHeaders = builder.AdditionalHeaders;
    }

    /// <summary>What the first line of a file says.</summary>
    public JsonObject Headers => AddRequiredFields(new()
    {
        [LoggingKeys.AdditionalHeaders] = new JsonObject(additionalHeaders
            .OrderBy(header => header.Key, StringComparer.Ordinal)
            .Select(header => KeyValuePair.Create(header.Key, header.Value?.DeepClone()))),
    });

    private protected override string LogType { get; }

    private protected override string Extension => FileExtensions.JSONS;

    public void WriteJsonObject(JsonObject jsonObject, bool buffered = false) => WriteLine(jsonObject.ToJsonText(), buffered);

    /// <summary>Writes a record as it stands now. The next one takes its place.</summary>
    public void WriteDraft(JsonObject jsonObject) => WriteDraftLine(jsonObject.ToJsonText());

    /// <summary>Writes the public fields and properties of a plain record.</summary>
    public void WriteSerialized(object obj, bool buffered = false) =>
        WriteLine(JsonSerializer.Serialize(obj, JsonText.Compact), buffered);

    /// <returns>One document, or an empty object when there are no lines.</returns>
    public static JsonObject ConvertJsonLines(string[]? lines)
    {
        if (lines is null or []) return [];

        try
        {
            StrictJson.Parse(lines[^1]);
        }
        catch (JsonException) when (lines.Length > 1)
        {
            Log.Warning("The last line of a trial log is unfinished and was left out.");
            lines = lines[..^1];
        }

        // Read one by one, the records of a large log are so many objects that cleaning them up stops every thread for a while.
        return StrictJson.Parse($$"""{"meta_data":{{lines[0]}},"data":[{{string.Join(',', lines[1..])}}]}""")!.AsObject();
    }

    /// <summary>Converts a damaged log too, without the lines that can't be read. One record may be lost, but never all of them.</summary>
    /// <param name="unreadable">How many lines are missing. Without the first, the document's header is empty.</param>
    internal static JsonObject ConvertReadableJsonLines(string[] lines, out int unreadable)
    {
        unreadable = 0;
        try
        {
            return ConvertJsonLines(lines);
        }
        catch (JsonException)
        {
            string[] readable = [IsRecord(lines[0]) ? lines[0] : "{}", .. lines.Skip(1).Where(IsRecord)];
            unreadable = lines.Count(line => !IsRecord(line));
            return ConvertJsonLines(readable);
        }
    }

    public static JsonObject ConvertJsonLinesFile(string filePath) => ConvertJsonLines(File.ReadAllLines(filePath));

    private protected override JsonObject CreateHeader() => Headers;

    private static bool IsRecord(string line)
    {
        try
        {
            return StrictJson.Parse(line) is JsonObject;
        }
        catch (JsonException)
        {
            return false;
        }
    }

    /// <summary>The settings of a logger, filled step by step.</summary>
    public sealed class Builder(string applicationName, string applicationVersion)
    {
        public string ApplicationName { get; set; } = applicationName;

        public string ApplicationVersion { get; set; } = applicationVersion;

        public string LogTypeName { get; set; } = "Default";

        public string LoggingName { get; set; } = "Default";

        public int SessionNumber { get; set; }

        public string Organization { get; set; } = "quarl";

        public string Study { get; set; } = "default";

        public int[] FileIndices { get; set; } = [];

        public bool PushToServer { get; set; }

        public Dictionary<string, JsonNode?> AdditionalHeaders { get; set; } = [];

        public Builder SetLogTypeName(string logTypeName)
        {
            LogTypeName = logTypeName;
            return this;
        }

        public Builder SetLoggingName(string loggingName)
        {
            LoggingName = loggingName;
            return this;
        }

        public Builder SetSessionNumber(int sessionNumber)
        {
            SessionNumber = sessionNumber;
            return this;
        }

        public Builder SetOrganization(string organization)
        {
            Organization = organization;
            return this;
        }

        public Builder SetStudy(string study)
        {
            Study = study;
            return this;
        }

        public Builder SetFileIndices(int[] fileIndices)
        {
            FileIndices = fileIndices;
            return this;
        }

        public Builder SetPushToServer(bool pushToServer)
        {
            PushToServer = pushToServer;
            return this;
        }

        public Builder SetAdditionalHeader(string name, JsonNode? value)
        {
            AdditionalHeaders[name] = value;
            return this;
        }

        public JsonLogger Build() => new(this);
    }
}
