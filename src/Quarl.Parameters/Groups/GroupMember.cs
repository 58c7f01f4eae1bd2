using System.Collections;
using System.Collections.Concurrent;
using System.Reflection;

namespace Quarl.Parameters;

/// <summary>A property of a group class and what its marks say, read once.</summary>
internal sealed class GroupMember
{
    private static readonly ConcurrentDictionary<PropertyInfo, GroupMember> Known = new();

    private GroupMember(PropertyInfo property)
    {
        Property = property;
        Displays = [.. property.GetCustomAttributes<FieldDisplayAttribute>(false)];
        Info = property.GetCustomAttribute<FieldInfoAttribute>(false)?.Text;
        HelpLine = property.GetCustomAttribute<HelpLineAttribute>(false)?.Line;
        if (HelpLine is not null) Info = $"{Info} Below it stands, unless you change it: \"{HelpLine}\"".TrimStart();
        SelectionTypes =
            [.. property.GetCustomAttributes<AppendSelectionAttribute>(false).SelectMany(mark => mark.SelectionTypes).Select(Closed)];
        AdditionTypes = [.. property.GetCustomAttributes<AppendAdditionAttribute>(false).SelectMany(mark => mark.AdditionTypes)];
        List = property.GetCustomAttribute<PropertyGroupListAttribute>(false);
        GroupTitle = property.GetCustomAttribute<PropertyGroupTitleAttribute>(false);
        ItemTitle = property.GetCustomAttribute<PropertyGroupItemTitleAttribute>(false)?.SerializationName;
        RunsWith = property.GetCustomAttribute<RunsWithAttribute>(false);

        if (property.GetCustomAttribute<DisplayInputFieldKeyAttribute>(false) is { } key)
        {
            Key = NameOr(key.FieldName, static partner => partner.InputField);
        }
        if (property.GetCustomAttribute<OutputFieldAttribute>(false) is { } output) OutputField = NameOr(output.FieldName, null);
        if (property.GetCustomAttribute<DisplayOutputFieldKeyAttribute>(false) is { } outputKey)
        {
            OutputKey = NameOr(outputKey.FieldName, static partner => partner.OutputField);
        }
        else if (property.GetCustomAttribute<DisplayInputFieldAttribute>(false) is { } input)
        {
            InputField = NameOr(input.FieldName, null);
        }
        else if (Displays.Count > 0)
        {
            InputField = NameOr(Displays[0].FieldName, null);
        }

        foreach (var display in Displays.Where(display => display.FieldName.Length == 0)) display.FieldName = InitializableField;

        IsGroup = property.PropertyType.IsAssignableTo(typeof(IPropertyGroup)) && property.CanWrite;
        var isStored = InitializableField.Length > 0 || Key.Length > 0 || ItemTitle is not null || List is { AutoSerialize: true };
        if (isStored && !property.CanWrite)
        {
            throw new InvalidOperationException(
                $"{property.DeclaringType}.{property.Name} is a member of its group, so it needs a setter.");
        }
    }

    public PropertyInfo Property { get; }

    public IReadOnlyList<FieldDisplayAttribute> Displays { get; }

    /// <summary>What the field does.</summary>
    public string? Info { get; }

    public string? HelpLine { get; }

    public IReadOnlyList<Type> SelectionTypes { get; }

    public IReadOnlyList<Type> AdditionTypes { get; }

    /// <summary>Name of the input field that the property holds; empty when it holds none. So with the next three.</summary>
    public string InputField { get; } = "";

    public string Key { get; } = "";

    public string OutputField { get; } = "";

    public string OutputKey { get; } = "";

    public string InitializableField => InputField.Length > 0 ? InputField : OutputKey;

    /// <summary>Stored name of the item title that the property holds, or nothing.</summary>
    public string? ItemTitle { get; }

    /// <summary>The limits of a number whose field takes more than its task.</summary>
    public RunsWithAttribute? RunsWith { get; }

    public PropertyGroupListAttribute? List { get; }

    /// <summary>The property's own title for the group that it holds, before that of the group's type.</summary>
    public PropertyGroupTitleAttribute? GroupTitle { get; }

    /// <summary>The property holds one nested group. A property without a setter only shows a group that lives elsewhere.</summary>
    public bool IsGroup { get; }

    public static GroupMember Of(PropertyInfo property) => Known.GetOrAdd(property, static property => new GroupMember(property));

    public IPropertyGroup? GroupOf(IPropertyGroup owner) => (IPropertyGroup?)Property.GetValue(owner);

    public IList? ListOf(IPropertyGroup owner) => (IList?)Property.GetValue(owner);

    public IList SetNewList(IPropertyGroup owner)
    {
        var list = (IList)Activator.CreateInstance(Property.PropertyType)!;
        Property.SetValue(owner, list);
        return list;
    }

    public string TextOf(IPropertyGroup owner) => Property.GetValue(owner) as string ?? "";

    /// <summary>A generic choice is one for the value type of its property.</summary>
    private Type Closed(Type choice) =>
        choice.IsGenericTypeDefinition ? choice.MakeGenericType(Property.PropertyType.GetGenericArguments()) : choice;

    /// <summary>The name that the mark gives, else that of the field the key belongs to, else the property's own.</summary>
    private string NameOr(string name, Func<GroupMember, string>? fieldOfPartner)
    {
        if (name.Length > 0) return name;
        if (fieldOfPartner is null || !Property.Name.EndsWith("Key")) return Property.Name;

        var partnerName = Property.Name[..^"Key".Length];
        for (var type = Property.DeclaringType; type is not null; type = type.BaseType)
        {
            if (type.GetProperty(partnerName, GroupType.OwnMembers) is { } partner)
            {
                return fieldOfPartner(Of(partner)) is { Length: > 0 } field ? field : partnerName;
            }
        }
        return partnerName;
    }
}
