using Brisel.Shell;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Laboratory;

/// <summary>The title box of a nested group: its name, the choice of its class, and below them its own rows.</summary>
public sealed class PropertyGroupContainer : Component
{
    private readonly Button infoButton;
    private readonly GroupRemark remark;
    private readonly int ownParts;

    public PropertyGroupContainer(Node parent, string title)
    {
        (TitleBox, PropertyFrame, remark) = TitledBox.Add(parent, title);
        Label = TitleBox.CreateLabelWidget(title);
        Options = TitleBox.CreateDropdownWidget([], -1, _ => { });
        infoButton = TitleBox.CreateInfoButton(ShowInfo);
        ownParts = TitleBox.Children.Length;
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

    /// <summary>Says what the chosen class is for.</summary>
    public string? ChoiceInfoText { get; set => SetInfo(ref field, value); }

    /// <summary>All that there is to choose from. The info says what each is for.</summary>
    public IReadOnlyList<Type> Choices { get; set; } = [];

    /// <summary>The group that is shown now.</summary>
    public IPropertyGroup? Group { set => remark.Group = value; }

    /// <summary>Whether nothing stands beside the choice yet.</summary>
    internal bool HasRoom => TitleBox.Children.Length == ownParts;

    /// <summary>Takes away what stands beside the choice: its only value, or what moves it.</summary>
    public void ClearValue()
    {
        foreach (var part in TitleBox.Children[ownParts..]) part.Destroy();
    }

    /// <summary>A group that fits one row needs no box around it.</summary>
    public void Frame()
    {
        PropertyFrame.HideIfEmpty();
        var isFramed = PropertyFrame.Active;
        Label.Bold = isFramed;
        var box = TitleBox.Parent!;
        box.Get<Box>()!.Enabled = isFramed;
        box.Get<Stack>()!.Padding = isFramed ? TitledBox.Padding : default;
    }

    private void SetInfo(ref string? field, string? text)
    {
        field = text;
        infoButton.Node.Active = !string.IsNullOrEmpty(GroupInfoText) || !string.IsNullOrEmpty(ChoiceInfoText);
        Label.Node.OffsetMax = new(infoButton.Node.Active ? -TitledBox.InfoRoom : 0, 0);
    }

    private void ShowInfo()
    {
        string?[] texts = Choices.Count > 1
            ? [GroupInfoText, .. Choices.Select(choice => Explain(choice.GetSelectionTitle(), choice.GetChoiceInfoText()))]
            : [GroupInfoText, Explain(Options.Label.Text, ChoiceInfoText)];
        ModalDialog.ShowSimpleModal(
            ModalDialog.Mode.Accept, Label.Text.TrimEnd(':'), string.Join("\n\n", texts.Where(text => !string.IsNullOrEmpty(text))));

        static string? Explain(string choice, string? info) => string.IsNullOrEmpty(info) ? null : choice == "" ? info : $"{choice}:\n{info}";
    }
}

/// <summary>The title box of a list element: its kind, its own name, and below them its rows.</summary>
public sealed class PropertyListItemContainer : Component
{
    /// <param name="rename">Takes a new name, and returns the one that holds.</param>
    public PropertyListItemContainer(Node parent, IPropertyGroup element, Func<string, string> rename)
    {
        (TitleBox, PropertyFrame, var remark) = TitledBox.Add(parent, element.GetItemTitle() ?? "");
        remark.Group = element;
        var type = element.GetSelectionTitle();
        var label = TitleBox.CreateLabelWidget(type + ":");
        label.Bold = true;
        var name = TitleBox.GetCell(1, 2).CreateInputFieldWidget(
            element.GetItemTitle() ?? "", "", TextFieldKind.Plain, (field, typed) => field.Text = rename(typed));
        name.Node.Fill().Add(new ShownName { Field = name, Read = element.GetItemTitle });
        if (element.GetType().GetChoiceInfoText() is { Length: > 0 } info)
        {
            TitleBox.CreateInfoButton(() => ModalDialog.ShowSimpleModal(ModalDialog.Mode.Accept, type, info));
            label.Node.OffsetMax = new(-TitledBox.InfoRoom, 0);
        }
        TitleBox.Parent!.Add(this);
    }

    public Node TitleBox { get; }

    public Node PropertyFrame { get; }
}

file static class TitledBox
{
    public static readonly Margins Padding = Margins.All(Theme.SmallGap);
    public const float InfoRoom = 88;
    private const float InfoButtonSize = 48;

    public static (Node TitleBox, Node PropertyFrame, GroupRemark Remark) Add(Node parent, string name)
    {
        // White and grey take turns, so that one sees what lies in what. Forms lie on white.
        var isOnGrey = parent.GetAbove<Box>()?.Tint == Theme.Background;
        var box = parent.CreateColumn(name, Padding);
        box.Add(new Box { Tint = isOnGrey ? Theme.Surface : Theme.Background, Corner = Theme.Corner, Edge = Theme.Sunken });
        var titleBox = box.CreateRow();
        var text = box.Text("", WidgetFactory.TextSize);
        text.Node.Active = false;
        return (titleBox, box.CreateColumn("Properties"), box.Add(new GroupRemark { Label = text }));
    }

    /// <summary>A round button at the right end of the first slot.</summary>
    public static Button CreateInfoButton(this Node titleBox, Action click)
    {
        var button = titleBox.Button("i", click);
        // It stands before the field, and the tab key comes to it before the field.
        button.Node.Order = 0;
        button.Label!.Bold = true;
        button.Label.Size = WidgetFactory.TextSize;
        button.Label.Node.Fill();
        button.Node.Get<Box>()!.Corner = InfoButtonSize / 2;
        button.Node.At(new(1f / FormView.Slots, 0.5f), new(-InfoButtonSize / 2 - Theme.Gap, 0), new(InfoButtonSize, InfoButtonSize));
        return button;
    }
}
