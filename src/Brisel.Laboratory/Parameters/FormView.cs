using System.Reflection;
using Brisel.Shell;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Laboratory;

/// <summary>
/// Turns any settings group into a form. The form has no copy of the values: every change goes into the group at once. An editor
/// puts a <see cref="SettingsForm"/> above it.
/// </summary>
public static partial class FormView
{
    private const string SettingsLink = "Its settings ›";

    /// <summary>Title, choice, value and remark stand below those of the other rows.</summary>
    internal const int Slots = 4;

    /// <summary>Draws the members of a group, one below the other. Lists that the group fills by itself have no place here.</summary>
    /// <param name="rebuild">Draws them anew, where a choice may change the others.</param>
    public static void VisualizePropertyGroup(
        IPropertyGroup group, Node parent, Action? rebuild = null, SpawningBehavior behavior = SpawningBehavior.PropertyFrame)
    {
        foreach (var property in GetShownProperties(group)) SpawnMember(property, group, parent, rebuild, behavior);
    }

    /// <summary>Draws the members of a group in the place of whatever the container held.</summary>
    public static void SpawnPropertyWidgets(IPropertyGroup group, Node container, SpawningBehavior behavior)
    {
        container.DestroyChildren();
        VisualizePropertyGroup(group, container, () => SpawnPropertyWidgets(group, container, behavior), behavior);
    }

    /// <summary>Draws one member of a group, whatever it is.</summary>
    internal static void SpawnMember(PropertyInfo property, IPropertyGroup group, Node parent, Action? rebuild, SpawningBehavior behavior)
    {
        if (property.GetInputFieldName().Length > 0) SpawnPropertyWidget(group, property, parent, rebuild);
        else if (property.GetOutputKeyFieldName().Length > 0) SpawnKeyWidget(group, property, parent);
        else if (property.GetGroupListAttribute() is not null) SpawnPropertyGroupList(property, group, parent, behavior);
        else SpawnPropertyGroup(property, group, parent, behavior);
    }

    /// <summary>The members that have a place in the form. Results come last.</summary>
    internal static IEnumerable<PropertyInfo> GetShownProperties(IPropertyGroup group) => GetShownProperties(group.GetType());

    internal static IEnumerable<PropertyInfo> GetShownProperties(Type group) =>
        group.GetSortedProperties()
            .Where(property => property.GetInitializableFieldName().Length > 0
                || (property.GetGroupListAttribute()?.AutoSerialize ?? property.HoldsGroup()))
            .OrderBy(property => property.GetOutputKeyFieldName().Length > 0);

    /// <summary>Draws the nested group of a property in a box, with the choice of its class.</summary>
    public static PropertyGroupContainer? SpawnPropertyGroup(
        PropertyInfo property, IPropertyGroup owner, Node parent, SpawningBehavior behavior)
    {
        var group = Held(property, owner);
        if (behavior == SpawningBehavior.NonRendered)
        {
            group.BuildPartialPropertyGroup();
            return null;
        }

        if (behavior is < 0 or SpawningBehavior.ListTitlesOnly or >= SpawningBehavior.MAX)
        {
            Log.Error($"Unexpected SpawningBehavior: {behavior}");
            return null;
        }

        var isNested = behavior is SpawningBehavior.NestedInternal or SpawningBehavior.ShallowInternal;
        var box = SpawnPropertyGroupContainer(parent, property.GetGroupTitle() + (isNested ? ":" : ""));
        box.GroupInfoText = property.GetGroupInfoText();
        box.Choices = [.. property.GetSelectionTypes()];
        BindChoice(box.Options, property, owner, Show);
        box.Frame();
        return box;

        void Show(IPropertyGroup chosen)
        {
            var type = chosen.GetType();
            box.Group = chosen;
            box.ChoiceInfoText = type.GetChoiceInfoText();
            var isControlled = type.GetSelectionChoiceRenderingModifier() == ChoiceRenderingModifier.Controlled;
            box.Options.SetTheme(isControlled ? WidgetTheme.Controlled : WidgetTheme.Value);
            box.ClearValue();
            var showProcedure = parent.GetAbove<SettingsForm>()?.ShowProcedure;
            if (chosen is IControlled parameter)
            {
                var place = box.TitleBox.GetCell(2, 2);
                var link = place.AddLink("", () => showProcedure?.Invoke(parameter));
                link.Node.Active = false;
                place.Add(new LeaderLink { Parameter = parameter, Button = link });
            }
            switch (behavior)
            {
                case SpawningBehavior.ShallowPropertyFrame:
                    chosen.BuildPartialPropertyGroup();
                    VisualizeGroupListTitles(chosen, box.PropertyFrame);
                    break;
                case SpawningBehavior.ShallowInternal:
                    chosen.BuildPartialPropertyGroup();
                    break;
                case var _ when chosen is IAlgorithm && showProcedure is not null:
                    chosen.BuildPartialPropertyGroup();
                    box.TitleBox.GetCell(2, 2).AddLink(SettingsLink, () => showProcedure(null));
                    break;
                case var _ when GetShownProperties(chosen).FirstOrDefault(IsValue) is { } value:
                    box.PropertyFrame.DestroyChildren();
                    SpawnField(chosen, value, chosen.GetFieldDisplayAttribute(value.GetInputFieldName())!, box.TitleBox, 2, null, box.GroupInfoText);
                    foreach (var other in GetShownProperties(chosen).Where(property => property != value))
                    {
                        SpawnMember(other, chosen, box.PropertyFrame, null, SpawningBehavior.NestedInternal);
                    }
                    break;
                default:
                    SpawnPropertyWidgets(
                        chosen, box.PropertyFrame,
                        behavior == SpawningBehavior.FlatInternal ? behavior : SpawningBehavior.NestedInternal);
                    break;
            }
            if (box.HasRoom) AddRemark(box.TitleBox.GetCell(2, 2), InShort(type.GetChoiceInfoText(), LettersInRemark));

            box.Frame();
        }
    }

    /// <summary>Draws a template: which source leads the parameter, and how it steps.</summary>
    /// <param name="controllers">
    /// The sources to choose from, the first for none: title, path of the procedure, number of the source. Nothing is chosen where the
    /// parameter follows one that isn't there.
    /// </param>
    public static void SpawnParameterTemplateWidgets(
        ControlledParameterTemplate template, IReadOnlyList<(string Title, string Path, int Parameter)> controllers,
        PropertyGroupContainer box)
    {
        box.PropertyFrame.DestroyChildren();
        var chosen = controllers.ToList().FindLastIndex(
            controller => controller.Path == (template.Controller ?? "") && controller.Parameter == template.ControllerParameter);
        var row = box.PropertyFrame.CreateRow();
        row.CreateLabelWidget("Controller:");
        row.CreateDropdownWidget(
            [.. controllers.Select(controller => controller.Title)], chosen,
            choice =>
            {
                (_, template.Controller, template.ControllerParameter) = controllers[choice];
                row.GetAbove<SettingsForm>()?.TellEdit();
            });
        VisualizePropertyGroup(template, box.PropertyFrame, behavior: SpawningBehavior.NestedInternal);
        box.Frame();
    }

    public static PropertyGroupContainer SpawnPropertyGroupContainer(Node parent, string title) => new(parent, title);

    /// <summary>What a choice is called already says what its value is, so the two share a row.</summary>
    internal static bool IsValue(PropertyInfo property) => property.GetInputFieldName() == nameof(SimpleValueStore<>.Value);

    /// <summary>Fills a place with a button that leads to another page.</summary>
    internal static Button AddLink(this Node place, string text, Action click)
    {
        var button = place.CreateButtonWidget(text, click, ButtonStyle.Quiet);
        button.Node.Fill();
        button.Label!.Alignment = Align.MiddleLeft;
        button.TextColors = new(Theme.Accent, Theme.Accent, Theme.Accent, Theme.Muted);
        return button;
    }

    /// <summary>Offers the classes of a nested group. Another choice makes a new group with its initial values.</summary>
    /// <remarks>Settings that this version can't read are named, and stay until something else is chosen.</remarks>
    private static void BindChoice(DropDown options, PropertyInfo property, IPropertyGroup owner, Action<IPropertyGroup> show)
    {
        Type[] types = [.. property.GetSelectionTypes()];
        string[] titles = [.. types.Select(type => type.GetSelectionTitle())];
        var group = Held(property, owner);
        var missing = group.GetMissingType();
        options.Options = missing is null ? titles : [.. titles, "Missing: " + missing];
        options.Purposes = [.. types.Select(type => InShort(type.GetChoiceInfoText(), LettersInRemark).ReplaceLineEndings(" "))];
        options.Chosen = missing is null ? Math.Max(0, Array.IndexOf(types, group.GetType())) : titles.Length;
        options.Changed += choice =>
        {
            options.Options = titles;
            var task = owner.GetRoot(true) as IControlledTask;
            var (procedure, wasLed) = (task?.Templates.Procedure, task?.Templates.HasLeader() == true);
            var chosen = PropertyGroupExtensions.Build(types[choice], owner, property);
            show(chosen);
            if (chosen is IControlled parameter) task?.Templates.LeadFromOnlySource(parameter);
            else if (task?.Templates.Procedure != procedure) task?.Templates.LeadFromOnlySource();
            options.Node.GetAbove<SettingsForm>()?.TellEdit();
            if (chosen is not IAlgorithm && wasLed) TellNewProcedure(procedure!.GetType(), task!.Templates.Procedure.GetType());
        };
        options.Node.Active = options.Options is not ([] or ["" or "Default"]);
        if (missing is null) show(group);
    }

    /// <summary>A task brings a procedure of its own along, in the place of the one that somebody may have chosen.</summary>
    private static void TellNewProcedure(Type before, Type now)
    {
        if (before == now) return;
        ModalDialog.ShowSimpleModal(
            ModalDialog.Mode.Accept, "Another Algorithm",
            $"This task begins with the algorithm \"{now.GetSelectionTitle()}\". It takes the place of \"{before.GetSelectionTitle()}\".\n\n"
            + "You can choose another one beside \"Algorithm\".");
    }

    private static IPropertyGroup Held(PropertyInfo property, IPropertyGroup owner) =>
        (IPropertyGroup?)property.GetValue(owner) ?? PropertyGroupExtensions.Build(property.GetDefaultSelectionType(), owner, property);
}
