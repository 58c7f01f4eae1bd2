using Quarl.Host;

namespace Halvard.Tovra;

/// <summary>
/// The drawings of the map, in their own colors. Backgrounds and landscapes are wider than usual windows: <c>AddLandscape</c> fills a
/// node with their middle.
/// </summary>
internal static class MapPictures
{
    /// <summary>The planet at night, 3600 by 1536. Its middle is calm: things stand there.</summary>
    public static VectorPicture MapBackground { get; } = Load(nameof(MapBackground));

    /// <summary>A round stone, seen from a little above.</summary>
    public static VectorPicture Platform { get; } = Load(nameof(Platform));

    /// <summary>White, for a tint. The same again behind it, larger and almost transparent, makes it glow.</summary>
    public static VectorPicture Light { get; } = Load(nameof(Light));

    /// <summary>An arch; what stands behind it shows through.</summary>
    public static VectorPicture Portal { get; } = Load(nameof(Portal));

    /// <summary>A flower, as high as the crystal that stood there.</summary>
    public static VectorPicture CrystalCleared { get; } = Load(nameof(CrystalCleared));

    public static VectorPicture CrystalLocked { get; } = Load(nameof(CrystalLocked));

    /// <summary>Dark, to be made as transparent as a thing is far above the ground.</summary>
    public static VectorPicture Shadow { get; } = Load(nameof(Shadow));

    /// <summary>The guide, who looks to the right.</summary>
    public static VectorPicture Pexa { get; } = Load(nameof(Pexa));

    /// <summary>The guide shows something to the right.</summary>
    public static VectorPicture PexaPointing { get; } = Load(nameof(PexaPointing));

    /// <summary>An ending that nobody has seen yet, in the shape of the landscapes.</summary>
    public static VectorPicture Unknown { get; } = Load("LandscapeUnknown");

    private static readonly Dictionary<string, VectorPicture> OfGames = GlobalSettings.Games
        .SelectMany(game => new[] { game.Name, $"Crystal{game.Name}" }).ToDictionary(name => name, Load);

    private static readonly Dictionary<string, VectorPicture> Landscapes =
        GlobalSettings.Endings.ToDictionary(ending => ending, ending => Load($"Landscape{ending}"));

    /// <summary>What the crystal of a game looks like: each has its own color.</summary>
    public static VectorPicture Crystal(string game) => OfGames[$"Crystal{game}"];

    public static VectorPicture Icon(string game) => OfGames[game];

    /// <summary>The landscape of an ending, 3600 by 1536. The square in its middle is enough to recognise it.</summary>
    public static VectorPicture Landscape(string ending) => Landscapes[ending];

    private static VectorPicture Load(string name) => VectorPicture.Load(typeof(MapPictures).Assembly, name);
}
