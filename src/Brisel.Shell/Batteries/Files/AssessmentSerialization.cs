using Brisel.Stimuli;
using Quarl.Data;
using Quarl.Host;
using Quarl.IO;

namespace Brisel.Shell;

/// <summary>The assessments that batteries share by name: standard ones, and those that were made on this device.</summary>
public static class AssessmentSerialization
{
    private static readonly PerHost<AssessmentStore> Store = new(() => new());

    /// <summary>Reads all assessments anew. What wasn't saved is forgotten.</summary>
    public static void DeserializeAll()
    {
        var store = Store.Value = new();
        store.ReadFolder(BatteryFolder.Standard);
        store.ReadFolder(BatteryFolder.Custom);
    }

    /// <inheritdoc cref="DocumentStore{T}.Install"/>
    public static void InstallStandardAssessments(string folder)
    {
        foreach (var name in Store.Value.Install(folder, "Installed assessment")) Log.Info($"New standard assessment: {name}");
    }

    public static AssessmentInfo? GetSharedAssessment(string name) => Store.Value.Find(name);

    public static bool HasAssessment(string name) => Store.Value.Contains(name);

    public static IReadOnlyList<string> GetSharedAssessmentNames() => Store.Value.Names;

    /// <inheritdoc cref="DocumentStore{T}.Save"/>
    public static SaveDataResult AddSharedAssessment(AssessmentInfo assessment, bool replace) => Store.Value.Save(assessment, replace);

    /// <summary>Whether saving the assessment would change something.</summary>
    public static bool HasUnsavedChanges(AssessmentInfo assessment) => Store.Value.HasUnsavedChanges(assessment);

    /// <summary>Deletes an assessment that was made here. Standard ones stay: batteries everywhere count on them.</summary>
    public static bool DeleteAssessment(string name) => GetSharedAssessment(name) is { Standard: false } && Store.Value.Delete(name);

    /// <summary>Fetches standard assessments. They are there after the next <see cref="DeserializeAll"/>.</summary>
    /// <param name="assessments">File names.</param>
    /// <param name="errorCallback">Hears the status and the reason.</param>
    public static void DownloadAssessments(IEnumerable<string> assessments, Action? successCallback, Action<long, string>? errorCallback) =>
        StudyResources.Download(
            "Assessment", assessments, QuarlScience.ServerCode, failureCode: 200,
            Store.Value, BatteryFolder.Standard, successCallback, errorCallback);
}
