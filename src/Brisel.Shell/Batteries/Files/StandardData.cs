using System.Text.Json.Nodes;
using Quarl.IO;
using Quarl.Web;
using Quarl.Web.Utility;

namespace Brisel.Shell;

/// <summary>A published set of standard batteries and assessments, which belong together.</summary>
/// <param name="Version">Grows with every change of the set.</param>
public sealed record StandardData(int Version, IReadOnlyList<string> Batteries, IReadOnlyList<string> Assessments)
{
    public bool IsNew => Version > SystemSettings.StandardDataVersion;

    /// <summary>Looks up what is published now.</summary>
    /// <param name="errorCallback">Hears the status and the reason.</param>
    public static void Find(Action<StandardData> callback, Action<long, string>? errorCallback) =>
        Rest.GetRequest(AWSServer.PublishedFileAddress("Brisel/Standards/manifest.json"), headers: null, answer =>
        {
            if (answer.StatusCode != 200)
            {
                errorCallback?.Invoke(answer.StatusCode, answer.Error);
            }
            else if (FileReader.SafeReadJsonString(answer.DownloadAsString) is JsonObject manifest)
            {
                callback(new(manifest["Version"].ToInteger(), Names(manifest, "Batteries"), Names(manifest, "Assessments")));
            }
            else
            {
                errorCallback?.Invoke(answer.StatusCode, "The list of standard batteries can't be read.");
            }
        }, timeoutInSeconds: 30);

    /// <summary>Fetches the whole set and takes it into use. A set that comes only in part is fetched again the next time.</summary>
    /// <param name="errorCallback">Hears the status and the reason.</param>
    public void Download(Action? successCallback, Action<long, string>? errorCallback)
    {
        DownloadBatteries();

        void DownloadBatteries()
        {
            if (Batteries.Count == 0) DownloadAssessments();
            else BatterySerialization.Download(FileNames(Batteries), "", BatteryFolder.Standard, DownloadAssessments, errorCallback);
        }

        void DownloadAssessments()
        {
            if (Assessments.Count == 0) TakeIntoUse();
            else AssessmentSerialization.DownloadAssessments(FileNames(Assessments), TakeIntoUse, errorCallback);
        }

        void TakeIntoUse()
        {
            SystemSettings.StandardDataVersion = Version;
            SystemSettings.Serialize();
            AssessmentSerialization.DeserializeAll();
            BatterySerialization.DeserializeAll();
            successCallback?.Invoke();
        }
    }

    private static string[] Names(JsonObject manifest, string key) =>
        [.. (manifest[key] as JsonArray ?? []).Select(name => name.ToText()).OfType<string>()];

    private static IEnumerable<string> FileNames(IEnumerable<string> names) => names.Select(name => name.AddJsonExtension());
}
