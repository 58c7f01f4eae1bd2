/*
 * Shows a modal card with one row for each element of a list and buttons that act on the selected
 * row. The constructor builds the card once; after that, each edit changes the caller's list or
 * element and ends in Show, which builds the rows anew and sets which buttons can be pressed. The
 * selected index ties the methods together: Move, AskToDelete and AskForName rely on Show to have
 * disabled them where it doesn't fit. Nothing can be undone here: Done only closes the card and
 * calls back.
 */
using System.Collections;
using Quarl.Host;

namespace Brisel.Shell;

/// <summary>Lets the user order, rename and delete the elements of a list, which every edit changes at once.</summary>
public sealed class ModalListDialog
{
    /// <summary>
    /// The caller's own list, not a copy. It must allow setting by index and removing.
    /// </summary>
    private readonly IList list;
    private readonly Func<object, string> nameOf;
    private readonly Action<object, string> rename;
    private readonly Func<object, string, bool> isValidName;
    private readonly Node rows;
    private readonly Button up;
    private readonly Button down;
    private readonly Button renaming;
    private readonly Button deletion;
    /// <summary>
    /// Index of the selected row, or -1 exactly when the list is empty.
    /// </summary>
    private int selected;

    private ModalListDialog(
        string headerText, IList list, Func<object, string> nameOf, Action<object, string> rename, Action done,
        Func<object, string, bool> isValidName)
    {
        (this.list, this.nameOf, this.rename, this.isValidName) = (list, nameOf, rename, isValidName);
        selected = list.Count > 0 ? 0 : -1;

        var root = Engine.Current.AddCover(Cover.ListDialog);
        var card = root.Centered(1500, "Card", Theme.Gap, Margins.All(56)).AsCard().Stretched();
        card.Text(headerText, Theme.HeadingSize, bold: true);
        var frame = card.Add("Frame").Sized(height: 700);
        frame.Add(new Box { Tint = Theme.Background, Corner = Theme.Corner, Edge = Theme.Border });
        rows = frame.Add("Rows").Fill(Theme.SmallGap).Scroll();
        var buttons = card.Row("Buttons", Theme.SmallGap);
        up = buttons.Button("Up", () => Move(-1));
        down = buttons.Button("Down", () => Move(1));
        renaming = buttons.Button("Rename", AskForName);
        deletion = buttons.Button("Delete", AskToDelete);
        buttons.Add("Space").Flexible();
        buttons.Button(
            "Done", () =>
            {
                // The cover goes first, so whatever done opens doesn't share the screen with this
                // card.
                root.Destroy();
                done();
            }, ButtonStyle.Primary);
        Show();
    }

    /// <param name="isValidName">Whether an element may have a name.</param>
    public static void ShowListEditModal(
        string headerText, IList list, Func<object, string> nameOf, Action<object, string> rename, Action done,
        Func<object, string, bool> isValidName) => _ = new ModalListDialog(headerText, list, nameOf, rename, done, isValidName);

    private void Show()
    {
        // Without this, each call would add a second set of rows below the old one.
        rows.DestroyChildren();
        for (var i = 0; i < list.Count; i++)
        {
            // The lambda needs a copy for each pass: the loop has a single i, which is list.Count
            // by the time somebody presses a row.
            var index = i;
            var row = rows.Button(nameOf(list[i]!), () => Select(index), ButtonStyle.Quiet);
            row.Label!.Alignment = Align.MiddleLeft;
            row.Label.Plain = true;
            if (i == selected) row.Colors = ControlColors.Of(Theme.AccentSoft);
        }

        // With three elements and index 2 selected, Up works and Down doesn't. Move has no range
        // check of its own and depends on this.
        up.Interactable = selected > 0;
        down.Interactable = selected >= 0 && selected < list.Count - 1;
        renaming.Interactable = deletion.Interactable = selected >= 0;
    }

    private void Select(int index)
    {
        selected = index;
        Show();
    }

    private void Move(int by)
    {
        (list[selected], list[selected + by]) = (list[selected + by], list[selected]);
        // The selection follows the moved element, so repeated presses carry it on.
        Select(selected + by);
    }

    private void AskToDelete() => ModalDialog.ShowSimpleModal(
        ModalDialog.Mode.ConfirmCancel, "Delete", $"Delete \"{nameOf(list[selected]!)}\"?", answer =>
        {
            if (answer != ModalDialog.Response.Confirm) return;
            list.RemoveAt(selected);
            // Deleting index 2 of three selects 1, the new last one. Deleting the only element
            // gives Math.Min(0, -1), so -1.
            Select(Math.Min(selected, list.Count - 1));
        });

    private void AskForName()
    {
        var element = list[selected]!;
        var before = nameOf(element);
        ModalDialog.ShowInputModal(ModalDialog.Mode.ConfirmCancel, "Rename", "New name", (answer, name) =>
        {
            // An unchanged name counts as no edit and skips the checks.
            if (answer != ModalDialog.Response.Confirm || name == before) return;
            if (WhyNot(element, name) is { } reason)
            {
                ModalDialog.ShowSimpleModal(ModalDialog.Mode.Accept, "Rename", reason);
                return;
            }

            rename(element, name);
            Show();
        }, initialValue: before);
    }

    /// <summary>
    /// Gives the first objection, or null if the name will do. The caller's check comes last, so it
    /// only gets names that are neither empty nor taken. Elements are compared by reference, names
    /// by exact case.
    /// </summary>
    private string? WhyNot(object element, string name) =>
        name.Length == 0 ? "An item needs a name."
        : list.Cast<object>().Any(other => other != element && nameOf(other) == name) ? $"Another item is called \"{name}\"."
        : isValidName(element, name) ? null
        : $"An item can't be called \"{name}\".";
}
