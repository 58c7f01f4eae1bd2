using Quarl.Host;

namespace Brisel.Shell;

/// <summary>The component that runs a window: a menu, a panel or a task.</summary>
public abstract class ModePanel : Component
{
    /// <summary>What would be lost if the window went now, the innermost first. Whatever is asked about one comes before the next.</summary>
    public virtual IEnumerable<UnsavedWork> Unsaved => [];

    /// <summary>The window has come to the front; what it is handed comes next.</summary>
    public virtual void FocusAcquired()
    {
    }

    /// <summary>The window is being left. It may come back, unless it is destroyed.</summary>
    public virtual void FocusLost()
    {
    }
}
