using System.Text.Json.Nodes;
using Quarl.Host;
using Quarl.IO;

namespace Quarl.Data;

/// <summary>
/// Keys and passwords of services, in a folder that only the system's current user can open, under a name that the data
/// folder's browser doesn't.
/// </summary>
internal static class Secrets
{
    private static readonly PerHost<JsonObject> Values = new(Read);

    private static string FilePath
    {
        get
        {
            var folder = Path.Combine(DataManagement.RootDirectory, "Keys");
            if (OperatingSystem.IsWindows()) Directory.CreateDirectory(folder);
            else Directory.CreateDirectory(folder, UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute);
            return Path.Combine(folder, "services");
        }
    }

    public static string Get(string key) => Values.Value[key].ToText() ?? "";

    public static void Set(string key, string value)
    {
        Values.Value[key] = value;
        FileWriter.WriteJson(FilePath, () => Values.Value);
    }

    private static JsonObject Read()
    {
        JsonObject values = [];
        FileReader.ReadJsonFile(FilePath, json => values = json, fileNotFoundCallback: () => { }, overrideExceptionHandling: KeepHere);
        return values;
    }

    /// <summary>Bad files are usually set aside where anybody can read them.</summary>
    private static void KeepHere(string path, Exception failure)
    {
        if (!FileReader.IsDiskFailure(failure)) DurableFile.SetAside(path);
    }
}
