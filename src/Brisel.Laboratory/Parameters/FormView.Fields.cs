/*
 * Draws the fields of a settings form: a title, an input widget and a remark in each row.
 * SpawnPropertyWidget chooses the layout by the display attribute and sends ordinary fields to
 * SpawnField, which gets the input from SpawnValueInputWidget and, where the group has a matching
 * key property, lets AddVariable lay a second field for a variable's name over it. The property
 * group holds the state, and widgets read and write it by reflection. Edits go through Set, which
 * also tells the SettingsForm above; writes made while drawing go straight to the property and
 * tell nobody.
 */
using System.Numerics;
using System.Reflection;
using System.Text.RegularExpressions;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Laboratory;

public static partial class FormView
{
    /// <summary>Explains the button beside a value.</summary>
    internal const string VariableHint = VariableMark + " takes a value from a variable.";

    /// <summary>
    /// TakesVariables recognises the button by this text, so no other button in a form may carry
    /// it.
    /// </summary>
    private const string VariableMark = "{x}";
    private const int LongTextLines = 3;
    private const float LongTextHeight = 180;
    /// <summary>
    /// Room that a field leaves free at its right. The button or list there begins at 8 - 84 = -76
    /// from the edge, which keeps a gap of 8.
    /// </summary>
    private const float SideButtonWidth = 84;
    private const float RemarkSize = 28;

    /// <summary>More letters than this are too small to read, or cut, where a remark has one slot.</summary>
    private const int LettersInSlot = 75;

    internal const int LettersInRemark = 2 * LettersInSlot;

    /// <summary>Draws one field: its title and a widget for its value, or for the script variable that supplies it.</summary>
    public static void SpawnPropertyWidget(IPropertyGroup group, PropertyInfo property, Node parent, Action? rebuild = null)
    {
        if (group.GetFieldDisplayAttribute(property.GetInputFieldName()) is not { } display)
        {
            // A property without a display attribute shows up as a visible row instead of stopping
            // the whole form.
            parent.CreateRow().CreateLabelWidget("NULL");
            return;
        }

        var title = display.DisplayTitle + ":";
        switch (display)
        {
            case ScriptFieldDisplayAttribute:
                ScriptField.Add(parent, group, property, title);
                break;
            case MultiLineStringFieldDisplayAttribute:
                var lines = parent.CreateRow(LongTextHeight);
                if (display is MultiLineStringFieldDisplayAttribute { IsMain: true }) lines.Need<SizeHint>().Height = new(LongTextHeight, LongTextHeight, 1);
                var heading = lines.GetCell(0).Column("Heading", 0).Fill().Stretched();
                var headingText = heading.Text(title, WidgetFactory.TextSize);
                headingText.SmallestSize = 20;
                // The input is drawn only after this. That works because LeadToField searches the
                // row when the title is pressed, not now.
                LeadToField(headingText, lines);
                AddRemark(heading, Explain(group, property) ?? "");
                lines.GetCell(1, Slots - 1).CreateLargeInputFieldWidget(
                    (string?)property.GetValue(group) ?? "", LongTextLines, text => Set(lines, group, property, Tidy(text))).Node.Fill();
                break;
            default:
                var row = parent.CreateRow();
                // The label has to be made before the field, but what it triggers is known only
                // afterwards. The lambda reads this variable at the press; it stays null where no
                // variable can supply the value, and then the press changes nothing.
                Action? change = null;
                var label = row.CreateTriggeredLabelWidget(title, () => change?.Invoke());
                change = SpawnField(group, property, display, row, 1, rebuild);
                LeadToField(label, row);
                break;
        }
    }

    /// <summary>Draws the name of the script variable that receives a result.</summary>
    public static void SpawnKeyWidget(IPropertyGroup group, PropertyInfo keyProperty, Node parent)
    {
        var row = parent.CreateRow();
        var display = group.GetFieldDisplayAttribute(keyProperty.GetOutputKeyFieldName());
        LeadToField(row.CreateLabelWidget(display is null ? "NULL" : display.DisplayTitle + ":"), row);
        // The empty list gives a field without a dropdown, since a result is given a name here and
        // does not choose among known variables.
        row.Add(new ResultRow { Title = display?.DisplayTitle ?? "NULL", Name = row.GetCell(1).CreateKeyField(group, keyProperty, []) });
        AddRemark(row.GetCell(2, 2), Explain(group, keyProperty) ?? "the result, for later stages");
    }

    /// <summary>Lets a press on a title begin to type in its field, if there is one.</summary>
    private static void LeadToField(Label title, Node row)
    {
        // A Touchable that the title already has is kept, so its other click handlers go on
        // working beside this one.
        title.CatchesPointer = true;
        (title.Node.Get<Touchable>() ?? title.Node.Add<Touchable>()).Clicked += _ =>
            row.GetAll<TextField>().FirstOrDefault(field => field.Running)?.TakeFocus();
    }

    /// <summary>Whether a variable can supply anything in a form.</summary>
    internal static bool TakesVariables(Node form) => form.GetAll<Button>().Any(button => button.Text == VariableMark);

    /// <summary>The name of a script variable in its legal form: letters, digits and underscores, and no digit first.</summary>
    internal static string ToKey(string text)
    {
        // "2nd level!" becomes "2ndlevel" and then "_2ndlevel". Letters of any alphabet pass. A
        // text without a legal character gives an empty key, which AddVariable takes as no
        // variable.
        var key = string.Concat(text.Where(character => char.IsLetterOrDigit(character) || character == '_'));
        return key.Length > 0 && char.IsDigit(key[0]) ? "_" + key : key;
    }

    /// <summary>
    /// Only the ends are trimmed; inside, "a\r\nb" becomes "a\nb", so line breaks are stored in one
    /// form.
    /// </summary>
    internal static string Tidy(string text) => text.Trim().Replace("\r", "");

    /// <summary>Changes a setting, and tells the form.</summary>
    internal static void Set(Node place, IPropertyGroup owner, PropertyInfo property, object? value)
    {
        var form = place.GetAbove<SettingsForm>();
        // Follow has to run before the new value is written and its result after, so that the old
        // name can still be seen when a rename is followed. Without a form around, the value is
        // set and nothing else happens.
        var followNames = property.IsDefined(typeof(NamesItemAttribute)) ? form?.Names.Follow(owner.GetListAround()!) : null;
        property.SetValue(owner, value);
        followNames?.Invoke();
        // Comes last, so that the form hears of the edit when the names that follow it are already
        // in place.
        form?.TellEdit();
    }

    /// <summary>Draws a value, with a remark beside it, and a button that changes between the value and a variable.</summary>
    /// <returns>Does what the button does; null for what no variable can supply.</returns>
    /// <param name="slot">Where the value stands in the row. The remark takes what is left.</param>
    /// <param name="purpose">What the group is for, when the value is all that it has.</param>
    private static Action? SpawnField(
        IPropertyGroup group, PropertyInfo property, FieldDisplayAttribute display, Node row, int slot, Action? rebuild, string? purpose = null)
    {
        var name = property.GetCustomAttribute<VariableNameAttribute>();
        // The "or" belongs to the pattern, so a field for a variable's name is not long under
        // either kind of display.
        var isLong = name is null && display is StringFieldDisplayAttribute or StringDropdownDisplayAttribute;
        // A purpose is cut to one slot's worth of letters, while the field's own explanation keeps
        // its length and may widen the remark below.
        var said = string.IsNullOrEmpty(purpose) ? Explain(group, property) : InShort(purpose, LettersInSlot);
        // A long remark takes a slot from the text.
        var end = !isLong ? slot + 1 : said?.Length > LettersInSlot ? Slots - 2 : Slots - 1;
        // A short field takes one slot and leaves the rest to the remark. A text takes all but the
        // last slot, or all but the last two when its remark is longer than 75 letters; exactly 75
        // still counts as fitting.
        var cell = row.GetCell(slot, end - slot);
        var label = AddRemark(row.GetCell(end, Slots - end), "");
        // A property that itself holds a variable's name has no value that a second key could
        // replace.
        var keyProperty = name is null ? group.GetMatchingKeyProperty(property) : null;
        // Variable is the property that names the variable to be read: the field itself if it
        // reads one, otherwise the matching key. It is null for a name that only receives a result
        // and for a field without a key.
        var remark = cell.Add(new FieldRemark
        {
            Group = group,
            Field = property,
            Variable = name is { IsRead: true } ? property : keyProperty,
            Type = keyProperty is null ? null : property.PropertyType,
            TakesName = name is { IsRead: true },
            Purpose = said,
            Possible = Possible(group, property),
            Label = label,
        });
        remark.Warn(isBeyond: false);
        if (name is not null)
        {
            // A name that is read can be chosen from the known variables of whatever type; a name
            // that is written is only typed.
            cell.CreateKeyField(group, property, name.IsRead ? GetVariables(cell, null) : []);
            return null;
        }

        var value = SpawnValueInputWidget(group, property, display, cell, rebuild);
        // The warning looks at the typed text, because the stored number never shows the excess:
        // with a maximum of 100, a typed 120 is stored as 100.
        if (value is TextField field) field.Changed += text => remark.Warn(IsBeyond(group, property, text));
        // Without a key there is no button, and the value takes the full width of the cell.
        value?.Node.Fill(0, 0, keyProperty is null ? 0 : SideButtonWidth, 0);
        return keyProperty is null ? null : AddVariable(group, keyProperty, cell, value, remark);
    }

    /// <summary>Lets a variable supply the value.</summary>
    private static Action AddVariable(IPropertyGroup group, PropertyInfo keyProperty, Node cell, Component? value, FieldRemark remark)
    {
        // Lies in the same place as the value's widget; Show keeps just one of the two active.
        var keyPlace = cell.Add("Variable").Fill(0, 0, SideButtonWidth, 0);
        var key = keyPlace.CreateKeyField(group, keyProperty, GetVariables(cell, remark.Type));
        var button = cell.Button(VariableMark);
        button.Click += Change;
        button.Entered += _ => remark.Hint(keyPlace.Active ? "Goes back to a value of its own." : "Takes the value from a variable: the result of an earlier stage, say.");
        button.Exited += _ => remark.Hint(null);
        button.Label!.Size = 28;
        button.Label.Node.Fill();
        button.Node.Anchor(new(1, 0), Vector2.One, new(8 - SideButtonWidth, 0), default);
        // The stored key decides how the field opens. Show does not tell the form, so drawing does
        // not count as an edit; only Change does that.
        Show(key.Text.Length > 0);
        return Change;

        void Change()
        {
            // Show flips the state first, so the check of Active further down sees the new one:
            // focus moves only when the field has just turned to a variable.
            Show(!keyPlace.Active);
            remark.Hint(null);
            cell.GetAbove<SettingsForm>()?.TellEdit();
            if (!keyPlace.Active) return;
            key.TakeFocus();
            // It still holds the name that was taken back.
            key.SelectAll();
        }

        void Show(bool isKeyed)
        {
            // Going back to a value clears the stored key but leaves the name in the text field.
            // Pressing again restores it: "level", then empty, then "level".
            keyProperty.SetValue(group, isKeyed ? key.Text : "");
            keyPlace.Active = remark.TakesName = isKeyed;
            if (value is not null) value.Node.Active = !isKeyed;
            button.Colors = isKeyed ? ControlColors.Of(Theme.AccentSoft) : new(Theme.Surface, Theme.AccentSoft, Theme.AccentSoft, Theme.Sunken);
        }
    }

    /// <summary>Fills a place with a field for the name of a variable.</summary>
    /// <param name="known">What there is to choose from.</param>
    private static TextField CreateKeyField(this Node place, IPropertyGroup group, PropertyInfo keyProperty, string[] known)
    {
        // The legal form goes both into the field and into the property, so what is shown and what
        // is stored stay equal.
        var field = place.CreateInputFieldWidget(
            (string?)keyProperty.GetValue(group) ?? "", "", TextFieldKind.Plain,
            (field, text) => Set(place, group, keyProperty, field.Text = ToKey(text)), WidgetTheme.Key);
        field.Node.Fill(0, 0, known.Length == 0 ? 0 : SideButtonWidth, 0);
        // With nothing to choose from there is no list, and the field has kept the full width.
        if (known.Length == 0) return field;
        // Only its arrow shows, and the tab key comes to the field first.
        var list = place.CreateDropdownWidget(known, -1, _ => { });
        list.Node.Anchor(new(1, 0), Vector2.One, new(8 - SideButtonWidth, 0), default);
        list.OpensAt = place;
        list.Changed += choice =>
        {
            // The list holds no choice of its own, for the name stands in the field.
            list.Chosen = -1;
            // A known name is taken as it is, without ToKey.
            Set(place, group, keyProperty, field.Text = known[choice]);
        };
        return field;
    }

    /// <summary>The names of the variables from which a field can take its value.</summary>
    private static string[] GetVariables(Node place, Type? type) =>
        [.. (place.GetAbove<SettingsForm>()?.GetVariables(type) ?? []).Select(variable => variable.Key).Distinct()];

    /// <summary>A long remark has the gaps above and below its row, too.</summary>
    internal static Label AddRemark(this Node place, string text) => place.Add("Text").Fill(
        Theme.SmallGap, -WidgetFactory.RowGap / 2, 0, -WidgetFactory.RowGap / 2).Add(new Label
    {
        Text = text,
        Size = RemarkSize,
        SmallestSize = 20,
        Tint = Theme.Muted,
        Alignment = Align.MiddleLeft,
        Plain = true,
    });

    /// <summary>What a field does.</summary>
    private static string? Explain(IPropertyGroup group, PropertyInfo property) => group.GetType().GetFieldInfoText(property.GetInitializableFieldName());

    /// <summary>All of a long text would be too small to read, so its first sentence has to do.</summary>
    internal static string InShort(string? text, int mostLetters)
    {
        // The text stays whole if it fits or no sentence end is found, and null becomes empty.
        // With room for 20 letters, "Sets the level. Use it with care." gives "Sets the level."
        // The first sentence is not cut further, so it can still be longer than the limit.
        if (text is null || text.Length <= mostLetters || FirstSentence().Match(text) is not { Success: true } sentence) return text ?? "";
        // A match that stopped before a bracket has no end mark and gets a full stop: "Sets the
        // level (in steps)." becomes "Sets the level."
        return sentence.Value.TrimEnd('.', '?', '!') == sentence.Value ? sentence.Value + "." : sentence.Value;
    }

    /// <summary>Up to its end, or to what stands in brackets behind it.</summary>
    [GeneratedRegex(@"^.+?(?:[.?!](?=\s)|(?= \([^()]*\)(?:[.?!]|$)))", RegexOptions.Singleline)]
    private static partial Regex FirstSentence();

    /// <summary>What a number may be.</summary>
    private static string Possible(IPropertyGroup group, PropertyInfo property)
    {
        var (minimum, maximum, unit) = LimitsOf(group, property);
        // NaN means that the field is no number. The ends of the int range, or anything outside
        // them, count as no limit, for decimals too. So 0 and 100 give "0 to 100", while 0 and
        // int.MaxValue give "at least 0".
        var limits = double.IsNaN(minimum) ? ""
            : minimum > int.MinValue && maximum < int.MaxValue ? $"{minimum} to {maximum}"
            : minimum > int.MinValue ? $"at least {minimum}"
            : maximum < int.MaxValue ? $"at most {maximum}"
            : "";
        // Without limits the unit is left out as well, so it never stands alone.
        return limits == "" ? "" : $"{limits} {unit}".Trim();
    }

    private static bool IsBeyond(IPropertyGroup group, PropertyInfo property, string text)
    {
        var (minimum, maximum, _) = LimitsOf(group, property);
        // The limits themselves are allowed. A text that does not parse, such as a lone minus
        // sign, is not reported as beyond.
        return !double.IsNaN(minimum) && double.TryParse(text, out var number) && (number < minimum || number > maximum);
    }

    /// <summary>
    /// The search goes through the hierarchy, so that a field which mirrors another is measured by
    /// the limits of the concrete one. The NaN pair tells the callers that there are none.
    /// </summary>
    private static (double Minimum, double Maximum, string Unit) LimitsOf(IPropertyGroup group, PropertyInfo property) =>
        group.SearchHierarchyForConcreteFieldAttribute(property.GetInputFieldName()) switch
        {
            IntFieldDisplayAttribute number => (number.Minimum, number.Maximum, number.Postfix),
            DoubleFieldDisplayAttribute number => (number.Minimum, number.Maximum, number.Postfix),
            _ => (double.NaN, double.NaN, ""),
        };

    /// <summary>Draws the widget that fits the display.</summary>
    /// <param name="displayOwner">The group that declares the display, when the field mirrors it.</param>
    private static Component? SpawnValueInputWidget(
        IPropertyGroup owner, PropertyInfo property, FieldDisplayAttribute? display, Node row, Action? rebuild,
        IPropertyGroup? displayOwner = null)
    {
        // Read once, when the widget is drawn; the callbacks write to the property and do not use
        // this copy.
        var value = property.GetValue(owner);
        switch (display)
        {
            case IntFieldDisplayAttribute number:
                return SpawnNumberField(owner, property, number, TextFieldKind.Integer, row);
            case DoubleFieldDisplayAttribute number:
                return SpawnNumberField(owner, property, number, TextFieldKind.Decimal, row);
            case StringFieldDisplayAttribute:
                var text = row.CreateInputFieldWidget(
                    (string?)value ?? "", "", TextFieldKind.Plain, (_, text) => Set(row, owner, property, Tidy(text)));
                if (!property.IsDefined(typeof(NameOfItemAttribute))) return text;
                text.Node.Add(new ShownName { Field = text, Read = () => (string?)property.GetValue(owner) });
                return text;
            case BoolDisplayAttribute:
                return row.CreateToggleWidget((bool)value!, on => Set(row, owner, property, on));
            case EnumDropdownDisplayAttribute dropdown:
                var choices = owner.GetChoiceList<ValueNamePair>(dropdown.ChoiceListMethodName, displayOwner);
                // If several choices share the value, the last is shown. A value that no choice
                // has gives -1 and shows the first entry, but the property keeps its value until
                // somebody chooses.
                var chosen = choices.ToList().FindLastIndex(choice => choice.Value == Convert.ToInt32(value));
                return row.CreateDropdownWidget(
                    [.. choices.Select(choice => choice.Name)], Math.Max(0, chosen),
                    choice => Set(row, owner, property, choices[choice].Value));
            case StringDropdownDisplayAttribute dropdown:
                return SpawnTextDropdown(owner, property, dropdown, row, rebuild, displayOwner);
            case FieldMirrorDisplayAttribute or ControlledExtractionAttribute:
                // A mirror has no widget of its own. The concrete display is looked up and this
                // method runs again with it: the value is still read from and written to the
                // owner, while the list of choices is asked for with the source as the declaring
                // group.
                var (source, concrete) = owner.SearchHierarchyForConcreteFieldAttributeAndPropertyGroup(display.FieldName);
                if (source is not null) return SpawnValueInputWidget(owner, property, concrete, row, rebuild, source);
                break;
        }

        // Reached by a display without a case, by null, and by a mirror whose source is not found.
        // The null result leaves the cell without an input, which SpawnField allows for.
        Log.Error($"Unexpected PropertyType: {property.PropertyType}");
        return null;
    }

    private static TextField SpawnNumberField<T>(
        IPropertyGroup owner, PropertyInfo property, NumberDisplayAttribute<T> display, TextFieldKind kind, Node row)
        where T : struct, INumber<T> =>
        row.CreateInputFieldWidget(Shown(property.GetValue(owner)!), display.Postfix, kind, (field, text) =>
        {
            // With limits 0 and 100, "50" is stored and the text left alone; "120" is stored as
            // 100 and the field rewritten; "abc" stores nothing and brings the old number back.
            if (double.TryParse(text, out var typed))
            {
                // Saturating turns a number too large for T into its largest value instead of
                // throwing. For a whole number the fraction is dropped, so 2.6 becomes 2 and the
                // comparison below rewrites the field.
                var value = T.Clamp(T.CreateSaturating(typed), display.Minimum, display.Maximum);
                // SetValue needs the property's exact number type, which may differ from that of
                // the display, such as a float behind a double.
                Set(row, owner, property, Convert.ChangeType(value, property.PropertyType));
                if (double.CreateChecked(value) == typed) return;
            }
            field.Text = Shown(property.GetValue(owner)!);
        });

    /// <summary>A number as one would type it: short, and without an exponent.</summary>
    private static string Shown(object number) =>
        number is double real ? ((float)real).ToString(Math.Abs(real) < 1e15 ? "0.##########" : "") : number.ToString()!;

    private static DropDown SpawnTextDropdown(
        IPropertyGroup owner, PropertyInfo property, StringDropdownDisplayAttribute display, Node row, Action? rebuild,
        IPropertyGroup? displayOwner)
    {
        List<string> choices = [.. owner.GetChoiceList<string>(display.ChoiceListMethodName, displayOwner)];
        // The names are what people see, the choices are what is stored. Both have to keep the
        // same length and order, because one index serves both.
        List<string> names = [.. choices];
        var value = (string?)property.GetValue(owner) ?? "";
        var chosen = choices.IndexOf(value);
        // A missing value that is to be kept goes to the front of both lists: for C among A and B,
        // the choices become C, A, B and the names "Missing: C", A, B. The index is still -1 and
        // becomes 0 below, which is now C.
        if (chosen < 0 && value.Length > 0 && display.RetainMissingValues)
        {
            choices.Insert(0, value);
            names.Insert(0, "Missing: " + value);
        }
        else if (chosen < 0 && value.Length > 0)
        {
            Log.Error($"Resetting Property due to missing prior value: {value}");
        }

        chosen = Math.Max(0, chosen);
        // Drawing alone can change the property: an empty value, or a missing one that is not
        // kept, becomes the first choice. With no choices at all, the property is left as it is.
        if (choices.Count > 0) property.SetValue(owner, choices[chosen]);
        return row.CreateDropdownWidget(names, choices.Count > 0 ? chosen : -1, choice =>
        {
            Set(row, owner, property, choices[choice]);
            // The new value is already stored, so the redraw shows it. A form with such a field
            // has to hand over rebuild; without it the exception comes at the first choice, not
            // when the field is drawn.
            if (display.ForceRefreshOnChange)
            {
                (rebuild ?? throw new InvalidOperationException(
                    "StringDropdownDisplay's ForceRefreshOnChange attribute not currently supported from this context."))();
            }
        });
    }
}
