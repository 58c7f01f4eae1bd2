using Quarl.Data;
using Quarl.Host;

namespace Brisel.Shell;

/// <summary>Something that can be fetched: what it is, and how far it has come.</summary>
internal sealed class DownloadRow : Component
{
    private Label note = null!;
    private ProgressBar bar = null!;
    private Func<float> share = () => 0;
    private string about = "";

    public required string Title { get; init; }

    public string Note
    {
        get => about;
        set => (about, note.Text, note.Tint) = (value, value, Theme.Muted);
    }

    /// <summary>What was begun last, if anything.</summary>
    public Task? Work { get; private set; }

    public bool IsBusy => Work is { IsCompleted: false };

    /// <summary>Shows the progress of some work, and at its end why it failed.</summary>
    public void Follow(Task work, Func<float> share)
    {
        (Work, this.share) = (work, share);
        // Clears the reason of an earlier failure.
        Note = about;
        bar.Node.Active = true;
    }

    protected override void OnCreated()
    {
        var column = Node.Column("About", Theme.SmallGap / 2).Flexible().Stretched();
        column.Text(Title, bold: true);
        note = column.Text("", Theme.SmallSize);
        // Notes hold addresses and answers of servers, which may look like markup.
        note.Plain = true;
        bar = column.ProgressBar();
        bar.Node.Active = false;
    }

    protected override void OnFrame()
    {
        if (!bar.Node.Active) return;
        bar.Share = share();
        if (IsBusy) return;
        bar.Node.Active = false;
        if (!Work!.IsFaulted) return;
        var reason = Administrator.ShowsEverything ? $": {Work.Exception.InnerException!.Message}" : ".";
        (note.Text, note.Tint) = ($"This couldn't be fetched{reason}", Theme.Danger);
    }
}
