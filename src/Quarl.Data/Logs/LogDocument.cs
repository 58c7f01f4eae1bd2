using System.Text.Json.Nodes;
using Quarl.Host;
using Quarl.Utility;

namespace Quarl.IO.Logging;

/// <summary>The one JSON document that a trial log becomes, for researchers and for the server.</summary>
internal static class LogDocument
{
    private const string Explanation = """
        Converted holds what participants did, as one JSON file for each task. This is what you want to read.
        Permanent holds the original logs, and what participants said or drew: sound files and pictures.
        Staging holds those that wait for their upload. Then they move to Permanent.

        Each of them has a folder for every participant. Copy all three, above all before you clear this device: the sounds and pictures
        are nowhere else. Brisel writes to these folders, so leave the files in place.

        """;

    /// <summary>
    /// Converts a closed log, and leaves the document in its owner's folder unless it is there already. A disk that doesn't take it is
    /// a reason more to send the log.
    /// </summary>
    public static JsonObject Keep(string loggingName, string path)
    {
        var document = path.HasQuarlExtension()
            ? QuarlToJson.ConvertQuarlToJson(path, File.ReadAllText(path), '\n')
            : ConvertJsonLines(loggingName, path);
        var converted = PathFor(loggingName, path);
        if (!File.Exists(converted)) FileWriter.WriteJson(converted, () => document, pretty: true, overrideExceptionHandling: (_, _) => { });
        return document;
    }

    /// <summary>
    /// Writes what is missing of logs that were open when the app or the device broke down, deletes those that had only just been created, and
    /// writes the text that explains the folders.
    /// </summary>
    public static void KeepMissing()
    {
        foreach (var folder in new[] { LogDirectories.StagingDirectory, LogDirectories.PermanentDirectory }.SelectMany(Directory.GetDirectories))
        {
            var owner = Path.GetFileName(folder);
            // After years there are thousands of them.
            HashSet<string> kept = [.. DataManagement.Files(LogDirectories.UserConvertedDirectory(owner)).Select(path => Path.GetFileName(path))];
            foreach (var path in DataManagement.Files(folder).Where(path => path.HasJsonsExtension() || path.HasQuarlExtension()))
            {
                var isEmpty = new FileInfo(path) is { Exists: true, Length: 0 };
                if ((kept.Contains(NameFor(path)) && !isEmpty) || !ReservedFiles.ReserveFile(path)) continue;
                try
                {
                    if (!isEmpty) Keep(owner, path);
                    else if (!Utility.IsInUse(path)) File.Delete(path);
                }
                catch (Exception failure)
                {
                    Log.Error($"Failed to convert log file {path}. Error: {failure.Message}");
                }
                finally
                {
                    ReservedFiles.UnReserveFile(path);
                }
            }
        }

        var explanation = DataManagement.PathForDataFile(LogDirectories.LogsDirectory, "README.txt", create: true);
        if (!File.Exists(explanation) || File.ReadAllText(explanation) != Explanation) File.WriteAllText(explanation, Explanation);
    }

    private static JsonObject ConvertJsonLines(string loggingName, string path)
    {
        var document = JsonLogger.ConvertReadableJsonLines(File.ReadAllLines(path), out var unreadable);
        if (unreadable == 0) return document;

        Log.Warning($"{unreadable} lines of {path} can't be read. Its document goes without them.");
        var metaData = document[QuarlToJson.RequiredFields.MetaData]!.AsObject();
        metaData.TryAdd(LoggingKeys.UserName, loggingName);
        metaData[LoggingKeys.UnreadableLines] = unreadable;
        return document;
    }

    private static string PathFor(string loggingName, string path) =>
        Path.Combine(LogDirectories.UserConvertedDirectory(loggingName), NameFor(path));

    private static string NameFor(string path) => Path.GetFileNameWithoutExtension(path).AddJsonExtension();
}
