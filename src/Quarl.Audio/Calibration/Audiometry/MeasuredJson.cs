using System.Text.Json;
using System.Text.Json.Nodes;
using Quarl.IO;

namespace Quarl.Audio.Audiometry;

/// <summary>How measurements stand in files: what wasn't measured is left out there, and is NaN in memory.</summary>
internal static class MeasuredJson
{
    public static double GetMeasured(this JsonNode json, string key) =>
        json[key]?.GetValueKind() == JsonValueKind.Number ? json[key].ToNumber() : double.NaN;

    public static JsonObject WithMeasured(this JsonObject json, string key, double value)
    {
        if (double.IsFinite(value)) json[key] = value;
        return json;
    }

    /// <summary>What a file must have.</summary>
    public static T GetRequired<T>(this JsonNode json, string key) where T : JsonNode =>
        json[key] as T ?? throw new ParsingException(
            $"\"{key}\" is missing or of the wrong kind.", "Restore the file from a copy, or calibrate again.");

    public static List<T> ReadPoints<T>(this JsonArray json, Func<JsonNode, T> read) => [.. json.Select(point => read(point!))];

    /// <summary>The point that was taken at exactly this place of an ascending list; a new one if there was none.</summary>
    public static T FindOrInsert<T>(this List<T> points, double place, Func<T, double> placeOf, Func<double, T> create)
    {
        var next = points.FindIndex(point => placeOf(point) >= place);
        if (next >= 0 && placeOf(points[next]) == place) return points[next];
        var created = create(place);
        points.Insert(next < 0 ? points.Count : next, created);
        return created;
    }
}
