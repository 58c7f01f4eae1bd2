using System.Numerics;

namespace Halvard.Tovra.RaradovoDedaz;

/// <summary>A figure to trace, in a square whose side is 1 and whose middle is the origin; y upwards.</summary>
/// <param name="Paths">The corners of each line, in the order in which it is traced.</param>
internal sealed record Figure(string Name, params Vector2[][] Paths)
{
    public static readonly Figure[] All =
    [
        new("house", Line(-35, -42, 35, -42, 35, 8, 0, 42, -35, 8, -35, -42)),
        new("arrow", Line(-42, -14, 2, -14, 2, -38, 42, 0, 2, 38, 2, 14, -42, 14, -42, -14)),
        new("lightning", Line(8, 44, -28, -6, -2, -6, -10, -44, 28, 10, 4, 10, 8, 44)),
        new("crown", Line(-40, -32, 40, -32, 42, 30, 18, 0, 0, 40, -18, 0, -42, 30, -40, -32)),
        new("boat", Line(0, -12, 44, -12, 26, -40, -26, -40, -44, -12, 0, -12, 0, 44, 34, 0, 0, 0)),
        new("tree", Line(-8, -44, 8, -44, 8, -24, 38, -24, 0, 44, -38, -24, -8, -24, -8, -44)),
        new("gem", Line(0, -42, 42, 12, 24, 36, -24, 36, -42, 12, 0, -42)),
        new("fish", Line(-42, 24, -20, 2, 12, 28, 42, 0, 12, -28, -20, -2, -42, -24, -42, 24)),
    ];

    /// <param name="coordinates">In hundredths.</param>
    private static Vector2[] Line(params int[] coordinates) =>
        [.. coordinates.Chunk(2).Select(point => new Vector2(point[0], point[1]) / 100)];
}
