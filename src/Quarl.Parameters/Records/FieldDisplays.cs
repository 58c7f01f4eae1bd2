using System.Numerics;

namespace Quarl.Parameters;

/// <summary>
/// How a field is shown and what it is at first. On a property it makes the property an input field; on a class it
/// describes a field that a base class or a nested group declares.
/// </summary>
/// <remarks>
/// Every display can begin with the name of its field. On a property the name may be left out: it is then the
/// property's own name, and so the name in stored files.
/// </remarks>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Property, AllowMultiple = true)]
public abstract class FieldDisplayAttribute(string fieldName, string displayTitle) : Attribute
{
    public string FieldName { get; internal set; } = fieldName;

    public string DisplayTitle { get; } = displayTitle;

    /// <summary>The unit of a number, shown behind it.</summary>
    public virtual string Postfix => "";

    /// <summary>Null where the property's own initial value holds.</summary>
    public virtual object? GetInitialValue() => null;
}

public sealed class BoolDisplayAttribute(string fieldName, string displayTitle, bool initial)
    : FieldDisplayAttribute(fieldName, displayTitle)
{
    public BoolDisplayAttribute(string displayTitle, bool initial) : this("", displayTitle, initial) { }

    public bool Initial { get; } = initial;

    public override object GetInitialValue() => Initial;
}

/// <summary>A number with its limits. An entered number is moved to the nearer limit when it is beyond.</summary>
/// <param name="postfix">The unit, shown behind the number.</param>
public abstract class NumberDisplayAttribute<T>(string fieldName, string displayTitle, T initial, T minimum, T maximum, string postfix)
    : FieldDisplayAttribute(fieldName, displayTitle)
    where T : struct, INumber<T>
{
    public T Initial { get; } = initial;

    public T Minimum { get; } = minimum;

    public T Maximum { get; } = maximum;

    public override string Postfix { get; } = postfix;

    public override object GetInitialValue() => Initial;
}

public sealed class IntFieldDisplayAttribute(
    string fieldName, string displayTitle, int initial, int minimum = int.MinValue, int maximum = int.MaxValue, string postfix = "")
    : NumberDisplayAttribute<int>(fieldName, displayTitle, initial, minimum, maximum, postfix)
{
    public IntFieldDisplayAttribute(
        string displayTitle, int initial, int minimum = int.MinValue, int maximum = int.MaxValue, string postfix = "")
        : this("", displayTitle, initial, minimum, maximum, postfix)
    {
    }
}

public sealed class DoubleFieldDisplayAttribute(
    string fieldName, string displayTitle, double initial, double minimum = double.MinValue, double maximum = double.MaxValue,
    string postfix = "")
    : NumberDisplayAttribute<double>(fieldName, displayTitle, initial, minimum, maximum, postfix)
{
    public DoubleFieldDisplayAttribute(
        string displayTitle, double initial, double minimum = double.MinValue, double maximum = double.MaxValue, string postfix = "")
        : this("", displayTitle, initial, minimum, maximum, postfix)
    {
    }
}

/// <summary>An enumeration, or a whole number with a name for each value.</summary>
/// <param name="initialValue">The enumeration's member, or its number.</param>
/// <param name="choiceListMethodName">
/// A method of the group, or of <see cref="SetupMethods"/>, that takes nothing and returns a list of <see cref="ValueNamePair"/>.
/// </param>
public sealed class EnumDropdownDisplayAttribute(string fieldName, string displayTitle, object initialValue, string choiceListMethodName)
    : FieldDisplayAttribute(fieldName, displayTitle)
{
    public EnumDropdownDisplayAttribute(string displayTitle, object initialValue, string choiceListMethodName)
        : this("", displayTitle, initialValue, choiceListMethodName)
    {
    }

    public int InitialValue { get; } = Convert.ToInt32(initialValue);

    public string ChoiceListMethodName { get; } = choiceListMethodName;

    public override object GetInitialValue() => InitialValue;
}

public abstract class TextDisplayAttribute(string fieldName, string displayTitle, string? initial)
    : FieldDisplayAttribute(fieldName, displayTitle)
{
    public override object? GetInitialValue() => initial;
}

/// <summary>One line of text.</summary>
public sealed class StringFieldDisplayAttribute(string fieldName, string displayTitle, string? initial)
    : TextDisplayAttribute(fieldName, displayTitle, initial)
{
    public StringFieldDisplayAttribute(string displayTitle, string? initial = null) : this("", displayTitle, initial) { }
}

public sealed class MultiLineStringFieldDisplayAttribute(string fieldName, string displayTitle, string? initial)
    : TextDisplayAttribute(fieldName, displayTitle, initial)
{
    public MultiLineStringFieldDisplayAttribute(string displayTitle, string? initial = null) : this("", displayTitle, initial) { }

    /// <summary>Whether its group is there for this text. It then gets the room that the form has to spare.</summary>
    public bool IsMain { get; init; }
}

public sealed class ScriptFieldDisplayAttribute(string fieldName, string displayTitle, string initial)
    : TextDisplayAttribute(fieldName, displayTitle, initial)
{
    public ScriptFieldDisplayAttribute(string displayTitle, string initial) : this("", displayTitle, initial) { }
}

/// <summary>A text that is chosen from a list of texts.</summary>
/// <param name="retainMissingValues">Keeps a stored text that the list doesn't offer.</param>
/// <param name="choiceListMethodName">A method of the group that takes nothing and returns a list of texts.</param>
/// <param name="forceRefreshOnChange">Rebuilds the group's form after a change, because other choices depend on it.</param>
public sealed class StringDropdownDisplayAttribute(
    string fieldName, string displayTitle, string initialValue, bool retainMissingValues, string choiceListMethodName,
    bool forceRefreshOnChange = false)
    : TextDisplayAttribute(fieldName, displayTitle, initialValue)
{
    public StringDropdownDisplayAttribute(
        string displayTitle, string initialValue, bool retainMissingValues, string choiceListMethodName, bool forceRefreshOnChange = false)
        : this("", displayTitle, initialValue, retainMissingValues, choiceListMethodName, forceRefreshOnChange)
    {
    }

    public bool RetainMissingValues { get; } = retainMissingValues;

    public string ChoiceListMethodName { get; } = choiceListMethodName;

    public bool ForceRefreshOnChange { get; } = forceRefreshOnChange;
}

/// <summary>Initial value, limits and unit are those of another field, found on this group or on one that holds it.</summary>
public sealed class FieldMirrorDisplayAttribute(string fieldName, string mirroredFieldName, string displayTitle)
    : FieldDisplayAttribute(fieldName, displayTitle)
{
    public FieldMirrorDisplayAttribute(string mirroredFieldName, string displayTitle) : this("", mirroredFieldName, displayTitle) { }

    public string MirroredFieldName { get; } = mirroredFieldName;
}

/// <summary>On a template: initial value, limits and unit are those of a field of the controlled parameter.</summary>
public sealed class ControlledExtractionAttribute(string fieldName, string extractionFieldName, string displayTitle = "")
    : FieldDisplayAttribute(fieldName, displayTitle)
{
    public string ExtractionFieldName { get; } = extractionFieldName;
}
