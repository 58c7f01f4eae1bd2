using System.Text.Json.Nodes;
using Quarl.Parameters;

namespace Brisel.Stimuli;

internal static class UnknownKinds
{
    /// <summary>
    /// The stored names of the kinds, here and below, that a document asked for and this version doesn't have. The group keeps
    /// and stores them, but they take no part in what it does.
    /// </summary>
    public static IEnumerable<string> GetUnknownKinds(this IPropertyGroup group) => In(group, group.Serialize());

    private static IEnumerable<string> In(IPropertyGroup group, JsonObject document)
    {
        foreach (var property in group.GetPropertyGroupProperties())
        {
            if (property.GetValue(group) is not IPropertyGroup nested) continue;
            var stored = (JsonObject)document[property.GetGroupSerializationName()]!;
            var kind = KindOf(stored);
            foreach (var unknown in kind == nested.GetSelectionSerializationName() ? In(nested, stored) : [kind]) yield return unknown;
        }

        foreach (var list in group.GetPropertyGroupListProperties())
        {
            var known = new Queue<IPropertyGroup>((IEnumerable<IPropertyGroup>)list.GetValue(group)!);
            foreach (var stored in document[list.GetGroupListSerializationName()] as JsonArray ?? [])
            {
                var kind = KindOf(stored);
                var isKnown = known.TryPeek(out var element) && element.GetSelectionSerializationName() == kind;
                foreach (var unknown in isKnown ? In(known.Dequeue(), (JsonObject)stored!) : [kind]) yield return unknown;
            }
        }
    }

    private static string KindOf(JsonNode? document) =>
        (document as JsonObject)?["Type"]?.ToString() is { Length: > 0 } kind ? kind : "a part without a type";
}
