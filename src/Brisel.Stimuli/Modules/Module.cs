using Quarl.IO;

namespace Brisel.Stimuli;

/// <summary>Where the files of a module come from. They may be mixed.</summary>
[Flags]
public enum ModuleOrigins
{
    /// <summary>There are no files.</summary>
    None = 0,

    /// <summary>The program's own material: to try the tasks with, not for research.</summary>
    Program = 1,

    FileStore = 2,

    /// <summary>Somebody has put them there by hand.</summary>
    Laboratory = 4,
}

/// <summary>A collection of recordings or pictures: where it lies, where it comes from, and what makes it whole.</summary>
/// <param name="Title">What it holds, in a line for people.</param>
/// <param name="OwnMaterial">What to know about the program's own material.</param>
/// <param name="Folder">Below the data folder's "Modules".</param>
/// <param name="Archive">Its path in the file store. {0} stands for the part. Null: it always comes from the program.</param>
/// <param name="Marks">Patterns of files without which a part isn't there.</param>
public sealed record Module(ModuleType Type, string Title, string OwnMaterial, string Folder, string? Archive, params string[] Marks)
{
    /// <summary>Tells in each part where its files come from, and how long they were then.</summary>
    private const string NoteName = "Origin.txt";

    /// <summary>Folders that come in archives of their own. Mostly the whole module is one.</summary>
    public IReadOnlyList<string> Parts { get; init; } = [""];

    /// <summary>Where people find it below the data folder's "Modules".</summary>
    public string ShownFolder => Folder.Length > 0 ? Folder : string.Join(", ", Parts);

    public string Location => Path.Combine(DataManagement.PathForDataDirectory("Modules"), Folder);

    /// <summary>Whether tasks can play it. An empty folder is no module.</summary>
    public bool IsPresent => IsWhole(Location);

    public ModuleOrigins FindOrigins() => Parts.Aggregate(ModuleOrigins.None, (found, part) => found | OriginsIn(PathOf(part)));

    /// <summary>The first of the module's files that fits a pattern, which may begin with a folder.</summary>
    public string? Find(string pattern) => Find(Location, pattern);

    internal string PathOf(string part) => Path.Combine(Location, part);

    internal bool IsWhole(string folder) =>
        Parts.All(part => Marks.All(mark => Find(Path.Combine(folder, part), mark) is not null));

    private static string? Find(string folder, string pattern)
    {
        var path = Path.Combine(folder, pattern);
        var inner = new DirectoryInfo(Path.GetDirectoryName(path)!);
        return inner.Exists
            ? inner.EnumerateFiles(Path.GetFileName(path)).Select(file => file.FullName).Order(StringComparer.Ordinal).FirstOrDefault()
            : null;
    }

    /// <summary>Notes beside fresh files where they come from.</summary>
    internal void WriteNote(string folder, ModuleOrigins origin)
    {
        foreach (var part in Parts.Select(part => Path.Combine(folder, part)))
        {
            File.WriteAllLines(Path.Combine(part, NoteName), [$"{origin}", .. DescribeFiles(part)]);
        }
    }

    private static ModuleOrigins OriginsIn(string folder)
    {
        var note = Path.Combine(folder, NoteName);
        string[] noted = File.Exists(note) ? File.ReadAllLines(note) : [];
        if (!Enum.TryParse<ModuleOrigins>(noted.FirstOrDefault(), out var origin)) origin = ModuleOrigins.Laboratory;
        var unchanged = noted.Skip(1).ToHashSet();
        return DescribeFiles(folder).Aggregate(
            ModuleOrigins.None, (found, file) => found | (unchanged.Contains(file) ? origin : ModuleOrigins.Laboratory));
    }

    /// <summary>Two recordings of a word never have the same length: so a file that was replaced is told from the old one.</summary>
    private static IEnumerable<string> DescribeFiles(string folder) => Directory.Exists(folder)
        ? from file in new DirectoryInfo(folder).EnumerateFiles("*", SearchOption.AllDirectories)
          where file.Name != NoteName
          select $"{file.Length} {Path.GetRelativePath(folder, file.FullName)}"
        : [];
}
