using System.Text.Json.Nodes;
using Quarl.Host;
using Quarl.IO;
using Quarl.Parameters;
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
        AWSServer.GetResources(
            ApplicationData.Name, type, fileNames, serverCode, files => Read(files, failureCode, read, successCallback, errorCallback), errorCallback);

    /// <summary>Keeps the files in a folder, in the place of older ones with their names, or of the program's own.</summary>
    public static void Download<T>(
        string type, IEnumerable<string> fileNames, string serverCode, long failureCode,
        DocumentStore<T> store, BatteryFolder folder, Action? successCallback, Action<long, string>? errorCallback) where T : class, IPropertyGroup =>
        Get(type, fileNames, serverCode, failureCode, files => Keep(files, store, folder), _ => successCallback?.Invoke(), errorCallback);

    /// <summary>Keeps batteries that the program's makers endorse in a folder, in the place of older ones with their names.</summary>
    public static void DownloadEndorsed(
        IEnumerable<string> batteries, BatteryStore store, BatteryFolder folder, Action? successCallback, Action<long, string>? errorCallback) =>
        AWSServer.GetStandardBatteries(
            batteries,
            files => Read(files, failureCode: 400, read => Keep(read.Select(Check), store, folder), _ => successCallback?.Invoke(), errorCallback),
            errorCallback);

    private static void Read<TFile, T>(
        IEnumerable<TFile> files, long failureCode, Func<IEnumerable<TFile>, T> read, Action<T>? successCallback, Action<long, string>? errorCallback)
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
    }

    private static bool Keep<T>(IEnumerable<(string Name, JsonObject Contents)> files, DocumentStore<T> store, BatteryFolder folder)
        where T : class, IPropertyGroup
    {
        var replaced = folder == BatteryFolder.Standard ? store.FindReplaced() : [];
        foreach (var (fileName, contents) in files)
        {
            var path = PathFor(store.DirectoryOf(folder), fileName);
            var name = DocumentStore<T>.NameOf(contents);
            if (replaced.Contains(name)) continue;
            // The program names its own files as the store does, without blanks. Beside such a one, this would be a copy of it.
            var own = store.GetDesiredFilePath(new(name, folder, path));
            if (own != path && name != "" && DocumentStore<T>.ReadName(own) == name)
            {
                File.Delete(path);
                path = own;
            }
            DurableFile.Replace(path, contents.ToJsonText());
        }
        return true;
    }

    private static (string Name, JsonObject Contents) Check((string Name, JsonObject? Contents) file) =>
        (file.Name, file.Contents ?? throw new InvalidDataException($"What the server sent as \"{file.Name}\" can't be read."));

    /// <summary>A server's word leads to no other folder, and to no file that the store would never read.</summary>
    private static string PathFor(string directory, string fileName)
    {
        var name = FilePath.AsComponent(fileName.Split('/', '\\')[^1]);
        return name.HasJsonExtension()
            ? DataManagement.PathForDataFile(directory, name, create: true)
            : throw new InvalidDataException($"The server sent \"{fileName}\", which is not the name of a JSON file.");
    }
}
