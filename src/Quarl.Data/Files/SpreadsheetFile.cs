using System.Text;
using Quarl.Host;
using Quarl.IO;

namespace Quarl.Reports;

/// <summary>
/// Text files that people open in a spreadsheet, which may keep them to itself meanwhile. What such a file doesn't take yet is written as
/// soon as the spreadsheet lets go, and read here as if it were written.
/// </summary>
internal static class SpreadsheetFile
{
    /// <summary>In letters. File systems take 255, of which the new content beside a file needs some. Windows doesn't say that this is why it fails.</summary>
    private const int LongestName = 218;

    /// <summary>What waits for each file, and when that was last changed.</summary>
    private static readonly PerHost<Dictionary<string, (string Text, DateTime Changed)>> Unwritten = new(() => []);

    /// <summary>What somebody changes in the file while the text waits is kept beside it.</summary>
    /// <exception cref="PathTooLongException">No waiting helps here.</exception>
    public static void Save(string path, string text)
    {
        var unwritten = Unwritten.Value;
        lock (unwritten)
        {
            unwritten[path] = (text, unwritten.TryGetValue(path, out var before) ? before.Changed : FindTime(path));
        }
        try
        {
            Write(unwritten, path);
        }
        catch (IOException failure) when (failure is PathTooLongException || Path.GetFileName(path).Length > LongestName)
        {
            lock (unwritten) unwritten.Remove(path);
            throw failure as PathTooLongException ?? new(failure.Message, failure);
        }
        catch (Exception failure) when (FileReader.IsDiskFailure(failure))
        {
            Log.Warning($"{path} can't be written yet. Is it open in another program? {failure.Message}");
            _ = DiskWork.Write(() => Write(unwritten, path));
        }
    }

    /// <returns>Null where there is no such file.</returns>
    public static string? Read(string path)
    {
        var unwritten = Unwritten.Value;
        lock (unwritten)
        {
            if (unwritten.TryGetValue(path, out var table)) return table.Text;
        }
        if (!File.Exists(path)) return null;
        try
        {
            return SharedFile.ReadAllText(path, new UTF8Encoding(false, throwOnInvalidBytes: true));
        }
        catch (DecoderFallbackException)
        {
            // Many spreadsheets write as Windows did before, mostly in page 1252. Read as UTF-8, every "ü" would be lost with the next record.
            var pages = CodePagesEncodingProvider.Instance;
            return SharedFile.ReadAllText(path, pages.GetEncoding(0) ?? pages.GetEncoding(1252)!);
        }
    }

    /// <summary>Gives up what waits for the files of a folder.</summary>
    public static void ForgetWaiting(string folder)
    {
        var unwritten = Unwritten.Value;
        lock (unwritten)
        {
            foreach (var path in unwritten.Keys.Where(path => Path.GetDirectoryName(path) == folder).ToArray()) unwritten.Remove(path);
        }
    }

    private static void Write(Dictionary<string, (string Text, DateTime Changed)> unwritten, string path)
    {
        lock (unwritten)
        {
            if (!unwritten.TryGetValue(path, out var table)) return;
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            if (File.Exists(path) && File.GetLastWriteTimeUtc(path) is var changed && changed != table.Changed)
            {
                KeepChanged(path);
                unwritten[path] = table with { Changed = changed };
            }
            DurableFile.Replace(path, table.Text, retries: false);
            unwritten.Remove(path);
        }
    }

    /// <summary>When a file was last changed. Where that can't be told just now, it counts as changed since.</summary>
    private static DateTime FindTime(string path)
    {
        try
        {
            return File.GetLastWriteTimeUtc(path);
        }
        catch (Exception failure) when (FileReader.IsDiskFailure(failure))
        {
            return default;
        }
    }

    /// <summary>Fails as long as somebody has the file open: it may change again.</summary>
    private static void KeepChanged(string path)
    {
        var copy = FilePath.NextAvailableFilePath(path);
        using (var file = File.Open(path, FileMode.Open, FileAccess.Read, FileShare.None)) DurableFile.Replace(copy, file.CopyTo);
        // Only errors are kept for whoever looks after the device.
        Log.Error($"{path} was changed in another program while a record waited for it. As it was then, it is {copy} now, without that record.");
    }
}
