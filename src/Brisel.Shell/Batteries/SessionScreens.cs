using Quarl.Data;
using Quarl.IO;
using Quarl.Parameters;

namespace Brisel.Shell;

/// <summary>Plays the elements of a study protocol. A participant who quits one of them finds it again the next time.</summary>
public sealed class SessionScreens : ISessionScreens
{
    public void RunBattery(string batteryName)
    {
        if (FindMissing(batteryName, []) is { } missing) throw new InvalidOperationException($"The battery \"{missing}\" isn't on this device.");
        BatteryManager.RunBattery(BatterySerialization.GetBattery(batteryName)!, GoOn);
    }

    public void RunServerBattery(string primerBatteryFilename) =>
        BatteryManager.RunBattery(context => new ServerBatteryStageRunner(context, primerBatteryFilename), GoOn);

    public void RunBreak(string message, float timeLimit, bool autoProgress, bool preventSkip) =>
        BatteryManager.RunBreak(message, timeLimit, autoProgress, preventSkip, GoOn);

    public void EndSession()
    {
        const string end = "That is all for today.";
        var (header, body) = DiskRoom.IsAwaited ? ("Not everything is saved yet", $"{end} {DiskNotice.Explain(DiskNotice.HasRoom())}") : ("Thank you", end);
        ModalDialog.ShowSimpleModal(ModalDialog.Mode.Accept, header, body);
    }

    public void ShowFailure(string reason) => Fault.Show(
        "This part of the study can't begin", $"{reason} It stays the next part of {PlayerData.UserName}.", reason);

    /// <summary>Looks for a battery, and for those that it plays in any case: without one of them, a session would be used up for little.</summary>
    private static string? FindMissing(string name, HashSet<string> seen)
    {
        if (!seen.Add(name)) return null;
        if (BatterySerialization.GetBattery(name) is not { } battery) return name;
        return battery.Stages.OfType<SubBatteryStageInfo>()
            .Where(stage => stage.BatteryName != "" && stage.StagePrecursor is NoStagePrecursor)
            .Select(stage => FindMissing(stage.BatteryName, seen))
            .FirstOrDefault(missing => missing is not null);
    }

    private static void GoOn(BatteryEnd end)
    {
        if (end == BatteryEnd.Left) ProtocolManager.AbortSession();
        else ProtocolManager.FinishElement();
    }
}
