namespace Quarl.Data;

/// <summary>Values that tasks and logs ask for by name.</summary>
public static class SettingsMenu
{
    public static bool HasAdminAccess => Administrator.HasAccess;

    /// <summary>How many batteries the user has begun, or -1; the "session number" of their logs.</summary>
    public static int BatteryNumber
    {
        get => PlayerData.GetInt(nameof(BatteryNumber), -1);
        set => PlayerData.SetInt(nameof(BatteryNumber), value);
    }

    /// <summary>The place of the running stage in its battery, or -1.</summary>
    public static int RunNumber
    {
        get => PlayerData.GetInt(nameof(RunNumber), -1);
        set => PlayerData.SetInt(nameof(RunNumber), value);
    }

    /// <summary>Whether sounds are kept below the level that is safe for everybody.</summary>
    public static bool SafetyLimit => StandardSettings.SafetyLimit.IsOn && !StandardSettings.OverrideSafetyLimit.IsOn;
}
