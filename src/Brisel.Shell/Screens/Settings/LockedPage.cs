using Quarl.Data;
using Quarl.Host;

namespace Brisel.Shell;

/// <summary>Stands in for a page that participants are kept from, and lets the administrator in.</summary>
/// <param name="open">Shows the page anew, as itself or again as this one.</param>
public sealed class LockedPage(string title, Action open) : SubFrame
{
    protected override void OnCreated()
    {
        var page = Node.Column("Locked", Theme.Gap, Margins.All(Theme.Edge)).Fill();
        page.Text(title, Theme.HeadingSize, bold: true);
        page.Text("This page is for the administrator.");
        page.Button("Open it", () => AdministratorPassword.Ask(Administrator.LogIn, open), ButtonStyle.Primary);
    }
}
