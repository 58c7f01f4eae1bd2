namespace Quarl.Data;

/// <summary>Settings that many tasks read. A task declares those that are its own beside itself.</summary>
public static class StandardSettings
{
    internal static readonly Setting SafetyLimit =
        Setting.Flag("SafetyLimit", "(Global) Limit Output Level to 90dB", preset: true).Protected;

    /// <summary>Devices have it stored under this name.</summary>
    internal static readonly Setting OverrideSafetyLimit =
        Setting.Flag("OVerrideSafetyLimit", "(User) Ignore Global Output Limit").Protected with { Scope = SettingScope.User };

    public static IReadOnlyList<Setting> All { get; } =
    [
        .. Setting.In(
            "Sound", SafetyLimit, OverrideSafetyLimit,
            Setting.Choice("ClippingResponse", "Response to Clipping", "Throw Error", "Ignore").Protected,
            Setting.Flag("RequireMaxVolume", "Require Maximum Volume", preset: true).Protected with { Scope = SettingScope.User },
            Setting.Number("PodEstimatedLatency", "Estimated Pod Latency", 250).Protected with { Unit = "ms", Minimum = 0 }),
        .. Setting.In(
            "Tasks",
            Setting.Flag("EnableFullscreenInBatteries", "Full Screen During Batteries", preset: true),
            Setting.Flag("EnableAutomation", "Automate (Supported) Batteries").Protected),
        .. Setting.In(
            "Records",
            Setting.Flag("SpatialReleaseLogging", "Exhaustive Spatial Release Logging").Protected,
            Setting.Flag("SLMLogging", "Exhaustive SLM Logging").Protected),
    ];
}
