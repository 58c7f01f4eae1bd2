using Quarl.Host;

namespace Halvard.Tovra;

/// <summary>A page of the map's window. When it is done, it lets the panel go on.</summary>
internal abstract class MapPage : Component
{
    /// <summary>For so many seconds the database is waited for.</summary>
    protected const int Patience = 10;

    /// <summary>In seconds. Mostly the answer is there before anybody could read a message.</summary>
    protected const double TimeBeforeMessage = 1;

    public GamesPanel Panel { get; set; } = null!;

    protected User User => Panel.User;
}
