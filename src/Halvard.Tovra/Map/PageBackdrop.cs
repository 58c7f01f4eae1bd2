using Quarl.Host;

namespace Halvard.Tovra;

/// <summary>Shows the land of the map behind the pages of a game that was begun there. While the game is played, nothing may distract.</summary>
/// <param name="page">The game's own.</param>
internal sealed class PageBackdrop(Node page) : Component
{
    private VectorImage land = null!;

    protected override void OnCreated()
    {
        Node.Order = -1;
        land = Node.AddLandscape(MapPictures.MapBackground);
    }

    protected override void OnFrame() => land.Node.Active = page.Active;
}
