/*
 * Fills the pages of the task editor: the general settings, one stimulus at a time, the transforms
 * of the mix, and the procedure with the values that follow it. Each method draws into the node it
 * is handed and leaves the fields themselves to FormView. Nothing is kept here between calls; what
 * is on the screen is read from the task when a page is drawn. Callbacks find the form, the editor
 * or the scroll view through GetAbove, so a page has to stand beneath them.
 */
using Brisel.Stimuli;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Laboratory;

/// <summary>The pages of a task whose values a procedure can drive.</summary>
internal static class TaskPages
{
    /// <summary>All but the single stimuli and the procedure, which have pages of their own.</summary>
    public static void VisualizeTask(IControlledTask task, Node page)
    {
        task.BuildPartialPropertyGroup();
        foreach (var property in FormView.GetShownProperties(task))
        {
            var isCollection = property.PropertyType == typeof(StimulusCollection);
            // The editor above is looked up only when a widget asks for a redraw, and it has to be
            // there by then. The stimulus collection is drawn shallowly because its stimuli have
            // their own page.
            FormView.SpawnMember(
                property, task, page, () => page.GetAbove<AssessmentSettingsUI>()!.ShowPage(),
                isCollection ? SpawningBehavior.ShallowPropertyFrame : SpawningBehavior.PropertyFrame);
        }
    }

    /// <summary>One stimulus, chosen from a list.</summary>
    /// <param name="changed">Follows when the list has changed.</param>
    /// <param name="wanted">The stimulus that somebody wants to see. Without one, it is the latest.</param>
    public static void VisualizeStimuli(StimulusCollection collection, Node page, Action changed, IPropertyGroup? wanted)
    {
        // Taken once, in the order of the collection, so an index in the dropdown is also an index
        // in Stimuli. A changed list needs the page drawn again.
        var titles = collection.Stimuli.ConvertAll(stimulus => stimulus.ItemTitle);
        var row = page.CreateRow();
        row.CreateLabelWidget("Stimulus:").Bold = true;
        // Has to exist before the dropdown is made, because Show, which is handed to it, fills
        // this column.
        var settings = page.CreateColumn("Stimulus");
        var choice = row.CreateDropdownWidget(titles.Count > 0 ? titles : ["None"], 0, Show);
        // With no stimuli the only entry is "None"; locking it keeps Show from reading index 0 of
        // an empty list.
        choice.Interactable = titles.Count > 0;
        FormView.AddListButtons(row, typeof(StimulusCollection).GetProperty(nameof(StimulusCollection.Stimuli))!, collection, () =>
        {
            page.GetAbove<SettingsForm>()?.TellEdit();
            changed();
        });
        // Gives -1 when nothing is wanted or the wanted stimulus is not in the list; then the last
        // one is shown, index 2 of three.
        var chosen = collection.Stimuli.FindIndex(stimulus => stimulus == wanted);
        if (titles.Count > 0) Show(choice.Chosen = chosen >= 0 ? chosen : titles.Count - 1);
        else page.Text("There is nothing to hear yet. Add the sound that participants shall hear.", WidgetFactory.TextSize);

        void Show(int index)
        {
            FormView.SpawnPropertyWidgets(collection.Stimuli[index], settings, SpawningBehavior.PropertyFrame);
            page.GetAbove<SettingsForm>()?.Check();
        }
    }

    /// <summary>What happens to the mix of all stimuli.</summary>
    public static void VisualizeTransforms(StimulusCollection collection, Node page)
    {
        page.Text("What happens here happens to all stimuli together. Here is the place to set their level.", WidgetFactory.TextSize).Tint = Theme.Muted;
        page.Add(new GroupRemark { Label = page.Text("", WidgetFactory.TextSize), Group = collection.TransformCollection });
        FormView.SpawnPropertyWidgets(collection.TransformCollection, page.CreateColumn("Transforms"), SpawningBehavior.PropertyFrame);
    }

    /// <summary>The procedure, and how each controlled value follows it.</summary>
    /// <param name="wanted">The value that somebody wants to see.</param>
    public static void VisualizeAlgorithm(IControlledTask task, Node page, IPropertyGroup? wanted)
    {
        var algorithm = task.Templates.Procedure;
        var box = FormView.SpawnPropertyGroupContainer(page, algorithm.GetSelectionTitle());
        box.ChoiceInfoText = algorithm.GetType().GetChoiceInfoText();
        box.Group = algorithm;
        FormView.SpawnPropertyWidgets(algorithm, box.PropertyFrame, SpawningBehavior.NestedInternal);
        box.Frame();

        // The first entry stands for no controller, so a count of 1 further down means that the
        // procedure offers no source.
        List<(string Title, string Path, int Parameter)> controllers = [("Unassigned", "", 0)];
        foreach (var (path, source) in task.Templates.Sources())
        {
            // Each output of a source becomes an entry of its own: a source with two outputs adds
            // its path with parameter 0 and with parameter 1.
            controllers.AddRange(Enumerable.Range(0, source.GetSourceCount()).Select(index => (source.GetSourcePathDisplayName(index), path, index)));
        }

        var templates = task.Templates.Synchronize();
        // The order matters. A response collection algorithm without sources gets its own text
        // whether or not there are templates; after that, missing templates are named before a
        // procedure that moves nothing. With both sources and templates, no text appears.
        if (controllers.Count == 1 && algorithm is IResponseCollectionAlgorithm)
        {
            page.Text(
                templates.Count == 0
                    ? "No algorithm of this task moves a value."
                    : "No algorithm of this task moves a value: each trial has the first one. "
                        + "On the value's own page, choose \"Fixed\" in place of \"Controlled\".",
                WidgetFactory.TextSize);
        }
        else if (templates.Count == 0)
        {
            page.Text(
                "No value follows the answers yet. To let one follow them, choose \"Controlled\" beside it on one of the other pages.",
                WidgetFactory.TextSize);
        }
        else if (controllers.Count == 1)
        {
            page.Text(
                $"\"{algorithm.GetSelectionTitle()}\" moves nothing: each trial has the first value. "
                + "To let the answers lead it, choose another algorithm on the page \"General\".",
                WidgetFactory.TextSize);
        }
        foreach (var template in templates)
        {
            var place = FormView.SpawnPropertyGroupContainer(page, template.GetAdaptiveTemplateTitle());
            // The same list of controllers is offered to every template.
            FormView.SpawnParameterTemplateWidgets(template, controllers, place);
            if (template.ControlledParameter == wanted) page.GetAbove<ScrollView>()!.Show(place.Node);
        }
    }
}
