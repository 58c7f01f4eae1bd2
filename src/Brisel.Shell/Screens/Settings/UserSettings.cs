using Quarl.Data;
using Quarl.Host;

namespace Brisel.Shell;

/// <summary>
/// The page on which one changes who is taking part, and in which study. On a locked device, only the password shows the names of studies:
/// they can tell what somebody is treated for, or with.
/// </summary>
public sealed class UserSettings : SubFrame
{
    private Node current = null!;

    /// <summary>Whether the password was entered here. It opens this page alone, for as many people as are enrolled until somebody leaves it.</summary>
    private bool isOpen;

    public override void FocusAcquired() => ShowCurrent();

    public override void FocusLost() => isOpen = false;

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

        if (!Administrator.ShowsEverything && !isOpen)
        {
            current.Row("Study").Button("Show the study", () => AdministratorPassword.Ask(Enter, ShowCurrent));
            return;
        }
        AddChoice("Study:", protocols, Array.IndexOf(protocols, ProtocolManager.Protocol), chosen => ProtocolManager.Assign(protocols[chosen]));
        if (protocols.Contains(ProtocolManager.Protocol)) AddPlace();
    }

    /// <returns>Whether the password was right.</returns>
    private bool Enter(string password)
    {
        isOpen = Administrator.LogIn(password);
        Administrator.LogOut();
        return isOpen;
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

    private void AddChoice(string title, string[] options, int chosen, Action<int> choose)
    {
        var row = current.Row(title, Theme.Gap);
        row.Text(title).Node.Sized(width: 160);
        var choice = row.DropDown(options, chosen, option => Change(() => choose(option)));
        choice.Hint = "None yet";
        choice.Node.Flexible();
    }

    private void Change(Action change)
    {
        if (Administrator.HasAccess || isOpen)
        {
            change();
            ShowCurrent();
            return;
        }
        AdministratorPassword.Ask(password =>
        {
            if (!Enter(password)) return false;
            change();
            return true;
        }, ShowCurrent);
    }
}
