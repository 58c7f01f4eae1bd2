using System.Collections;
using System.Reflection;

namespace Quarl.Parameters;

public static partial class PropertyGroupExtensions
{
    /// <summary>The classes that a nested group may have.</summary>
    public static IEnumerable<Type> GetSelectionTypes(this PropertyInfo property) =>
        GroupMember.Of(property).SelectionTypes.Concat(OpenChoices.For(property));

    /// <summary>The classes that the elements of a group list may have.</summary>
    public static IEnumerable<Type> GetListAdditionTypes(this PropertyInfo property) =>
        GroupMember.Of(property).AdditionTypes.Concat(OpenChoices.For(property));

    public static Type GetDefaultSelectionType(this PropertyInfo property) =>
        property.GetSelectionTypes().FirstOrDefault()
        ?? throw new InvalidOperationException($"Failed to locate a Selection for property: {property.PropertyType} {property.Name}");

    /// <summary>A new group that belongs to nothing yet.</summary>
    public static IPropertyGroup Build(Type type) => (IPropertyGroup)Activator.CreateInstance(type, nonPublic: true)!;

    /// <summary>A new group in a property of its parent, in the place of what the property held.</summary>
    public static IPropertyGroup Build(Type type, IPropertyGroup parent, PropertyInfo property)
    {
        var group = Build(type);
        property.SetValue(parent, group);
        group.SetParent(parent);
        // Mirrored fields find what they mirror only now.
        group.InitializeProperties();
        return group;
    }

    /// <summary>A new, complete group at the end of a list.</summary>
    public static IPropertyGroup Build(Type type, string itemTitle, IPropertyGroup parent, IList list)
    {
        var group = Build(type);
        list.Add(group);
        group.SetParent(parent);
        group.SetItemTitle(itemTitle);
        group.InitializeProperties();
        group.BuildPartialPropertyGroup();
        return group;
    }

    public static void ConstructNewInternalPropertyGroup(this IPropertyGroup container, PropertyInfo property) =>
        Build(property.GetDefaultSelectionType(), container, property);

    /// <summary>Gives every empty nested group, here and below, its default choice. What is there stays.</summary>
    public static void BuildPartialPropertyGroup(this IPropertyGroup group)
    {
        foreach (var member in GroupType.Of(group).Members)
        {
            if (member.IsGroup) Complete(member.GroupOf(group) ?? Build(member.Property.GetDefaultSelectionType(), group, member.Property));
        }

        foreach (var member in GroupType.Of(group).Members)
        {
            if (member.List is not { AutoSerialize: true }) continue;
            foreach (IPropertyGroup element in member.ListOf(group) ?? member.SetNewList(group)) Complete(element);
        }

        void Complete(IPropertyGroup child)
        {
            // Code that fills a property by hand easily forgets the way back.
            if (child.GetParent() is null) child.SetParent(group);
            child.BuildPartialPropertyGroup();
        }
    }

    /// <summary>The groups directly below.</summary>
    public static IEnumerable<IPropertyGroup> GetAllPropertyGroups(this IPropertyGroup container) =>
        container.GetAllPropertyGroups(static _ => true);

    /// <summary>The groups directly below, in the properties that are wanted.</summary>
    public static IEnumerable<IPropertyGroup> GetAllPropertyGroups(this IPropertyGroup container, Func<PropertyInfo, bool> isWanted)
    {
        foreach (var member in GroupType.Of(container).All)
        {
            if (member is { IsGroup: false, List: null } || !isWanted(member.Property)) continue;
            if (member.IsGroup && member.GroupOf(container) is { } group)
            {
                yield return group;
            }
            else if (member.List is not null && member.ListOf(container) is { } list)
            {
                foreach (IPropertyGroup element in list) yield return element;
            }
        }
    }

    /// <summary>The group itself and everything below it, parents first, that is a <typeparamref name="T"/>.</summary>
    public static IEnumerable<T> GetAll<T>(this IPropertyGroup group)
    {
        if (group is T wanted) yield return wanted;
        foreach (var child in group.GetAllPropertyGroups())
        {
            foreach (var below in child.GetAll<T>()) yield return below;
        }
    }

    /// <summary>The nearest group of a kind that the group lies in.</summary>
    public static T? GetAbove<T>(this IPropertyGroup group) where T : class, IPropertyGroup
    {
        var above = group.GetParent();
        while (above is not (null or T)) above = above.GetParent();
        return above as T;
    }

    /// <summary>The list that holds the group, if it lies in one.</summary>
    public static IList? GetListAround(this IPropertyGroup group) =>
        group.GetParent() is { } parent ? ListedIn(group, parent)?.ListOf(parent) : null;

    /// <summary>The top of the tree, or of the task.</summary>
    public static IPropertyGroup GetRoot(this IPropertyGroup group, bool taskGroupOnly)
    {
        while (!(taskGroupOnly && IsTaskGroupTerminator(group.GetType())) && group.GetParent() is { } parent) group = parent;
        return group;
    }

    /// <summary>The stored names on the way from the top down to the group, joined by points.</summary>
    public static string GetGroupPath(this IPropertyGroup group, bool taskGroupOnly)
    {
        Stack<string> names = [];
        for (var current = group; current.GetParent() is { } parent; current = parent)
        {
            if (taskGroupOnly && IsTaskGroupTerminator(current.GetType())) break;
            names.Push(
                HolderOf(current, parent) is { } holder ? holder.Property.GetGroupSerializationName()
                : IsListed(current, parent) ? "*" + TitleMember(current)?.TextOf(current)
                : throw new InvalidOperationException($"Unable to trace path for {group.GetType()}"));
        }

        return string.Join('.', names);
    }

    /// <summary>
    /// Where to look for a fault. Templates belong to no path, so what lies in one is named by the parameter that it drives.
    /// </summary>
    internal static string GetFaultPath(this IPropertyGroup group)
    {
        for (var above = group; above is not null; above = above.GetParent())
        {
            if (above is ControlledParameterTemplate template) return template.ControlledParameter.GetGroupPath(false);
        }

        return group.GetGroupPath(false);
    }

    private static GroupMember? HolderOf(IPropertyGroup group, IPropertyGroup parent) =>
        Find(parent, member => member.IsGroup && ReferenceEquals(member.GroupOf(parent), group));

    private static bool IsListed(IPropertyGroup group, IPropertyGroup parent) => ListedIn(group, parent) is not null;

    private static GroupMember? ListedIn(IPropertyGroup group, IPropertyGroup parent) =>
        Find(parent, member => member.List is { AutoSerialize: true } && member.ListOf(parent)?.Contains(group) == true);
}
