using Quarl.Host;

namespace Brisel.Shell;

/// <summary>Greets while the app gets ready, and then opens the first screen.</summary>
public sealed class SplashUI(IReadOnlyList<InitializationStep> steps) : ModePanel
{
    public override void FocusAcquired() => Run(Begin());

    protected override void OnCreated()
    {
        var column = Node.Centered(1000, spacing: Theme.Gap * 2);
        column.Text(ApplicationData.Name, 200, bold: true, Align.Center).Tint = Theme.Accent;
        column.Text("Getting ready…", alignment: Align.Center).Tint = Theme.Muted;
    }

    private IEnumerator<Wait?> Begin()
    {
        // The splash is on the screen before the start-up steps keep it busy.
        yield return Wait.EndOfFrame;
        yield return Wait.For(SystemInitializer.RunInitialization(steps));
        MenuManager.Show("Title");
    }
}
