/*
 * Gives the calibration tones and stimulus types their display names and the tones their
 * frequencies, with Find as the one checked way from a Tone to its row in the table.
 */
using Quarl.Audio.Audiometry;
using Quarl.Host;

namespace Quarl.Audio;

/// <summary>The sounds to calibrate with.</summary>
public static partial class Calibration
{
    /// <summary>
    /// Rows are found by the number of the Tone, so both lists must keep the same order: _3000Hz is
    /// 5, and Tones[5] is 3000 Hz. A new tone needs a place in both, before MAX.
    /// </summary>
    private static readonly (string Name, double Frequency)[] Tones =
    [
        ("250 Hz", 250), ("500 Hz", 500), ("1000 Hz", 1000), ("1500 Hz", 1500), ("2000 Hz", 2000),
        ("3000 Hz", 3000), ("4000 Hz", 4000), ("6000 Hz", 6000), ("8000 Hz", 8000), ("9000 Hz", 9000),
        ("10.0 kHz", 10000), ("11.2 kHz", 11200), ("12.5 kHz", 12500), ("14.0 kHz", 14000), ("16.0 kHz", 16000),
    ];

    public enum Tone
    {
        _250Hz, _500Hz, _1000Hz, _1500Hz, _2000Hz,
        _3000Hz, _4000Hz, _6000Hz, _8000Hz, _9000Hz,
        _10_000Hz, _11_200Hz, _12_500Hz, _14_000Hz, _16_000Hz,
        MAX,
    }

    /// <summary>
    /// MAX gets an empty name without a log entry, whereas GetFrequency logs it as an error and
    /// falls back to 100 Hz.
    /// </summary>
    public static string GetToneName(Tone tone) => tone == Tone.MAX ? "" : Find(tone)?.Name ?? "";

    /// <summary>Hz.</summary>
    public static double GetFrequency(Tone tone) => Find(tone)?.Frequency ?? 100;

    public static string GetStimulusTypeName(AudiometricCalibration.CalibrationSet calibrationSet)
    {
        switch (calibrationSet)
        {
            case AudiometricCalibration.CalibrationSet.PureTone: return "Pure Tone";
            case AudiometricCalibration.CalibrationSet.Narrowband: return "Narrowband";
            case AudiometricCalibration.CalibrationSet.Broadband: return "Broadband";
            default:
                Log.Error($"Unexpected CalibrationSet: {calibrationSet}");
                return "";
        }
    }

    private static (string Name, double Frequency)? Find(Tone tone)
    {
        if (tone is >= 0 and < Tone.MAX) return Tones[(int)tone];
        Log.Error($"Unexpected Tone: {tone}");
        return null;
    }
}
