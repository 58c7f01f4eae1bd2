namespace Quarl.Data;

/// <summary>The numbers by which logs and files tell batteries and their stages apart.</summary>
public static class RunCounter
{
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
}
