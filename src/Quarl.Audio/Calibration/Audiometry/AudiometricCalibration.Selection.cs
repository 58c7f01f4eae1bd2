/*
 * Tells which calibration is in force and puts another one there. Callers name a calibration by
 * its index in the history, newest first, so an index can shift once another is added. Looking one
 * up with an index outside the history gives the selected profile, or null if none is selected.
 * Both overloads for selecting end in Select, which changes the store and writes the settings.
 */
namespace Quarl.Audio.Audiometry;

public static partial class AudiometricCalibration
{
    public static bool IsCalibrationReady() => HasCalibrationProfile();

    public static bool HasCalibrationProfile() => GetCustomCalibration() is not null;

    public static CalibrationProfile? GetCustomCalibration() => Current.Value.Selected;

    /// <summary>What the selected calibration was measured with, if another sound device is heard now.</summary>
    public static string? OtherDevice => MeasuredDevice.UnlessPresent(GetCustomCalibration()?.Device ?? "");

    public static int NumHistoricCalibrationProfiles() => Current.Value.History.Count;

    /// <summary>A finished calibration, counted from the newest; the selected one for an index that there isn't, as -1.</summary>
    public static CalibrationProfile? GetHistoricCalibrationProfile(int index) =>
        IsInHistory(index) ? Current.Value.History[index].Profile : Current.Value.Selected;

    public static DateTimeOffset? GetHistoricCalibrationDate(int index) => GetHistoricCalibrationProfile(index)?.CalibrationDate;

    public static bool IsHistoricCalibrationComplete(int index) => GetHistoricCalibrationProfile(index)?.IsComplete() == true;

    /// <summary>
    /// False for -1, although looking up -1 gives the selected profile itself.
    /// </summary>
    public static bool IsSelectedHistoricCalibrationProfile(int index) =>
        IsInHistory(index) && Current.Value.History[index].Profile == Current.Value.Selected;

    public static void SetCustomCalibration(int index)
    {
        // The overload for a profile relies on this: FindIndex gives -1 for one that isn't in the
        // history, and nothing changes.
        if (!IsInHistory(index)) return;
        var entry = Current.Value.History[index];
        // The history also keeps calibrations with gaps, so being in it isn't enough.
        if (!entry.Profile.IsComplete()) throw new ArgumentException("Cannot set a custom calibration file that is not complete.");
        Select(entry);
    }

    /// <summary>Brings a finished calibration into force.</summary>
    public static void SetCustomCalibration(CalibrationProfile profile) =>
        SetCustomCalibration(Current.Value.History.FindIndex(entry => entry.Profile == profile));

    /// <summary>
    /// Name and profile change together, before the write: the settings hold only the name, by
    /// which Apply finds the profile at the next start.
    /// </summary>
    private static void Select(Entry entry)
    {
        (Current.Value.SelectedName, Current.Value.Selected) = (entry.Name, entry.Profile);
        WriteSettings();
    }

    private static bool IsInHistory(int index) => index >= 0 && index < Current.Value.History.Count;
}
