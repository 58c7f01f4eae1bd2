/*
 * Defines settings as records that name a stored value, and collects them in the list from which
 * SettingsStore starts. Code reads a value through a field, which looks it up by the setting's
 * name string, so another string would no longer find what is stored. Changes go by that same name
 * through SettingsStore.SetSetting, which demands administrator access because each setting here
 * is protected. Static initializers run from top to bottom, so the fields must stand above All.
 */
namespace Quarl.Data;

/// <summary>Settings that many tasks read. A task declares those that are its own beside itself.</summary>
public static class StandardSettings
{
    /// <summary>
    /// The two flags below copy this pair while they are built. Placed beneath them it would still
    /// be unset, and their Warning would hold two null texts.
    /// </summary>
    private static readonly (string, string) HarmToEars = (
        "Do you want to allow sounds of more than 90 dB?",
        "Then they can be as loud as the headphones can play. One slip in the settings of a task is enough to harm somebody's ears for good.");

    /// <summary>
    /// The preset counts until a value is stored, so an untouched device limits the level unless
    /// the user's override is on.
    /// </summary>
    private static readonly Setting SafetyLimit =
        Setting.Flag("SafetyLimit", "(Global) Limit Output Level to 90dB", preset: true).Protected
            .Explained("Refuses what can harm the ears: any sound of more than 90 dB as a whole, pauses included, or more than 93 dB for half a second.")
            with { Warning = HarmToEars };

    /// <summary>Devices have it stored under this name.</summary>
    private static readonly Setting OverrideSafetyLimit =
        (Setting.Flag("OVerrideSafetyLimit", "(User) Ignore Global Output Limit").Protected with { Scope = SettingScope.User })
            .Explained("Lifts the limit for whoever is taking part now.")
            with { Warning = HarmToEars };

    /// <summary>
    /// The stored number is the place in this list: 0 for "Throw Error", the preset, and 1 for
    /// "Ignore". Another order would change what stored values mean.
    /// </summary>
    public static readonly Setting ClippingResponse = Setting.Choice("ClippingResponse", "Response to Clipping", "Throw Error", "Ignore").Protected
        .Explained("When a sound is too loud to be played cleanly.");

    public static readonly Setting RequireMaxVolume = Setting.Flag("RequireMaxVolume", "Require Maximum Volume", preset: true).Protected
        .Explained("Asks for the full volume before a battery, and whenever it changes in a task that measures hearing.");

    public static readonly Setting SoftwarePod = Setting.Flag("SoftwarePod", "Sound Box Made of Software").Protected
        .Explained("Takes the place of an external sound box (Pod), from the next start on, where none is connected.");

    public static readonly Setting MeterAddress = Setting.Text("SLMAddress", "Sound Level Meter: Address").Protected
        .Explained("Four numbers, as 192.168.1.20. The meter measures headphones.");

    public static readonly Setting MeterUserName = Setting.Text("SLMUserName", "Sound Level Meter: User Name", "admin").Protected
        .Explained("As the meter's web page knows it.");

    /// <summary>
    /// Secret already protects it, and makes reads and writes go to Secrets instead of the profile.
    /// </summary>
    public static readonly Setting MeterPassword = Setting.Secret("SLMPassword", "Sound Level Meter: Password")
        .Explained("The meter takes it unprotected. It should be used for nothing else.");

    /// <summary>
    /// The minimum is applied when a value is set: -5 is kept as 0.
    /// </summary>
    public static readonly Setting PodLatency =
        (Setting.Number("PodEstimatedLatency", "Estimated Pod Latency", 250).Protected with { Unit = "ms", Minimum = 0 }).Unlisted;

    public static readonly Setting FullScreen = Setting.Flag("EnableFullscreenInBatteries", "Full Screen During Batteries", preset: true).Protected
        .Explained("Hides everything else while somebody takes part.");

    public static readonly Setting Automation = Setting.Flag("EnableAutomation", "Automate (Supported) Batteries").Protected
        .Explained("The program answers in place of a participant, to try batteries out.");

    public static readonly Setting SpatialReleaseLogging = Setting.Flag("SpatialReleaseLogging", "Exhaustive Spatial Release Logging").Protected
        .Explained("Keeps a second log of tasks with sentences: one file for each, in the folder \"Logs\".");

    public static readonly Setting MeterLogging = Setting.Flag("SLMLogging", "Exhaustive SLM Logging").Protected
        .Explained("Keeps a file with all that a sound level meter was asked.");

    /// <summary>Whether sounds are kept below the level that is safe for everybody.</summary>
    public static bool LimitsLevel => SafetyLimit.IsOn && !OverrideSafetyLimit.IsOn;

    /// <summary>
    /// In returns copies that carry the heading, while the fields keep the default one; both read
    /// the same value because the name is the same. SetSetting only logs an error for a name that
    /// was never declared.
    /// </summary>
    public static IReadOnlyList<Setting> All { get; } =
    [
        .. Setting.In(
            "Sound", SafetyLimit, OverrideSafetyLimit, ClippingResponse, RequireMaxVolume, SoftwarePod,
            MeterAddress, MeterUserName, MeterPassword, PodLatency),
        .. Setting.In("Tasks", FullScreen, Automation),
        .. Setting.In("Records", SpatialReleaseLogging, MeterLogging),
    ];
}
