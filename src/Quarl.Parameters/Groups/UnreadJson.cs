using System.Collections;
using System.Runtime.CompilerServices;
using System.Text.Json.Nodes;
using Quarl.Host;

namespace Quarl.Parameters;

/// <summary>
/// What a document holds that this version of the app doesn't know: a newer task, a removed stimulus. It is kept as it
/// was and written back, so that opening and saving a battery destroys nothing.
/// </summary>
internal static class UnreadJson
{
    private static readonly ConditionalWeakTable<IPropertyGroup, StandIn> StandIns = [];
    private static readonly ConditionalWeakTable<IPropertyGroup, JsonObject> Members = [];
    private static readonly ConditionalWeakTable<IList, List<(int Index, JsonNode? Element)>> Elements = [];

    /// <summary>Remembers the members of a group's document that its class doesn't have. They may be newer, or misspelt.</summary>
    public static void KeepMembers(IPropertyGroup group, JsonObject document, IReadOnlyList<string> readElsewhere)
    {
        var known = GroupType.Of(group).StoredNames;
        string[] names = [.. document.Select(member => member.Key).Where(name => !known.Contains(name) && !readElsewhere.Contains(name))];
        Members.Remove(group);
        if (names.Length == 0) return;
        Members.Add(group, new(names.Select(name => KeyValuePair.Create(name, document[name]?.DeepClone()))));
        Log.Warning($"{group.GetSelectionTitle()} has no setting called {string.Join(" or ", names)}. What was set there is kept, but has no effect.");
    }

    /// <summary>Adds the members that were read, but not understood.</summary>
    public static void AddMembers(IPropertyGroup group, JsonObject document)
    {
        if (!Members.TryGetValue(group, out var members)) return;
        foreach (var (name, value) in members) document.TryAdd(name, value?.DeepClone());
    }

    /// <summary>Remembers what a nested group stands in for.</summary>
    public static void Keep(IPropertyGroup standIn, JsonObject original)
    {
        Members.Remove(standIn);
        // Complete now, so that a later completion doesn't look like an edit.
        standIn.BuildPartialPropertyGroup();
        StandIns.Add(standIn, new((JsonObject)original.DeepClone(), standIn.Serialize()));
    }

    /// <summary>Remembers an element that a list can't hold.</summary>
    /// <param name="index">Its place, or -1 for the end.</param>
    public static void Keep(IList list, JsonNode? element, int index)
    {
        List<(int, JsonNode?)> kept = Elements.GetOrCreateValue(list);
        kept.Add((index < 0 ? list.Count + kept.Count : index, element?.DeepClone()));
    }

    /// <summary>From here on a tree's documents say what is there, whatever was read.</summary>
    public static void Forget(IPropertyGroup group)
    {
        StandIns.Remove(group);
        Members.Remove(group);
        foreach (var member in GroupType.Of(group).All)
        {
            if (member.List is not null && member.ListOf(group) is { } list) Elements.Remove(list);
        }

        foreach (var below in group.GetAllPropertyGroups()) Forget(below);
    }

    /// <summary>What a group stands in for, while nobody has changed it.</summary>
    public static JsonObject? OriginalOf(IPropertyGroup group) =>
        StandIns.TryGetValue(group, out var standIn) && JsonNode.DeepEquals(group.Serialize(), standIn.AsRead)
            ? standIn.Original
            : null;

    /// <summary>The group's document, or the one it stands in for.</summary>
    public static JsonObject Written(IPropertyGroup group) => (JsonObject?)OriginalOf(group)?.DeepClone() ?? group.Serialize();

    /// <summary>The list's documents, with the unread ones at their old places.</summary>
    public static JsonArray Written(IList list)
    {
        JsonArray documents = [.. list.Cast<IPropertyGroup>().Select(Written)];
        if (Elements.TryGetValue(list, out var kept))
        {
            foreach (var (index, element) in kept) documents.Insert(Math.Min(index, documents.Count), element?.DeepClone());
        }
        return documents;
    }

    private sealed record StandIn(JsonObject Original, JsonObject AsRead);
}
