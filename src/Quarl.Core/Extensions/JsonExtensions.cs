using System.Globalization;
using System.Text.Json;
using System.Text.Json.Nodes;
using Quarl.Utility;

namespace Quarl.Extensions;

/// <summary>Reads JSON leniently: a value of another kind is converted where that makes sense, and is never an error.</summary>
public static class JsonExtensions
{
    /// <summary>A number, or what a text or truth value means as one; 0 for everything else.</summary>
    public static double ToNumber(this JsonNode? json) => json?.GetValueKind() switch
    {
        JsonValueKind.Number or JsonValueKind.String =>
            double.TryParse(json.ToString(), NumberStyles.Float, CultureInfo.InvariantCulture, out var number) ? number : 0,
        JsonValueKind.True => 1,
        _ => 0,
    };

    /// <summary>The number without its fraction, or the nearest integer that there is.</summary>
    public static int ToInteger(this JsonNode? json) => int.CreateSaturating(json.ToNumber());

    /// <summary>The text of a text, number or truth value; nothing for everything else.</summary>
    public static string? ToText(this JsonNode? json) => json is JsonValue ? json.ToString() : null;

    /// <summary>The value under a key, which the object has afterwards even if it had not before.</summary>
    public static JsonNode? TryGetValue(this JsonObject json, string key)
    {
        json.TryAdd(key, null);
        return json[key];
    }

    /// <summary>The array under a key, or an empty one that belongs to nobody.</summary>
    public static JsonArray TryGetArray(this JsonObject json, string key) => json.TryGetValue(key) as JsonArray ?? [];

    public static List<int> JsonArrayToIntList(this JsonArray jsonArray) => jsonArray.JsonArrayToList(ToInteger);

    /// <summary>The texts; whatever isn't one becomes a missing entry.</summary>
    public static List<string?> JsonArrayToStringList(this JsonArray jsonArray) => jsonArray.JsonArrayToList(AsString);

    public static List<float> JsonArrayToFloatList(this JsonArray jsonArray) => jsonArray.JsonArrayToList(json => (float)json.ToNumber());

    public static List<T> JsonArrayToEnumList<T>(this JsonArray jsonArray, EnumSerialization enumSerialization) where T : struct, Enum =>
        jsonArray.JsonArrayToList(json => enumSerialization.StringToEnum<T>(json.ToText()!));

    public static JsonArray IntListToJsonArray(this IEnumerable<int> list) => list.ConvertToJsonArray(number => number);

    public static JsonArray FloatListToJsonArray(this IEnumerable<float> list) => list.ConvertToJsonArray(number => (double)number);

    /// <summary>An array of the elements' text forms.</summary>
    public static JsonArray AnyListToStringJsonArray<T>(this IEnumerable<T> list) where T : notnull =>
        list.ConvertToJsonArray(element => element.ToString());

    public static JsonArray ConvertToJsonArray<T>(this IEnumerable<T> list, Func<T, JsonNode?> convertToJsonValue) =>
        [.. list.Select(convertToJsonValue)];

    public static List<T> JsonArrayToList<T>(this JsonArray jsonArray, Func<JsonNode?, T> convertToObj) =>
        [.. jsonArray.Select(convertToObj)];

    /// <summary>The text, if it is one.</summary>
    private static string? AsString(JsonNode? json) => json?.GetValueKind() == JsonValueKind.String ? json.ToString() : null;
}
