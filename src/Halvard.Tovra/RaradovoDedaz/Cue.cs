using Quarl.Host;

namespace Halvard.Tovra.RaradovoDedaz;

/// <summary>What a picture has in common with the one to tap for.</summary>
internal enum CueKind
{
    /// <summary>It is the one: a green circle.</summary>
    Target,

    /// <summary>Its color.</summary>
    HCL,

    /// <summary>Nothing.</summary>
    LCL,
}

internal enum CueShape { Circle, Pentagon, Square, Triangle }

internal enum CueColor { Green, Red, White, Yellow }

internal readonly record struct Cue(CueShape Shape, CueColor Color)
{
    public static readonly Cue Target = new(CueShape.Circle, CueColor.Green);

    private static readonly Cue[] SameColor =
        [new(CueShape.Pentagon, CueColor.Green), new(CueShape.Square, CueColor.Green), new(CueShape.Triangle, CueColor.Green)];

    private static readonly Cue[] OtherColors =
    [
        new(CueShape.Pentagon, CueColor.Red), new(CueShape.Pentagon, CueColor.White), new(CueShape.Pentagon, CueColor.Yellow),
        new(CueShape.Square, CueColor.Red), new(CueShape.Square, CueColor.Yellow),
        new(CueShape.Triangle, CueColor.Red), new(CueShape.Triangle, CueColor.Yellow),
    ];

    /// <summary>As logs call it: "circleGreen".</summary>
    public string Name => $"{Shape.ToString().ToLowerInvariant()}{Color}";

    public static Cue Draw(CueKind kind) => kind switch
    {
        CueKind.Target => Target,
        CueKind.HCL => Chance.Shared.GetItems(SameColor, 1)[0],
        _ => Chance.Shared.GetItems(OtherColors, 1)[0],
    };
}
