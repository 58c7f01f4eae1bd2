using Quarl.Host;

namespace Brisel.Tasks.Vision;

/// <summary>A color that has a name, so that logs and settings can tell of it.</summary>
public sealed record StimulusColor(string Name, Color Color)
{
    /// <summary>How far a color may be from its own value, squared, after it was rounded on its way.</summary>
    private const float Rounding = 1e-10f;

    public static IReadOnlyList<StimulusColor> All { get; } =
    [
        new("Red", new(1, 0, 0)),
        new("Blue", new(0, 0, 1)),
        new("Green", new(0, 1, 0)),
        new("Yellow", Color.Rgb(0xFFEB04)),
        new("Purple", Color.Rgb(0x7E3F98)),
        new("LightBlue", Color.Rgb(0x00ADEF)),
        new("Brown", Color.Rgb(0x603813)),
        new("White", Color.White),
        new("Gray", Color.Gray(0.5f)),
    ];

    public static StimulusColor? Find(string name) => All.FirstOrDefault(named => named.Name == name);

    /// <summary>The one that is exactly this color, as opaque as it.</summary>
    public static StimulusColor? Find(Color color) =>
        All.FirstOrDefault(named => Distance(named.Color, color) + Square(named.Color.A - color.A) < Rounding);

    /// <summary>The one that looks most like it, however opaque.</summary>
    public static StimulusColor FindNearest(Color color) => All.MinBy(named => Distance(named.Color, color))!;

    private static float Distance(Color one, Color other) =>
        Square(one.R - other.R) + Square(one.G - other.G) + Square(one.B - other.B);

    private static float Square(float difference) => difference * difference;
}
