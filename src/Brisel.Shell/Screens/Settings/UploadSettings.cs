/*
 * Shows which records still wait on this device, log files as well as the boxes in Outbox.Shown,
 * and offers buttons that send them. Rebuild draws the column: it runs when the page gets the
 * focus, when WaitingLogs.Changed fires, and at the start and end of a send. It gathers the
 * numbers asynchronously, compares them and both flags with the state of the last drawing, and
 * draws only if something differs. The buttons hand a started task to Send, which raises the flag
 * that leaves only a "Sending…" heading until the task ends.
 */
using Quarl.Data;
using Quarl.Host;
using Quarl.Web;

namespace Brisel.Shell;

/// <summary>The page that tells what the study's servers haven't got yet, since when and why, and sends it.</summary>
public sealed class UploadSettings : SubFrame
{
    private Node column = null!;
    private bool sending;

    /// <summary>Whether the earlier records have gone, too, all of them, since somebody opened the page. Null: nobody has sent them.</summary>
    private bool? sentAll;

    /// <summary>What the page says now.</summary>
    private string shown = "";

    public override void FocusAcquired()
    {
        sentAll = null;
        Rebuild();
    }

    protected override void OnCreated()
    {
        column = Node.Column("Uploads", Theme.Gap, Margins.All(Theme.Edge)).Fill().Stretched();
        // The event belongs to the type, not to an instance, so a page that stayed subscribed
        // would be called even after its end. OnDestroyed takes this back.
        WaitingLogs.Changed += Rebuild;
    }

    protected override void OnDestroyed() => WaitingLogs.Changed -= Rebuild;

    private async void Rebuild()
    {
        var logs = await WaitingLogs.FindAsync();
        var others = await Task.WhenAll(Outbox.Shown.Select(async box => (Box: box, Waiting: await box.FindWaitingAsync())));
        // The page may have been destroyed during the awaits above, and then there is no column
        // left to fill.
        if (!Node.Exists) return;

        // Every try tells of its end. A button that somebody presses just then should still be there.
        var state = string.Join('\n', others.Select(other => other.Waiting).Prepend(logs)) + sending + sentAll;
        // A null sentAll adds nothing to the text: it ends in "False" before anybody sends, in
        // "True" during a first send, and in "FalseTrue" once everything has gone.
        if (state == shown) return;
        shown = state;

        column.DestroyChildren();
        if (sending)
        {
            column.Text("Sending…", Theme.HeadingSize, bold: true);
            return;
        }

        AddLogs(logs);
        foreach (var (box, waiting) in others.Where(other => other.Waiting.Count > 0))
        {
            column.Add("Space").Sized(height: Theme.Gap);
            Add(waiting);
            AddButton(waiting, $"Send the {waiting.Kind}s", () => box.SendAsync());
        }
    }

    private void AddLogs(WaitingLogs logs)
    {
        var none = sentAll == true ? "All records have been uploaded" : "All new records have been uploaded";
        Add(logs, logs.Reason.Length > 0 ? "No records are uploaded" : none);
        if (!QuarlScience.PushLogs)
        {
            column.Text("The records stay on this device. The study's server is set under \"General\".");
            return;
        }

        AddButton(logs, "Try again", () => LogFilesTos3.MigrateAll(ApplicationData.Name, () => BatteryManager.IsRunning));
        column.Add("Space").Sized(height: Theme.Gap);
        column.Text("Earlier records", Theme.HeadingSize, bold: true);
        column.Text(
            "What was recorded while uploads were off stays on this device until you send it. Records that the server has already are "
            + "sent again, and replace themselves there.");
        if (sentAll == false) column.Text("Another program has some of them open just now, so they stayed here. Close it, and send them again.");
        column.Row().Button("Send all records", () => Send(SendAll()));
    }

    /// <param name="none">The heading when nothing waits.</param>
    private void Add(WaitingLogs waiting, string none = "")
    {
        column.Text(waiting.IsMoving ? waiting.MovingText : waiting.Count > 0 ? waiting.CountText : none, Theme.HeadingSize, bold: true);
        if (waiting.Count > 0) column.Text($"The oldest is from {waiting.SinceText}.");
        if (waiting.Reason.Length > 0) column.Text(waiting.Reason).Plain = true;
    }

    private void AddButton(WaitingLogs waiting, string text, Func<Task> send)
    {
        if (waiting is { Count: > 0, IsMoving: false }) column.Row().Button(text, () => Send(send()), ButtonStyle.Primary);
    }

    /// <summary>
    /// The result is stored before Send draws again, so that drawing can tell of it. If SendFiled
    /// throws, sentAll keeps its old value.
    /// </summary>
    private async Task SendAll() => sentAll = await LogFilesTos3.SendFiled(ApplicationData.Name, () => BatteryManager.IsRunning);

    private async void Send(Task sent)
    {
        sending = true;
        Rebuild();
        try
        {
            await sent;
        }
        catch (Exception failure)
        {
            // Nobody can await an async void method, so a failure of the task ends here in the
            // log, and the page gets its buttons back either way.
            Log.Error("The records could not be sent.", failure);
        }

        sending = false;
        Rebuild();
    }
}
