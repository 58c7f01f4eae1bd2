using Quarl.Data;
using Quarl.Host;
using Quarl.IO;

namespace Brisel.Shell;

/// <summary>Says on the first screen, to everybody, that the disk takes nothing, and goes when it does again.</summary>
/// <param name="changed">Told when something can begin again, or can't any more.</param>
public sealed class DiskNotice(Action changed) : Component
{
    /// <summary>In megabytes: as much as the recordings of a long battery take.</summary>
    private const int RoomForBattery = 50;

    private (bool CanBegin, bool IsAwaited) state = (true, false);
    private Node bar = null!;

    /// <summary>Whether the disk takes another battery.</summary>
    public bool CanBegin => state.CanBegin;

    private bool IsBad => state != (true, false);

    internal static bool HasRoom() => DiskRoom.IsThere(RoomForBattery);

    /// <summary>Says what is wrong with the disk, and what to do.</summary>
    internal static string Explain(bool hasRoom) => hasRoom
        ? "Something isn't saved yet, though there is room. If a table of this study is open in another program, please close it there."
        : "The disk of this device is full, or can't be reached. "
        + (DiskRoom.IsAwaited ? "Please leave this app open: what was done here is saved as soon as there is room. " : "Nothing can begin until there is room. ")
        + (Administrator.ShowsEverything ? "Please make some." : "Please tell the person who looks after this study.");

    /// <summary>Looks whether there is room now.</summary>
    public void Look()
    {
        var now = (HasRoom: HasRoom(), DiskRoom.IsAwaited);
        if (now is (true, true)) PlayerData.Save();
        if (now == state) return;
        state = now;
        bar.DestroyChildren();
        bar.Active = IsBad;
        if (IsBad) TitleScreenUI.AddNotice(bar, Theme.Danger, Theme.OnAccent, Explain(now.HasRoom));
        changed();
    }

    protected override void OnCreated()
    {
        bar = Node.Column("Disk").Stretched();
        bar.Active = false;
        Look();
    }

    protected override void OnEnabled() => Run(Watch());

    /// <summary>As long as all is well, only what can't be written tells that the disk is full: to try it out each second would wear it out.</summary>
    private IEnumerator<Wait?> Watch()
    {
        while (true)
        {
            yield return Wait.Seconds(1);
            if (IsBad || DiskRoom.IsAwaited) Look();
        }
    }
}
