using Quarl.Data;
using Quarl.Host;

namespace Brisel.Shell;

/// <summary>The page on which one changes who is taking part.</summary>
public sealed class UserSettings : SubFrame
{
    private Label current = null!;

    public override void FocusAcquired() => ShowCurrent();

    public override void FocusLost()
    {
    }

    protected override void OnCreated()
    {
        var column = Node.Column("Users", Theme.Gap, Margins.All(Theme.Gap * 2)).Fill();
        column.Get<Stack>()!.Stretch = true;
        current = column.Text("", Theme.HeadingSize, bold: true);
        column.Add("Selection").Flexible().Add(new UserSelection { Chosen = ShowCurrent });
    }

    private void ShowCurrent() => current.Text = PlayerData.IsLoggedIn ? $"{PlayerData.UserName} is taking part" : "Nobody is taking part yet";
}
