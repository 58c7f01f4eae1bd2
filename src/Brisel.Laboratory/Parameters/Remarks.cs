using System.Reflection;
using Brisel.Shell;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Laboratory;

/// <summary>Says beside a field what it does, and what is wrong with what stands there.</summary>
internal sealed class FieldRemark : Component, IRemark
{
    private (string Text, bool IsWrong) said;

    public required IPropertyGroup Group { get; init; }

    public required PropertyInfo Field { get; init; }

    /// <summary>Holds the name of a variable that has to be there, if there is one.</summary>
    public PropertyInfo? Variable { get; init; }

    /// <summary>What a variable must hold, where that matters.</summary>
    public Type? Type { get; init; }

    /// <summary>Whether the name of a variable is to stand in the field, and not a value.</summary>
    public bool TakesName { get; set; }

    public required string? Purpose { get; init; }

    /// <summary>The limits of a number.</summary>
    public required string Possible { get; init; }

    public required Label Label { get; init; }

    public void Update(SettingsForm form, IReadOnlyList<SettingsFault> faults)
    {
        var fault = faults.FirstOrDefault(fault => fault.Group == Group && fault.Field == Field)?.Message;
        if (Variable?.GetValue(Group) is string { Length: > 0 } name)
        {
            fault = form.Variables?.Any(variable => variable.Key == name) == false ? "No earlier stage writes it. The participant will be asked."
                : form.GetVariables(Type)?.Any(variable => variable.Key == name) == false ? "This result doesn't fit here: choose another one."
                : null;
            Show(fault ?? (Variable == Field ? "" : "from a variable"), isWrong: fault is not null);
        }
        else if (TakesName)
        {
            Show(
                form.GetVariables(Type) switch
                {
                    null => "The name of an earlier result",
                    [] when form.Variables is not [] => "No earlier result fits here.",
                    [] => "No earlier stage names its result. Name it there, in hearing tests on the page Algorithm.",
                    _ => "Choose a result of an earlier stage.",
                },
                isWrong: form.GetVariables(Type) is []);
        }
        else
        {
            Show(fault ?? Purpose ?? Possible, isWrong: fault is not null);
        }
    }

    /// <summary>Says what a button would do, until it gets null.</summary>
    public void Hint(string? text)
    {
        if (text is null) Say();
        else (Label.Text, Label.Tint) = (text, Theme.Muted);
    }

    /// <summary>Warns while a number beyond the limits is being typed.</summary>
    public void Warn(bool isBeyond) => Show(isBeyond ? Possible : Purpose ?? Possible, isBeyond);

    private void Show(string text, bool isWrong)
    {
        said = (text, isWrong);
        Say();
    }

    private void Say() => (Label.Text, Label.Tint) = (said.Text, said.IsWrong ? Theme.Danger : Theme.Muted);
}

/// <summary>Shows the name of an element in a field. The form may change it while somebody types elsewhere.</summary>
internal sealed class ShownName : Component, IRemark
{
    public required TextField Field { get; init; }

    public required Func<string?> Read { get; init; }

    public void Update(SettingsForm form, IReadOnlyList<SettingsFault> faults) => Field.Text = Read() ?? "";
}

/// <summary>Says beside the name of an element what it is for, and what a new one means for the rest of the battery.</summary>
internal sealed class NameRemark : Component, IRemark
{
    public required IPropertyGroup Element { get; init; }

    public required Label Label { get; init; }

    public void Update(SettingsForm form, IReadOnlyList<SettingsFault> faults)
    {
        var old = form.Names.FindOldName(Element);
        Label.Text = old is null ? Element.GetType().GetItemTitleInfoText() ?? "" : $"Conditions and scripts may still wait for \"{old}\".";
        Label.Tint = old is null ? Theme.Muted : Theme.Text;
    }
}

/// <summary>A row for the name that a result gets.</summary>
internal sealed class ResultRow : Component
{
    public required string Title { get; init; }

    public required TextField Name { get; init; }
}

/// <summary>Says beside a form which results can get a name further down than one sees.</summary>
internal sealed class ResultRemark : Component, IRemark
{
    private const int MostNames = 4;

    public required Label Label { get; init; }

    public void Update(SettingsForm form, IReadOnlyList<SettingsFault> faults)
    {
        Engine.Arrange();
        string[] titles = [.. Node.GetAll<ResultRow>().Where(row => row.Name.Text == "").Select(row => row.Title).Distinct()];
        Label.Node.Active = titles.Length > 0 && Node.Height > Node.GetAbove<ScrollView>()!.Node.Height;
        var more = titles.Length > MostNames ? " …" : "";
        Label.Text = $"Give a result a name further down, and reports and later stages can use it: {string.Join(", ", titles.Take(MostNames))}{more}";
    }
}

/// <summary>Says below the title of a group what doesn't fit together in it, or not this device, or else how many trials it makes.</summary>
internal sealed class GroupRemark : Component, IRemark
{
    public required Label Label { get; init; }

    public IPropertyGroup? Group { get; set; }

    public void Update(SettingsForm form, IReadOnlyList<SettingsFault> faults)
    {
        // A task as a whole only repeats what the rows of its parameters say.
        var fault = Group is IControlledTask ? null : faults.FirstOrDefault(fault => fault.Group == Group && fault.Field is null);
        Label.Text = fault?.Message ?? (Group as IQualifiedGroup)?.FindReservation() ?? Group?.DescribeTrials() ?? "";
        Label.Tint = fault is null ? Theme.Text : Theme.Danger;
        Label.Node.Active = Label.Text != "";
    }
}

/// <summary>Says in the row of a controlled value what moves it, and leads there.</summary>
internal sealed class LeaderLink : Component, IRemark
{
    public required IControlled Parameter { get; init; }

    public required Button Button { get; init; }

    public void Update(SettingsForm form, IReadOnlyList<SettingsFault> faults)
    {
        Button.Node.Active = form.ShowProcedure is not null && Parameter.GetRoot(true) is IControlledTask;
        if (!Button.Node.Active) return;
        var leader = ((IControlledTask)Parameter.GetRoot(true)).Templates.FindLeader(Parameter, out var fault);
        Button.Text = fault is not null ? "Nothing moves this value yet ›" : leader == "" ? "The algorithm moves nothing ›" : $"Moved by: {leader} ›";
        var color = fault is null ? Theme.Accent : Theme.Danger;
        Button.TextColors = new(color, color, color, Theme.Muted);
    }
}
