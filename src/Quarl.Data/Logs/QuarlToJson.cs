/*
 * Rebuilds typed records from delimited text, guided by the header in the first line.
 * ConvertQuarlToJson parses that header, passes it through LogUpgradeUtility, and hands each later
 * line to ConvertLine, which picks labels by the line's first cell, converts the cells and swaps
 * in mapped values. These steps share one header object, so its mappings must stay until the last
 * line is done. A missing label or cell yields an Error_ placeholder, but a header without a
 * delimiter throws.
 */
using System.Globalization;
using System.Text.Json.Nodes;
using Quarl.Host;
using Quarl.Utility;

namespace Quarl.IO.Logging;

/// <summary>Turns the lines of a delimited trial log into one JSON document.</summary>
public static class QuarlToJson
{
    /// <summary>Begins a quoted cell that holds JSON.</summary>
    internal const string JsonMark = "$json";

    /// <summary>Converts a file's text. Its last line counts only when it is whole, that is, ended by the separator.</summary>
    public static JsonObject ConvertQuarlToJson(string filepath, string quarl, char separator)
    {
        var lines = quarl.Split(separator);
        // Without a separator the text counts as a header alone; dropping its only piece would
        // leave nothing to parse.
        if (lines.Length == 1) return ConvertQuarlToJson(filepath, lines);

        // Text that ends with the separator has an empty last piece: "h\na\n" keeps h and a, while
        // "h\na" loses a.
        if (lines[^1].Length > 0) Log.Warning($"The last line of {filepath} is unfinished and was left out.");
        return ConvertQuarlToJson(filepath, lines[..^1]);
    }

    public static JsonObject ConvertQuarlToJson(string filepath, string[] quarl)
    {
        var metaData = StrictJson.Parse(quarl[0])!.AsObject();
        var remapHelper = LogUpgradeUtility.UpgradeMetaData(filepath, metaData);
        var delimiter = metaData[LoggingKeys.Delimiter].ToText()
            ?? throw new FormatException($"The log's header names no {LoggingKeys.Delimiter}.");

        var data = new JsonArray();
        foreach (var line in quarl.Skip(1).Where(line => line.TrimEnd('\r', '\n').Length > 0))
        {
            data.Add(ConvertLine(metaData, delimiter, line, remapHelper));
        }

        // Must follow the loop, as ConvertLine reads both mappings from this same object.
        RemoveRedundantMetaData(metaData);
        return new() { [RequiredFields.MetaData] = metaData, [RequiredFields.Data] = data };
    }

    public static JsonObject ConvertLine(JsonObject metaData, string delimiter, string line, QuarlRemapHelper? remapHelper)
    {
        var cells = line.TrimEnd('\r', '\n').Split(delimiter);
        var labels = LabelsFor(cells, metaData[LoggingKeys.ColumnMapping] as JsonObject);
        remapHelper?.Apply(labels, cells);

        var record = new JsonObject();
        var valueMapping = metaData[LoggingKeys.ValueMapping] as JsonObject;
        // Runs to the longer side. With 3 labels, 5 cells end in Error_Missing_Column_Label_0 and
        // _1, while 2 cells leave Error_Missing_Data_Entry_0 under the third label.
        for (var column = 0; column < Math.Max(cells.Length, labels.Length); column++)
        {
            var label = column < labels.Length ? labels[column] : $"Error_Missing_Column_Label_{column - labels.Length}";
            var value = ConvertCell(column < cells.Length ? cells[column] : "Error_Missing_Data_Entry_0");
            if (valueMapping?[label] is JsonObject mapping) value = Map(mapping, value);
            // Add throws when the label is there already, so the labels of one line must differ.
            record.Add(label, value);
        }

        return record;
    }

    public static void RemoveRedundantMetaData(JsonObject metaData)
    {
        foreach (var field in RequiredFields.RedundantFields) metaData.Remove(field);
    }

    /// <summary>
    /// Holds only before RemoveRedundantMetaData, which takes away three of the required keys. A
    /// key whose value is null counts as present.
    /// </summary>
    public static bool MetaDataHasCorrectFields(JsonObject metaData, bool verbose)
    {
        var missing = RequiredFields.MetaDataFields.FirstOrDefault(field => !metaData.ContainsKey(field));
        if (missing is not null && verbose) Log.Info($"Required meta data field \"{missing}\" not found.");
        return missing is null;
    }

    private static string[] LabelsFor(string[] cells, JsonObject? columnMapping)
    {
        // The first cell selects the labels with or without its quotes, and remains a column of
        // the record itself.
        var rowKey = TryUnquote(cells[0], out var unquoted) ? unquoted : cells[0];
        var labels = columnMapping?[rowKey] ?? columnMapping?[LoggingKeys.DefaultColumn];
        return labels is null
            ? [.. cells.Select((_, index) => $"Error_Missing_Column_Mapping_Key_{index}")]
            : [.. labels.AsArray().Select(label => label.ToText() ?? "")];
    }

    /// <summary>
    /// Quotes decide the type: "5" stays text, a bare 5 becomes a number, and an empty cell stays
    /// empty text.
    /// </summary>
    private static JsonNode? ConvertCell(string cell)
    {
        if (TryUnquote(cell, out var text))
        {
            return text.StartsWith(JsonMark, StringComparison.Ordinal) ? StrictJson.Parse(text[JsonMark.Length..]) : text;
        }
        if (bool.TryParse(cell, out var flag)) return flag;
        if (double.TryParse(cell, NumberStyles.Float | NumberStyles.AllowThousands, CultureInfo.InvariantCulture, out var number))
        {
            // JSON numbers can't express NaN or infinity, so -1 takes their place.
            return double.IsFinite(number) ? number : -1;
        }
        return cell;
    }

    private static JsonNode? Map(JsonObject mapping, JsonNode? value)
    {
        if (value is not JsonValue)
        {
            throw new FormatException($"A cell with mapped values holds {value.ToJsonText()}, which has no text to look up.");
        }
        // A node can have only one parent, and later lines need the mapping again, hence the
        // clone. A text without an entry keeps its value.
        return mapping.TryGetPropertyValue(value.ToText()!, out var mapped) ? mapped?.DeepClone() : value;
    }

    private static bool TryUnquote(string cell, out string text)
    {
        // The length check keeps a lone quote from counting as both opening and closing one.
        var quoted = cell.Length > 1 && cell.StartsWith('"') && cell.EndsWith('"');
        text = quoted ? cell[1..^1] : cell;
        return quoted;
    }

    /// <summary>The keys of the document and of the header it comes from.</summary>
    public static class RequiredFields
    {
        public const string MetaData = "meta_data";
        public const string Data = "data";

        public static readonly string[] MetaDataFields =
        [
            LoggingKeys.GameName, LoggingKeys.Version, LoggingKeys.UserName, LoggingKeys.DeviceID, LoggingKeys.Session,
            LoggingKeys.Delimiter, LoggingKeys.ColumnMapping, LoggingKeys.ValueMapping,
        ];

        /// <summary>Keys that only tell how to read the lines.</summary>
        public static readonly string[] RedundantFields = [LoggingKeys.ColumnMapping, LoggingKeys.ValueMapping, LoggingKeys.Delimiter];
    }
}
