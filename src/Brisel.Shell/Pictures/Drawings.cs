using Quarl.Host;

namespace Brisel.Shell;

/// <summary>Drawings that several tasks show. Whatever has a direction faces left; a node with a scale of -1 turns it round.</summary>
public static class Drawings
{
    public static VectorPicture Arrow { get; } = Load(nameof(Arrow));

    public static VectorPicture Cat { get; } = Load(nameof(Cat));

    public static VectorPicture Dog { get; } = Load(nameof(Dog));

    /// <summary>Looks straight ahead, for tasks in which it matters where the dog is and not where it looks.</summary>
    public static VectorPicture DogFace { get; } = Load(nameof(DogFace));

    /// <summary>Points upwards, for whoever shows how something is done.</summary>
    public static VectorPicture Hand { get; } = Load(nameof(Hand));

    public static VectorPicture HappyFace { get; } = Load(nameof(HappyFace));

    /// <inheritdoc cref="DogFace"/>
    public static VectorPicture MonkeyFace { get; } = Load(nameof(MonkeyFace));

    public static VectorPicture SadFace { get; } = Load(nameof(SadFace));

    private static VectorPicture Load(string name) => VectorPicture.Load(typeof(Drawings).Assembly, name);
}
