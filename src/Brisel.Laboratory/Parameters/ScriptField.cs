/*
 * Builds a script editor into a settings form and compiles the stored script again when its text
 * changes. Add is the way in: it writes the title, and the constructor lays out the text field,
 * the names beside it and the verdict below. A change goes first into the property of the group
 * and then to Compile, which has the group compiled and not the text of the field. Compile turns a
 * failure or a doubtful reading into a marked line and a message.
 */
using System.Reflection;
using Brisel.Shell;
using Quarl.Host;
using Quarl.Parameters;
using Quarl.Scripting;

namespace Brisel.Laboratory;

/// <summary>A field for a script, which is compiled while one types: the line that fails is marked, and the names that exist stand beside it.</summary>
internal sealed class ScriptField : Component
{
    private const int Lines = 16;

    private readonly IPropertyGroup group;
    private readonly PropertyInfo property;
    private readonly TextField field;
    private readonly Label fault;

    private ScriptField(Node parent, IPropertyGroup group, PropertyInfo property)
    {
        (this.group, this.property) = (group, property);
        var row = parent.Row("Script", Theme.Gap).Stretched();
        field = row.CreateLargeInputFieldWidget(
            (string?)property.GetValue(group) ?? "", Lines, text => FormView.Set(parent, group, property, FormView.Tidy(text)), isCode: true);
        // Set has to come before Compile: the other way round, the verdict would lag one change
        // behind the field.
        field.Changed += text =>
        {
            FormView.Set(parent, group, property, FormView.Tidy(text));
            Compile();
        };
        row.Sized(height: field.Node.Height);
        field.Node.Flexible(3);
        AddNames(row.Add("Names").Flexible().Scroll(), parent.GetAbove<SettingsForm>()?.Variables);
        fault = parent.Text("", WidgetFactory.TextSize);
        fault.Plain = true;
        // Runs last, because it writes to both field and fault, and gives a script stored earlier
        // its verdict before anybody types.
        Compile();
    }

    public static void Add(Node parent, IPropertyGroup group, PropertyInfo property, string title)
    {
        parent.Text(title, WidgetFactory.TextSize);
        parent.Add(new ScriptField(parent, group, property));
    }

    private static void AddNames(Node names, IReadOnlyList<KeyInfo>? variables)
    {
        // Null means that there is no form above, or that it has no list of variables. The list is
        // read once, while the field is built.
        Say(variables switch
        {
            null => "\"extern int score;\" at the top brings in a variable of an earlier stage.",
            [] => "No earlier stage writes a variable.",
            _ => "Earlier stages write these variables. To use one, put its line at the top:",
        });
        foreach (var variable in (variables ?? []).DistinctBy(variable => variable.Key))
        {
            Say($"extern {ClassRegistrar.NameOf(variable.ValueType)} {variable.Key};").Tint = Theme.Text;
        }
        Say("\"global int score = 0;\" makes a variable for later stages.");
        Say($"Scripts know: {string.Join(", ", ClassRegistrar.Names.Where(name => char.IsUpper(name[0])))}");

        Label Say(string text)
        {
            var label = names.Text(text, 28);
            (label.Plain, label.Tint) = (true, Theme.Muted);
            return label;
        }
    }

    private void Compile()
    {
        InputRectificationContainer variables = new();
        var failure = FindFault(variables);
        // Misreadings are looked for in what the compilation was given to fill, so only after it
        // found no failure.
        var misreading = failure is null ? variables.FindMisreading() : null;
        var place = failure?.Position ?? misreading?.Position;
        // Empty lines at the top aren't stored.
        var text = field.Text;
        var skipped = text[..(text.Length - text.TrimStart().Length)].Count(letter => letter == '\n');
        field.MarkedLine = place?.Line + skipped;
        var line = place?.ShownLine + skipped;
        (fault.Text, fault.Tint) = (failure, misreading) switch
        {
            ({ } wrong, _) => ($"Line {line}: {wrong.Reason}", Theme.Danger),
            (_, { } unclear) => ($"This script can run, but please look at line {line}: {unclear.Advice}", Theme.Danger),
            _ => ("✓ This script can run.", Theme.Success),
        };
    }

    /// <summary>Compiles the script as the check of its battery does.</summary>
    private ScriptParsingException? FindFault(InputRectificationContainer variables)
    {
        // Only a ScriptParsingException becomes a verdict. Any other exception goes on to the
        // caller.
        try
        {
            if (group is IBescriptedPropertyGroup scripted) scripted.UpdateStateVarRectifier(variables);
            else if (group is IStagePrecursor precursor) precursor.UpdateStateVarRectifier(variables);
            else if (group is BatteryStageInfo stage) stage.UpdateStateVarRectifier(variables);
            return null;
        }
        catch (ScriptParsingException failure)
        {
            return failure;
        }
    }
}
