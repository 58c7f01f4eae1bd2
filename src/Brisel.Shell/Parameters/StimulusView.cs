using System.Reflection;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Shell;

/// <summary>
/// Turns any settings group into a form. The form has no copy of the values: every change goes into the group at once.
/// </summary>
public static partial class StimulusView
{
    /// <summary>Draws the members of a group, one below the other. Lists that the group fills by itself have no place here.</summary>
    /// <param name="rebuild">Draws them anew, where a choice may change the others.</param>
    public static void VisualizePropertyGroup(
        IPropertyGroup group, Node parent, Action? rebuild = null, SpawningBehavior behavior = SpawningBehavior.PropertyFrame)
    {
        foreach (var property in group.GetType().GetSortedProperties())
        {
            if (property.GetInputFieldName().Length > 0) SpawnPropertyWidget(group, property, parent, rebuild);
            else if (property.GetOutputKeyFieldName().Length > 0) SpawnKeyWidget(group, property, parent);
            else if (property.GetGroupListAttribute() is { AutoSerialize: true }) SpawnPropertyGroupList(property, group, parent, behavior);
            else if (group.GetPropertyGroupProperties().Contains(property)) SpawnPropertyGroup(property, group, parent, behavior);
        }
    }

    /// <summary>Draws the members of a group in the place of whatever the container held.</summary>
    public static void SpawnPropertyWidgets(IPropertyGroup group, Node container, SpawningBehavior behavior)
    {
        container.DestroyChildren();
        VisualizePropertyGroup(group, container, () => SpawnPropertyWidgets(group, container, behavior), behavior);
    }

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
        BindChoice(box.Options, property, owner, Show);
        box.PropertyFrame.HideIfEmpty();
        box.Options.Node.Active = box.Options.Options is not ([] or ["" or "Default"]);
        return box;

        void Show(IPropertyGroup chosen)
        {
            var type = chosen.GetType();
            box.ChoiceInfoText = type.GetChoiceInfoText();
            var isControlled = type.GetSelectionChoiceRenderingModifier() == ChoiceRenderingModifier.Controlled;
            box.Options.SetTheme(isControlled ? WidgetTheme.Controlled : WidgetTheme.Value);
            switch (behavior)
            {
                case SpawningBehavior.ShallowPropertyFrame:
                    chosen.BuildPartialPropertyGroup();
                    VisualizeGroupListTitles(chosen, box.PropertyFrame);
                    break;
                case SpawningBehavior.ShallowInternal:
                    chosen.BuildPartialPropertyGroup();
                    break;
                default:
                    SpawnPropertyWidgets(
                        chosen, box.PropertyFrame,
                        behavior == SpawningBehavior.FlatInternal ? behavior : SpawningBehavior.NestedInternal);
                    break;
            }

            box.PropertyFrame.HideIfEmpty();
        }
    }

    /// <summary>Draws the choice of a nested group's class in one place and its members in another.</summary>
    public static void VisualizePropertyGroupSeparated(IPropertyGroup owner, PropertyInfo property, Node choicePlace, Node parent)
    {
        choicePlace.DestroyChildren();
        parent.DestroyChildren();
        BindChoice(
            choicePlace.DropDown([]), property, owner,
            chosen => SpawnPropertyWidgets(chosen, parent, SpawningBehavior.PropertyFrame));
    }

    /// <summary>Draws a template: which source leads the parameter, and how it steps.</summary>
    /// <param name="controllers">
    /// The sources to choose from, the first for none: title, path of the procedure, number of the source.
    /// </param>
    public static void SpawnParameterTemplateWidgets(
        ControlledParameterTemplate template, IReadOnlyList<(string Title, string Path, int Parameter)> controllers,
        PropertyGroupContainer box)
    {
        box.PropertyFrame.DestroyChildren();
        var chosen = controllers.ToList().FindLastIndex(
            controller => controller.Path == (template.Controller ?? "") && controller.Parameter == template.ControllerParameter);
        var row = box.PropertyFrame.GetContainerWidget(ContainerConfig.Config_Normal_Even, 2);
        row.CreateLabelWidget("Controller:");
        row.CreateDropdownWidget(
            [.. controllers.Select(controller => controller.Title)], Math.Max(0, chosen),
            choice => (_, template.Controller, template.ControllerParameter) = controllers[choice]);
        VisualizePropertyGroup(template, box.PropertyFrame, behavior: SpawningBehavior.NestedInternal);
    }

    public static PropertyGroupContainer SpawnPropertyGroupContainer(Node parent, string title) => new(parent, title);

    /// <summary>Offers the classes of a nested group. Another choice makes a new group with its initial values.</summary>
    /// <remarks>Settings that this version can't read are named, and stay until something else is chosen.</remarks>
    private static void BindChoice(DropDown options, PropertyInfo property, IPropertyGroup owner, Action<IPropertyGroup> show)
    {
        Type[] types = [.. property.GetSelectionTypes()];
        string[] titles = [.. types.Select(type => type.GetSelectionTitle())];
        var group = Held(property, owner);
        var missing = group.GetMissingType();
        options.Options = missing is null ? titles : [.. titles, "Missing: " + missing];
        options.Chosen = missing is null ? Math.Max(0, Array.IndexOf(types, group.GetType())) : titles.Length;
        options.Changed += choice =>
        {
            options.Options = titles;
            show(PropertyGroupExtensions.Build(types[choice], owner, property));
        };
        if (missing is null) show(group);
    }

    private static IPropertyGroup Held(PropertyInfo property, IPropertyGroup owner) =>
        (IPropertyGroup?)property.GetValue(owner) ?? PropertyGroupExtensions.Build(property.GetDefaultSelectionType(), owner, property);
}
