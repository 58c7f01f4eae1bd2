/*
 * Draws one row of a form for each field of a settings group and writes edits back into the group
 * through reflection. SpawnPropertyWidget chooses between a large text box, a value that a script
 * variable can replace, and a plain value. The last two meet in SpawnValueInputWidget, which picks
 * the widget by the display attribute and not by the property's type. The rebuild callback is
 * handed down as far as the text dropdowns, whose choice may change the other fields.
 */
using System.Numerics;
using System.Reflection;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Shell;

public static partial class StimulusView
{
    private const int ScriptLines = 14;
    private const int LongTextLines = 6;

    /// <summary>Draws one field: its title and a widget for its value, or for the script variable that supplies it.</summary>
    public static void SpawnPropertyWidget(IPropertyGroup group, PropertyInfo property, Node parent, Action? rebuild = null)
    {
        var row = parent.GetContainerWidget(ContainerConfig.Config_Normal_Even, 2);
        // A field without a display attribute gets a row that reads "NULL" and no widget, so its
        // value stays as it is.
        if (group.GetFieldDisplayAttribute(property.GetInputFieldName()) is not { } display)
        {
            row.CreateLabelWidget("NULL");
            return;
        }

        var title = display.DisplayTitle + ":";
        if (display is ScriptFieldDisplayAttribute or MultiLineStringFieldDisplayAttribute)
        {
            row.CreateLabelWidget(title);
            var isScript = display is ScriptFieldDisplayAttribute;
            // The box goes into the parent, below the row with the title, because it needs more
            // height than a row has.
            parent.CreateLargeInputFieldWidget(
                (string?)property.GetValue(group) ?? "", isScript ? ScriptLines : LongTextLines,
                text => property.SetValue(group, Tidy(text)), isScript);
        }
        else if (group.GetMatchingKeyProperty(property) is { } keyProperty)
        {
            SpawnKeyedPropertyWidget(group, property, keyProperty, display, title, row);
        }
        else
        {
            row.CreateLabelWidget(title);
            SpawnValueInputWidget(group, property, display, row, rebuild);
        }
    }

    /// <summary>Draws the name of the script variable that receives a result.</summary>
    public static void SpawnKeyWidget(IPropertyGroup group, PropertyInfo keyProperty, Node parent)
    {
        var row = parent.GetContainerWidget(ContainerConfig.Config_Normal_Even, 2);
        var display = group.GetFieldDisplayAttribute(keyProperty.GetOutputKeyFieldName());
        row.CreateLabelWidget(display is null ? "NULL" : display.DisplayTitle + ":");
        CreateKeyField(group, keyProperty, row);
    }

    /// <summary>The name of a script variable in its legal form: letters, digits and underscores, and no digit first.</summary>
    internal static string ToKey(string text)
    {
        // "2nd try!" becomes "2ndtry" and then "_2ndtry". Text without any legal character becomes
        // empty, which stands for no variable.
        var key = string.Concat(text.Where(character => char.IsLetterOrDigit(character) || character == '_'));
        return key.Length > 0 && char.IsDigit(key[0]) ? "_" + key : key;
    }

    /// <summary>
    /// Line ends typed as "\r\n" are kept as "\n".
    /// </summary>
    private static string Tidy(string text) => text.Trim().Replace("\r", "");

    /// <summary>A double click on the title changes between a value and a variable.</summary>
    private static void SpawnKeyedPropertyWidget(
        IPropertyGroup group, PropertyInfo property, PropertyInfo keyProperty, FieldDisplayAttribute display, string title, Node row)
    {
        // Both are declared before the label because its handler and Show capture them. They are
        // filled in by the time anybody can click.
        Component? value = null;
        TextField? key = null;
        row.CreateTriggeredLabelWidget(title, () => Show(!key!.Node.Active));
        value = SpawnValueInputWidget(group, property, display, row, null);
        key = row.Place(CreateKeyField(group, keyProperty, row), 1);
        // A stored name means that the field starts as a variable, an empty one that it starts as
        // a value.
        Show(key.Text.Length > 0);

        void Show(bool isKeyed)
        {
            // Only the property is emptied on the way to a value. The hidden text field keeps its
            // text, so with "speed" in it one double click stores "" and the next stores "speed"
            // again. The value property isn't touched either way.
            keyProperty.SetValue(group, isKeyed ? key.Text : "");
            key.Node.Active = isKeyed;
            if (value is not null) value.Node.Active = !isKeyed;
        }
    }

    /// <summary>
    /// The legal form goes into the text field and the property in one step, so what is shown is
    /// what is stored.
    /// </summary>
    private static TextField CreateKeyField(IPropertyGroup group, PropertyInfo keyProperty, Node row) =>
        row.CreateInputFieldWidget(
            (string?)keyProperty.GetValue(group) ?? "", "", TextFieldKind.Plain,
            (field, text) => keyProperty.SetValue(group, field.Text = ToKey(text)), WidgetTheme.Key);

    /// <summary>Draws the widget that fits the display.</summary>
    /// <param name="displayOwner">The group that declares the display, when the field mirrors it.</param>
    private static Component? SpawnValueInputWidget(
        IPropertyGroup owner, PropertyInfo property, FieldDisplayAttribute? display, Node row, Action? rebuild,
        IPropertyGroup? displayOwner = null)
    {
        var value = property.GetValue(owner);
        switch (display)
        {
            case IntFieldDisplayAttribute number:
                return SpawnNumberField(owner, property, number, TextFieldKind.Integer, row);
            case DoubleFieldDisplayAttribute number:
                return SpawnNumberField(owner, property, number, TextFieldKind.Decimal, row);
            case StringFieldDisplayAttribute:
                return row.CreateInputFieldWidget(
                    (string?)value ?? "", "", TextFieldKind.Plain, (_, text) => property.SetValue(owner, Tidy(text)));
            case BoolDisplayAttribute:
                return row.CreateToggleWidget((bool)value!, on => property.SetValue(owner, on));
            case EnumDropdownDisplayAttribute dropdown:
                var choices = owner.GetChoiceList<ValueNamePair>(dropdown.ChoiceListMethodName, displayOwner);
                // Where several choices have the same number, the last one is shown. Without a
                // match the first is shown, but the property keeps its number until somebody
                // chooses.
                var chosen = choices.ToList().FindLastIndex(choice => choice.Value == Convert.ToInt32(value));
                return row.CreateDropdownWidget(
                    [.. choices.Select(choice => choice.Name)], Math.Max(0, chosen),
                    choice => property.SetValue(owner, choices[choice].Value));
            case StringDropdownDisplayAttribute dropdown:
                return SpawnTextDropdown(owner, property, dropdown, row, rebuild, displayOwner);
            case FieldMirrorDisplayAttribute or ControlledExtractionAttribute:
                // A mirror borrows only the display: the value is still read from and written to
                // the owner, while the source goes along for the lookup of choice lists.
                var (source, concrete) = owner.SearchHierarchyForConcreteFieldAttributeAndPropertyGroup(display.FieldName);
                if (source is not null) return SpawnValueInputWidget(owner, property, concrete, row, rebuild, source);
                break;
        }

        // Reached by a display of another kind, by none at all, and by a mirror whose source isn't
        // found. Callers have to expect null.
        Log.Error($"Unexpected PropertyType: {property.PropertyType}");
        return null;
    }

    /// <summary>
    /// Text that isn't a number is replaced by the stored value, and a number is brought into range
    /// before it is stored.
    /// </summary>
    private static TextField SpawnNumberField<T>(
        IPropertyGroup owner, PropertyInfo property, NumberDisplayAttribute<T> display, TextFieldKind kind, Node row)
        where T : struct, INumber<T> =>
        row.CreateInputFieldWidget(Shown(property.GetValue(owner)!), display.Postfix, kind, (field, text) =>
        {
            if (double.TryParse(text, out var typed))
            {
                // Saturating comes first, so that a number too large for T ends at T's limit
                // instead of throwing, and is then clamped.
                var value = T.Clamp(T.CreateSaturating(typed), display.Minimum, display.Maximum);
                // Reflection needs the property's own type, which may differ from T.
                property.SetValue(owner, Convert.ChangeType(value, property.PropertyType));
                // A number stored just as typed keeps its spelling, so that "1.50" isn't
                // rewritten. With a maximum of 10, a typed 12 is stored as 10, differs from what
                // was typed, and the field then shows 10.
                if (double.CreateChecked(value) == typed) return;
            }
            field.Text = Shown(property.GetValue(owner)!);
        });

    /// <summary>A number as one would type it: short, and without an exponent.</summary>
    private static string Shown(object number) =>
        number is double real ? ((float)real).ToString(Math.Abs(real) < 1e15 ? "0.##########" : "") : number.ToString()!;

    /// <summary>
    /// Choices has the values to store and names what people read. Both must keep the same order
    /// and length, as one index serves for both.
    /// </summary>
    private static DropDown SpawnTextDropdown(
        IPropertyGroup owner, PropertyInfo property, StringDropdownDisplayAttribute display, Node row, Action? rebuild,
        IPropertyGroup? displayOwner)
    {
        List<string> choices = [.. owner.GetChoiceList<string>(display.ChoiceListMethodName, displayOwner)];
        List<string> names = [.. choices];
        var value = (string?)property.GetValue(owner) ?? "";
        var chosen = choices.IndexOf(value);
        if (chosen < 0 && value.Length > 0 && display.RetainMissingValues)
        {
            // With "c" stored and "a" and "b" on offer, the choices become "c", "a", "b". The
            // index of -1 is raised to 0 below and so finds "c" again.
            choices.Insert(0, value);
            names.Insert(0, "Missing: " + value);
        }
        else if (chosen < 0 && value.Length > 0)
        {
            Log.Error($"Resetting Property due to missing prior value: {value}");
        }

        chosen = Math.Max(0, chosen);
        // Drawing alone already stores a value: an empty or dropped one becomes the first choice.
        // Without any choices the property is left alone.
        if (choices.Count > 0) property.SetValue(owner, choices[chosen]);
        return row.CreateDropdownWidget(names, choices.Count > 0 ? chosen : -1, choice =>
        {
            // Stored before the rebuild, which draws the fields from what the group holds by then.
            property.SetValue(owner, choices[choice]);
            if (display.ForceRefreshOnChange)
            {
                (rebuild ?? throw new InvalidOperationException(
                    "StringDropdownDisplay's ForceRefreshOnChange attribute not currently supported from this context."))();
            }
        });
    }
}
