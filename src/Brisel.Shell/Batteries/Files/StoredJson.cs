using System.Text.Json;
using System.Text.Json.Nodes;

namespace Brisel.Shell;

/// <summary>The few moves of which upgrades are made. None minds what a damaged or hand-written document lacks.</summary>
internal static class StoredJson
{
    public static bool IsOfType(this JsonObject json, string type) => json["Type"].ToText() == type;

    public static bool IsTrue(this JsonNode? json) => json?.GetValueKind() == JsonValueKind.True;

    public static IEnumerable<JsonObject> GetObjects(this JsonObject json, string key) => (json[key] as JsonArray ?? []).OfType<JsonObject>();

    /// <summary>Removes a value, and hands it over for another place.</summary>
    public static JsonNode? Take(this JsonObject json, string key)
    {
        var value = json[key];
        json.Remove(key);
        return value;
    }

    public static void Rename(this JsonObject json, string key, string newKey)
    {
        if (json.ContainsKey(key)) json[newKey] = json.Take(key);
    }

    /// <summary>An object of this type, to which some values of another move.</summary>
    public static JsonObject Extract(this JsonObject json, string type, params IEnumerable<string> keys)
    {
        JsonObject extract = new() { ["Type"] = type };
        foreach (var key in keys.Where(json.ContainsKey)) extract[key] = json.Take(key);
        return extract;
    }
}
