using Quarl.Audio.Audiometry;

namespace Quarl.Audio;

/// <summary>What the headphones make of a signal: the RMS amplitude that sounds at a wanted level, for each ear.</summary>
public interface ILevelCalibration
{
    /// <summary>For levels in dB SPL.</summary>
    (double Left, double Right) SoundPressureAmplitudes(double levelLeft, double levelRight, Calibration.Source source);

    /// <summary>For a level in dB HL on both ears.</summary>
    (double Left, double Right) HearingLevelAmplitudes(
        double level, AudiometricCalibration.CalibrationSet calibrationSet, double frequency, AudiometricCalibration.Source source);
}

/// <summary>The calibration in use. The program puts the measured one here when it starts.</summary>
public static class LevelCalibration
{
    public static ILevelCalibration Current { get; set; } = new NominalCalibration();
}

/// <summary>Typical headphones: an RMS of 1/32 gives a known level on both ears, at all frequencies.</summary>
public sealed class NominalCalibration : ILevelCalibration
{
    private const double ReferenceRms = 0.03125;
    private const double ReferenceHearingLevel = 110;
    private static readonly double ReferenceSoundPressure = OperatingSystem.IsWindows() ? 76 : 91;

    public (double Left, double Right) SoundPressureAmplitudes(double levelLeft, double levelRight, Calibration.Source source) =>
        (Amplitude(levelLeft - ReferenceSoundPressure), Amplitude(levelRight - ReferenceSoundPressure));

    public (double Left, double Right) HearingLevelAmplitudes(
        double level, AudiometricCalibration.CalibrationSet calibrationSet, double frequency, AudiometricCalibration.Source source)
    {
        var amplitude = Amplitude(level - ReferenceHearingLevel);
        return (amplitude, amplitude);
    }

    private static double Amplitude(double decibels) => ReferenceRms * Math.Pow(10, decibels / 20);
}
