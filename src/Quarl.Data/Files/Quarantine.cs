namespace Quarl.IO;

/// <summary>Where bad files wait for a person to look at them.</summary>
internal static class Quarantine
{
    /// <summary>The file's place in the folder beside its own; that folder exists.</summary>
    public static string PathFor(string path)
    {
        var folder = Path.GetDirectoryName(Path.GetFullPath(path))!;
        var quarantine = Path.Combine(Path.GetDirectoryName(folder) ?? folder, "Error" + Path.GetFileName(folder));
        return Path.Combine(Directory.CreateDirectory(quarantine).FullName, Path.GetFileName(path));
    }

    public static void WriteNote(string path, string[] lines) => File.WriteAllLines(path + "_error.txt", lines);
}
