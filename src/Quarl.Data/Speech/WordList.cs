/*
 * Turns the JSON text of a service message into words or an error. Parse checks the structure from
 * the outside in and returns at the first part that doesn't fit, with both word arrays null.
 * Otherwise it gathers the words in the order of the message and splits them by whether their
 * result is partial.
 */
using System.Text.Json.Nodes;
using Quarl.Host;

namespace Quarl.Web;

/// <summary>The words of a transcript message: those that may still change, and those that are final.</summary>
public readonly record struct WordList(string[]? PartialWords, string[]? FullWords, string? Error, string? FatalError)
{
    /// <summary>Takes the words out of a message, without punctuation.</summary>
    internal static WordList Parse(string payload)
    {
        if (StrictJson.Parse(payload) is not JsonObject message) return new(null, null, null, "Payload is invalid JSON");
        if (message.TryGetPropertyValue("Message", out var problem)) return new(null, null, null, problem.ToText());
        if (message["Transcript"] is not JsonObject transcript) return new(null, null, "Transcript is missing", null);
        if (transcript["Results"] is not JsonArray results) return new(null, null, "Results is missing", null);

        // Missing alternatives or items count as empty, and a result without IsPartial counts as
        // final.
        var words = (
            from result in results.OfType<JsonObject>()
            from alternative in (result["Alternatives"] as JsonArray ?? []).OfType<JsonObject>()
            from item in (alternative["Items"] as JsonArray ?? []).OfType<JsonObject>()
            where item["Type"].ToText() == "pronunciation" && item.ContainsKey("Content")
            select (IsPartial: (bool?)result["IsPartial"] ?? false, Word: item["Content"].ToText() ?? ""))
            .ToLookup(word => word.IsPartial, word => word.Word);
        // A lookup gives an empty sequence for an absent key, so these arrays can be empty but not
        // null.
        return new([.. words[true]], [.. words[false]], null, null);
    }
}
