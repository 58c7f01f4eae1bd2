/*
 * Finds the display that declares a field and fills properties with the initial values declared
 * there. Lookups within one group go to GroupType, while those across groups climb from parent to
 * parent, so a group needs its parent before its mirrored fields are initialized. Each initial
 * value is fitted to the property's type and reported to GroupDeclarations before it is set.
 */
using System.Reflection;
using Quarl.Host;

namespace Quarl.Parameters;

public static partial class PropertyGroupExtensions
{
    public static FieldDisplayAttribute? GetFieldDisplayAttribute(this IPropertyGroup group, string fieldName) =>
        group.GetType().GetFieldDisplayAttribute(fieldName);

    public static FieldDisplayAttribute? GetFieldDisplayAttribute(this Type type, string fieldName) => GroupType.Of(type).DisplayOf(fieldName);

    /// <summary>What a field does, in one line.</summary>
    public static string? GetFieldInfoText(this Type type, string fieldName) => GroupType.Of(type).InfoOf(fieldName);

    /// <summary>What the name of a list's element is for, in one line.</summary>
    public static string? GetItemTitleInfoText(this Type type) =>
        GroupType.Of(type).Members.Select(member => member.ItemTitle).OfType<string>().Select(type.GetFieldInfoText).FirstOrDefault();

    /// <summary>The line of help that belongs to a text; empty if the text has become another than the declared one.</summary>
    public static string GetHelpLine(this IPropertyGroup group, string property)
    {
        // The name must be that of a public property of the group, as Members holds no others.
        var member = Array.Find(GroupType.Of(group).Members, member => member.Property.Name == property)!;
        var declared = group.GetFieldDisplayAttribute(member.InitializableField)?.GetInitialValue();
        // The declared value is compared as it stands, without the conversion that
        // InitializeProperty makes; for text there is nothing to convert.
        return Equals(member.Property.GetValue(group), declared) ? member.HelpLine! : "";
    }

    public static FieldDisplayAttribute? SearchHierarchyForConcreteFieldAttribute(this IPropertyGroup? group, string fieldName) =>
        group.SearchHierarchyForConcreteFieldAttributeAndPropertyGroup(fieldName).Display;

    /// <summary>Follows mirrors, and fields that the group doesn't declare, up to the display that says what the field is.</summary>
    public static (IPropertyGroup? Group, FieldDisplayAttribute? Display) SearchHierarchyForConcreteFieldAttributeAndPropertyGroup(
        this IPropertyGroup? group, string fieldName)
    {
        FieldDisplayAttribute? display = null;
        // If a group mirrors A as B, its parent lacks B and the grandparent declares it, the name
        // changes to B at the first step, stays B at the second, and the grandparent is returned
        // with its display.
        while (group is not null)
        {
            display = group.GetFieldDisplayAttribute(fieldName);
            switch (display)
            {
                case null:
                    group = group.GetParent();
                    break;
                case FieldMirrorDisplayAttribute mirror:
                    fieldName = mirror.MirroredFieldName;
                    group = group.GetParent();
                    break;
                case ControlledExtractionAttribute extraction:
                    fieldName = extraction.ExtractionFieldName;
                    // The one step that goes down instead of up: the search continues in the
                    // controlled parameter, under the extraction's field name.
                    group = (group as ControlledParameterTemplate)?.ControlledParameter
                        ?? throw new InvalidOperationException("Invalid use of Extraction attribute");
                    break;
                default:
                    return (group, display);
            }
        }

        // Reached when the climb has passed the top. Display is then null, or a mirror if the
        // topmost group declares one, so it is the group that tells whether the search succeeded.
        return (null, display);
    }

    /// <summary>Gives every field its declared initial value. Where none is declared, the property's own stays.</summary>
    public static void InitializeProperties(this IPropertyGroup group)
    {
        foreach (var property in group.GetInitializableFieldProperties()) group.InitializeProperty(property);
    }

    public static void InitializeProperty(this IPropertyGroup group, PropertyInfo property)
    {
        var display = group.GetFieldDisplayAttribute(property.GetInitializableFieldName());
        if (display is null)
        {
            Log.Error($"Unable to find FieldDisplayAttribute for Property: {property.Name}");
            return;
        }

        if (display is FieldMirrorDisplayAttribute mirror)
        {
            display = group.SearchHierarchyForConcreteFieldAttribute(mirror.MirroredFieldName);
        }
        // Without a declared value the property is left alone.
        if (Converted(display?.GetInitialValue(), property.PropertyType) is not { } initial) return;
        // Has to come before SetValue, because it compares the property's own value, which is
        // overwritten next.
        GroupDeclarations.NoteInitialValues(property, property.GetValue(group), initial);
        property.SetValue(group, initial);
    }

    /// <summary>
    /// Enumerations need Enum.ToObject, since Convert.ChangeType can't make them from a number. An
    /// int 5 becomes 5.0 for a double property. A value that can't be converted throws.
    /// </summary>
    private static object? Converted(object? value, Type type) =>
        value is null || type.IsInstanceOfType(value) ? value
        : type.IsEnum ? Enum.ToObject(type, value)
        : Convert.ChangeType(value, type);
}
