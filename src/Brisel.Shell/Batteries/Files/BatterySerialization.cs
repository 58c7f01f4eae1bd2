using System.Text.Json.Nodes;
using Quarl.Host;
using Quarl.IO;

namespace Brisel.Shell;

/// <summary>
/// The batteries on this device: standard ones, those that were made here, and those of single study users. A user who has
/// batteries of their own sees no others.
/// </summary>
public static partial class BatterySerialization
{
    private static readonly PerHost<Shelves> Current = new(() => new());

    public static bool IsUserMode => Current.Value.User is not null;

    private static BatteryStore CurrentBatteries => Current.Value.User ?? Current.Value.General;

    /// <summary>Reads all batteries anew. What wasn't saved is forgotten.</summary>
    public static void DeserializeAll()
    {
        var general = Current.Value.General = new();
        general.ReadFolder(BatteryFolder.Standard);
        general.ReadFolder(BatteryFolder.Custom);
        SetUser(Current.Value.User?.UserName);

        if (SystemSettings.HiddenBatteries.Where(name => !general.Contains(name)).ToArray() is not { Length: > 0 } lost) return;
        foreach (var name in lost) SystemSettings.HiddenBatteries.Remove(name);
        SystemSettings.Serialize();
    }

    /// <summary>Shows the batteries of one study user instead of the general ones; without a name, the general ones.</summary>
    public static void SetUser(string? userName)
    {
        Current.Value.User = string.IsNullOrEmpty(userName) ? null : new(userName);
        Current.Value.User?.ReadFolder(BatteryFolder.User);
    }

    /// <summary>Shows what a participant is to choose from: their own batteries, if they have any.</summary>
    public static void ShowBatteriesFor(string userName) => SetUser(HasUserBatteries(userName) ? userName : null);

    /// <summary>Whether batteries were downloaded for this user alone.</summary>
    private static bool HasUserBatteries(string userName) =>
        userName != "" && Directory.Exists(UserFolder(userName)) && Directory.EnumerateFiles(UserFolder(userName), "*.json").Any();

    public static BatteryInfo? GetBattery(string name) => CurrentBatteries.Find(name);

    public static IReadOnlyList<string> GetBatteryNames() => CurrentBatteries.Names;

    /// <summary>The names of all batteries but those that are hidden from participants.</summary>
    public static IEnumerable<string> GetVisibleBatteryNames() => GetBatteryNames().Except(SystemSettings.HiddenBatteries);

    /// <inheritdoc cref="DocumentStore{T}.Save"/>
    public static SaveDataResult AddBattery(BatteryInfo battery, bool replace) => StoreOf(battery).Save(battery, replace);

    /// <summary>Whether saving the battery would change something.</summary>
    public static bool HasUnsavedChanges(BatteryInfo battery) => battery.StageCount > 0 && StoreOf(battery).HasUnsavedChanges(battery);

    /// <summary>Deletes a general battery, standard ones included. The next one of its name isn't hidden, even if this one was.</summary>
    public static bool DeleteBattery(string name)
    {
        if (!Current.Value.General.Delete(name)) return false;
        if (SystemSettings.HiddenBatteries.Remove(name)) SystemSettings.Serialize();
        return true;
    }

    /// <summary>Deletes all batteries that were downloaded for a user.</summary>
    public static void DeleteUserBatteries(string userName)
    {
        if (userName == "") return;
        try
        {
            Directory.Delete(UserFolder(userName), recursive: true);
        }
        catch (DirectoryNotFoundException)
        {
            // A user without batteries has no folder for them.
        }
        catch (Exception failure) when (FileReader.IsDiskFailure(failure))
        {
            Log.Error($"The batteries of {userName} could not be deleted.", failure);
        }
    }

    /// <summary>The names of the batteries that a battery runs itself.</summary>
    public static IEnumerable<string> GetSubBatteries(string batteryName)
    {
        foreach (var stage in Demand(batteryName).Stages)
        {
            if (stage is SubBatteryStageInfo sub) yield return sub.BatteryName;
            else if (stage is ConditionalSubBatteryStageInfo conditional) yield return conditional.BatteryName;
        }
    }

    /// <summary>The names of the shared assessments that a battery plays.</summary>
    public static IEnumerable<string> GetSharedAssessments(string batteryName)
    {
        foreach (var stage in Demand(batteryName).Stages)
            if (stage is SharedAssessmentStageInfo shared) yield return shared.AssessmentName;
    }

    /// <summary>The batteries that run another one inside themselves.</summary>
    public static IReadOnlyList<string> FindBatteriesAround(string battery) => FindBatteries(GetSubBatteries, battery);

    /// <summary>The batteries that play a shared assessment.</summary>
    public static IReadOnlyList<string> FindBatteriesWithAssessment(string assessment) => FindBatteries(GetSharedAssessments, assessment);

    /// <summary>Brings the document of an older battery up to date.</summary>
    public static void ApplyBatteryDataUpdates(JsonObject batteryData) => BatteryUpgrades.All.Apply(batteryData);

    private static IReadOnlyList<string> FindBatteries(Func<string, IEnumerable<string>> getParts, string part) =>
        [.. GetBatteryNames().Where(name => GetBattery(name) is not null && getParts(name).Contains(part))];

    private static string UserFolder(string userName) =>
        DataManagement.PathForDataDirectory(new BatteryStore(userName).DirectoryOf(BatteryFolder.User));

    private static BatteryInfo Demand(string name) => GetBattery(name) ?? throw new KeyNotFoundException($"Battery not found: {name}");

    private static BatteryStore StoreOf(BatteryInfo battery) =>
        battery.BatteryFolder == BatteryFolder.User ? Current.Value.User ?? Current.Value.General : Current.Value.General;

    private sealed class Shelves
    {
        public BatteryStore General { get; set; } = new();

        public BatteryStore? User { get; set; }
    }
}
