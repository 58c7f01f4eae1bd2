using System.Collections.Concurrent;

namespace Quarl.Utility;

/// <summary>The files that are being written, so that nothing moves or uploads them. Any thread may ask.</summary>
public static class ReservedFiles
{
    private static readonly ConcurrentDictionary<string, bool> Files = new();

    /// <summary>False when the file was reserved already.</summary>
    public static bool ReserveFile(string path) => Files.TryAdd(path, true);

    /// <summary>False when the file wasn't reserved.</summary>
    public static bool UnReserveFile(string path) => Files.TryRemove(path, out _);

    public static bool IsFileReserved(string path) => Files.ContainsKey(path);
}
