using Quarl.Host;

namespace Brisel.Tasks.Sections;

/// <summary>Shows on a page what the screen of a trial looks like. Nothing there can be pressed.</summary>
internal static class SmallScreen
{
    private const float Width = 2048;
    private const float Edge = 40;

    /// <param name="fill">Fills the screen as a trial does.</param>
    /// <param name="height">How much of a screen's height the trial takes.</param>
    public static void AddSmallScreen(this Node page, Action<Node> fill, float height = 1200, float scale = 0.42f)
    {
        var screen = page.Miniature("Example", new(Width, height), scale);
        screen.Add(new Box { Tint = Theme.Background, Edge = Theme.Border, EdgeWidth = 6, Corner = 48 });
        screen.Add<Group>().Touchable = false;
        fill(screen.Add("Room").Fill(Edge));
    }
}
