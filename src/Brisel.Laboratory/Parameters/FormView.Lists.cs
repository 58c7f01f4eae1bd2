using System.Collections;
using System.Reflection;
using Brisel.Shell;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Laboratory;

public static partial class FormView
{
    /// <summary>Draws the elements of a group list, and the buttons that change the list.</summary>
    public static void SpawnPropertyGroupList(PropertyInfo property, IPropertyGroup owner, Node parent, SpawningBehavior behavior)
    {
        if (behavior == SpawningBehavior.NonRendered) return;
        if (behavior is < 0 or SpawningBehavior.ShallowPropertyFrame or >= SpawningBehavior.MAX)
        {
            Log.Error($"Unexpected SpawningBehavior: {behavior}");
            return;
        }

        if (property.GetValue(owner) is not IList list)
        {
            list = (IList)Activator.CreateInstance(property.PropertyType)!;
            property.SetValue(owner, list);
        }

        var isShallow = behavior is SpawningBehavior.ShallowInternal or SpawningBehavior.ListTitlesOnly;
        // Where a group is nothing but its list, the group's title row has room for the buttons.
        var title = property.GetGroupListSerializationName();
        var around = parent.GetAbove<PropertyGroupContainer>();
        var isSaid = around?.Label.Text.TrimEnd(':') == title;
        if (!isSaid)
        {
            var row = parent.CreateRow();
            row.CreateLabelWidget(title + ":").Bold = true;
            row.GetCell(1, 3).AddRemark(property.GetGroupInfoText() ?? "");
        }
        var items = parent.CreateColumn("Items");
        // New elements push the buttons down, or they would come to lie where nobody looks.
        var buttons = isSaid ? around!.TitleBox : parent.CreateRow();
        if (!isSaid) buttons.CreateLabelWidget("");
        else if (!around!.Options.Node.Active) buttons.GetCell(1).AddRemark(InShort(property.GetGroupInfoText(), LettersInSlot));
        AddListButtons(buttons, property, owner, Edited, added: () =>
        {
            // What participants read is mostly still empty. The name, which may be for logs alone, has something to begin with.
            TextField[] fields = [.. items.Children[^1].GetAll<TextField>().Where(field => !field.Code)];
            var next = fields.FirstOrDefault(field => field.Text == "") ?? fields.FirstOrDefault();
            next?.TakeFocus();
            next?.SelectAll();
        });
        Render();

        void Edited()
        {
            Render();
            parent.GetAbove<SettingsForm>()?.TellEdit();
        }

        void Render()
        {
            RenderAllListItems(isShallow, list, items);
            items.HideIfEmpty();
        }
    }

    /// <summary>Draws the buttons that add to a list, and put it in order.</summary>
    /// <param name="added">Follows when a new element is there.</param>
    internal static void AddListButtons(Node row, PropertyInfo property, IPropertyGroup owner, Action changed, Action? added = null)
    {
        var list = (IList)property.GetValue(owner)!;
        var add = row.CreateButtonWidget("Add");
        var edit = row.CreateButtonWidget("Edit");
        add.Click += () => AskForNewItem(property, owner, list, () =>
        {
            // Whoever adds several presses at the same place.
            if (row.GetAbove<ScrollView>() is { } page) page.Keep(row, Changed);
            else Changed();
            added?.Invoke();
        });
        edit.Click += () =>
        {
            var followNames = row.GetAbove<SettingsForm>()?.Names.Follow(list);
            EditList(list, () =>
            {
                followNames?.Invoke();
                Changed();
            });
        };
        edit.Interactable = list.Count > 0;

        void Changed()
        {
            edit.Interactable = list.Count > 0;
            changed();
        }
    }

    /// <summary>Draws a box for each element, in the place of those that the parent held.</summary>
    public static void RenderAllListItems(bool isShallow, IList list, Node parent)
    {
        parent.DestroyChildren();
        foreach (IPropertyGroup element in list) RenderListItem(isShallow, list, element, parent);
    }

    /// <summary>Draws only the titles of a group's lists.</summary>
    public static void VisualizeGroupListTitles(IPropertyGroup group, Node container)
    {
        container.DestroyChildren();
        foreach (var property in group.GetType().GetSortedProperties())
        {
            if (property.GetGroupListAttribute() is { AutoSerialize: true })
            {
                SpawnPropertyGroupList(property, group, container, SpawningBehavior.ShallowInternal);
            }
        }
    }

    /// <summary>The name, or the first of "name (2)", "name (3)" and so on that no element has.</summary>
    public static string GetUniqueListItemName(string name, IEnumerable list, IPropertyGroup? excluded = null)
    {
        HashSet<string?> taken =
            [.. list.Cast<IPropertyGroup>().Where(element => element != excluded).Select(element => element.GetItemTitle())];
        if (!taken.Contains(name)) return name;

        var number = name.LastIndexOf(" (", StringComparison.Ordinal);
        if (number >= 0 && name.EndsWith(')') && int.TryParse(name[(number + 2)..^1], out _))
            name = name[..number];
        return Enumerable.Range(2, taken.Count).Select(count => $"{name} ({count})").First(free => !taken.Contains(free));
    }

    private static void RenderListItem(bool isShallow, IList list, IPropertyGroup element, Node parent)
    {
        PropertyListItemContainer box = new(parent, element, name =>
        {
            if (name.Trim() is { Length: > 0 } tidy && IsValidName(element, tidy))
            {
                var form = parent.GetAbove<SettingsForm>();
                var followNames = form?.Names.Follow(list);
                element.SetItemTitle(GetUniqueListItemName(tidy, list, element));
                followNames?.Invoke();
                form?.TellEdit();
            }
            return element.GetItemTitle() ?? "";
        });
        var showElement = isShallow ? parent.GetAbove<SettingsForm>()?.ShowElement : null;
        if (showElement is null) box.TitleBox.Add(new NameRemark { Element = element, Label = box.TitleBox.GetCell(3).AddRemark("") });
        else box.TitleBox.GetCell(3).AddLink(SettingsLink, () => showElement(element));
        if (!isShallow) VisualizePropertyGroup(element, box.PropertyFrame, behavior: SpawningBehavior.NestedInternal);
        box.PropertyFrame.HideIfEmpty();
    }

    private static void AskForNewItem(PropertyInfo property, IPropertyGroup owner, IList list, Action render) =>
        KindPicker.Ask("Add", [.. property.GetListAdditionTypes()], kind =>
        {
            PropertyGroupExtensions.Build(kind, GetUniqueListItemName(kind.GetSelectionTitle(), list), owner, list);
            render();
        });

    private static void EditList(IList list, Action render) =>
        ModalListDialog.ShowListEditModal(
            "Edit", list,
            element => ((IPropertyGroup)element).GetItemTitle() ?? "",
            (element, name) => ((IPropertyGroup)element).SetItemTitle(name),
            render,
            (element, name) => IsValidName((IPropertyGroup)element, name));

    /// <summary>In a task that a procedure can drive, a point would end the name in the paths that lead to the element.</summary>
    private static bool IsValidName(IPropertyGroup element, string name) => element.GetRoot(true) is not IControlledTask || !name.Contains('.');
}
