using Quarl.Host;

namespace Brisel.Shell;

/// <summary>The title box of a nested group: its name, the choice of its class, and below them its own rows.</summary>
public sealed class PropertyGroupContainer : Component
{
    private readonly Button infoButton;

    public PropertyGroupContainer(Node parent, string title)
    {
        (TitleBox, PropertyFrame) = TitledBox.Add(parent, title);
        Label = TitleBox.CreateLabelWidget(title);
        Label.Bold = true;
        Options = TitleBox.Place(TitleBox.DropDown([]));
        infoButton = TitleBox.CreateInfoButton(ShowInfo);
        // Both show only when the group has something to choose from and to explain.
        Options.Node.Active = infoButton.Node.Active = false;
        TitleBox.Parent!.Add(this);
    }

    public Node TitleBox { get; }

    /// <summary>Holds the rows of the group.</summary>
    public Node PropertyFrame { get; }

    public Label Label { get; }

    public DropDown Options { get; }

    public string? GroupInfoText { get; set => SetInfo(ref field, value); }

    public string? ChoiceInfoText { get; set => SetInfo(ref field, value); }

    private void SetInfo(ref string? field, string? text)
    {
        field = text;
        infoButton.Node.Active = !string.IsNullOrEmpty(GroupInfoText) || !string.IsNullOrEmpty(ChoiceInfoText);
    }

    private void ShowInfo()
    {
        var text = $"{Label.Text}\n{(string.IsNullOrEmpty(GroupInfoText) ? "Undocumented" : GroupInfoText)}";
        if (!string.IsNullOrEmpty(ChoiceInfoText)) text += $"\n{Options.Label.Text}:\n{ChoiceInfoText}";
        ModalDialog.ShowSimpleModal(ModalDialog.Mode.Accept, "Info", text);
    }
}

/// <summary>The title box of a list element: its kind, its own name, and below them its rows.</summary>
public sealed class PropertyListItemContainer : Component
{
    public PropertyListItemContainer(Node parent, string type, string name, string? choiceInfoText)
    {
        (TitleBox, PropertyFrame) = TitledBox.Add(parent, name);
        TitleBox.CreateLabelWidget(type);
        var label = TitleBox.CreateLabelWidget(name);
        (label.Bold, label.Plain) = (true, true);
        if (!string.IsNullOrEmpty(choiceInfoText))
        {
            TitleBox.CreateInfoButton(() => ModalDialog.ShowSimpleModal(ModalDialog.Mode.Accept, "Info", $"{type}\n{choiceInfoText}"));
        }
        TitleBox.Parent!.Add(this);
    }

    public Node TitleBox { get; }

    public Node PropertyFrame { get; }
}

file static class TitledBox
{
    private const float InfoButtonSize = 64;

    public static (Node TitleBox, Node PropertyFrame) Add(Node parent, string name)
    {
        // White and grey take turns, so that one sees what lies in what.
        var isOnWhite = parent.GetAbove<Box>()?.Tint == Theme.Surface;
        var box = parent.CreateColumn(name, Margins.All(Theme.Gap));
        box.Add(new Box { Tint = isOnWhite ? Theme.Background : Theme.Surface, Corner = Theme.Corner, Edge = Theme.Border });
        return (box.GetContainerWidget(ContainerConfig.Config_Normal_Even, 2), box.CreateColumn("Properties"));
    }

    /// <summary>A round button at the right end of the first slot.</summary>
    public static Button CreateInfoButton(this Node titleBox, Action click)
    {
        var button = titleBox.Button("i", click);
        button.Label!.Bold = true;
        button.Label.Node.Fill();
        button.Node.Get<Box>()!.Corner = InfoButtonSize / 2;
        button.Node.At(Align.Center, new(-InfoButtonSize / 2 - Theme.Gap, 0), new(InfoButtonSize, InfoButtonSize));
        return button;
    }
}
