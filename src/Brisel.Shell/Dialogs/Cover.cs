using Quarl.Host;

namespace Brisel.Shell;

/// <summary>What covers the screen, from the lowest to the highest.</summary>
public enum Cover
{
    Waiting = 400,

    /// <summary>Below the dialogs in which it asks its own questions.</summary>
    ListDialog = 450,

    Dialog = 500,
}

public static class Covers
{
    /// <summary>Adds a shade over all windows, which also keeps presses and keys from them.</summary>
    public static Node AddCover(this Engine engine, Cover cover)
    {
        var root = engine.Scenes.Lasting.Root.Add($"{cover}").Fill();
        root.Add(new Box { Tint = Theme.Shade });
        root.Add<Touchable>();
        var keys = new DialogKeys();
        root.Add(new Layer { Order = (int)cover, Modal = true, Escaped = () => keys.Cancel?.Invoke() });
        root.Add(keys);
        return root;
    }
}
