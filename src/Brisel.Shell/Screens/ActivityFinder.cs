using Quarl.Data;
using Quarl.IO;

namespace Brisel.Shell;

/// <summary>Finds what whoever takes part can begin: their study, what the program offers by itself, and batteries.</summary>
/// <param name="ownActivities">What the program offers besides studies and batteries.</param>
/// <param name="changed">Told when something that was begun has changed what there is.</param>
internal sealed class ActivityFinder(IReadOnlyList<Activity> ownActivities, Action changed)
{
    public IEnumerable<Activity> Find()
    {
        Activity[] offered = [.. ownActivities.Where(activity => activity.IsOffered())];
        if (ProtocolManager.Protocol != "")
        {
            Activity study = new("Your study", DescribeStudy, ContinueStudy) { IsStudy = true, IsOver = IsStudyDone };
            // Both ask the same people who they are, and only the others may know their language.
            yield return offered is [var other, ..] ? study with { Words = other.Words } : study;
        }
        foreach (var activity in offered) yield return activity;
        foreach (var name in BatterySerialization.GetVisibleBatteryNames())
        {
            yield return new(name, () => BatterySerialization.GetBattery(name)?.Description, () => Play(name)) { IsBattery = true };
        }
    }

    private static bool IsStudyDone() => ProtocolManager.GetElements() is { } elements && ProtocolManager.ElementNumber >= elements.Count;

    private static string? DescribeStudy() =>
        ProtocolManager.GetElements() is null ? null
        : !IsStudyDone() ? "The next session is ready."
        : DiskRoom.IsAwaited ? "The study is done."
        : "The study is done. Thank you for taking part!";

    private void ContinueStudy()
    {
        if (!ProtocolManager.StartSession()) changed();
    }

    private void Play(string battery)
    {
        BatteryManager.RunBattery(BatterySerialization.GetBattery(battery)!, end =>
        {
            if (end != BatteryEnd.Left) NoteDone(battery, end);
        });
        if (BatteryManager.IsRunning) BatteryHistory.OfCurrentUser.NoteBegun(battery);
    }

    /// <summary>Nobody is thanked for what isn't saved, and meanwhile somebody else may have signed in.</summary>
    private async void NoteDone(string battery, BatteryEnd end)
    {
        var name = PlayerData.UserName;
        await DiskRoom.WaitUntilSaved();
        if (Users.Find(name) is not { } user) return;
        new BatteryHistory(user).NoteDone(battery, isPartMissing: end == BatteryEnd.PartMissing);
        if (name == PlayerData.UserName) changed();
    }
}
