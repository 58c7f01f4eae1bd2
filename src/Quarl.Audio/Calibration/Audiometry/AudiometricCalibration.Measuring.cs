using Quarl.Host;
using Quarl.IO;

namespace Quarl.Audio.Audiometry;

/// <summary>Calibrations and checks in the making: after each value, all of them are on the disk.</summary>
public static partial class AudiometricCalibration
{
    public static string CalibrationProgressFilePath => PathOf("Calibration" + ProgressEnding);

    public static string ValidationProgressFilePath => PathOf("Validation" + ProgressEnding);

    /// <summary>Begins a new calibration, whose progress takes the place of the last one's on the disk.</summary>
    public static void InitiateCalibration(TransducerProfile transducerProfile)
    {
        var store = Current.Value;
        // One with gaps may hold, and somebody may have gone on with it.
        if (store.History.Find(entry => entry.Profile == store.Incomplete) is { } entry)
        {
            FileWriter.WriteJson(PathOf(entry.Name), entry.Profile.Serialize, pretty: true);
        }
        InitiateCalibration(new CalibrationProfile(transducerProfile));
    }

    /// <summary>Goes on with a calibration.</summary>
    public static void InitiateCalibration(CalibrationProfile existingProfile) =>
        Current.Value.Results = Current.Value.Incomplete = existingProfile;

    public static CalibrationProfile? GetIncompleteCalibration() => Current.Value.Incomplete;

    public static void PushCalibrationValue(double levelHL, CalibrationSet set, double frequency, AudioChannel channel, double rms)
    {
        Measured.LevelsOf(set, frequency)?.SetCalibrationValue(levelHL, channel, rms);
        UpdateCalibrationProgressFile();
    }

    public static void PushOscillatorCalibrationValue(double levelHL, double frequency, AudioChannel channel, double attenuation)
    {
        Measured.Oscillator!.SetOscillatorCalibrationPoint(Math.Truncate(frequency), levelHL, channel, attenuation);
        UpdateCalibrationProgressFile();
    }

    /// <summary>
    /// Keeps the measured calibration and selects it. One that lacks a kind of sound is kept, but not selected, and can
    /// be gone on with, also after the next start.
    /// </summary>
    /// <param name="select">Whether it has no gaps, and comes into force.</param>
    /// <returns>What is missing.</returns>
    /// <exception cref="IOException">It could not be written. It is still the one that is being measured, and can be finished later.</exception>
    public static IReadOnlyList<string> FinalizeCalibrationResults(bool select = true)
    {
        var store = Current.Value;
        if (store.Results is not { } profile)
        {
            Log.Error("Null calibration results");
            return [];
        }

        string[] missing = [.. profile.Missing];
        var entry = store.History.Find(entry => entry.Profile == profile);
        var path = entry is null
            ? FilePath.NextAvailableFilePath(PathOf(NameOf(profile)))
            : PathOf(entry.Name);
        if (!FileWriter.WriteJson(path, profile.Serialize, pretty: true)) throw new IOException("The calibration could not be written to the disk.");
        var isWhole = select && missing.Length == 0;
        if (isWhole) DeleteCalibrationProgressFile();
        if (entry is null)
        {
            entry = new(Path.GetFileName(path), profile);
            store.History.Add(entry);
            SortHistory();
        }
        MeasuredDevice.Write(profile.Device, entry.Name);

        (store.Results, store.Incomplete, store.Validation) = (null, isWhole ? null : profile, null);
        if (isWhole) Select(entry);
        else if (missing.Length > 0) Log.Warning($"The calibration {entry.Name} is not selected: it has no {string.Join(", no ", missing)}.");
        return missing;
    }

    /// <summary>Forgets the calibration that is being measured, whose progress stays on the disk, or the selected one until the next start.</summary>
    public static void DropCalibrationResults(Source source)
    {
        switch (source)
        {
            case Source.Results:
                Current.Value.Results = null;
                break;
            case Source.Custom:
                Current.Value.Selected = null;
                WriteSettings();
                break;
            default:
                Log.Error($"Unexpected Source: {source}");
                break;
        }
    }

    public static void UpdateCalibrationProgressFile()
    {
        // Known with the first level, it outlasts whatever ends the work.
        if (Measured.Device == "") MeasuredDevice.Write(Measured.Device = MeasuredDevice.Present, NameOf(Measured));
        FileWriter.WriteJson(CalibrationProgressFilePath, Measured.Serialize, pretty: true);
    }

    public static void DeleteCalibrationProgressFile() => File.Delete(CalibrationProgressFilePath);

    public static void InitiateValidation(TransducerProfile transducerProfile) => Current.Value.Validation = new(transducerProfile);

    public static ValidationResults? GetValidationResults() => Current.Value.Validation;

    public static void PushValidationValue(
        double levelHL, CalibrationSet set, double frequency, AudioChannel channel, double expectedRMS, double measuredLevelHL)
    {
        Checked.LevelsOf(set, frequency)?.SetValidationValue(levelHL, channel, expectedRMS, measuredLevelHL);
        UpdateValidationProgressFile();
    }

    public static void PushOscillatorValidationValue(
        double levelHL, double frequency, AudioChannel channel, double expectedAttenuation, double measuredLevelHL)
    {
        Checked.Oscillator!.SetValidationPoint(frequency, levelHL, channel, expectedAttenuation, measuredLevelHL);
        UpdateValidationProgressFile();
    }

    /// <summary>Keeps the check.</summary>
    public static ValidationResults? FinalizeValidationResults()
    {
        if (Current.Value.Validation is not { } validation)
        {
            Log.Error("Null validation results");
            return null;
        }

        var path = PathOf($"Validation_{validation.ValidationDate:yy_MM_dd_HH_mm_ss}.json");
        if (FileWriter.WriteJson(path, validation.Serialize, pretty: true)) DeleteValidationProgressFile();
        return validation;
    }

    public static void DropValidationResults() => Current.Value.Validation = null;

    public static void UpdateValidationProgressFile() => FileWriter.WriteJson(ValidationProgressFilePath, Checked.Serialize, pretty: true);

    public static void DeleteValidationProgressFile() => File.Delete(ValidationProgressFilePath);

    private static CalibrationProfile Measured =>
        Current.Value.Results ?? throw new InvalidOperationException("Calibration not initialized");

    private static ValidationResults Checked =>
        Current.Value.Validation ?? throw new InvalidOperationException("Validation not initialized");
}
