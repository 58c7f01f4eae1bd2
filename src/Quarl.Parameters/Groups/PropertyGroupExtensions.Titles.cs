/*
 * Finds the titles, stored names and help texts of groups, starting from a class, a property or a
 * live group. A live group's own title comes from the property of its parent that holds it, so the
 * parent must be set first; its title as a choice comes from its class, or for some templates from
 * the parameter they drive. A list element's title is a value of the element itself, read and
 * written through its title member. Walks up the tree use HolderOf and IsListed to learn how a
 * parent holds its child.
 */
using System.Reflection;
using Quarl.Host;

namespace Quarl.Parameters;

public static partial class PropertyGroupExtensions
{
    /// <summary>
    /// Throws instead of giving null, so the title and stored name lookups built on it can read the
    /// attribute without a check.
    /// </summary>
    public static PropertyGroupTitleAttribute GetGroupAttribute(this Type type) =>
        GroupType.Of(type).GroupTitle ?? throw new ArgumentException($"PropertyGroupTitleAttribute not found for Type: {type}");

    /// <summary>
    /// A title on the property goes before that of its class, so two properties of the same class
    /// can be titled differently. It throws when neither has one.
    /// </summary>
    public static PropertyGroupTitleAttribute GetGroupAttribute(this PropertyInfo property) =>
        GroupMember.Of(property).GroupTitle ?? property.PropertyType.GetGroupAttribute();

    /// <summary>The title under which the group's parent holds it.</summary>
    public static PropertyGroupTitleAttribute? GetGroupAttribute(this IPropertyGroup group)
    {
        // The top of a tree ends here, and so does a new group for which SetParent hasn't run.
        if (group.GetParent() is not { } parent)
        {
            Log.Error($"Unexpected null parent: {group.GetType()}");
            return null;
        }

        // The holder is found by reference among the parent's single-group properties. A list
        // element has no such holder, so it goes on to the error below and then gets the title of
        // its class.
        if (HolderOf(group, parent) is { } holder) return holder.Property.GetGroupAttribute();

        Log.Error($"Failed to find PropertyGroupTitle pedantically: {group.GetType()}");
        // Read directly from GroupType, because the overload for a class would throw where this
        // one logs and returns null.
        if (GroupType.Of(group).GroupTitle is not { } title)
        {
            Log.Error($"PropertyGroupTitleAttribute not found for Type: {group.GetType()}");
            return null;
        }

        return title;
    }

    public static PropertyGroupInfoAttribute? GetGroupInfoAttribute(this Type type) => GroupType.Of(type).GroupInfo;

    /// <summary>
    /// The property's own text goes before that of its class. Having neither is allowed and gives
    /// null, which GetGroupInfoText passes on.
    /// </summary>
    public static PropertyGroupInfoAttribute? GetGroupInfoAttribute(this PropertyInfo property) =>
        property.GetCustomAttribute<PropertyGroupInfoAttribute>(false) ?? property.PropertyType.GetGroupInfoAttribute();

    public static PropertyGroupListAttribute? GetGroupListAttribute(this PropertyInfo property) => GroupMember.Of(property).List;

    public static string GetGroupTitle(this PropertyInfo property) => property.GetGroupAttribute().Title;

    public static string GetGroupSerializationName(this PropertyInfo property) => property.GetGroupAttribute().SerializationString;

    public static string GetGroupListSerializationName(this PropertyInfo property) => property.GetGroupListAttribute()?.FieldName ?? "";

    public static string? GetGroupInfoText(this PropertyInfo property) => property.GetGroupInfoAttribute()?.Text;

    public static PropertyChoiceTitleAttribute GetSelectionAttribute(this Type type) =>
        GroupType.Of(type).ChoiceTitle ?? throw new ArgumentException($"PropertyChoiceTitleAttribute not found for Type: {type}");

    /// <summary>The title of the group's class among the choices; a template's is that of the parameter it drives.</summary>
    public static PropertyLabelAttribute? GetSelectionAttribute(this IPropertyGroup group)
    {
        GroupType type = GroupType.Of(group);
        // A template without a parameter fails this pattern and is titled by its class, like other
        // groups.
        if (type.TakesTitleOfParameter && group is ControlledParameterTemplate { ControlledParameter: { } parameter })
        {
            // This is the title under which the parameter's parent holds it, and it is null if the
            // parameter has no parent.
            return parameter.GetGroupAttribute();
        }

        if (type.ChoiceTitle is null) Log.Error($"PropertyChoiceTitleAttribute not found for Type: {group.GetType()}");
        return type.ChoiceTitle;
    }

    /// <summary>The stored name of a class that this version lacks, when the group only keeps its place.</summary>
    public static string? GetMissingType(this IPropertyGroup group) => UnreadJson.OriginalOf(group)?["Type"]?.ToString();

    public static string GetSelectionTitle(this Type type) => type.GetSelectionAttribute().Title;

    /// <summary>
    /// Unlike the overload for a class, this follows a template to its parameter, so asking with
    /// the group's type instead can give another title.
    /// </summary>
    public static string GetSelectionTitle(this IPropertyGroup group) => TitleOrThrow(group).Title;

    public static string GetSelectionSerializationName(this Type type) => type.GetSelectionAttribute().SerializationString;

    public static string GetSelectionSerializationName(this IPropertyGroup group) => TitleOrThrow(group).SerializationString;

    public static ChoiceRenderingModifier GetSelectionChoiceRenderingModifier(this Type type) =>
        type.GetSelectionAttribute().RenderingModifier;

    /// <summary>
    /// Inherited attributes count too, so a class can take its help text from a base class.
    /// </summary>
    public static string? GetChoiceInfoText(this Type type) => type.GetCustomAttribute<PropertyChoiceInfoAttribute>(true)?.Text;

    /// <summary>What somebody reads who wonders what a choice is: its help text, and what that leaves open.</summary>
    public static string DescribeChoice(this Type type) => type.GetCustomAttribute<PropertyChoiceInfoAttribute>(true) switch
    {
        null => "",
        { Plainly: "" } info => info.Text,
        var info => $"{info.Text}: {info.Plainly}",
    };

    /// <summary>
    /// GetParentListItemTitle stops at such a class, and so do GetRoot and GetGroupPath when asked
    /// to stay within the task.
    /// </summary>
    public static bool IsTaskGroupTerminator(this Type type) => GroupType.Of(type).IsTaskGroupTerminator;

    /// <summary>The group's title as an element of a list.</summary>
    public static string? GetItemTitle(this IPropertyGroup group)
    {
        // Null here means that the title member exists but holds no string.
        if (TitleMember(group) is { } title) return title.Property.GetValue(group) as string;
        Log.Error($"Item Title not found for {group.GetType()}");
        return "";
    }

    public static void SetItemTitle(this IPropertyGroup group, string title)
    {
        // Without a title member the group stays as it is and the error is only logged, so
        // building a list element still goes on to its remaining steps.
        if (TitleMember(group) is { } member) member.Property.SetValue(group, title);
        else Log.Error($"Item Title not found for {group.GetType()}");
    }

    /// <summary>The title of the nearest list element that the group is or lies in; none when it lies in no list of its task.</summary>
    public static string? GetParentListItemTitle(this IPropertyGroup group)
    {
        // The walk starts with the group itself. For a group in a property of list element E, the
        // first pass finds a holder and moves up to E; the second finds E in a list and returns
        // E's title. A terminator ends the walk before its parent is looked at.
        for (var current = group; !IsTaskGroupTerminator(current.GetType()) && current.GetParent() is { } parent; current = parent)
        {
            if (HolderOf(current, parent) is not null) continue;
            // Only lists stored with their owner count. A group that its parent holds neither in a
            // property nor in such a list has no traceable path, hence the exception.
            return IsListed(current, parent)
                ? current.GetItemTitle()
                : throw new InvalidOperationException($"Unable to trace path for {group.GetType()}");
        }

        return null;
    }

    /// <summary>What a template is called where several are shown: by its parameter, and by the list element that holds it.</summary>
    public static string GetAdaptiveTemplateTitle(this ControlledParameterTemplate template)
    {
        // The parameter must be set by now, because the walk below starts from it. An element
        // titled "Left" and a parameter titled "Size" give "Left - Size"; without an element
        // title, "Size" stands alone.
        var title = template.GetSelectionTitle();
        return template.ControlledParameter.GetParentListItemTitle() is { Length: > 0 } item ? $"{item} - {title}" : title;
    }

    private static GroupMember? TitleMember(IPropertyGroup group) => Find(group, member => member.ItemTitle is not null);

    /// <summary>
    /// Turns the null of GetSelectionAttribute into an exception for callers that need a label to
    /// read from.
    /// </summary>
    private static PropertyLabelAttribute TitleOrThrow(IPropertyGroup group) =>
        group.GetSelectionAttribute() ?? throw new ArgumentException($"PropertyChoiceTitleAttribute not found for Type: {group.GetType()}");
}
