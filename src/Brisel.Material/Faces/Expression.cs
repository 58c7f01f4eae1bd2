namespace Brisel.Material;

/// <summary>What a face shows. Lengths are in the units of <see cref="HairStyle"/>, y downwards.</summary>
/// <param name="Brow">How far the brow's inner end, its middle and its outer end lie from where they rest.</param>
/// <param name="Frown">How far the brows are drawn together.</param>
/// <param name="Lid">How high the upper lid stands over the eye's middle, at its inner and its outer half.</param>
/// <param name="LowerLid">How low the lower lid lies.</param>
/// <param name="Gaze">How far the eyes look down.</param>
/// <param name="Mouth">Half its width.</param>
/// <param name="Corners">How far the mouth's corners lie from its middle.</param>
/// <param name="UpperLip">How far the upper lip's edge is raised from the middle.</param>
/// <param name="LowerLip">How far the lower lip's edge is lowered.</param>
/// <param name="Stretched">Whether the open mouth is drawn sidewards, so that both rows of teeth can be seen.</param>
internal sealed record Expression(
    (float Inner, float Middle, float Outer) Brow, float Frown, (float Inner, float Outer) Lid, float LowerLid, float Gaze,
    float Mouth, float Corners, float UpperLip, float LowerLip, Creases Creases, bool Stretched = false)
{
    /// <summary>The emotions, each in three strengths or forms.</summary>
    public static (string Emotion, Expression[] Forms)[] All { get; } =
    [
        ("Happy",
        [
            new((-4, -8, -4), 0, (15, 15), 4, 0, 74, -30, -8, 34, Creases.Cheeks),
            new((-2, -6, -2), 0, (14, 14), 3, 0, 78, -34, -12, 44, Creases.Cheeks),
            new((-6, -10, -4), 0, (16, 15), 5, 0, 70, -28, -8, 24, Creases.Cheeks),
        ]),
        ("Sad",
        [
            new((-24, -4, 12), 6, (17, 7), 10, 5, 44, 20, 0, 0, Creases.Forehead),
            new((-28, -6, 14), 8, (16, 5), 10, 6, 48, 24, 0, 0, Creases.Forehead),
            new((-22, -2, 12), 4, (15, 6), 9, 7, 40, 18, 0, 0, Creases.Forehead),
        ]),
        ("Angry",
        [
            new((26, 8, -10), 12, (5, 15), 8, 0, 50, 12, 0, 0, Creases.Frown),
            new((28, 10, -12), 14, (4, 15), 8, 0, 56, 8, -14, 20, Creases.Frown, Stretched: true),
            new((24, 8, -8), 12, (6, 14), 7, 0, 46, 14, 0, 0, Creases.Frown),
        ]),
        ("Fearful",
        [
            new((-38, -20, -2), 12, (26, 21), 15, 0, 62, 14, -12, 34, Creases.Forehead, Stretched: true),
            new((-42, -22, -2), 14, (28, 22), 16, 0, 56, 12, -16, 42, Creases.Forehead, Stretched: true),
            new((-36, -18, 0), 11, (25, 20), 15, 0, 66, 14, -10, 26, Creases.Forehead, Stretched: true),
        ]),
        ("Neutral",
        [
            new((-5, -2, 1), 0, (17, 15), 10, 0, 46, 0, 0, 0, Creases.None),
            new((-4, -4, 0), 0, (18, 16), 10, 0, 50, 0, 0, 0, Creases.None),
            new((-6, -1, 2), 0, (16, 15), 10, 0, 44, 0, 0, 0, Creases.None),
        ]),
    ];
}

internal enum Creases
{
    None,
    Cheeks,
    Forehead,
    Frown,
}
