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
        current = column.Column("Current", Theme.SmallGap).Stretched();
        column.Add("Selection").Flexible().Add(new UserSelection { Chosen = ShowCurrent, WaitsForPress = true });
    }

    private void ShowCurrent()
    {
        current.DestroyChildren();
        current.Text(PlayerData.IsLoggedIn ? $"{PlayerData.UserName} is taking part" : "Nobody is taking part yet", Theme.HeadingSize, bold: true)
            .Plain = true;
        string[] protocols = [.. ProtocolManager.Protocols];
        if (!PlayerData.IsLoggedIn || protocols.Length == 0) return;

        var study = AddChoice(
            "Study:", protocols, Array.IndexOf(protocols, ProtocolManager.Protocol), chosen => ProtocolManager.Assign(protocols[chosen]));
        if (!protocols.Contains(ProtocolManager.Protocol)) return;
        if (Administrator.ShowsEverything) AddPlace();
        else study.Button("Show what is next", () => AdministratorPassword.Ask(Administrator.LogIn, ShowCurrent));
    }

    /// <summary>What the participant does next. It is put right here for whoever comes from another device, or was in the wrong study.</summary>
    private void AddPlace()
    {
        var elements = ProtocolManager.GetElements() ?? [];
        string[] places =
        [
            .. elements.Select((element, i) =>
                $"{i + 1}: {(element is BatterySessionElement part ? part.Battery : element.ElementType.ToSerializationString())}"),
            "Nothing, all is done",
        ];
        AddChoice("Next:", places, Math.Clamp(ProtocolManager.ElementNumber, 0, elements.Count), ProtocolManager.MoveTo);
    }

    private Node AddChoice(string title, string[] options, int chosen, Action<int> choose)
    {
        var row = current.Row(title, Theme.Gap);
        row.Text(title).Node.Sized(width: 160);
        var choice = row.DropDown(options, chosen, option => Change(() => choose(option)));
        choice.Hint = "None yet";
        choice.Node.Flexible();
        return row;
    }

    private void Change(Action change)
    {
        if (Administrator.HasAccess)
        {
            change();
            ShowCurrent();
            return;
        }
        AdministratorPassword.Ask(password =>
        {
            if (!Administrator.LogIn(password)) return false;
            change();
            Administrator.LogOut();
            return true;
        }, ShowCurrent);
    }
}
