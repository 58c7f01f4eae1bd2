using System.Text.Json.Nodes;
using Quarl.Audio.Audiometry;
using Quarl.Data;
using Quarl.Host;
using Quarl.IO;

namespace Quarl.Audio;

/// <summary>
/// The calibration of the headphones for levels in dB SPL. It knows one number for each ear: the level of a signal whose
/// RMS is <see cref="TargetRms"/>.
/// </summary>
public static partial class Calibration
{
    public const int VERSION = 2;
    public const double TargetRms = 0.03125;

    /// <summary>What the peak of a sound is taken to be, as a multiple of its RMS.</summary>
    public const double RmsToPeak = 2.8;
    public const double TargetPeak = TargetRms * RmsToPeak;

    /// <summary>Levels above this need the caller's explicit consent, in dB SPL as in dB HL.</summary>
    public const double SafetyLimit = 90;

    /// <summary>No headphones are quieter or louder than this at <see cref="TargetRms"/>: such a level is a slip of the pen.</summary>
    public const double LowestLevel = 40, HighestLevel = 140;

    /// <summary>
    /// How many dB may lie between two measurements before the operator is asked. Two digits that were swapped make 9 or more.
    /// </summary>
    public const double MostDifference = 8;

    private const string SoundKey = "CalibrationSound";

    private static readonly PerHost<Levels> Current = new(() => new());

    /// <summary>Whose word on the headphones counts: the nominal values, the saved calibration, or the one just measured.</summary>
    public enum Source { Default, Custom, Results, MAX }

    /// <summary>Whether the saved calibration was no use, so that the operator should be asked for a new one.</summary>
    public static bool RecalibrationNeeded
    {
        get => Current.Value.RecalibrationNeeded;
        set => Current.Value.RecalibrationNeeded = value;
    }

    /// <summary>Reads the saved calibration, once.</summary>
    public static void Initialize()
    {
        if (Current.Value.Initialized) return;
        Current.Value.Initialized = true;
        Current.Value.Device = MeasuredDevice.Read();
        if (!SettingsFile.Read(SettingsPath, DeserializeCalibration, Serialize, "The headphones have to be calibrated anew.")) RecalibrationNeeded = true;
    }

    /// <summary>Headphones as they usually are with this kind of device.</summary>
    public static CalibrationValue PlatformDefaultCalibration() => OperatingSystem.IsWindows() ? new(76, 76) : new(91, 91);

    /// <summary>Whether somebody has measured these headphones. If not, sounds are made for usual ones, or for those at another sound device.</summary>
    public static bool IsCalibrated => Current.Value.Custom is not null && OtherDevice is null;

    /// <summary>What the saved calibration was measured with, if another sound device is heard now.</summary>
    public static string? OtherDevice => Current.Value.Custom is null ? null : MeasuredDevice.UnlessPresent(Current.Value.Device);

    /// <summary>Whether the levels that a new measurement begins with were measured with these headphones, be they saved or not.</summary>
    public static bool AreNewestMeasuredHere =>
        Current.Value.Results is null ? IsCalibrated : MeasuredDevice.UnlessPresent(Current.Value.ResultsDevice) is null;

    /// <summary>The levels that sounds are made with.</summary>
    public static CalibrationValue InForce => LevelsOf(Source.Custom, nameof(Source));

    /// <summary>The newest source that there is.</summary>
    public static Source GetSourceForVerificationPanel() =>
        Current.Value.Results is not null ? Source.Results : Current.Value.Custom is not null ? Source.Custom : Source.Default;

    /// <summary>The levels to begin a new measurement with.</summary>
    public static CalibrationValue InitiateCalibration() => LevelsOf(Source.Results, nameof(Source));

    public static bool IsPlausible(double level) => level is >= LowestLevel and <= HighestLevel;

    /// <summary>What the saved calibration was measured with, and what the one that waits to be saved; empty where nobody knows.</summary>
    public static (string Saved, string Waiting) MeasuredSounds =>
        (Current.Value.Custom is null ? "" : PlayerData.GlobalData.GetString(SoundKey, ""), Current.Value.ResultsSound);

    /// <summary>Takes measured levels. They count for <see cref="Source.Results"/> at once, and for all sounds once they are saved.</summary>
    /// <param name="sound">What they were measured with.</param>
    /// <param name="device">The sound device whose levels they are; the present one unless it is named.</param>
    public static void FinishCalibration(double levelLeft, double levelRight, string sound = "", string? device = null)
    {
        Current.Value.Results = IsPlausible(levelLeft) && IsPlausible(levelRight)
            ? new(levelLeft, levelRight)
            : throw new ArgumentOutOfRangeException(
                nameof(levelLeft), $"Headphones can't have levels of {levelLeft} dB SPL (left) and {levelRight} dB SPL (right).");
        (Current.Value.ResultsSound, Current.Value.ResultsDevice) = (sound, device ?? MeasuredDevice.Present);
    }

    /// <summary>Makes the measured levels those of all sounds.</summary>
    /// <returns>Whether they are on the disk; if not, they count until the app ends.</returns>
    public static bool PushCalibrationResults()
    {
        var levels = Current.Value;
        if (levels.Results is null)
        {
            Log.Error("Null results calibration");
            return false;
        }

        (levels.Device, levels.Custom, levels.Results, levels.RecalibrationNeeded) = (levels.ResultsDevice, levels.Results, null, false);
        PlayerData.GlobalData.SetString(SoundKey, levels.ResultsSound);
        MeasuredDevice.Write(levels.Device);
        return Serialize();
    }

    public static void DropCalibrationResults(Source source)
    {
        switch (source)
        {
            case Source.Results:
                Current.Value.Results = null;
                break;
            case Source.Custom:
                Current.Value.Custom = null;
                Serialize();
                break;
            default:
                Log.Error($"Unexpected Source: {source}");
                break;
        }
    }

    /// <summary>The RMS amplitude that gives each ear its level.</summary>
    public static (double FactorL, double FactorR) GetLevelFactors(double levelL, double levelR, Source source = Source.Custom)
    {
        var (left, right) = LevelsOf(source, nameof(Source));
        return (TargetRms * Decibels.ToFactor(levelL - left), TargetRms * Decibels.ToFactor(levelR - right));
    }

    /// <summary>What the RMS amplitudes of a sound give the ear that hears it louder, in dB SPL.</summary>
    internal static double GetLouderLevel(double rmsL, double rmsR)
    {
        var (left, right) = InForce;
        return Math.Max(left + Decibels.FromFactor(rmsL / TargetRms), right + Decibels.FromFactor(rmsR / TargetRms));
    }

    /// <summary>
    /// What the weaker ear can get, in dB SPL: the level that leaves a usual sound room for its peaks, and that of the
    /// loudest pure tone.
    /// </summary>
    public static (double RecommendedLimit, double PureToneCeiling) GetLimitRecommendations(Source source)
    {
        var (left, right) = LevelsOf(source, "CalibrationSource");
        var weaker = Math.Min(left, right);
        return (weaker + Decibels.FromFactor(0.1 / TargetRms), weaker + Decibels.FromFactor(Math.Sqrt(0.5) / TargetRms));
    }

    /// <returns>Whether the file was written.</returns>
    public static bool Serialize() => FileWriter.WriteJson(SettingsPath, SerializeCalibration, pretty: true);

    public static JsonObject SerializeCalibration()
    {
        var json = new JsonObject { ["Version"] = VERSION };
        if (Current.Value.Custom is var (left, right)) json["Custom"] = new JsonObject { ["LeftLevel"] = left, ["RightLevel"] = right };
        return json;
    }

    public static void DeserializeCalibration(JsonObject parsedValue)
    {
        var levels = Current.Value;
        levels.Custom = null;
        if (!parsedValue.ContainsKey("Version"))
        {
            // The first version of the file holds levels that were measured with other sounds.
            levels.RecalibrationNeeded = true;
            Serialize();
        }
        else if (parsedValue["Custom"] is JsonObject custom
            && new CalibrationValue(custom.GetMeasured("LeftLevel"), custom.GetMeasured("RightLevel")) is var saved
            && IsPlausible(saved.LevelLeft) && IsPlausible(saved.LevelRight))
        {
            levels.Custom = saved;
        }
        else if (parsedValue.ContainsKey("Custom"))
        {
            levels.RecalibrationNeeded = true;
        }
    }

    private static string SettingsPath => DataManagement.PathForDataFile("System", "Calibration.json", create: true);

    private static CalibrationValue LevelsOf(Source source, string name)
    {
        var levels = Current.Value;
        switch (source)
        {
            case Source.Default: return PlatformDefaultCalibration();
            case Source.Custom: return levels.Custom ?? PlatformDefaultCalibration();
            case Source.Results: return levels.Results ?? levels.Custom ?? PlatformDefaultCalibration();
            default:
                Log.Error($"Unexpected {name}: {source}");
                return PlatformDefaultCalibration();
        }
    }

    /// <summary>The dB SPL of a signal with the target RMS at each ear. Threads that build sounds find both or none: it is no struct.</summary>
    public sealed record CalibrationValue(double LevelLeft, double LevelRight);

    private sealed class Levels
    {
        public CalibrationValue? Custom { get; set; }

        /// <summary>What the saved levels were measured with.</summary>
        public string Device { get; set; } = "";

        public CalibrationValue? Results { get; set; }

        public string ResultsSound { get; set; } = "";

        public string ResultsDevice { get; set; } = "";

        public bool RecalibrationNeeded { get; set; }

        public bool Initialized { get; set; }
    }
}
