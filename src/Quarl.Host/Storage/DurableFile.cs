namespace Quarl.Host;

/// <summary>Files that are whole at every moment, also when the power fails in the middle of writing.</summary>
public static class DurableFile
{
    [ThreadStatic]
    private static long bytesWritten;

    /// <summary>How much was ever written so on this thread.</summary>
    public static long BytesWritten => bytesWritten;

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
                bytesWritten += file.Length;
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

    /// <summary>
    /// Copies a file over another, which is whole at every moment. It doesn't wait for the disk, so it costs next to nothing: the
    /// original is there.
    /// </summary>
    public static void Copy(string from, string to)
    {
        var beside = $"{to}.{Guid.NewGuid():N}.new";
        File.Copy(from, beside);
        File.Move(beside, to, overwrite: true);
    }

    /// <summary>Renames a file that can't be read to the next free name beside it, and returns that name.</summary>
    /// <param name="instead">What the app does without it, for whoever looks after the device.</param>
    public static string SetAside(string path, string instead)
    {
        var aside = Enumerable.Range(1, int.MaxValue).Select(number => $"{path}.damaged{number}").First(name => !File.Exists(name));
        File.Move(path, aside);
        DamagedFiles.Add(path, aside, instead);
        return aside;
    }
}
