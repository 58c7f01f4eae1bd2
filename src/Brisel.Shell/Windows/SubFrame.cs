using Quarl.Host;

namespace Brisel.Shell;

/// <summary>A page of a window that shows one of several at a time, as the settings do with their tabs.</summary>
public abstract class SubFrame : Component
{
    /// <summary>What would be lost if the window of the page went now.</summary>
    public virtual UnsavedWork? Unsaved => null;

    /// <summary>The page has come to the front. Its node is active by then.</summary>
    public virtual void FocusAcquired()
    {
    }

    /// <summary>The page is being left: what it plays or waits for ends here.</summary>
    public virtual void FocusLost()
    {
    }

    public virtual void SetVisibility(bool visible) => Node.Active = visible;

    /// <summary>Shows a page in place of another, or anew if it is the same.</summary>
    public static void Switch(SubFrame? left, SubFrame entered)
    {
        left?.FocusLost();
        left?.SetVisibility(false);
        entered.SetVisibility(true);
        entered.FocusAcquired();
    }
}
