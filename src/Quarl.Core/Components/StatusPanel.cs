using Quarl.Host;

namespace Quarl.Core;

/// <summary>Says what is going on, under a title.</summary>
public sealed class StatusPanel(Label title, Label status) : Component
{
    public string Title
    {
        get => title.Text;
        set => title.Text = value;
    }

    public string Status
    {
        get => status.Text;
        set => status.Text = value;
    }
}
