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
    private const UnixFileMode OwnerOnly = UnixFileMode.UserRead | UnixFileMode.UserWrite;

    private static readonly PerHost<JsonObject> Values = new(Read);

    private static string FilePath
    {
        get
        {
            var folder = Directory.CreateDirectory(Path.Combine(DataManagement.RootDirectory, "Keys"));
            // On Windows the folders of a user are closed to others. Elsewhere a copied one may have become open on the way.
            if (!OperatingSystem.IsWindows()) folder.UnixFileMode = OwnerOnly | UnixFileMode.UserExecute;
            return Path.Combine(folder.FullName, "services");
        }
    }

    public static void Initialize() => _ = Values.Value;

    public static string Get(string key) => Values.Value[key].ToText() ?? "";

    /// <summary>Keeps a value, or forgets it when it is empty.</summary>
    public static void Set(string key, string value)
    {
        if (value.Length > 0) Values.Value[key] = value;
        else Values.Value.Remove(key);
        FileWriter.WriteJson(FilePath, () => Values.Value);
        if (!OperatingSystem.IsWindows() && File.Exists(FilePath)) File.SetUnixFileMode(FilePath, OwnerOnly);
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
        if (!FileReader.IsDiskFailure(failure)) DurableFile.SetAside(path, "Keys and passwords of services have to be entered again.");
    }
}
