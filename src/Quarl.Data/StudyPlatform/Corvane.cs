namespace Quarl.Data;

/// <summary>What the study platform remembers of a participant between sessions.</summary>
public static class Corvane
{
    /// <summary>Adds to the participant's data, in memory.</summary>
    public static void AddExtraDemographicsData(IEnumerable<KeyValuePair<string, object?>> extraData) =>
        PlatformAccount.Current?.Demographics.Add(extraData);

    /// <summary>Starts to send the participant's data.</summary>
    public static void SendDemographicsData() => _ = PlatformAccount.Current?.Demographics.SendAsync();
}
