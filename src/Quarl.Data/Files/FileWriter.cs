using System.Text.Json;
using System.Text.Json.Nodes;
using Quarl.Host;

namespace Quarl.IO;

/// <summary>Writes whole JSON files. When that fails, the old file stays as it was.</summary>
public static class FileWriter
{
    /// <returns>Whether the file was written.</returns>
    public static bool WriteJson(
        string path,
        Func<JsonObject> createJson,
        bool pretty = false,
        Action? failCallback = null,
        Action<string, Exception>? overrideExceptionHandling = null)
    {
        try
        {
            DurableFile.Replace(path, createJson().ToJsonText(pretty));
            return true;
        }
        catch (Exception failure)
        {
            Log.Error($"Error serializing {path}: {failure.Message}");
            failCallback?.Invoke();
            (overrideExceptionHandling ?? HandleException)(path, failure);
            return false;
        }
    }

    /// <summary>Leaves a note about the failed write where bad files are set aside.</summary>
    public static void HandleException(string path, Exception excp) =>
        HandleExceptionFile(path, [excp is JsonException ? "JSON serialization error." : "Exception Encountered", "", excp.Message]);

    public static void HandleExceptionFile(string path, string[] errorMessage)
    {
        try
        {
            Quarantine.WriteNote(Quarantine.PathFor(path), errorMessage);
        }
        catch (Exception failure) when (FileReader.IsDiskFailure(failure))
        {
            // A full disk takes no note about itself; the log has the message already.
            Log.Warning($"Unable to leave a note about {path}: {failure.Message}");
        }
    }
}
