using Quarl.Data;
using Quarl.Host;
using Quarl.Web;

namespace Brisel.Shell;

/// <summary>The page that tells what the study's server hasn't got yet, since when and why, and sends it.</summary>
public sealed class UploadSettings : SubFrame
{
    private Node column = null!;
    private bool sending;

    public override void FocusAcquired() => Rebuild();

    protected override void OnCreated()
    {
        column = Node.Column("Uploads", Theme.Gap, Margins.All(Theme.Edge)).Fill().Stretched();
        WaitingLogs.Changed += Rebuild;
    }

    protected override void OnDestroyed() => WaitingLogs.Changed -= Rebuild;

    private async void Rebuild()
    {
        var waiting = await WaitingLogs.FindAsync();
        if (!Node.Exists) return;

        column.DestroyChildren();
        if (sending)
        {
            column.Text("Sending…", Theme.HeadingSize, bold: true);
            return;
        }

        if (waiting is null)
        {
            column.Text(QuarlScience.PushLogs ? "All records have been uploaded" : "Uploads are switched off", Theme.HeadingSize, bold: true);
            column.Text(QuarlScience.PushLogs
                ? "The study's server has everything that was recorded since uploads were switched on."
                : "All records stay on this device. You can switch uploads on under \"General\", where the study's server is set.");
        }
        else
        {
            column.Text(waiting.CountText, Theme.HeadingSize, bold: true);
            column.Text($"The oldest is from {waiting.SinceText}.");
            column.Text(waiting.Reason.Length > 0 ? waiting.Reason : "They go out with the next start, or now.").Plain = true;
        }

        if (!QuarlScience.PushLogs) return;
        if (waiting is not null)
        {
            column.Row().Button("Try again", () => Send(LogFilesTos3.MigrateAll(ApplicationData.Name)), ButtonStyle.Primary);
        }
        column.Add("Space").Sized(height: Theme.Gap);
        column.Text("Earlier records", Theme.HeadingSize, bold: true);
        column.Text(
            "What was recorded while uploads were off stays on this device until you send it. Records that the server has already are "
            + "sent again, and replace themselves there.");
        column.Row().Button("Send all records", () => Send(LogFilesTos3.SendFiled(ApplicationData.Name)));
    }

    private async void Send(Task sent)
    {
        sending = true;
        Rebuild();
        await sent;
        sending = false;
        Rebuild();
    }
}
