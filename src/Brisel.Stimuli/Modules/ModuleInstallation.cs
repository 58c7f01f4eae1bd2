using Quarl.Host;
using Quarl.IO;
using Quarl.IO.Compression;
using Quarl.Web;
using Quarl.Web.Utility;

namespace Brisel.Stimuli;

/// <summary>
/// A module on its way to this device: from the file store, or from the program itself where no file store is set. What was there
/// before stays whole until the new files are.
/// </summary>
public sealed class ModuleInstallation : IProgress<float>
{
    /// <summary>How much of the work it is to fetch an archive. The rest is to unpack it.</summary>
    private const float FetchingShare = 0.8f;

    private readonly Module module;
    private readonly CancellationTokenSource cancellation = new();
    private float share;

    internal ModuleInstallation(Module module)
    {
        this.module = module;
        Task = Task.Run(Install);
    }

    /// <summary>Ends when the module is there, or fails with the reason why it isn't.</summary>
    public Task Task { get; }

    /// <summary>How much is done, from 0 to 1.</summary>
    public float Share => Volatile.Read(ref share);

    /// <summary>The reason for a failure, in words for people; null while there is none.</summary>
    public string? Failure => Task.IsFaulted ? Task.Exception.InnerException!.Message : null;

    public void Cancel() => cancellation.Cancel();

    void IProgress<float>.Report(float value) => Volatile.Write(ref share, value);

    /// <summary>Puts the old files back if an installation broke off while it changed them for the new ones.</summary>
    internal static void Recover(Module module)
    {
        Delete(Fresh(module));
        if (!Directory.Exists(Old(module))) return;
        if (!module.IsPresent)
        {
            foreach (var part in module.Parts.Where(part => Directory.Exists(Path.Combine(Old(module), part))))
            {
                Delete(module.PathOf(part));
                Move(Path.Combine(Old(module), part), module.PathOf(part));
            }
        }

        Delete(Old(module));
    }

    private static string Fresh(Module module) => Beside(module, "new");

    private static string Old(Module module) => Beside(module, "old");

    private static string Beside(Module module, string ending) =>
        Path.Combine(DataManagement.PathForDataDirectory("Modules"), $"{module.Type}.{ending}");

    private static void Delete(string folder)
    {
        if (Directory.Exists(folder)) Directory.Delete(folder, recursive: true);
    }

    private static void Move(string from, string to)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(to)!);
        DurableFile.Rename(() => Directory.Move(from, to));
    }

    private async Task Install()
    {
        var fresh = Fresh(module);
        try
        {
            Delete(fresh);
            Directory.CreateDirectory(fresh);
            var origin = module.Archive is not null && AWSServer.HasFileStore ? ModuleOrigins.FileStore : ModuleOrigins.Program;
            if (origin == ModuleOrigins.FileStore) await Download(module.Archive!, fresh);
            else await WriteOwn(fresh);
            cancellation.Token.ThrowIfCancellationRequested();
            if (!module.IsWhole(fresh)) throw new InvalidDataException("Files are missing in what was sent.");
            module.WriteNote(fresh, origin);
            Exchange(fresh);
        }
        catch (Exception failure) when (failure is not OperationCanceledException)
        {
            Log.Error($"Failed to acquire {module.Type} stimuli", failure);
            throw;
        }
        finally
        {
            Delete(fresh);
        }
    }

    private async Task WriteOwn(string folder)
    {
        if (!ModuleLibrary.Own.Modules.TryGetValue(module.Type, out var write))
        {
            throw new InvalidOperationException("No file store is set, and the program has no such material itself.");
        }

        await write(folder, this, cancellation.Token);
    }

    private async Task Download(string archive, string folder)
    {
        for (var i = 0; i < module.Parts.Count; i++)
        {
            var part = module.Parts[i];
            var target = Path.Combine(folder, part);
            var isArchive = archive.EndsWith(".zip", StringComparison.Ordinal);
            var file = Path.Combine(folder, isArchive ? "Archive.zip" : module.Marks[0]);
            var answer = await Rest.GetRequestAsync(
                AWSServer.PublishedFileAddress(string.Format(archive, part)), headers: null, file,
                progressReporter: new Portion(this, i, FetchingShare, module.Parts.Count), abortToken: cancellation.Token);
            if (answer.HasError)
            {
                var refused = answer.Result == TransportResult.ProtocolError;
                throw new IOException($"{(refused ? "The file store says" : "The download broke off")}: {answer.Error}");
            }

            if (!isArchive) continue;
            if (!await Zip.DecompressFileAsync(
                file, target, new Portion(this, i + FetchingShare, 1 - FetchingShare, module.Parts.Count), cancellation.Token))
            {
                cancellation.Token.ThrowIfCancellationRequested();
                throw new InvalidDataException("What the file store has sent can't be unpacked.");
            }

            File.Delete(file);
        }
    }

    private void Exchange(string fresh)
    {
        try
        {
            foreach (var part in module.Parts.Where(part => Directory.Exists(module.PathOf(part))))
            {
                Move(module.PathOf(part), Path.Combine(Old(module), part));
            }

            foreach (var part in module.Parts) Move(Path.Combine(fresh, part), module.PathOf(part));
        }
        finally
        {
            Recover(module);
        }
    }

    /// <summary>Tells the progress of one step as that of the whole.</summary>
    private sealed class Portion(IProgress<float> whole, float start, float length, int steps) : IProgress<float>
    {
        public void Report(float value) => whole.Report((start + length * value) / steps);
    }
}
