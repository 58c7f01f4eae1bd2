using System.Globalization;
using System.Text.Json.Nodes;
using Quarl.Host;

namespace Quarl.IO;

/// <summary>
/// A JSON file that nobody can replace. The last version that could be read lies in a folder of its own, and takes the place of a
/// damaged one at once. What somebody has deleted isn't brought back.
/// </summary>
internal sealed class KeptFile(string path)
{
    private string Copy => CopyOf(path);

    public string FullName => path;

    public bool Exists => File.Exists(path);

    /// <summary>Whether the disk didn't hand the file over. It may hold more than what was read instead.</summary>
    public bool IsUnread { get; private set; }

    /// <summary>Deletes the copies of files in this folder that somebody has deleted.</summary>
    public static void ForgetDeleted(string folder)
    {
        var copies = Path.GetDirectoryName(CopyOf(Path.Combine(folder, "any")))!;
        if (!Directory.Exists(copies)) return;
        foreach (var copy in DataManagement.Files(copies).Where(copy => !File.Exists(Path.Combine(folder, Path.GetFileName(copy))))) File.Delete(copy);
    }

    /// <param name="loss">What the app does when there is no good version.</param>
    /// <returns>Whether there was a version to read.</returns>
    public bool Read(Action<JsonObject> read, string loss)
    {
        Exception? problem = null;
        IsUnread = false;
        if (!Exists) return false;
        if (FileReader.ReadJsonFile(path, read, overrideExceptionHandling: (_, failure) => problem = failure))
        {
            if (File.GetLastWriteTimeUtc(path) != File.GetLastWriteTimeUtc(Copy)) Keep();
            return true;
        }

        var hasCopy = File.Exists(Copy) && FileReader.ReadJsonFile(Copy, read, overrideExceptionHandling: (_, _) => { });
        IsUnread = FileReader.IsDiskFailure(problem!);
        if (IsUnread) return hasCopy;
        var written = File.GetLastWriteTime(Copy).ToString("d MMMM yyyy, HH:mm", CultureInfo.InvariantCulture);
        FileReader.HandleException(path, problem!, hasCopy ? $"The last good version, of {written}, has taken its place." : loss, hasCopy ? Copy : null);
        return hasCopy;
    }

    /// <returns>Whether the file was written.</returns>
    public bool Write(Func<JsonObject> createJson)
    {
        var written = FileWriter.WriteJson(path, () =>
        {
            if (IsUnread && Exists) DurableFile.SetAside(path, "The disk didn't hand it over. What is new since then is in a new file.");
            return createJson();
        }, pretty: true);
        if (!written) return false;
        IsUnread = false;
        Keep();
        return true;
    }

    private static string CopyOf(string path)
    {
        var folder = Path.GetDirectoryName(path)!;
        return Path.Combine(Path.GetDirectoryName(folder)!, "Kept" + Path.GetFileName(folder), Path.GetFileName(path));
    }

    private void Keep()
    {
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(Copy)!);
            DurableFile.Copy(path, Copy);
        }
        catch (Exception failure) when (FileReader.IsDiskFailure(failure))
        {
            Log.Warning($"No copy of {path} could be kept: {failure.Message}");
        }
    }
}
