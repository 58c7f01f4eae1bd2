namespace Quarl.Data;

/// <summary>The study that this device takes part in, as it stands in every log.</summary>
public static class QuarlScience
{
    public static string Organization => ServerSettings.Organization.ReadText();

    public static string Study => ServerSettings.Study.ReadText();

    /// <summary>Whether logs are meant for the study's server. Without it they are filed on the device for good.</summary>
    public static bool PushLogs => ServerSettings.PushLogs.IsOn;

    /// <summary>Shared assessments are open to every study: they need no code.</summary>
    public static string ServerCode => "";
}
