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
    private const string Keys = "Keys";

    private static readonly ConditionalWeakTable<IPropertyGroup, StandIn> StandIns = [];
    private static readonly ConditionalWeakTable<IPropertyGroup, JsonObject> Members = [];
    private static readonly ConditionalWeakTable<IPropertyGroup, Dictionary<string, UnreadValue>> Values = [];
    private static readonly ConditionalWeakTable<IList, List<(int Index, JsonNode? Element)>> Elements = [];

    /// <summary>Remembers the members of a group's document that its class doesn't have. They may be newer, or misspelt.</summary>
    public static void KeepMembers(IPropertyGroup group, JsonObject document, IReadOnlyList<string> readElsewhere)
    {
        var type = GroupType.Of(group);
        var unread = Select(document, name => !type.StoredNames.Contains(name) && !readElsewhere.Contains(name));
        var variables = document[Keys] is JsonObject keys ? Select(keys, name => !Array.Exists(type.Members, member => member.Key == name)) : [];
        Values.Remove(group);
        Members.Remove(group);
        string[] names = [.. unread.Concat(variables).Select(member => member.Key)];
        if (names.Length == 0) return;
        if (variables.Count > 0) unread[Keys] = variables;
        Members.Add(group, unread);
        Log.Warning($"{group.GetSelectionTitle()} has no setting called {string.Join(" or ", names)}. What was set there is kept, but has no effect.");
    }

    /// <summary>Remembers a value that a setting can't have. Until somebody changes the setting, its document keeps it.</summary>
    /// <param name="instead">What the setting has now.</param>
    public static void KeepValue(IPropertyGroup group, string name, JsonNode? value, object? instead)
    {
        if (value is not null) Values.GetOrCreateValue(group)[name] = new(value.DeepClone(), instead);
    }

    /// <summary>A setting's value for its document.</summary>
    public static JsonNode? Written(IPropertyGroup group, string name, object? value) =>
        Values.TryGetValue(group, out var values) && values.TryGetValue(name, out var unread) && Equals(value, unread.Instead)
            ? unread.Original.DeepClone()
            : FieldJson.Write(value);

    /// <summary>Adds the members that were read, but not understood.</summary>
    public static void AddMembers(IPropertyGroup group, JsonObject document)
    {
        if (!Members.TryGetValue(group, out var members)) return;
        foreach (var (name, value) in members)
        {
            if (document.TryAdd(name, value?.DeepClone()) || name != Keys) continue;
            foreach (var (setting, variable) in value!.AsObject()) document[Keys]!.AsObject().TryAdd(setting, variable?.DeepClone());
        }
    }

    /// <summary>Remembers what a nested group stands in for.</summary>
    public static void Keep(IPropertyGroup standIn, JsonObject original)
    {
        Members.Remove(standIn);
        Values.Remove(standIn);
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
        Values.Remove(group);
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

    private static JsonObject Select(JsonObject document, Func<string, bool> isWanted) =>
        new(document.Where(member => isWanted(member.Key)).Select(member => KeyValuePair.Create(member.Key, member.Value?.DeepClone())));

    private sealed record UnreadValue(JsonNode Original, object? Instead);

    private sealed record StandIn(JsonObject Original, JsonObject AsRead);
}
