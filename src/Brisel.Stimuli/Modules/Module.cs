using System.Security.Cryptography;
using System.Text;
using Quarl.IO;

namespace Brisel.Stimuli;

/// <summary>Where the files of a module come from.</summary>
public enum ModuleOrigin
{
    /// <summary>There are none.</summary>
    None,

    /// <summary>The program's own material: to try the tasks with, not for research.</summary>
    Program,

    FileStore,

    /// <summary>Somebody has put them there by hand, or changed them.</summary>
    Laboratory,
}

/// <summary>A collection of recordings or pictures: where it lies, where it comes from, and what makes it whole.</summary>
/// <param name="Title">What it holds, in a line for people.</param>
/// <param name="OwnMaterial">What to know about the program's own material.</param>
/// <param name="Folder">Below the data folder's "Modules".</param>
/// <param name="Archive">Its path in the file store. {0} stands for the part.</param>
/// <param name="Marks">Patterns of files without which a part isn't there.</param>
public sealed record Module(ModuleType Type, string Title, string OwnMaterial, string Folder, string Archive, params string[] Marks)
{
    /// <summary>Tells in each part where it comes from, and how its files looked then.</summary>
    private const string NoteName = "Origin.txt";

    /// <summary>Folders that come in archives of their own. Mostly the whole module is one.</summary>
    public IReadOnlyList<string> Parts { get; init; } = [""];

    public string Location => Path.Combine(DataManagement.PathForDataDirectory("Modules"), Folder);

    /// <summary>Whether tasks can play it. An empty folder is no module.</summary>
    public bool IsPresent => IsWhole(Location);

    public ModuleOrigin FindOrigin()
    {
        string[] folders = [.. Parts.Select(PathOf).Where(folder => FilesIn(folder).Any())];
        if (folders.Length == 0) return ModuleOrigin.None;
        string?[] origins = [.. folders.Select(OriginOf).Distinct()];
        return origins.Length == 1 && Enum.TryParse<ModuleOrigin>(origins[0], out var origin) ? origin : ModuleOrigin.Laboratory;
    }

    internal string PathOf(string part) => Path.Combine(Location, part);

    internal bool IsWhole(string folder) =>
        Parts.All(part => Marks.All(mark => Find(Path.Combine(folder, part), mark) is not null));

    /// <summary>The first file that fits a pattern, which may begin with a folder.</summary>
    internal static string? Find(string folder, string pattern)
    {
        var path = Path.Combine(folder, pattern);
        var inner = new DirectoryInfo(Path.GetDirectoryName(path)!);
        return inner.Exists
            ? inner.EnumerateFiles(Path.GetFileName(path)).Select(file => file.FullName).Order(StringComparer.Ordinal).FirstOrDefault()
            : null;
    }

    /// <summary>Notes beside fresh files where they come from.</summary>
    internal void WriteNote(string folder, ModuleOrigin origin)
    {
        foreach (var part in Parts.Select(part => Path.Combine(folder, part)))
        {
            File.WriteAllLines(Path.Combine(part, NoteName), [$"{origin}", Fingerprint(part)]);
        }
    }

    private static string? OriginOf(string folder)
    {
        var note = Path.Combine(folder, NoteName);
        return File.Exists(note) && File.ReadAllLines(note) is [var origin, var fingerprint, ..] && fingerprint == Fingerprint(folder) ? origin : null;
    }

    /// <summary>Changes with any file that is added, left out or replaced. No two recordings of a word have the same length.</summary>
    private static string Fingerprint(string folder)
    {
        var files = FilesIn(folder).Select(file => $"{Path.GetRelativePath(folder, file.FullName)}:{file.Length}").Order(StringComparer.Ordinal);
        return Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(string.Join('\n', files))));
    }

    private static IEnumerable<FileInfo> FilesIn(string folder) => Directory.Exists(folder)
        ? new DirectoryInfo(folder).EnumerateFiles("*", SearchOption.AllDirectories).Where(file => file.Name != NoteName)
        : [];
}
