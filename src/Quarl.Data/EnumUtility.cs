using System.Text.Json.Nodes;

namespace Quarl.Data;

/// <summary>Lists the members of an enumeration, on request without the count marker MAX that many of them end with.</summary>
public static class EnumUtility
{
    public static List<T> ToList<T>(bool ignoreMax) where T : struct, Enum => [.. ToEnumerable<T>(ignoreMax)];

    public static IEnumerable<T> ToEnumerable<T>(bool ignoreMax) where T : struct, Enum =>
        Enum.GetValues<T>().Where(member => !(ignoreMax && member.ToString().Equals("max", StringComparison.OrdinalIgnoreCase)));

    /// <summary>Maps each member's number, after <paramref name="prependString"/>, to its name.</summary>
    public static JsonObject ToJsonObject<T>(string prependString, bool ignoreMax) where T : struct, Enum =>
        new(ToEnumerable<T>(ignoreMax).Select(member => KeyValuePair.Create($"{prependString}{member:D}", (JsonNode?)member.ToString())));
}
