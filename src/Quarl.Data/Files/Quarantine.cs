namespace Quarl.IO;

/// <summary>Where bad files wait for a person to look at them.</summary>
internal static class Quarantine
{
    private const string Prefix = "Error";

    /// <summary>The file's place in the folder beside its own; that folder exists.</summary>
    public static string PathFor(string path)
    {
        var folder = Path.GetDirectoryName(Path.GetFullPath(path))!;
        var quarantine = Path.Combine(Path.GetDirectoryName(folder) ?? folder, Prefix + Path.GetFileName(folder));
        return Path.Combine(Directory.CreateDirectory(quarantine).FullName, Path.GetFileName(path));
    }

    /// <summary>The names of the bad files of a folder in the data folder.</summary>
    public static IEnumerable<string?> Names(string folder) =>
        DataManagement.DataDirectoryExists(Prefix + folder) ? DataManagement.GetDataFiles(Prefix + folder).Select(Path.GetFileName) : [];

    public static void WriteNote(string path, string[] lines) => File.WriteAllLines(path + "_error.txt", lines);
}
