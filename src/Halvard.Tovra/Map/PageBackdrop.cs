using Quarl.Host;

namespace Halvard.Tovra;

/// <summary>Puts a game into the world of the map: its pages have the land behind them, and the game itself nothing but the night.</summary>
/// <param name="page">The game's own.</param>
internal sealed class PageBackdrop(Node page) : Component
{
    private VectorImage land = null!;

    protected override void OnCreated()
    {
        Node.Order = -1;
        Node.Add(new Box { Tint = PlayField.Night });
        land = Node.AddLandscape(MapPictures.MapBackground);
    }

    protected override void OnFrame() => land.Node.Active = page.Active;
}
