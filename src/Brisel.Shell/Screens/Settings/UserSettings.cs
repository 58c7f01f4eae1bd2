using Quarl.Data;
using Quarl.Host;

namespace Brisel.Shell;

/// <summary>The page on which one changes who is taking part, and in which study.</summary>
public sealed class UserSettings : SubFrame
{
    private Node current = null!;

    public override void FocusAcquired() => ShowCurrent();

    protected override void OnCreated()
    {
        var column = Node.Column("Users", Theme.Gap, Margins.All(Theme.Edge)).Fill().Stretched();
        current = column.Row("Current", Theme.Gap);
        column.Add("Selection").Flexible().Add(new UserSelection { Chosen = ShowCurrent, WaitsForPress = true });
    }

    private void ShowCurrent()
    {
        current.DestroyChildren();
        var name = current.Text(
            PlayerData.IsLoggedIn ? $"{PlayerData.UserName} is taking part" : "Nobody is taking part yet", Theme.HeadingSize, bold: true);
        name.Plain = true;
        name.Node.Flexible();
        string[] protocols = [.. ProtocolManager.Protocols];
        if (!PlayerData.IsLoggedIn || protocols.Length == 0) return;
        current.Text("Study:");
        current.DropDown(protocols, Array.IndexOf(protocols, ProtocolManager.Protocol), chosen => AdministratorPassword.Ask(
            password => Assign(protocols[chosen], password), ShowCurrent));
    }

    private static bool Assign(string protocol, string password)
    {
        var hadAccess = Administrator.HasAccess;
        if (!Administrator.LogIn(password)) return false;
        ProtocolManager.Assign(protocol);
        if (!hadAccess) Administrator.LogOut();
        return true;
    }
}
