/*
 * Shows a notice on its node while uploads are stuck. Rebuild runs at creation and at each
 * WaitingLogs.Changed, and replaces the node's children with what FindStuck reports.
 */
using Quarl.Data;
using Quarl.Host;
using Quarl.Web;

namespace Brisel.Shell;

/// <summary>Says on the first screen that uploads fail, as soon as they do, to whoever looks after the device.</summary>
public sealed class UploadNotice : Component
{
    protected override void OnCreated()
    {
        Node.Active = false;
        WaitingLogs.Changed += Rebuild;
        Rebuild();
    }

    protected override void OnDestroyed() => WaitingLogs.Changed -= Rebuild;

    private async void Rebuild()
    {
        // On a locked device without administrator access the list is empty, so the node stays
        // hidden.
        var stuck = PlayerData.GlobalData.IsLocked && !Administrator.HasAccess ? [] : await FindStuck();
        // The node may have gone during the await.
        if (!Node.Exists) return;
        Node.DestroyChildren();
        Node.Active = stuck.Length > 0;
        if (!Node.Active) return;

        var counts = string.Join(" ", stuck.Select(waiting => $"{waiting.CountText} since {waiting.SinceText}."));
        TitleScreenUI.AddNotice(
            Node, Theme.Danger, Theme.OnAccent, $"{counts} You can see why in the settings, under \"Uploads\".");
    }

    private static async Task<WaitingLogs[]> FindStuck()
    {
        var logs = QuarlScience.PushLogs ? await WaitingLogs.FindAsync() : null;
        var others = await Task.WhenAll(Outbox.Shown.Select(box => box.FindWaitingAsync()));
        // OfType drops nulls, such as the one for logs that aren't pushed. What has no count or no
        // reason isn't stuck.
        return [.. others.Prepend(logs).OfType<WaitingLogs>().Where(waiting => waiting is { Count: > 0, Reason.Length: > 0 })];
    }
}
