using Quarl.Host;

namespace Brisel.Shell;

/// <summary>Drawings that several tasks show. Whatever has a direction faces left; a node with a scale of -1 turns it round.</summary>
public static class Drawings
{
    public static VectorPicture Arrow { get; } = Load(nameof(Arrow));

    public static VectorPicture Cat { get; } = Load(nameof(Cat));

    public static VectorPicture Dog { get; } = Load(nameof(Dog));

    public static VectorPicture HappyFace { get; } = Load(nameof(HappyFace));

    public static VectorPicture SadFace { get; } = Load(nameof(SadFace));

    private static VectorPicture Load(string name) => VectorPicture.Load(typeof(Drawings).Assembly, name);
}
