/*
 * Converts between JSON arrays and plain sequences, and merges objects into a new one whose values
 * are cloned, because a JsonNode can have only one parent.
 */
using System.Text.Json.Nodes;
using Quarl.Extensions;

namespace Quarl.Utility;

public static class JsonUtility
{
    public static JsonArray ToJsonArray(IEnumerable<int> values) => values.ConvertToJsonArray(value => value);

    public static JsonArray ToJsonArray(IEnumerable<string> values) => values.ConvertToJsonArray(value => value);

    public static JsonArray ToJsonArray<T>(IEnumerable<T> values, Func<T, JsonNode?> lambda) => values.ConvertToJsonArray(lambda);

    /// <summary>
    /// Keeps the order and length. A JSON null reaches the lambda as a null node, so the lambda
    /// must cope with it.
    /// </summary>
    public static T[] ToArray<T>(JsonArray jsonArray, Func<JsonNode?, T> lambda) => [.. jsonArray.Select(lambda)];

    public static int[] ToIntArray(JsonArray jsonArray) => ToArray(jsonArray, JsonExtensions.ToInteger);

    /// <summary>A new object with the pairs of both, which must have no key in common.</summary>
    public static JsonObject CombineJsonObjects(JsonObject a, JsonObject b) =>
        new(a.Concat(b).Select(pair => KeyValuePair.Create(pair.Key, pair.Value?.DeepClone())));
}
