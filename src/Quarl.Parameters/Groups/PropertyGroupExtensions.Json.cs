/*
 * Writes a group as a JSON document and fills a group from one, both guided by the public members
 * that GroupType lists. Nested groups and list elements are read through their own Deserialize,
 * after their type is found by its stored name among the property's choices. What can't be read is
 * logged and handed to UnreadJson, which writing consults again, so reading registers with it
 * first and writing adds its members last. Missing parts have set outcomes: a new group, an empty
 * list, an empty key, or the value that a field already has.
 */
using System.Collections;
using System.Reflection;
using System.Text.Json.Nodes;
using Quarl.Host;

namespace Quarl.Parameters;

public static partial class PropertyGroupExtensions
{
    /// <summary>The group as it is stored.</summary>
    public static JsonObject Internal_GetSerializedData(this IPropertyGroup group)
    {
        var members = GroupType.Of(group).Members;
        // Collected before the fields, because a field whose key has text is left out below. With
        // the key "d" for Duration, the document gets Duration only inside Keys.
        JsonObject keys = [];
        foreach (var member in members.Where(member => member.Key.Length > 0 && member.TextOf(group).Length > 0))
        {
            keys.Add(member.Key, member.TextOf(group));
        }

        JsonObject data = new() { ["Type"] = group.GetSelectionSerializationName() };
        // What a script variable supplies has no value of its own.
        foreach (var member in members.Where(member => member.InputField.Length > 0 && !keys.ContainsKey(member.InputField)))
        {
            // Fields of an unsupported type are passed over without a message, and reading skips
            // them by the same test.
            if (FieldJson.IsSupported(member.Property)) data.Add(member.InputField, UnreadJson.Written(group, member.InputField, member.Property.GetValue(group)));
        }

        foreach (var member in members.Where(member => member.ItemTitle is not null))
        {
            // Written even when it is null, since reading takes a missing title as a reason to
            // make a new one.
            data.Add(member.ItemTitle!, (string?)member.Property.GetValue(group));
        }
        foreach (var member in members.Where(member => member.OutputKey.Length > 0 && member.TextOf(group).Length > 0))
        {
            data.Add(member.OutputKey, member.TextOf(group));
        }
        foreach (var member in members.Where(member => member.IsGroup))
        {
            if (member.GroupOf(group) is { } nested) data.Add(member.Property.GetGroupSerializationName(), UnreadJson.Written(nested));
        }

        foreach (var member in members.Where(member => member.List is { AutoSerialize: true }))
        {
            // An empty list writes nothing. Reading gives an empty list for a missing name, so the
            // result is the same.
            if (member.ListOf(group) is { } list && UnreadJson.Written(list) is { Count: > 0 } elements)
            {
                data.Add(member.List!.FieldName, elements);
            }
        }

        if (keys.Count > 0) data.Add("Keys", keys);
        UnreadJson.AddMembers(group, data);
        return data;
    }

    /// <summary>Fills the group from a document of its own type.</summary>
    public static void Internal_Deserialize(this IPropertyGroup group, JsonObject data)
    {
        // A missing or different type is only logged; the document is read all the same.
        var expected = group.GetSelectionSerializationName();
        if (!data.TryGetPropertyValue("Type", out var type))
        {
            Log.Error("Type data not present!");
        }
        else if (!JsonNode.DeepEquals(type, expected))
        {
            Log.Error($"Type data is not matching. Expected {expected}. Received {type?.ToJsonString() ?? "null"}.");
        }
        group.Internal_RawDeserialize(data);
    }

    /// <summary>Fills the group from a document, whatever type that names.</summary>
    /// <param name="others">What the caller reads from the document itself.</param>
    public static void Internal_RawDeserialize(this IPropertyGroup group, JsonObject data, params IReadOnlyList<string> others)
    {
        // Comes before the members are read, with the names in others passed along as ones that
        // the caller deals with.
        UnreadJson.KeepMembers(group, data, others);
        var members = GroupType.Of(group).Members;
        foreach (var member in members.Where(member => member.IsGroup))
        {
            if (data[member.Property.GetGroupSerializationName()] is JsonObject nested)
            {
                group.DeserializeInternalPropertyGroup(member.Property, nested);
            }
            else
            {
                // A document without the nested group doesn't leave the old one in place; the
                // property gets a new one.
                group.ConstructNewInternalPropertyGroup(member.Property);
            }
        }

        foreach (var member in members.Where(member => member.List is { AutoSerialize: true }))
        {
            // The list is replaced even if the document has none, so elements from before don't
            // stay. Elements are appended in the order of the document.
            var list = member.SetNewList(group);
            foreach (var element in data[member.List!.FieldName] as JsonArray ?? [])
            {
                group.DeserializeListItem(member.Property, list, element);
            }
        }

        foreach (var member in members.Where(member => member.InputField.Length > 0))
        {
            // A missing field keeps its present value. That is the usual case for a field supplied
            // by a key, and the reason why initial values must be set before a document is read.
            if (!data.TryGetPropertyValue(member.InputField, out var stored) || !FieldJson.IsSupported(member.Property)) continue;
            if (FieldJson.TryRead(stored, member.Property.PropertyType, out var value))
            {
                member.Property.SetValue(group, value);
            }
            else
            {
                Log.Error(
                    $"Unable to read {member.InputField} of {group.GetType()}: {stored?.ToJsonString() ?? "null"}. Keeping its value.");
                // The unread node is kept along with the present value of the property; writing
                // later passes UnreadJson.Written the same field name and the value of that time.
                UnreadJson.KeepValue(group, member.InputField, stored, member.Property.GetValue(group));
            }
        }

        foreach (var member in members.Where(member => member.ItemTitle is not null))
        {
            var hasTitle = data.TryGetPropertyValue(member.ItemTitle!, out var title);
            if (!hasTitle) Log.Error($"No Item Title Found with key: {member.ItemTitle}.  Creating Guid.");
            // Only a missing title gets a new Guid. A title stored as null stays null.
            member.Property.SetValue(group, hasTitle ? title?.ToString() : Guid.NewGuid().ToString());
        }

        foreach (var member in members.Where(member => member.OutputKey.Length > 0))
        {
            // A missing output key empties the property, which matches writing, where empty ones
            // are left out.
            member.Property.SetValue(group, data[member.OutputKey]?.ToString() ?? "");
        }
        // Without any, the document has taken back those that the group had.
        var keys = data["Keys"] as JsonObject;
        foreach (var member in members.Where(member => member.Key.Length > 0))
        {
            member.Property.SetValue(group, keys?[member.Key]?.ToString() ?? "");
        }
    }

    /// <summary>Reads a nested group into its property. A type that isn't among the choices is read as the default, and kept.</summary>
    public static void DeserializeInternalPropertyGroup(this IPropertyGroup container, PropertyInfo property, JsonObject data)
    {
        // A document without a type gives an empty name. It is then read as the default choice
        // too, but not kept below, as there is no type name to preserve.
        var name = data["Type"]?.ToString() ?? "";
        var type = property.FindMatchingSelectionType(name);
        if (type is null) Log.Error($"Missing Matching Type for construction: {name}.  Proceeding with default");

        var group = Build(type ?? property.GetDefaultSelectionType(), container, property);
        group.Deserialize(data);
        if (type is null && name.Length > 0) UnreadJson.Keep(group, data);
    }

    /// <summary>Reads one element of a group list.</summary>
    /// <param name="index">Its place in the list, or -1 for the end.</param>
    /// <returns>The new element; none when its type isn't among the list's. The owner's document keeps such an element.</returns>
    public static IPropertyGroup? DeserializeListItem(
        this IPropertyGroup container, PropertyInfo property, IList list, JsonNode? data, int index = -1)
    {
        // An element that is no object, such as a number or null, gets an empty name and is
        // refused before any type is looked up.
        var name = data is JsonObject ? data["Type"]?.ToString() ?? "" : "";
        if (data is not JsonObject document || property.FindMatchingListType(name) is not { } type)
        {
            Log.Error($"Requested type not recognized for list: {name}");
            UnreadJson.Keep(list, data, index);
            return null;
        }

        var element = Build(type);
        // In a list of 3, index 3 is valid and means the end. Indexes 4 and -2 are logged, and the
        // element is then appended instead of lost.
        if (index < -1 || index > list.Count)
        {
            Log.Error($"Tried to insert PropertyGroup {container.GetGroupPath(false)} in invalid index {index}");
        }
        list.Insert(index < 0 || index > list.Count ? list.Count : index, element);
        // The order matters from here: mirrored fields find their initial values through the
        // parent, and Deserialize leaves fields that the document lacks as they are, so the
        // initial values must already be there.
        element.SetParent(container);
        element.InitializeProperties();
        element.Deserialize(document);
        return element;
    }

    /// <summary>A copy of a list element that belongs to no list.</summary>
    public static IPropertyGroup? CloneOrphanListItem(this IPropertyGroup source, PropertyInfo property)
    {
        // The copy is made by way of the document, so it has what Serialize writes. It is given no
        // parent here and no initial values are set, so a field that the document lacks keeps what
        // Build gave it.
        var document = source.Serialize();
        var name = document["Type"]?.ToString() ?? "";
        if (property.FindMatchingListType(name) is not { } type)
        {
            Log.Error($"Requested type not recognized for list: {name}");
            return null;
        }

        var copy = Build(type);
        copy.Deserialize(document);
        return copy;
    }

    public static Type? FindMatchingSelectionType(this PropertyInfo property, string typeName) =>
        FindType(property, property.GetSelectionTypes(), typeName);

    public static Type? FindMatchingListType(this PropertyInfo property, string typeName) =>
        FindType(property, property.GetListAdditionTypes(), typeName);

    /// <summary>
    /// Names are compared exactly, with case, and the first match wins, so the stored names among a
    /// property's choices have to differ. No match is logged and gives null, for which each caller
    /// has its own fallback.
    /// </summary>
    private static Type? FindType(PropertyInfo property, IEnumerable<Type> candidates, string name)
    {
        var type = candidates.FirstOrDefault(candidate => candidate.GetSelectionSerializationName() == name);
        if (type is null) Log.Error($"Failed to locate type {name} for property {property.PropertyType} {property.Name}");
        return type;
    }
}
