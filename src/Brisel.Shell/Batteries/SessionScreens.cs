using Quarl.Data;

namespace Brisel.Shell;

/// <summary>Plays the elements of a study protocol. A participant who quits one of them finds it again the next time.</summary>
public sealed class SessionScreens : ISessionScreens
{
    public void RunBattery(string batteryName) => BatteryManager.RunBattery(
        BatterySerialization.GetBattery(batteryName) ?? throw new InvalidOperationException($"The battery \"{batteryName}\" isn't on this device."), GoOn);

    public void RunServerBattery(string primerBatteryFilename) =>
        BatteryManager.RunBattery(context => new ServerBatteryStageRunner(context, primerBatteryFilename), GoOn);

    public void RunBreak(string message, float timeLimit, bool autoProgress, bool preventSkip) =>
        BatteryManager.RunBreak(message, timeLimit, autoProgress, preventSkip, GoOn);

    public void EndSession() => ModalDialog.ShowSimpleModal(ModalDialog.Mode.Accept, "Thank you", "That is all for today.");

    public void ShowFailure(string reason) => Fault.Show(
        "This part of the study can't begin", $"{reason} It stays the next part of {PlayerData.UserName}.", reason);

    private static void GoOn(BatteryEnd end)
    {
        if (end == BatteryEnd.Left) ProtocolManager.AbortSession();
        else ProtocolManager.FinishElement();
    }
}
