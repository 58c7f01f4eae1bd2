using Brisel.Testing;
using Quarl.Host;

namespace Halvard.Tovra.Tests;

/// <summary>Somebody who plays one of the games, with keys or with a finger.</summary>
public abstract class GamePlayer : Participant
{
    private readonly bool byTouch;

    protected GamePlayer(HeadlessHost host, string window, bool byTouch) : base(host, window)
    {
        this.byTouch = byTouch;
        if (byTouch) host.Pointer = 0;
    }

    /// <summary>Which practice or game it is, from 0.</summary>
    public int Section => Pages.Count(page => page.Split(" | ")[0] is "Practice" or "Once more: some were wrong or late" or "Ready? Now for real!") - 1;

    protected void PressAfter(double seconds, string button, Key key)
    {
        if (byTouch) Host.PressAfter(seconds, button);
        else Host.PressKeyAfter(seconds, key);
    }
}
