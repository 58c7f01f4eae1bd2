using System.Text.Json;
using System.Text.Json.Nodes;
using Quarl.Host;

namespace Quarl.IO;

/// <summary>Reads whole JSON files. One whose content is bad is set aside with a note that says why.</summary>
public static class FileReader
{
    /// <summary>
    /// Hands the file's object to <paramref name="successCallback"/>; a failure in there counts as bad content too.
    /// </summary>
    /// <param name="instead">What the app does without the file when it is damaged, for whoever looks after the device.</param>
    /// <returns>Whether the file was read and accepted.</returns>
    public static bool ReadJsonFile(
        string path,
        Action<JsonObject> successCallback,
        Action? failCallback = null,
        Action? fileNotFoundCallback = null,
        Action<string, Exception>? overrideExceptionHandling = null,
        string instead = "")
    {
        if (!File.Exists(path))
        {
            if (fileNotFoundCallback is null) Log.Error($"Unable to find Json file at path \"{path}\"");
            else fileNotFoundCallback();
            return false;
        }

        try
        {
            successCallback(StrictJson.Parse(File.ReadAllText(path)) as JsonObject
                ?? throw new ParsingException("The file holds no JSON object.", "Put everything between { and }."));
            return true;
        }
        catch (Exception failure)
        {
            Log.Error($"Error parsing file at {path}: {failure.Message}");
            failCallback?.Invoke();
            if (overrideExceptionHandling is not null) overrideExceptionHandling(path, failure);
            else if (!IsDiskFailure(failure)) HandleException(path, failure, instead);
            return false;
        }
    }

    /// <returns>The value, or null when the text can't be read.</returns>
    public static JsonNode? ReadJsonStream(TextReader jsonReader, Action<Exception>? exceptionHandler = null) =>
        Parse(jsonReader.ReadToEnd, exceptionHandler);

    /// <inheritdoc cref="ReadJsonStream"/>
    public static JsonNode? SafeReadJsonString(string jsonText, Action<Exception>? exceptionHandler = null) =>
        Parse(() => jsonText, exceptionHandler);

    /// <summary>Sets a bad file aside, with a note that explains <paramref name="excp"/> to whoever wrote the file.</summary>
    /// <inheritdoc cref="HandleExceptionFiles"/>
    public static void HandleException(string path, Exception excp, string instead = "", string? replacement = null) => HandleExceptionFiles(path, excp switch
    {
        ParsingException parsing =>
            ["Internal parsing error.", "", parsing.Message, "", "Suggested corrective action:", parsing.correctiveAction],
        JsonException json =>
        [
            "JSON parsing error", "", json.Message, "",
            "Error Location:", $"Line {json.LineNumber + 1}, Column {json.BytePositionInLine + 1}",
        ],
        _ => ["Exception Encountered", "", excp.Message],
    }, instead, replacement);

    /// <summary>
    /// Moves the file into the folder beside its own that is named "Error" and the folder's name: a bad
    /// SaveData/alice.json becomes ErrorSaveData/alice.json, or the next free name there.
    /// </summary>
    /// <param name="instead">What the app does without the file, for whoever looks after the device.</param>
    /// <param name="replacement">A good file, of which a copy takes the place of the bad one in the same moment.</param>
    public static void HandleExceptionFiles(string path, string[] errorMessage, string instead = "", string? replacement = null)
    {
        try
        {
            var setAside = FilePath.NextAvailableFilePath(Quarantine.PathFor(path));
            if (replacement is null)
            {
                File.Move(path, setAside);
            }
            else
            {
                File.Copy(path, setAside);
                DurableFile.Copy(replacement, path);
            }
            DamagedFiles.Add(path, setAside, instead);
            Quarantine.WriteNote(setAside, errorMessage);
        }
        catch (Exception failure) when (IsDiskFailure(failure))
        {
            Log.Error($"Unable to set the bad file {path} aside: {failure.Message}");
        }
    }

    /// <summary>Whether the disk is to blame. A file that can't be reached now may be fine: it stays where it is.</summary>
    public static bool IsDiskFailure(Exception failure) => failure is IOException or UnauthorizedAccessException;

    private static JsonNode? Parse(Func<string> read, Action<Exception>? exceptionHandler)
    {
        try
        {
            return StrictJson.Parse(read());
        }
        catch (Exception failure)
        {
            Log.Error($"Error parsing Json by text: {failure.Message}");
            exceptionHandler?.Invoke(failure);
            return null;
        }
    }
}
