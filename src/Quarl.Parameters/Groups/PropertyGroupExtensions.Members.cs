/*
 * Tells which part each property of a group plays, such as key, input, output, title or nested
 * group, and under which stored name. The answers come from the GroupMember entries that GroupType
 * has for the group's class. Lookups on a group go through Properties, which yields what matches,
 * or Find, which stops at the first match; lookups on a single property ask GroupMember.Of. The
 * title, tree and checking code builds on these same lookups.
 */
using System.Reflection;

namespace Quarl.Parameters;

/// <summary>What can be asked of groups and done with them.</summary>
public static partial class PropertyGroupExtensions
{
    /// <summary>
    /// A member's Key equals the InputField name of the setting that it can supply, which is how
    /// GetMatchingKeyProperty pairs the two. TakesVariables reads the values of these properties to
    /// see whether a script variable is named.
    /// </summary>
    public static IEnumerable<PropertyInfo> GetKeyProperties(this IPropertyGroup group) =>
        Properties(group, member => member.Key.Length > 0);

    /// <summary>
    /// FindFaults checks fields in this order, so it also decides which range fault of a group
    /// Verify reports first.
    /// </summary>
    public static IEnumerable<PropertyInfo> GetInputFieldProperties(this IPropertyGroup group) =>
        Properties(group, member => member.InputField.Length > 0);

    public static IEnumerable<PropertyInfo> GetOutputKeyProperties(this IPropertyGroup group) =>
        Properties(group, member => member.OutputKey.Length > 0);

    public static IEnumerable<PropertyInfo> GetOutputFieldProperties(this IPropertyGroup group) =>
        Properties(group, member => member.OutputField.Length > 0);

    /// <summary>
    /// Null when the class has no title member; unlike GetItemTitle, this logs nothing.
    /// </summary>
    public static PropertyInfo? GetTitleFieldProperty(this IPropertyGroup group) => TitleMember(group)?.Property;

    public static IEnumerable<PropertyInfo> GetInitializableFieldProperties(this IPropertyGroup group) =>
        Properties(group, member => member.InitializableField.Length > 0);

    /// <summary>The stored names of all settings, here and below, that are marked with <see cref="NoEffectAttribute"/>.</summary>
    public static IEnumerable<string> GetNamesWithoutEffect(this IPropertyGroup group) =>
        group.GetAll<IPropertyGroup>().SelectMany(GetInputFieldProperties)
            .Where(field => field.IsDefined(typeof(NoEffectAttribute), false)).Select(GetInputFieldName);

    /// <summary>The properties that hold one group each, or could.</summary>
    public static IEnumerable<PropertyInfo> GetPropertyGroupProperties(this IPropertyGroup group) =>
        Properties(group, member => member.IsGroup);

    /// <summary>The lists of groups that are stored with their owner.</summary>
    public static IEnumerable<PropertyInfo> GetPropertyGroupListProperties(this IPropertyGroup group) =>
        Properties(group, member => member.List is { AutoSerialize: true });

    /// <summary>Whether the property holds one group, or could.</summary>
    public static bool HoldsGroup(this PropertyInfo property) => GroupMember.Of(property).IsGroup;

    public static string GetInputFieldName(this PropertyInfo property) => GroupMember.Of(property).InputField;

    public static string GetKeyFieldName(this PropertyInfo property) => GroupMember.Of(property).Key;

    public static string GetOutputFieldName(this PropertyInfo property) => GroupMember.Of(property).OutputField;

    public static string GetOutputKeyFieldName(this PropertyInfo property) => GroupMember.Of(property).OutputKey;

    public static string GetInitializableFieldName(this PropertyInfo property) => GroupMember.Of(property).InitializableField;

    /// <summary>
    /// ItemTitle is null, not merely empty, for a property that is no title, and TitleMember relies
    /// on that. Here the null is replaced, so callers get a string either way.
    /// </summary>
    public static string GetItemTitleSerializationName(this PropertyInfo property) => GroupMember.Of(property).ItemTitle ?? "";

    /// <summary>
    /// The comparison is exact, including case, and the first match wins. Pass a real name: an
    /// empty one would match the first member that is no input field.
    /// </summary>
    public static PropertyInfo? GetMatchingInputFieldProperty(this IPropertyGroup group, string fieldName) =>
        Find(group, member => member.InputField == fieldName)?.Property;

    public static PropertyInfo? GetMatchingOutputFieldProperty(this IPropertyGroup group, string fieldName) =>
        Find(group, member => member.OutputField == fieldName)?.Property;

    public static PropertyInfo? GetMatchingOutputFieldKeyProperty(this IPropertyGroup group, string fieldName) =>
        Find(group, member => member.OutputKey == fieldName)?.Property;

    /// <summary>The key of an input field, if it has one.</summary>
    public static PropertyInfo? GetMatchingKeyProperty(this IPropertyGroup group, PropertyInfo valueProperty) =>
        Find(group, member => member.Key == valueProperty.GetInputFieldName())?.Property;

    public static bool AllowsKeySearch(this PropertyInfo property) => !property.IsDefined(typeof(KeySearchTerminatorAttribute), false);

    /// <summary>The public properties in the order of the form: by order value, then the base classes' own first.</summary>
    public static IEnumerable<PropertyInfo> GetSortedProperties(this Type type) =>
        GroupType.Of(type).Members.Select(member => member.Property)
            .OrderBy(GetPropertyOrderValue).ThenByDescending(property => DepthOf(property.DeclaringType!, type));

    /// <summary>
    /// Unmarked properties count as 0, so a priority of -1 puts a property before them and 5 puts
    /// it after them.
    /// </summary>
    public static int GetPropertyOrderValue(this PropertyInfo property) =>
        property.GetCustomAttribute<OverrideDefaultOrderingAttribute>(false)?.OrderPriority ?? 0;

    /// <summary>
    /// Counts the steps from the type up to the class that declares a property. With C derived from
    /// B and B from A, a property of A gives 2, of B 1 and of C 0; sorting these downwards puts A's
    /// first.
    /// </summary>
    private static int DepthOf(Type declaring, Type type)
    {
        var depth = 0;
        for (var level = type; level is not null && level != declaring; level = level.BaseType) depth++;
        return depth;
    }

    /// <summary>
    /// The filter runs only when the result is enumerated, and again at each enumeration.
    /// </summary>
    private static IEnumerable<PropertyInfo> Properties(IPropertyGroup group, Func<GroupMember, bool> isWanted) =>
        GroupType.Of(group).Members.Where(isWanted).Select(member => member.Property);

    /// <summary>
    /// Gives null when nothing matches. The condition may also read the group's current values, as
    /// HolderOf and ListedIn do.
    /// </summary>
    private static GroupMember? Find(IPropertyGroup group, Predicate<GroupMember> isWanted) =>
        Array.Find(GroupType.Of(group).Members, isWanted);
}
