using Quarl.Host;

namespace Brisel.Shell;

/// <summary>Notes how often a page has waited for whoever should read it. It needs nothing from the page, so no new one can forget it.</summary>
internal sealed class PageWatch(StagePanel page, StageVisit visit) : Component
{
    /// <summary>What kept the participant from the page in the last frame: a question in front of it, or a minimised window.</summary>
    private (bool Asked, bool Hidden) absence;

    protected override void OnFrame()
    {
        var before = absence;
        absence = (ModalDialog.IsShown && !page.IsAsking, Engine.Hidden);
        // Of questions, only those count after which the page is still there: others have led on.
        if (before.Asked && !absence.Asked || absence.Hidden && !before.Hidden) visit.NoteWait();
    }

    protected override void OnStoodStill() => visit.NoteWait();
}
