using Quarl.Host;

namespace Halvard.Tovra;

/// <summary>Shows an administrator how fast this device is while a game is played.</summary>
internal sealed class ActionButtonDebugMessage(FairPlayGuardian guardian) : Component
{
    /// <summary>In seconds. Numbers that change faster can't be read.</summary>
    private const double Interval = 0.4;

    private string press = "no press yet";

    protected override void OnStarted()
    {
        guardian.Tapped += () => press = $"last press heard after {1000 * GamePress.Now.Delay:0} ms";
        Run(Show());
    }

    private IEnumerator<Wait?> Show()
    {
        var corner = Node.Row("Stats", padding: Margins.All(Theme.Edge), alignment: Align.UpperLeft).Fill();
        var label = corner.Text("", Theme.SmallSize);
        label.CatchesPointer = false;
        label.Tint = Theme.Muted;
        while (true)
        {
            label.Text = $"{1 / Time.UnscaledDelta:0} pictures a second, {press}";
            yield return Wait.Seconds(Interval);
        }
    }
}
