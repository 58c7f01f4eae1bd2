namespace Quarl.Parameters;

/// <summary>
/// The property is an input field whose display is declared elsewhere: on the class, or on a class derived from it.
/// A property that carries its own display needs no other mark.
/// </summary>
/// <param name="fieldName">Name of the field, also in JSON; the property's own name when empty.</param>
[AttributeUsage(AttributeTargets.Property)]
public sealed class DisplayInputFieldAttribute(string fieldName = "") : Attribute
{
    public string FieldName { get; } = fieldName;
}

/// <summary>The text property names a script variable that supplies an input field.</summary>
/// <param name="fieldName">The input field; when empty, that of the property of the same name without "Key".</param>
[AttributeUsage(AttributeTargets.Property)]
public sealed class DisplayInputFieldKeyAttribute(string fieldName = "") : Attribute
{
    public string FieldName { get; } = fieldName;
}

/// <summary>The property is a result that a script variable may receive.</summary>
/// <param name="fieldName">Name of the field; the property's own name when empty.</param>
[AttributeUsage(AttributeTargets.Property)]
public sealed class OutputFieldAttribute(string fieldName = "") : Attribute
{
    public string FieldName { get; } = fieldName;

    /// <summary>Whether -1 is a result. No count, time or share can be that: there it stands where nothing was measured.</summary>
    public bool MayBeNegative { get; init; }
}

/// <summary>The text property names the script variable that receives an output field.</summary>
/// <param name="fieldName">The output field; when empty, that of the property of the same name without "Key".</param>
[AttributeUsage(AttributeTargets.Property)]
public sealed class DisplayOutputFieldKeyAttribute(string fieldName = "") : Attribute
{
    public string FieldName { get; } = fieldName;
}

/// <summary>The text property is the group's title in a list.</summary>
[AttributeUsage(AttributeTargets.Property)]
public sealed class PropertyGroupItemTitleAttribute(string serializationName) : Attribute
{
    public string SerializationName { get; } = serializationName;
}

/// <summary>An element of a list is called like this text, unless somebody has named it otherwise.</summary>
[AttributeUsage(AttributeTargets.Property)]
public sealed class NamesItemAttribute : Attribute;

/// <summary>The text is the name of an element in a list of the group above. When that gets another name, the text follows.</summary>
[AttributeUsage(AttributeTargets.Property)]
public sealed class NameOfItemAttribute : Attribute;

/// <summary>The property is a list of groups.</summary>
/// <param name="fieldName">The list's name in JSON.</param>
/// <param name="autoSerialize">False when the owning class stores and rebuilds the list itself.</param>
[AttributeUsage(AttributeTargets.Property)]
public sealed class PropertyGroupListAttribute(string fieldName, bool autoSerialize = true) : Attribute
{
    public string FieldName { get; } = fieldName;

    public bool AutoSerialize { get; } = autoSerialize;
}

/// <summary>The classes a nested group may have, in the order shown; the first is the default.</summary>
/// <remarks>Without any class the program offers them: see <see cref="OpenChoices"/>.</remarks>
[AttributeUsage(AttributeTargets.Property, AllowMultiple = true)]
public sealed class AppendSelectionAttribute(params Type[] selectionTypes) : Attribute
{
    public IReadOnlyList<Type> SelectionTypes { get; } = Candidates.Checked(selectionTypes, "SelectionType");
}

/// <summary>The classes that elements of a group list may have, in the order shown.</summary>
/// <remarks>Without any class the program offers them: see <see cref="OpenChoices"/>.</remarks>
[AttributeUsage(AttributeTargets.Property, AllowMultiple = true)]
public sealed class AppendAdditionAttribute(params Type[] additionTypes) : Attribute
{
    public IReadOnlyList<Type> AdditionTypes { get; } = Candidates.Checked(additionTypes, "AdditionType");
}

file static class Candidates
{
    public static Type[] Checked(Type[] types, string what) =>
        Array.Find(types, type => !type.IsAssignableTo(typeof(IPropertyGroup))) is { } other
            ? throw new ArgumentException($"{what} must implement IPropertyGroup: {other}")
            : [.. types];
}

/// <summary>Place in the form: lower comes first, and properties without the mark have 0.</summary>
[AttributeUsage(AttributeTargets.Property)]
public sealed class OverrideDefaultOrderingAttribute(int orderPriority) : Attribute
{
    public int OrderPriority { get; } = orderPriority;
}

/// <summary>Script variables named below this property are none of its owner's.</summary>
[AttributeUsage(AttributeTargets.Property)]
public sealed class KeySearchTerminatorAttribute : Attribute;

/// <summary>The class is the top of a task: paths inside the task begin here.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class TaskGroupTerminatorAttribute : Attribute;

/// <summary>The text is the name of a script variable.</summary>
[AttributeUsage(AttributeTargets.Property)]
public sealed class VariableNameAttribute : Attribute
{
    /// <summary>Whether the variable has to be there already.</summary>
    public bool IsRead { get; init; }
}
