using Quarl.Data;
using Quarl.Host;

namespace Brisel.Shell;

/// <summary>Asks whoever sets up a new device to decide about its lock. Until then, tasks can't be left, but everybody can unlock it.</summary>
/// <param name="changed">Told when that is decided.</param>
internal sealed class SetUpNotice(Action changed) : Component
{
    protected override void OnCreated()
    {
        var row = TitleScreenUI.AddNotice(
            Node, Theme.AccentSoft, Theme.Text,
            "Setting up this device? Lock it with a password before participants use it, or unlock it to look around and to build batteries.");
        row.Button("Lock", () => AdministratorPassword.Lock(changed));
        row.Button("Unlock", () =>
        {
            Administrator.Unlock();
            changed();
        });
    }
}
