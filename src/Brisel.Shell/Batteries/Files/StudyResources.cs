using System.Text.Json.Nodes;
using Quarl.Host;
using Quarl.IO;
using Quarl.Web;

namespace Brisel.Shell;

/// <summary>Files that the study's server hands out by name.</summary>
internal static class StudyResources
{
    /// <param name="read">Turns the files into what the caller asked for. A failure in there counts as a failed download.</param>
    /// <param name="failureCode">What the error callback hears of such a failure.</param>
    public static void Get<T>(
        string type, IEnumerable<string> fileNames, string serverCode, long failureCode,
        Func<IEnumerable<(string Name, JsonObject Contents)>, T> read, Action<T>? successCallback, Action<long, string>? errorCallback) =>
        AWSServer.GetResources(ApplicationData.Name, type, fileNames, serverCode, files =>
        {
            T result;
            try
            {
                result = read(files);
            }
            catch (Exception failure)
            {
                Log.Error($"Failure handling GetResources Response: {failure.Message}");
                errorCallback?.Invoke(failureCode, failure.Message);
                return;
            }

            successCallback?.Invoke(result);
        }, errorCallback);

    /// <summary>Keeps the files in a folder, in the place of older ones with their names.</summary>
    public static void Download(
        string type, IEnumerable<string> fileNames, string serverCode, long failureCode,
        string directory, Action? successCallback, Action<long, string>? errorCallback) =>
        Get(type, fileNames, serverCode, failureCode, files =>
        {
            foreach (var (name, contents) in files) DurableFile.Replace(PathFor(directory, name), contents.ToJsonText());
            return true;
        }, _ => successCallback?.Invoke(), errorCallback);

    /// <summary>A server's word leads to no other folder, and to no file that the store would never read.</summary>
    private static string PathFor(string directory, string fileName)
    {
        var name = FilePath.AsComponent(fileName.Split('/', '\\')[^1]);
        return name.HasJsonExtension()
            ? DataManagement.PathForDataFile(directory, name, create: true)
            : throw new InvalidDataException($"The server sent \"{fileName}\", which is not the name of a JSON file.");
    }
}
