using Quarl.Host;

namespace Brisel.Tasks.Sections;

/// <summary>The drawings of this family of tasks.</summary>
internal static class Pictures
{
    public static VectorPicture Ufo { get; } = Load(nameof(Ufo));

    public static VectorPicture Island { get; } = Load(nameof(Island));

    public static VectorPicture Alien { get; } = Load(nameof(Alien));

    private static VectorPicture Load(string name) => VectorPicture.Load(typeof(Pictures).Assembly, name);
}
