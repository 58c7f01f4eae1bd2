using Quarl.Host;

namespace Halvard.Tovra;

/// <summary>A page of the map's window. When it is done, it lets the panel go on.</summary>
internal abstract class MapPage : Component
{
    public GamesPanel Panel { get; set; } = null!;

    protected User User => Panel.User;
}
