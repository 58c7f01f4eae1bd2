using Quarl.Data;
using Quarl.Host;

namespace Brisel.Shell;

/// <summary>The page on which one changes who is taking part, and in which study.</summary>
public sealed class UserSettings : SubFrame
{
    private Node current = null!;
    private Node study = null!;

    public override void FocusAcquired() => ShowCurrent();

    protected override void OnCreated()
    {
        var column = Node.Column("Users", Theme.Gap, Margins.All(Theme.Edge)).Fill().Stretched();
        current = column.Row("Current", Theme.Gap);
        study = column.Row("Study", Theme.Gap);
        column.Add("Selection").Flexible().Add(new UserSelection { Chosen = ShowCurrent, WaitsForPress = true });
    }

    private void ShowCurrent()
    {
        current.DestroyChildren();
        study.DestroyChildren();
        var name = current.Text(
            PlayerData.IsLoggedIn ? $"{PlayerData.UserName} is taking part" : "Nobody is taking part yet", Theme.HeadingSize, bold: true);
        name.Plain = true;
        name.Node.Flexible();
        string[] protocols = [.. ProtocolManager.Protocols];
        study.Active = PlayerData.IsLoggedIn && protocols.Length > 0;
        if (!study.Active) return;

        study.Text("Study:");
        study.DropDown(protocols, Array.IndexOf(protocols, ProtocolManager.Protocol), chosen => Change(() => ProtocolManager.Assign(protocols[chosen])))
            .Node.Flexible();
        if (!protocols.Contains(ProtocolManager.Protocol)) return;
        if (Administrator.ShowsEverything) AddPlace();
        else study.Button("Show what is next", () => AdministratorPassword.Ask(Administrator.LogIn, ShowCurrent));
    }

    /// <summary>What the participant does next. It is put right here for whoever comes from another device, or was in the wrong study.</summary>
    private void AddPlace()
    {
        var elements = ProtocolManager.GetElements();
        string[] places =
        [
            .. elements.Select((element, i) =>
                $"{i + 1}: {(element is BatterySessionElement part ? part.Battery : element.ElementType.ToSerializationString())}"),
            "Nothing, all is done",
        ];
        study.Text("Next:");
        study.DropDown(places, Math.Clamp(ProtocolManager.ElementNumber, 0, elements.Count), place => Change(() => ProtocolManager.MoveTo(place)))
            .Node.Flexible();
    }

    private void Change(Action change) => AdministratorPassword.Ask(password =>
    {
        var hadAccess = Administrator.HasAccess;
        if (!Administrator.LogIn(password)) return false;
        change();
        if (!hadAccess) Administrator.LogOut();
        return true;
    }, ShowCurrent);
}
