namespace Quarl.Data;

/// <summary>The numbers by which logs and files tell batteries and their stages apart.</summary>
public static class RunCounter
{
    /// <summary>The keys under which participants' profiles keep them.</summary>
    public const string BatteryNumberKey = "BatteryNumber";
    public const string RunNumberKey = "RunNumber";

    /// <summary>The battery's number among all that the user has begun, from 0, or -1 before the first; the "session number" of its logs.</summary>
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
