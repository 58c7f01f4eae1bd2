using System.Text.Json;

namespace Quarl.Host;

/// <summary>A file that couldn't be read. Paths are those below the data folder.</summary>
/// <param name="Now">Where it was put.</param>
/// <param name="Instead">What the app does without it, in a sentence.</param>
public sealed record DamagedFile(string Path, string Now, string Instead);

/// <summary>
/// What was damaged and set aside, for whoever looks after the device. That may be weeks later, so the list is kept until somebody has
/// read it.
/// </summary>
public static class DamagedFiles
{
    private static readonly Lock Gate = new();
    private static readonly JsonSerializerOptions Whole = new() { RespectNullableAnnotations = true, RespectRequiredConstructorParameters = true };

    private static string List => Path.Combine(Folders.Data, "damaged.jsons");

    /// <summary>Those that nobody has taken away or mended since.</summary>
    public static IReadOnlyList<DamagedFile> Find()
    {
        lock (Gate)
        {
            return File.Exists(List)
                ? [.. File.ReadLines(List).Select(Read).OfType<DamagedFile>().Where(file => File.Exists(Path.Combine(Folders.Data, file.Now)))]
                : [];
        }
    }

    public static void Add(string path, string now, string instead)
    {
        var file = new DamagedFile(Path.GetRelativePath(Folders.Data, path), Path.GetRelativePath(Folders.Data, now), instead);
        try
        {
            lock (Gate) File.AppendAllText(List, ToLine(file));
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            Log.Error($"Nobody will read that {file.Path} was damaged. It is now {file.Now}.", failure);
        }
    }

    /// <summary>Takes a file off the list when somebody has read about it. It stays where it is.</summary>
    public static void Forget(DamagedFile read)
    {
        lock (Gate) DurableFile.Replace(List, string.Concat(Find().Where(file => file != read).Select(ToLine)));
    }

    private static string ToLine(DamagedFile file) => JsonSerializer.Serialize(file) + "\n";

    private static DamagedFile? Read(string line)
    {
        try
        {
            return JsonSerializer.Deserialize<DamagedFile>(line, Whole);
        }
        catch (JsonException)
        {
            return null;
        }
    }
}
