using Brisel.Stimuli;

namespace Brisel;

/// <summary>The recordings, pictures and files that come with the program, for everybody who has none yet.</summary>
internal static class OwnContent
{
    public static OwnMaterial Material { get; } = new(new Dictionary<ModuleType, WriteModule>(), new Dictionary<string, Func<byte[]>>());
}
