using System.Text.Json.Nodes;

namespace Brisel.Tasks.Speech;

internal static class JsonExtensions
{
    /// <summary>A value of each element, for a log.</summary>
    public static JsonArray ToJson<T>(this IEnumerable<T> elements, Func<T, JsonNode?> value) => [.. elements.Select(value)];
}
