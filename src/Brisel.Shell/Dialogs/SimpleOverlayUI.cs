using Quarl.Host;

namespace Brisel.Shell;

/// <summary>Covers the screen with a message while the app is busy.</summary>
public static class SimpleOverlayUI
{
    private sealed class Overlay
    {
        public Node? Node { get; set; }
    }

    private static readonly PerHost<Overlay> Shown = new(() => new());

    /// <param name="delayBeforeShowing">Seconds before the message appears, so that short work doesn't flicker. Presses are caught at once.</param>
    public static void Show(string message, double delayBeforeShowing = 0, bool showSpinner = true)
    {
        Hide();
        var root = Shown.Value.Node = Engine.Current.AddCover(Cover.Waiting);
        var group = root.Add<Group>();
        group.Opacity = 0;
        group.Fade(1, 0.15).Delay = delayBeforeShowing;
        var card = root.Centered(900, "Card", Theme.Gap, Margins.All(56)).AsCard();
        if (showSpinner) card.Add("Spinner").Sized(96, 96).Add<Spinner>();
        card.Text(message, alignment: Align.Center);
    }

    public static void Hide()
    {
        Shown.Value.Node?.Destroy();
        Shown.Value.Node = null;
    }
}
