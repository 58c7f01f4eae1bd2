using Quarl.Host;

namespace Halvard.Tovra;

/// <summary>The drawings of the games. They are white, and take on whatever color they are tinted with.</summary>
internal static class Pictures
{
    public static VectorPicture Check { get; } = Load(nameof(Check));

    public static VectorPicture Cross { get; } = Load(nameof(Cross));

    /// <summary>Points to the right.</summary>
    public static VectorPicture Marker { get; } = Load(nameof(Marker));

    public static VectorPicture Moon { get; } = Load(nameof(Moon));

    /// <summary>A computer's, in its own colors.</summary>
    public static VectorPicture Mouse { get; } = Load(nameof(Mouse));

    public static VectorPicture Patch { get; } = Load(nameof(Patch));

    public static VectorPicture Ring { get; } = Load(nameof(Ring));

    /// <summary>Flies upwards.</summary>
    public static VectorPicture Rocket { get; } = Load(nameof(Rocket));

    public static VectorPicture Star { get; } = Load(nameof(Star));

    public static VectorPicture Sun { get; } = Load(nameof(Sun));

    /// <summary>A right hand with its thumb up, in the colors of <c>Drawings.Hand</c>.</summary>
    public static VectorPicture Thumb { get; } = Load(nameof(Thumb));

    private static VectorPicture Load(string name) => VectorPicture.Load(typeof(Pictures).Assembly, name);
}
