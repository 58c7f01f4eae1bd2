namespace Quarl.Parameters;

/// <summary>A label for people, and the name under which the same thing is stored.</summary>
public abstract class PropertyLabelAttribute : Attribute
{
    protected PropertyLabelAttribute(string title, string serializationString)
    {
        Title = title.Length > 0 ? title : "Default";
        SerializationString = serializationString.Length > 0 ? serializationString : Title;
        if (SerializationString is "Type" or "Keys") throw new ArgumentException("Do not name PropertyChoices either \"Type\" or \"Keys\"");
    }

    public string Title { get; }

    public string SerializationString { get; }
}

/// <summary>How a nested group is called where it is shown, and its name in its owner's JSON object.</summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Interface | AttributeTargets.Property)]
public sealed class PropertyGroupTitleAttribute(string title, string serializationString = "")
    : PropertyLabelAttribute(title, serializationString);

/// <summary>How a class is called among the choices, and its "Type" in JSON.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class PropertyChoiceTitleAttribute(
    string title, string serializationString = "", ChoiceRenderingModifier renderingModifier = ChoiceRenderingModifier.Normal)
    : PropertyLabelAttribute(title, serializationString)
{
    public ChoiceRenderingModifier RenderingModifier { get; } = renderingModifier;
}

/// <summary>The class is called like the controlled parameter that it drives.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class ExtractPropertyGroupTitleAttribute() : PropertyLabelAttribute("", "");

public enum ChoiceRenderingModifier
{
    Normal = 0,

    /// <summary>Drawn in the colours of what a procedure controls.</summary>
    Controlled = 1,
}

/// <summary>Help text of a nested group.</summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Interface | AttributeTargets.Property)]
public sealed class PropertyGroupInfoAttribute(string text) : Attribute
{
    public string Text { get; } = text;
}

/// <summary>Help text of a class among the choices.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class PropertyChoiceInfoAttribute(string text) : Attribute
{
    public string Text { get; } = text;

    /// <summary>One sentence in plain words, where the text has only a name.</summary>
    public string Plainly { get; init; } = "";
}

/// <summary>Plain words, with commas, by which people look for a class among the choices, where its title and help text don't have them.</summary>
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class FoundByAttribute(string words) : Attribute
{
    public string Words { get; } = words;
}

/// <summary>
/// Says in one line what a field does, in the words of the people who set it, with a usual value. Like a display it stands on the
/// field's property or, where a class knows more about a field that its base or a nested group declares, on that class.
/// </summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Property, AllowMultiple = true)]
public class FieldInfoAttribute(string fieldName, string text) : Attribute
{
    public FieldInfoAttribute(string text) : this("", text) { }

    public string FieldName { get; } = fieldName;

    public string Text { get; } = text;
}

/// <summary>
/// Marks a setting that its task doesn't use, and that stored batteries keep. Forms and docs/settings.md say so, and so does the header of
/// the task's log.
/// </summary>
/// <param name="because">What the task does in any case, as the end of a sentence.</param>
[AttributeUsage(AttributeTargets.Property)]
public sealed class NoEffectAttribute(string because) : FieldInfoAttribute($"Has no effect: {because}")
{
    public NoEffectAttribute() : this("this task doesn't use it.") { }
}

/// <summary>
/// Helps participants where a text doesn't say what to do. The line belongs to the text as it is declared: whoever words that
/// otherwise, or in another language, has their own words alone. See <see cref="PropertyGroupExtensions.GetHelpLine"/>.
/// </summary>
[AttributeUsage(AttributeTargets.Property)]
public sealed class HelpLineAttribute(string line) : Attribute
{
    public string Line { get; } = line;
}
