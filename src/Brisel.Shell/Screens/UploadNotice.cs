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
        if (!QuarlScience.PushLogs || (PlayerData.GlobalData.IsLocked && !Administrator.HasAccess)) return;
        if (await WaitingLogs.FindAsync() is not { Count: > 0, Reason.Length: > 0 } waiting || !Node.Exists) return;

        Node.DestroyChildren();
        TitleScreenUI.AddNotice(
            Node, Theme.Danger, Theme.OnAccent,
            $"{waiting.CountText} since {waiting.SinceText}. You can see why in the settings, under \"Uploads\".");
        Node.Active = true;
    }
}
