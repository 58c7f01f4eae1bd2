using System.Text.Json.Nodes;
using Quarl.Data;

namespace Brisel.Shell;

public static partial class BatterySerialization
{
    private static BatteryFolder FolderOfDownloads => IsUserMode ? BatteryFolder.User : BatteryFolder.Standard;

    /// <summary>
    /// Fetches the current user's batteries, or standard ones while there is no such user. They are there after the next
    /// <see cref="DeserializeAll"/>.
    /// </summary>
    /// <param name="batteries">File names.</param>
    /// <param name="serverCode">What entitles the user to them; empty for standard batteries.</param>
    /// <param name="errorCallback">Hears the status and the reason.</param>
    public static void DownloadBatteries(
        IEnumerable<string> batteries, string serverCode, Action? successCallback, Action<long, string>? errorCallback) =>
        Download(batteries, serverCode, FolderOfDownloads, successCallback, errorCallback);

    /// <summary>Fetches batteries that the program's makers endorse. They are there after the next <see cref="DeserializeAll"/>.</summary>
    /// <param name="batteryNames">Their names, without an ending.</param>
    public static void DownloadBlessedBatteries(IEnumerable<string> batteryNames, Action? successCallback, Action<long, string>? errorCallback) =>
        StudyResources.DownloadEndorsed(batteryNames, CurrentBatteries, FolderOfDownloads, successCallback, errorCallback);

    /// <summary>Fetches a study protocol, and hands over its elements.</summary>
    public static void DownloadServerCodeProtocol(
        IEnumerable<string> protocols, string serverCode, Action<JsonArray>? successCallback, Action<long, string>? errorCallback) =>
        StudyResources.Get(
            "Protocols", protocols, serverCode, failureCode: 200,
            files => files.First().Contents["SessionElements"]!.AsArray(), successCallback, errorCallback);

    /// <inheritdoc cref="DocumentStore{T}.Install"/>
    /// <param name="hidden">
    /// Keeps new ones off the list of participants, as parts of other batteries. A device that participants use already does so with all.
    /// </param>
    public static void InstallStandardBatteries(string folder, bool hidden = false)
    {
        var general = Current.Value.General;
        var added = general.Install(folder, "Installed");
        if (added.Count == 0 || !hidden && !IsSetUp()) return;
        foreach (var name in added.Except(SystemSettings.HiddenBatteries).ToArray()) SystemSettings.HiddenBatteries.Add(name);
        SystemSettings.Serialize();

        bool IsSetUp()
        {
            if (Administrator.HasLocked) return true;
            string[] others = [.. general.ReadNames(BatteryFolder.Standard).Concat(general.ReadNames(BatteryFolder.Custom)).Except(added)];
            return others.Length > 0 && others.All(SystemSettings.HiddenBatteries.Contains);
        }
    }

    internal static void Download(
        IEnumerable<string> batteries, string serverCode, BatteryFolder folder, Action? successCallback, Action<long, string>? errorCallback) =>
        StudyResources.Download(
            "Battery", batteries, serverCode, failureCode: 400, CurrentBatteries, folder, successCallback, errorCallback);
}
