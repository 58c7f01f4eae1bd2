namespace Quarl.Host;

/// <summary>Files that are whole at every moment, also when the power fails in the middle of writing.</summary>
public static class DurableFile
{
    /// <summary>Writes the new content beside the file, then renames it over the old one.</summary>
    public static void Replace(string path, Action<Stream> write)
    {
        var beside = $"{path}.{Guid.NewGuid():N}.new";
        try
        {
            using (var file = new FileStream(beside, FileMode.CreateNew, FileAccess.Write))
            {
                write(file);
                file.Flush(flushToDisk: true);
            }
            File.Move(beside, path, overwrite: true);
        }
        catch
        {
            File.Delete(beside);
            throw;
        }
    }

    public static void Replace(string path, string text) => Replace(path, file => file.Write(System.Text.Encoding.UTF8.GetBytes(text)));

    /// <summary>Renames a file that can't be read to the next free name beside it, and returns that name.</summary>
    public static string SetAside(string path)
    {
        var aside = Enumerable.Range(1, int.MaxValue).Select(number => $"{path}.damaged{number}").First(name => !File.Exists(name));
        File.Move(path, aside);
        return aside;
    }
}
