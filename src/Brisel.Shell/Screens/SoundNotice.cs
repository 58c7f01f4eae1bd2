/*
 * Looks once a second whether the device has sound, and shows or hides a warning bar to match. The
 * bar is filled anew each time it appears.
 */
using Quarl.Host;

namespace Brisel.Shell;

/// <summary>Says on the first screen that nothing can be heard, as long as that is so.</summary>
public sealed class SoundNotice : Component
{
    private Node bar = null!;

    protected override void OnCreated()
    {
        bar = Node.Column("Sound").Stretched();
        bar.Active = false;
    }

    protected override void OnEnabled() => Run(Watch());

    private IEnumerator<Wait?> Watch()
    {
        while (true)
        {
            // The bar should be the opposite of Present, so equal values call for a change: no
            // sound (false) and a hidden bar (false) bring up the notice.
            if (bar.Active == Engine.Sound.Present) Change();
            yield return Wait.Seconds(1);
        }
    }

    private void Change()
    {
        bar.DestroyChildren();
        bar.Active = !Engine.Sound.Present;
        if (!bar.Active) return;
        const string help = "This device has no sound: connect headphones or speakers";
        TitleScreenUI.AddNotice(
            bar, Theme.Danger, Theme.OnAccent, Engine.Sound.FindsNewDevices ? $"{help}." : $"{help}, and start {ApplicationData.Name} again.");
    }
}
