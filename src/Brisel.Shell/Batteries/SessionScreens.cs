using Quarl.Data;
using Quarl.IO;

namespace Brisel.Shell;

/// <summary>Plays the elements of a study protocol. A participant who quits one of them finds it again the next time.</summary>
public sealed class SessionScreens : ISessionScreens
{
    public void RunBattery(string batteryName) => BatteryManager.RunBattery(
        BatterySerialization.GetBattery(batteryName) ?? throw new InvalidOperationException($"There is no battery \"{batteryName}\"."), GoOn);

    public void RunServerBattery(string primerBatteryFilename) =>
        BatteryManager.RunBattery(context => new ServerBatteryStageRunner(context, primerBatteryFilename), GoOn);

    public void RunBreak(string message, float timeLimit, bool autoProgress, bool preventSkip) =>
        BatteryManager.RunBreak(message, timeLimit, autoProgress, preventSkip, GoOn);

    public void EndSession()
    {
        const string end = "That is all for today.";
        var (header, body) = DiskRoom.IsAwaited ? ("Not everything is saved yet", $"{end} {DiskNotice.Explain()}") : ("Thank you", end);
        ModalDialog.ShowSimpleModal(ModalDialog.Mode.Accept, header, body);
    }

    private static void GoOn(BatteryEnd end)
    {
        if (end == BatteryEnd.Left) ProtocolManager.AbortSession();
        else ProtocolManager.FinishElement();
    }
}
