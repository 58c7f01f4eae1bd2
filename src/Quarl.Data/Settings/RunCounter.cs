namespace Quarl.Data;

/// <summary>The numbers by which logs and files tell batteries and their stages apart.</summary>
public static class RunCounter
{
    /// <summary>The keys under which participants' profiles keep them.</summary>
    public const string BatteryNumberKey = "BatteryNumber";
    public const string RunNumberKey = "RunNumber";

    /// <summary>How many batteries the user has begun, or -1; the "session number" of their logs.</summary>
    public static int BatteryNumber
    {
        get => PlayerData.GetInt(BatteryNumberKey, -1);
        set => PlayerData.SetInt(BatteryNumberKey, value);
    }

    /// <summary>How many stages the user had seen in this battery before the running one, or -1.</summary>
    public static int RunNumber
    {
        get => PlayerData.GetInt(RunNumberKey, -1);
        set => PlayerData.SetInt(RunNumberKey, value);
    }

    /// <summary>Another battery begins. Test runs have numbers of their own, whoever is signed in.</summary>
    public static void BeginBattery()
    {
        var owner = PlayerData.LogOwner;
        owner.SetInt(BatteryNumberKey, owner.GetInt(BatteryNumberKey, -1) + 1);
        (BatteryNumber, RunNumber) = (owner.GetInt(BatteryNumberKey, 0), -1);
    }
}
