using Quarl.Data;
using Quarl.Host;

namespace Brisel.Shell;

/// <summary>Names each damaged file, and says what that means, until whoever looks after the device has read it.</summary>
public sealed class DamageNotice : Component
{
    protected override void OnCreated() => Rebuild();

    /// <summary>Looks for news.</summary>
    public void Rebuild()
    {
        Node.DestroyChildren();
        var files = Administrator.ShowsEverything ? DamagedFiles.Find() : [];
        Node.Active = files.Count > 0;
        if (files.Count == 0) return;

        var file = files[0];
        var notice = TitleScreenUI.AddNotice(
            Node, Theme.Danger, Theme.OnAccent, $"{file.Path} was damaged, and is now {file.Now}. {file.Instead}".TrimEnd());
        notice.Button(files.Count == 1 ? "Got it" : $"Next ({files.Count - 1})", () =>
        {
            DamagedFiles.Forget(file);
            Rebuild();
        });
    }
}
