using System.Numerics;
using Quarl.Host;

namespace Brisel.Shell;

public static class HelpLines
{
    /// <summary>Adds a line that helps with the text above it, and stands back behind that. Without a line there is nothing to add.</summary>
    public static void AddHelp(this Node page, string line, Vector2? alignment = null)
    {
        if (line == "") return;
        var label = page.Reading(line, alignment: alignment);
        (label.Size, label.Tint) = (0.85f * label.Size, Theme.Muted);
    }
}
