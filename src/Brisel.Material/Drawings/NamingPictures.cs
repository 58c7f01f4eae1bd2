using Quarl.Host;

namespace Brisel.Material;

/// <summary>Two sets of things to be named, each from what everybody has at home to what few have seen.</summary>
public static class NamingPictures
{
    private const int Side = 1000;

    private static readonly string[] First =
    [
        "Apple", "Key", "Chair", "Fish", "Umbrella", "Clock", "Hammer", "Ladder", "Candle", "Carrot", "Kite", "Guitar", "Anchor", "Owl",
        "Penguin", "Lighthouse", "Windmill", "Magnet", "Hourglass", "Telescope", "Boomerang", "Metronome", "Anvil",
    ];

    private static readonly string[] Second =
    [
        "Cup", "Book", "Car", "Sock", "Spoon", "Banana", "Bell", "Lamp", "Butterfly", "Axe", "Snowman", "Drum", "Turtle", "Pineapple",
        "Rocket", "Sailboat", "Trumpet", "Parachute", "Corkscrew", "Sundial", "Thimble", "Gramophone", "Bellows",
    ];

    /// <summary>Draws both sets. A file's name says what its picture shows, and logs repeat it.</summary>
    public static Task Write(string folder, IProgress<float>? progress, CancellationToken abort) => PictureFiles.Write(
        folder,
        [
            .. First.Select((name, index) => ($"Boston{index + 1:00}-{name}.png", (Func<byte[]>)(() => Paint(name)))),
            .. Second.Select((name, index) => ($"NewBoston{index + 1:00}-{name}.png", (Func<byte[]>)(() => Paint(name)))),
        ],
        progress,
        abort);

    private static byte[] Paint(string name)
    {
        using var picture = VectorPicture.Load(typeof(NamingPictures).Assembly, name).ToPicture(Side, Side);
        return picture.ToPng();
    }
}
