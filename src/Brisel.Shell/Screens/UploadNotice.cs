using Quarl.Data;
using Quarl.Host;
using Quarl.Web;

namespace Brisel.Shell;

/// <summary>Says on the first screen that uploads fail, as soon as they do, to whoever looks after the device.</summary>
public sealed class UploadNotice : Component
{
    protected override void OnCreated()
    {
        WaitingLogs.Changed += Rebuild;
        Rebuild();
    }

    protected override void OnDestroyed() => WaitingLogs.Changed -= Rebuild;

    private async void Rebuild()
    {
        Node.Active = false;
        if (PlayerData.GlobalData.IsLocked && !Administrator.HasAccess) return;
        var logs = QuarlScience.PushLogs ? await WaitingLogs.FindAsync() : null;
        var others = await Task.WhenAll(Outbox.Shown.Select(box => box.FindWaitingAsync()));
        WaitingLogs[] stuck = [.. others.Prepend(logs).OfType<WaitingLogs>().Where(waiting => waiting is { Count: > 0, Reason.Length: > 0 })];
        if (stuck.Length == 0 || !Node.Exists) return;

        Node.DestroyChildren();
        var counts = string.Join(" ", stuck.Select(waiting => $"{waiting.CountText} since {waiting.SinceText}."));
        TitleScreenUI.AddNotice(
            Node, Theme.Danger, Theme.OnAccent, $"{counts} You can see why in the settings, under \"Uploads\".");
        Node.Active = true;
    }
}
