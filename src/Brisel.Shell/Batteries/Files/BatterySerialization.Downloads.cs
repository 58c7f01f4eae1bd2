using System.Security.Cryptography;
using System.Text.Json.Nodes;
using Quarl.Host;
using Quarl.IO;

namespace Brisel.Shell;

public static partial class BatterySerialization
{
    /// <summary>
    /// Fetches the current user's batteries, or standard ones while there is no such user. They are there after the next
    /// <see cref="DeserializeAll"/>.
    /// </summary>
    /// <param name="batteries">File names.</param>
    /// <param name="serverCode">What entitles the user to them; empty for standard batteries.</param>
    /// <param name="errorCallback">Hears the status and the reason.</param>
    public static void DownloadBatteries(
        IEnumerable<string> batteries, string serverCode, Action? successCallback, Action<long, string>? errorCallback) =>
        Download(batteries, serverCode, IsUserMode ? BatteryFolder.User : BatteryFolder.Standard, successCallback, errorCallback);

    /// <summary>Fetches a study protocol, and hands over its elements.</summary>
    public static void DownloadServerCodeProtocol(
        IEnumerable<string> protocols, string serverCode, Action<JsonArray>? successCallback, Action<long, string>? errorCallback) =>
        StudyResources.Get(
            "Protocols", protocols, serverCode, failureCode: 200,
            files => files.First().Contents["SessionElements"]!.AsArray(), successCallback, errorCallback);

    /// <summary>
    /// Puts batteries that come with the program among the standard ones: each one once, and again when a newer program brings
    /// it changed. What somebody has deleted or replaced stays so.
    /// </summary>
    /// <param name="folder">A folder of files as the app stores them.</param>
    /// <param name="hidden">Keeps them off the list of participants, as parts of other batteries.</param>
    public static void InstallStandardBatteries(string folder, bool hidden = false)
    {
        var store = Current.Value.General;
        var installed = Engine.Current.Preferences;
        foreach (var path in Directory.GetFiles(folder, "*.json"))
        {
            var content = File.ReadAllBytes(path);
            var fileName = Path.GetFileName(path);
            var (key, mark) = ($"Installed {fileName}", Convert.ToHexString(SHA256.HashData(content)));
            if (installed.Get(key, "") == mark) continue;

            // Beside a standard battery of the same name, somebody's own would lose its name.
            var name = JsonNode.Parse(content)?["Name"].ToText() ?? "";
            if (File.Exists(store.GetDesiredFilePath(new(name, BatteryFolder.Custom, "")))) continue;
            DurableFile.Replace(
                DataManagement.PathForDataFile(store.DirectoryOf(BatteryFolder.Standard), fileName, create: true), file => file.Write(content));
            installed.Set(key, mark);
            if (!hidden || SystemSettings.HiddenBatteries.Contains(name)) continue;
            SystemSettings.HiddenBatteries.Add(name);
            SystemSettings.Serialize();
        }
    }

    internal static void Download(
        IEnumerable<string> batteries, string serverCode, BatteryFolder folder, Action? successCallback, Action<long, string>? errorCallback) =>
        StudyResources.Download(
            "Battery", batteries, serverCode, failureCode: 400, CurrentBatteries.DirectoryOf(folder), successCallback, errorCallback);
}
