/*
 * Unpacks in two attempts: first with the platform's own extraction, then entry by entry, both
 * through Extract, which logs failures and turns them into a result. A full disk ends this early,
 * since a second attempt would need the same space. DecompressFileAsync has its own loop that can
 * report progress and be cancelled, and turns to DecompressFile when that loop fails. Each of
 * these ways calls CheckTargets before it writes an entry. Packing is a single platform call.
 */
using System.IO.Compression;
using Quarl.Host;

namespace Quarl.IO.Compression;

/// <summary>
/// Packs and unpacks zip archives. An archive with an entry that would land outside the target folder is refused as a
/// whole, before anything is written.
/// </summary>
public static class Zip
{
    private static readonly TimeSpan ReportingInterval = TimeSpan.FromMilliseconds(30);

    /// <summary>Packs what the folder holds, not the folder itself.</summary>
    public static bool CompressDirectory(string inputPath, string outputFilePath)
    {
        if (!Directory.Exists(inputPath))
        {
            Log.Error($"Input Directory not found: {inputPath}");
            return false;
        }

        try
        {
            // Fails where the output file exists already, which gives false and leaves that file
            // alone.
            ZipFile.CreateFromDirectory(inputPath, outputFilePath, CompressionLevel.Optimal, includeBaseDirectory: false);
            return true;
        }
        catch (Exception failure)
        {
            Log.Error($"Zip Exception Caught during compression: {failure}");
            return false;
        }
    }

    /// <summary>Unpacks an archive into a folder, where its files replace older ones. Throws when the disk is full.</summary>
    public static bool DecompressFile(string inputFilePath, string outputPath)
    {
        // Each attempt opens the archive for itself, so the fallback doesn't depend on the state
        // in which the first one left it. Opening happens inside the attempt, so a damaged archive
        // ends as false and not as an exception.
        return InputExists(inputFilePath)
            && Extract($" of {inputFilePath}", outputPath, Opened(DecompressPreferred), Opened(DecompressFallback));

        Action Opened(Action<ZipArchive, string> extract) => () =>
        {
            using var archive = ZipFile.OpenRead(inputFilePath);
            extract(archive, outputPath);
        };
    }

    public static bool DecompressMemory(byte[] compressedMemory, string outputPath) =>
        DecompressStream(new MemoryStream(compressedMemory, writable: false), outputPath);

    /// <summary>Unpacks the stream and disposes it.</summary>
    public static bool DecompressStream(Stream compressedStream, string outputPath)
    {
        // Disposing the archive disposes the stream too. Content that is no zip archive throws
        // here, before Decompress could turn it into false.
        using var archive = new ZipArchive(compressedStream, ZipArchiveMode.Read);
        return Decompress(archive, outputPath);
    }

    public static bool Decompress(ZipArchive archive, string outputPath)
    {
        try
        {
            return Extract(
                "", outputPath, () => DecompressPreferred(archive, outputPath), () => DecompressFallback(archive, outputPath));
        }
        catch (Exception failure) when (IO.Utility.IsDiskFullException(failure))
        {
            // A full disk is false here, whereas DecompressFile lets the exception through to its
            // caller.
            return false;
        }
    }

    public static void DecompressPreferred(ZipArchive archive, string outputPath)
    {
        // The platform checks each entry only when its turn comes, with the earlier ones already
        // on disk. Checking them together beforehand is what keeps a refused archive from leaving
        // files.
        CheckTargets(archive, outputPath);
        archive.ExtractToDirectory(outputPath, overwriteFiles: true);
    }

    /// <summary>Goes entry by entry, for archives that the platform's own extraction stumbles over.</summary>
    public static void DecompressFallback(ZipArchive archive, string outputPath)
    {
        foreach (var (entry, target) in CheckTargets(archive, outputPath))
        {
            if (IsFolder(entry)) Directory.CreateDirectory(target);
            else entry.ExtractToFile(target, overwrite: true);
        }
    }

    public static Task DecompressFallbackAsync(ZipArchive archive, string outputPath) =>
        Work.Run(() => DecompressFallback(archive, outputPath));

    /// <summary>
    /// Unpacks on a worker and reports the finished share of the entries from the calling code. Cancelled, it gives false.
    /// </summary>
    public static async Task<bool> DecompressFileAsync(
        string inputFilePath, string outputPath, IProgress<float>? progressReporter = null, CancellationToken abortToken = default)
    {
        if (!InputExists(inputFilePath)) return false;

        Directory.CreateDirectory(outputPath);
        try
        {
            using var archive = ZipFile.OpenRead(inputFilePath);
            return await WriteEntries(archive, outputPath, progressReporter, abortToken);
        }
        catch (Exception failure)
        {
            // Cancelling doesn't lead here, as WriteEntries then returns false without throwing.
            // After a failure DecompressFile starts over from the first entry and replaces what
            // was written; its progress is reported only once, as 1, on success.
            WarnOfFallback($" of {inputFilePath}", failure, outputPath);
        }

        var extracted = await Work.Run(() => DecompressFile(inputFilePath, outputPath), abortToken);
        if (extracted) progressReporter?.Report(1);
        return extracted;
    }

    /// <summary>Writes one entry on a worker. A name without an extension is no file of ours and is left out.</summary>
    public static Task WriteArchiveEntry(ZipArchiveEntry entry, string filepath) =>
        Path.HasExtension(filepath) ? Work.Run(() => entry.ExtractToFile(filepath, overwrite: true)) : Task.CompletedTask;

    private static bool Extract(string source, string outputPath, Action preferred, Action fallback)
    {
        Directory.CreateDirectory(outputPath);
        try
        {
            preferred();
            return true;
        }
        catch (Exception failure)
        {
            WarnOfFallback(source, failure, outputPath);
            // The fallback is skipped on a full disk, and the caller learns the reason.
            if (IO.Utility.IsDiskFullException(failure)) throw;
        }

        try
        {
            fallback();
            return true;
        }
        catch (Exception failure)
        {
            Log.Error($"Fallback Zip extraction{source} failed with \"{failure.Message}\" to: {outputPath}");
            if (IO.Utility.IsDiskFullException(failure)) throw;
            return false;
        }
    }

    private static async Task<bool> WriteEntries(
        ZipArchive archive, string outputPath, IProgress<float>? progressReporter, CancellationToken abortToken)
    {
        var entries = CheckTargets(archive, outputPath);
        var written = 0;
        var reported = 0;

        Task writing = Task.Run(async () =>
        {
            foreach (var (entry, target) in entries)
            {
                // Looked at between entries only, so an entry once begun is still written to its
                // end. What was unpacked before stays in the folder.
                if (abortToken.IsCancellationRequested) return;
                // An archive needn't have entries for its folders, so a file's parent folder is
                // made here.
                Directory.CreateDirectory(IsFolder(entry) ? target : Path.GetDirectoryName(target)!);
                if (IsFolder(entry)) continue;
                await WriteArchiveEntry(entry, target);
                Interlocked.Increment(ref written);
            }
        }, CancellationToken.None);

        // Reports come from this loop and not from the writing task, which only counts. That keeps
        // them in the calling code, and the counter is the one thing both sides touch.
        while (!writing.IsCompleted)
        {
            await Task.WhenAny(writing, Task.Delay(ReportingInterval, CancellationToken.None));
            ReportNew();
        }

        // WhenAny doesn't pass on a failure of the writing task; this await does, and so brings
        // DecompressFileAsync to its fallback.
        await writing;
        // Catches what was finished after the loop's last look, or before its first.
        ReportNew();
        return !abortToken.IsCancellationRequested;

        void ReportNew()
        {
            // Gives one report for each entry, even if several were finished since the last look:
            // from 2 to 5 of 10 it reports 0.3, 0.4 and 0.5.
            for (var now = Volatile.Read(ref written); reported < now;) progressReporter?.Report((float)++reported / entries.Count);
        }
    }

    /// <summary>Every entry with the place that it will take.</summary>
    private static List<(ZipArchiveEntry Entry, string Target)> CheckTargets(ZipArchive archive, string outputPath)
    {
        // The separator at the end keeps out neighbours whose names begin alike: for /data/out,
        // the entry ../outside/x becomes /data/outside/x, which doesn't start with /data/out/.
        var root = Path.TrimEndingDirectorySeparator(Path.GetFullPath(outputPath)) + Path.DirectorySeparatorChar;
        // ToList makes the checks run now. Left lazy, they would alternate with the writing, and a
        // bad entry would be found too late.
        return archive.Entries.Select(entry =>
        {
            var target = Path.GetFullPath(entry.FullName, root);
            // With a separator added, an entry that resolves to the target folder itself passes as
            // well.
            return (target + Path.DirectorySeparatorChar).StartsWith(root, StringComparison.Ordinal)
                ? (entry, target)
                : throw new InvalidDataException($"The archive's entry {entry.FullName} leads out of the target folder.");
        }).ToList();
    }

    /// <summary>
    /// Only the end of the name tells a folder. Some archives use backslashes, so both kinds count
    /// on every system.
    /// </summary>
    private static bool IsFolder(ZipArchiveEntry entry) => entry.FullName.EndsWith('/') || entry.FullName.EndsWith('\\');

    private static bool InputExists(string inputFilePath)
    {
        var exists = File.Exists(inputFilePath);
        if (!exists) Log.Error($"Zip Decompress Input File not found: {inputFilePath}");
        return exists;
    }

    private static void WarnOfFallback(string source, Exception failure, string outputPath) => Log.Warning(
        $"Preferred Zip extraction{source} failed with \"{failure.Message}\".  Trying fallback extraction to: {outputPath}");
}
