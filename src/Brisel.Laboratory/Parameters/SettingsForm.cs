using Quarl.Host;
using Quarl.Parameters;
using Quarl.Scripting;

namespace Brisel.Laboratory;

/// <summary>
/// The top of a form that belongs to an editor. It knows what surrounds the settings, hears of every edit, and lets the fields
/// say what is wrong, by the same check that a battery has to pass before it runs.
/// </summary>
public sealed class SettingsForm : Component
{
    /// <summary>All that is edited, also what stands on other pages.</summary>
    public required IPropertyGroup Settings { get; init; }

    /// <summary>The variables that are there when the settings are used; null where nobody can know.</summary>
    public IReadOnlyList<KeyInfo>? Variables { get; init; }

    /// <summary>Those that a field takes. A number with a fraction is no whole number, so only the same type will do.</summary>
    /// <param name="type">Null for a field that takes any.</param>
    public IReadOnlyList<KeyInfo>? GetVariables(Type? type) =>
        type is null ? Variables : Variables?.Where(variable => variable.ValueType == type).ToArray();

    /// <summary>Shows the procedure of the task, and there the steps of one parameter.</summary>
    public Action<IControlled?>? ShowProcedure { get; init; }

    /// <summary>Shows the settings of an element, where the list has only its name.</summary>
    public Action<IPropertyGroup>? ShowElement { get; init; }

    /// <summary>What the elements of lists are called.</summary>
    internal ItemNames Names { get; private set; } = null!;

    public event Action? Edited;

    /// <summary>Tells that a setting has changed. What the form then says moves nothing from under the pointer.</summary>
    public void TellEdit()
    {
        if (Node.GetAbove<ScrollView>() is { } page) page.Keep(Tell);
        else Tell();

        void Tell()
        {
            Edited?.Invoke();
            Check();
        }
    }

    /// <summary>Lets every field say how things stand.</summary>
    public void Check()
    {
        SettingsFault[] faults = [.. Settings.FindFaults()];
        foreach (var remark in Node.GetAll<IRemark>(inactive: true).ToArray()) remark.Update(this, faults);
    }

    protected override void OnCreated() => Names = new(Settings);
}

/// <summary>A part of a form that says something about its settings.</summary>
internal interface IRemark
{
    void Update(SettingsForm form, IReadOnlyList<SettingsFault> faults);
}
