using System.Text.Json.Nodes;
using Quarl.Data;
using Quarl.Host;
using Quarl.IO;

namespace Quarl.Audio.Audiometry;

/// <summary>
/// The calibrations of the headphones for hearing levels, in dB HL: all that were ever finished, the selected one, the one
/// that is being measured, and the check of the newest.
/// </summary>
public static partial class AudiometricCalibration
{
    public const int VERSION = 1;

    private const string ErrorThresholdKey = "AudiometricCalibrationErrorThreshold";
    private const string MicrophoneKey = "MicCalibrationInBand";
    private const string DataDirectory = "Calibration";
    private const string ProgressEnding = "_Progress.json";

    private static readonly PerHost<Store> Current = new(() => new());
    private static readonly AsyncLocal<bool> IsUnheard = new();

    /// <summary>Whose word on the headphones counts: the nominal values, the selected calibration, or the one just being measured.</summary>
    public enum Source { Default, Custom, Results, MAX }

    /// <summary>The kinds of sound that are calibrated apart from each other.</summary>
    public enum CalibrationSet { PureTone, Narrowband, Broadband, MAX }

    private static string SettingsPath => DataManagement.PathForDataFile("System", "AudiometricCalibration.json", create: true);

    /// <summary>Reads all calibrations and which of them is selected, once.</summary>
    public static void Initialize()
    {
        var store = Current.Value;
        if (store.Initialized) return;
        store.Initialized = true;

        foreach (var path in DataManagement.GetDataFiles(DataDirectory).Where(path => path.EndsWith(".json", StringComparison.OrdinalIgnoreCase)))
        {
            FileReader.ReadJsonFile(path, json => Load(Path.GetFileName(path), json), instead: "This calibration is missing.");
        }
        // A calibration with gaps has its progress beside its own file, to be gone on with. That is as new, or newer.
        if (store.History.FindIndex(entry => entry.Profile.CalibrationDate == store.Incomplete?.CalibrationDate) is >= 0 and var place)
        {
            store.Incomplete!.Device = store.History[place].Profile.Device;
            store.History[place] = store.History[place] with { Profile = store.Incomplete };
        }
        SortHistory();
        // A check that is older than the newest calibration says nothing about it.
        if (store.History.Count == 0 || store.Validation?.ValidationDate < store.History[0].Profile.CalibrationDate) store.Validation = null;

        SettingsFile.Read(SettingsPath, Apply, WriteSettings, "The newest complete calibration of the headphones holds.");
        store.Selected ??= store.History.Find(entry => entry.Profile.IsComplete())?.Profile;
    }

    /// <summary>How far, in dB, a checked level may lie from the wanted one.</summary>
    public static double GetCalibrationErrorThreshold() => PlayerData.GlobalData.GetDouble(ErrorThresholdKey, 1);

    public static void SetCalibrationErrorThreshold(double threshold)
    {
        PlayerData.GlobalData.SetDouble(ErrorThresholdKey, threshold > 0 ? threshold : 0);
        PlayerData.Save();
    }

    /// <summary>
    /// Whether the microphone was calibrated by an earlier version. That went by all frequencies, also by those that microphones of headsets
    /// don't hear, so levels may be far too high.
    /// </summary>
    public static bool NeedsNewMicCalibration =>
        double.IsFinite(Current.Value.MicCalibrationOffset) && !PlayerData.GlobalData.GetBool(MicrophoneKey, false);

    /// <summary>Corrects the levels of the microphone by what it made of a sound of a known level.</summary>
    /// <param name="measuredPower">Of the frequencies by which rooms are measured.</param>
    public static void SubmitMicCalibrationOffset(double measuredPower, double presentationLevel, double frequency = double.NaN)
    {
        Current.Value.MicCalibrationOffset = presentationLevel - measuredPower;
        PlayerData.GlobalData.SetBool(MicrophoneKey, true);
        PlayerData.GlobalData.Serialize();
        WriteSettings();
    }

    /// <summary>The level, in dB, that the microphone heard; as good as it can be told while it isn't calibrated.</summary>
    public static double GetCorrectedMicLevel(double power, double frequency = double.NaN) =>
        double.IsFinite(Current.Value.MicCalibrationOffset) ? power + Current.Value.MicCalibrationOffset : power;

    /// <summary>Corrects a spectrum, in dB, that the microphone heard.</summary>
    public static void CorrectPSD(double[] psd)
    {
        for (var i = 0; i < psd.Length; i++) psd[i] = GetCorrectedMicLevel(psd[i]);
    }

    /// <summary>The name of its file, unless another calibration has that.</summary>
    private static string NameOf(CalibrationProfile profile) => $"Calibration_{profile.CalibrationDate:yy_MM_dd_HH_mm_ss}.json";

    private static string PathOf(string name) => DataManagement.PathForDataFile(DataDirectory, name, create: true);

    private static void Load(string name, JsonObject json)
    {
        var store = Current.Value;
        var unfinished = name.EndsWith(ProgressEnding, StringComparison.Ordinal);
        try
        {
            if (json.ContainsKey(CalibrationProfile.DateKey))
            {
                var profile = new CalibrationProfile(json);
                profile.Device = MeasuredDevice.Read(unfinished ? NameOf(profile) : name);
                if (!unfinished) store.History.Add(new(name, profile));
                else if (!(profile.CalibrationDate <= store.Incomplete?.CalibrationDate)) store.Incomplete = profile;
            }
            else if (json.ContainsKey(ValidationResults.DateKey) && !unfinished)
            {
                var validation = new ValidationResults(json);
                if (!(validation.ValidationDate <= store.Validation?.ValidationDate)) store.Validation = validation;
            }
        }
        catch (Exception failure)
        {
            Log.Error($"The calibration file {name} can't be used.", failure);
        }
    }

    private static void Apply(JsonObject settings)
    {
        var store = Current.Value;
        store.MicCalibrationOffset = settings.GetMeasured("MicCalibrationOffset");
        if (settings["Current"].ToText() is not { Length: > 0 } name) return;

        var entry = store.History.Find(entry => entry.Name == name);
        if (entry?.Profile.IsComplete() == true) (store.SelectedName, store.Selected) = (entry.Name, entry.Profile);
        else Log.Error($"Unable to load calibration file: {PathOf(name)}");
    }

    private static bool WriteSettings() => FileWriter.WriteJson(SettingsPath, () =>
    {
        var settings = new JsonObject { ["Version"] = VERSION };
        if (Current.Value.SelectedName is { } name) settings["Current"] = name;
        return settings.WithMeasured("MicCalibrationOffset", Current.Value.MicCalibrationOffset);
    }, pretty: true);

    private static void SortHistory() => Current.Value.History.Sort((a, b) => b.Profile.CalibrationDate.CompareTo(a.Profile.CalibrationDate));

    /// <summary>A finished calibration and the name of its file.</summary>
    private sealed record Entry(string Name, CalibrationProfile Profile);

    private sealed class Store
    {
        public bool Initialized { get; set; }

        /// <summary>The newest first.</summary>
        public List<Entry> History { get; } = [];

        public string? SelectedName { get; set; }

        public CalibrationProfile? Selected { get; set; }

        /// <summary>The one that is being measured.</summary>
        public CalibrationProfile? Results { get; set; }

        /// <summary>The newest one that could be gone on with.</summary>
        public CalibrationProfile? Incomplete { get; set; }

        public ValidationResults? Validation { get; set; }

        /// <summary>Whether the log knows that there is no calibration to go by.</summary>
        public bool FallbackTold { get; set; }

        /// <summary>dB.</summary>
        public double MicCalibrationOffset { get; set; } = double.NaN;
    }
}
