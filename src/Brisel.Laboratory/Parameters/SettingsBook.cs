/*
 * Writes a reference page in Markdown from the setting types and their attributes, and lists the
 * settings whose explanation is missing or too long. Write goes through the offered stages, then
 * the other ones, and then the choices that FindChoices gathers by walking from type to type.
 * WriteKind and WriteRows make the tables, and Describe and Explain supply what stands in the
 * cells. Links from a setting to its choices work because Describe and Write both take the anchor
 * from IdOf. No results are kept between calls, so the types are walked anew.
 */
using System.Reflection;
using System.Text;
using Brisel.Shell;
using Quarl.Parameters;

namespace Brisel.Laboratory;

/// <summary>
/// Explains to researchers what they can set, from the declarations of the settings. Beside each setting stands the name under which
/// batteries hold it, so that nobody renames one unseen.
/// </summary>
public static class SettingsBook
{
    private const string Introduction = """
        # What can be set

        All that a battery can hold, as the forms of "Build batteries" show it, and under which name it is stored. A battery is a JSON file in the data folder, below `Batteries`. Each stage, and each choice inside it, is an object there: its `Type` is the stored name of the choice, and its `Keys` say which settings take their values from variables.

        The first of several values is the one that a new stage has.

        """;

    /// <summary>
    /// Rows below this head need the same four cells in the same order, so one without content is
    /// still written as a blank between bars.
    /// </summary>
    private const string TableHead = "| Setting | Stored as | Values | What it does |\n|---|---|---|---|\n";

    private static IEnumerable<Type> Offered => StageKinds.New.SelectMany(purpose => purpose.Kinds).Select(kind => kind.Settings);

    /// <summary>Kinds that the editors make out of others, or that only old batteries have.</summary>
    private static IEnumerable<Type> OtherStages => typeof(BatteryInfo).GetProperty(nameof(BatteryInfo.Stages))!.GetListAdditionTypes().Except(Offered);

    /// <summary>A page in Markdown: the kinds of stages as the editor lists them, and then what can be chosen inside them.</summary>
    public static string Write()
    {
        var page = new StringBuilder(Introduction);
        foreach (var purpose in StageKinds.New)
        {
            page.Append($"\n## {purpose.Title}\n");
            foreach (var kind in purpose.Kinds) WriteKind(page, kind.Settings);
        }
        page.Append("\n## Other stages\n");
        foreach (var kind in OtherStages) WriteKind(page, kind);

        page.Append("\n## Choices inside the stages\n");
        // Ordinal comparison, by title and then by id, gives the same order under any culture,
        // also where two places share a title.
        foreach (var (held, (title, choices)) in FindChoices().OrderBy(place => place.Value.Title, StringComparer.Ordinal).ThenBy(place => IdOf(place.Key), StringComparer.Ordinal))
        {
            page.Append($"\n### <a id=\"{IdOf(held)}\"></a>{title}\n\n").Append(TableHead);
            foreach (var choice in choices)
            {
                // A template goes by the name of the value that it belongs to, so a general title
                // and an empty cell stand in place of its own names.
                var (name, storedName) = choice.IsSubclassOf(typeof(ControlledParameterTemplate))
                    ? ("Called like the value", "")
                    : (choice.GetSelectionTitle(), $"`{choice.GetSelectionSerializationName()}`");
                page.Append($"| **{name}** | {storedName} | | {Cell(choice.GetChoiceInfoText())} |\n");
                WriteRows(page, choice);
            }
        }
        return page.ToString();
    }

    /// <summary>The settings that don't say what they do, or say more than their forms have room for.</summary>
    public static IEnumerable<string> FindUnexplained() =>
        from type in Offered.Concat(OtherStages).Concat(FindChoices().Values.SelectMany(place => place.Choices)).Distinct()
        from property in FormView.GetShownProperties(type)
        where !IsExplained(type, property)
        select $"{property.DeclaringType}.{property.Name}, in {type.Name}";

    /// <summary>
    /// A missing text passes only where IsOwnWords holds. A text that is there passes if it has at
    /// most LettersInRemark letters, if the property is a group or list, or if FormView counts it
    /// as a value. A longer text on another field is reported.
    /// </summary>
    private static bool IsExplained(Type type, PropertyInfo property) => Explain(type, property) switch
    {
        null or "" => IsOwnWords(type, property),
        // All that a group is for stands in a dialog.
        var text => text.Length <= FormView.LettersInRemark || property.GetInitializableFieldName() == "" || FormView.IsValue(property),
    };

    /// <summary>What a task says needs no explanation: the words themselves stand in the form.</summary>
    private static bool IsOwnWords(Type type, PropertyInfo property) =>
        type.IsAssignableTo(typeof(IBatteryStageConfiguration)) && property.GetInputFieldName() != "" && property.PropertyType == typeof(string);

    private static void WriteKind(StringBuilder page, Type kind)
    {
        page.Append($"\n### {kind.GetSelectionTitle()}: `{kind.GetSelectionSerializationName()}`\n\n{kind.DescribeChoice()}\n");
        // Without this return, a kind with nothing to set would get a table head with no settings
        // below it.
        if (!FormView.GetShownProperties(kind).Any()) return;
        page.Append('\n').Append(TableHead);
        WriteRows(page, kind);
    }

    /// <summary>
    /// Adds to a table whose head the caller has written. The stored name of a list element comes
    /// before the settings, as it has no place among those that Describe handles.
    /// </summary>
    private static void WriteRows(StringBuilder page, Type group)
    {
        foreach (var property in group.GetSortedProperties().Where(property => property.GetItemTitleSerializationName() != ""))
        {
            page.Append($"| Name in the list | `{property.GetItemTitleSerializationName()}` | | {Cell(group.GetItemTitleInfoText())} |\n");
        }
        foreach (var property in FormView.GetShownProperties(group))
        {
            var (title, name, values) = Describe(group, property);
            page.Append($"| {Cell(title)} | `{name}` | {values} | {Cell(Explain(group, property))} |\n");
        }
    }

    /// <summary>
    /// A property with a field name is a single value, and the group type holds its text under that
    /// name. One without is a nested group or a list, and carries the text itself.
    /// </summary>
    private static string? Explain(Type group, PropertyInfo property) =>
        property.GetInitializableFieldName() is { Length: > 0 } field ? group.GetFieldInfoText(field) : property.GetGroupInfoText();

    /// <summary>
    /// Values come back as finished Markdown, which the caller writes as it stands. The title is
    /// plain text and still has to go through Cell.
    /// </summary>
    private static (string Title, string StoredName, string Values) Describe(Type group, PropertyInfo property)
    {
        if (property.GetInitializableFieldName() is { Length: > 0 } field)
        {
            var display = group.GetFieldDisplayAttribute(field)!;
            return (display.DisplayTitle, field, property.GetOutputKeyFieldName() != "" ? "name of a variable" : ValuesOf(property, display));
        }
        var (held, choices) = ChoicesOf(property);
        var titles = Cell(string.Join(", ", choices.Select(choice => choice.GetSelectionTitle())));
        // A list goes by its field name in both columns. Stages get a bare word, since FindChoices
        // leaves them out and a link would find no anchor.
        return property.GetGroupListAttribute() is { } list
            ? (list.FieldName, list.FieldName, held == typeof(BatteryStageInfo) ? "stages" : $"any of [{titles}](#{IdOf(held)})")
            : (property.GetGroupTitle(), property.GetGroupSerializationName(), $"[{titles}](#{IdOf(held)})");
    }

    private static string ValuesOf(PropertyInfo property, FieldDisplayAttribute display)
    {
        switch (display)
        {
            case IntFieldDisplayAttribute number:
                return Range(number, int.MinValue, int.MaxValue);
            case DoubleFieldDisplayAttribute number:
                return Range(number, double.MinValue, double.MaxValue);
            case BoolDisplayAttribute toggle:
                return toggle.Initial ? "`true`, `false`" : "`false`, `true`";
            case EnumDropdownDisplayAttribute dropDown when property.PropertyType.IsEnum:
                var initial = Enum.ToObject(property.PropertyType, dropDown.InitialValue).ToString();
                // False sorts before true and the sort is stable, so the initial name moves to the
                // front and the others keep their order: A, B, C with the initial B gives B, A, C.
                return string.Join(", ", Enum.GetNames(property.PropertyType).Where(name => name != "MAX").OrderBy(name => name != initial).Select(name => $"`{name}`"));
            case ScriptFieldDisplayAttribute:
                return "a script";
            default:
                return Cell($"{display.GetInitialValue()}");
        }
    }

    /// <summary>
    /// A limit equal to the lowest or highest number of the type counts as none. An int with the
    /// initial 5, the postfix "ms", the minimum 0 and the maximum int.MaxValue gives "5 ms, at
    /// least 0". TrimEnd drops the blank that an empty postfix leaves.
    /// </summary>
    private static string Range<T>(NumberDisplayAttribute<T> number, T lowest, T highest) where T : struct, System.Numerics.INumber<T>
    {
        var limits = (number.Minimum > lowest, number.Maximum < highest) switch
        {
            (true, true) => $", {number.Minimum} to {number.Maximum}",
            (true, false) => $", at least {number.Minimum}",
            (false, true) => $", at most {number.Maximum}",
            _ => "",
        };
        return $"{number.Initial} {number.Postfix}".TrimEnd() + limits;
    }

    /// <summary>All that can be chosen inside stages, by the type that holds the choice.</summary>
    private static Dictionary<Type, (string Title, List<Type> Choices)> FindChoices()
    {
        // No property offers the templates. Each controlled value gets the one that it needs.
        List<Type> templates = [typeof(ControlledDoubleParameterTemplate), typeof(ControlledIntParameterTemplate), typeof(ControlledStringParameterTemplate)];
        Dictionary<Type, (string, List<Type> Choices)> found = new() { [typeof(ControlledParameterTemplate)] = ("Templates", templates) };
        HashSet<Type> seen = [];
        foreach (var group in Offered.Concat(OtherStages).Concat(templates)) Look(group);
        return found;

        void Look(Type group)
        {
            // A choice can lead back to a type that holds it. Stopping at types seen before keeps
            // the walk from going round forever.
            if (!seen.Add(group)) return;
            foreach (var property in FormView.GetShownProperties(group).Where(property => property.GetInitializableFieldName() == ""))
            {
                var (held, choices) = ChoicesOf(property);
                if (held == typeof(BatteryStageInfo)) continue;
                // Several properties can hold the same type. They share one section, titled after
                // the property met first.
                found.TryAdd(held, (property.GetGroupListAttribute()?.FieldName ?? property.GetGroupTitle(), []));
                // Adds only what is new: after A and B, a property offering B and C adds C.
                // ToArray finishes reading the list before it grows.
                found[held].Choices.AddRange(choices.Except(found[held].Choices).ToArray());
                Array.ForEach(choices, Look);
            }
        }
    }

    /// <summary>
    /// A list is known by the type of its elements, the first generic argument, so a list property
    /// must have a generic type. Another group is known by its property type.
    /// </summary>
    private static (Type Held, Type[] Choices) ChoicesOf(PropertyInfo property) => property.GetGroupListAttribute() is null
        ? (property.PropertyType, [.. property.GetSelectionTypes()])
        : (property.PropertyType.GetGenericArguments()[0], [.. property.GetListAdditionTypes()]);

    /// <summary>
    /// The name of a generic type ends in a backtick and a count, which is cut off, and the ids of
    /// its arguments follow instead: Pair&lt;A&gt; in the namespace N, with A there too, gives
    /// "N.Pair-N.A".
    /// </summary>
    private static string IdOf(Type type) =>
        string.Join('-', type.GetGenericArguments().Select(IdOf).Prepend($"{type.Namespace}.{type.Name.Split('`')[0]}"));

    /// <summary>
    /// A line break would end the table row and a bare bar would begin a new cell, so the one
    /// becomes a blank and the other is escaped. Null gives an empty cell.
    /// </summary>
    private static string Cell(string? text) => (text ?? "").ReplaceLineEndings(" ").Replace("|", "\\|").Trim();
}
