using Quarl.Host;

namespace Quarl.IO;

/// <summary>The data folder, under which the app keeps every file of its own.</summary>
public static class DataManagement
{
    private const string Unfinished = ".new";

    public static string RootDirectory => Folders.Data;

    public static string PathForDataDirectory(string dataDirectory, bool create = false)
    {
        var path = Path.Combine(RootDirectory, dataDirectory);
        if (create) Directory.CreateDirectory(path);
        return path;
    }

    /// <summary>A folder below the data folder, named step by step. It exists.</summary>
    public static string PathForDataSubDirectory(params string[] dataDirectories) =>
        Directory.CreateDirectory(Path.Combine([RootDirectory, .. dataDirectories])).FullName;

    public static string PathForDataFile(string dataDirectory, string fileName, bool create = false) =>
        Path.Combine(PathForDataDirectory(dataDirectory, create), fileName);

    public static IEnumerable<string> GetDataFiles(
        string dataDirectory, string searchPattern = "*", SearchOption searchOption = SearchOption.TopDirectoryOnly) =>
        Files(PathForDataDirectory(dataDirectory, create: true), searchPattern, searchOption);

    public static bool DataDirectoryExists(string dataDirectory) => Directory.Exists(PathForDataDirectory(dataDirectory));

    /// <summary>Deletes what a crash left half written. What this run is writing is younger than its start.</summary>
    internal static void DeleteUnfinished(DateTimeOffset start)
    {
        // Some systems tell the time of a file less exactly than their own.
        var limit = start.UtcDateTime.AddSeconds(-1);
        foreach (var path in Directory.EnumerateFiles(RootDirectory, "*" + Unfinished, SearchOption.AllDirectories))
        {
            if (File.GetLastWriteTimeUtc(path) < limit) File.Delete(path);
        }
    }

    /// <summary>The files of any folder in the order of their names, without those that are half written.</summary>
    internal static IEnumerable<string> Files(
        string directory, string searchPattern = "*", SearchOption searchOption = SearchOption.TopDirectoryOnly) =>
        Directory.GetFiles(directory, searchPattern, searchOption)
            .Where(path => !path.EndsWith(Unfinished, StringComparison.Ordinal))
            .Order(StringComparer.Ordinal);
}
