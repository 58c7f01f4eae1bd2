namespace Brisel.Tasks.Paper;

/// <summary>What the settings do that tasks on paper share.</summary>
internal static class Explained
{
    public const string Title = "Stands at the top of the page.";
    public const string Landscape = "On: the sheet is broad. Off: it is high.";
}
