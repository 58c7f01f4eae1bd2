/*
 * Loads the drawings once, when the class is initialized, so that all users share the same
 * pictures. A property's own name is the key, through nameof, so renaming a property also changes
 * which picture is looked up.
 */
using Quarl.Host;

namespace Brisel.Tasks.Sections;

/// <summary>The drawings of this family of tasks.</summary>
public static class Pictures
{
    public static VectorPicture Ufo { get; } = Load(nameof(Ufo));

    public static VectorPicture Island { get; } = Load(nameof(Island));

    public static VectorPicture Alien { get; } = Load(nameof(Alien));

    public static VectorPicture Astronaut { get; } = Load(nameof(Astronaut));

    public static VectorPicture Earth { get; } = Load(nameof(Earth));

    public static VectorPicture AlienPlanet { get; } = Load(nameof(AlienPlanet));

    public static VectorPicture Meteor { get; } = Load(nameof(Meteor));

    public static VectorPicture Beam { get; } = Load(nameof(Beam));

    private static VectorPicture Load(string name) => VectorPicture.Load(typeof(Pictures).Assembly, name);
}
