namespace Quarl.Host;

/// <summary>Files that are whole at every moment, also when the power fails in the middle of writing.</summary>
public static class DurableFile
{
    private const int MostRetries = 10;
    private const int MillisecondsBetween = 20;

    [ThreadStatic]
    private static long bytesWritten;

    /// <summary>How much was ever written so on this thread.</summary>
    public static long BytesWritten => bytesWritten;

    /// <summary>Writes the new content beside the file, then renames it over the old one.</summary>
    /// <param name="retries">False for whoever tries again by themselves, and may do so for hours.</param>
    public static void Replace(string path, Action<Stream> write, bool retries = true)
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
            if (retries) Rename(Move);
            else Move();
        }
        catch
        {
            File.Delete(beside);
            throw;
        }

        void Move() => File.Move(beside, path, overwrite: true);
    }

    /// <inheritdoc cref="Replace(string, Action{Stream}, bool)"/>
    public static void Replace(string path, string text, bool retries = true) =>
        Replace(path, file => file.Write(System.Text.Encoding.UTF8.GetBytes(text)), retries);

    /// <summary>
    /// Copies a file over another, which is whole at every moment. It doesn't wait for the disk, so it costs next to nothing: the
    /// original is there.
    /// </summary>
    public static void Copy(string from, string to)
    {
        var beside = $"{to}.{Guid.NewGuid():N}.new";
        File.Copy(from, beside);
        Rename(() => File.Move(beside, to, overwrite: true));
    }

    /// <summary>
    /// Renames what is new, be it a file or a folder, as soon as that is possible: on Windows, a virus scanner or a backup may look into it
    /// first, which takes a moment.
    /// </summary>
    public static void Rename(Action move)
    {
        for (var retries = 0; ; retries++)
        {
            try
            {
                move();
                return;
            }
            catch (Exception refusal) when (refusal is IOException or UnauthorizedAccessException && retries < MostRetries)
            {
                Thread.Sleep(MillisecondsBetween);
            }
        }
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
