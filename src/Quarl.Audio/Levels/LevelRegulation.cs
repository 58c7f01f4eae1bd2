namespace Quarl.Audio.Audiometry;

/// <summary>From hearing levels in dB HL to factors for samples.</summary>
public static class LevelRegulation
{
    /// <summary>The RMS amplitude that gives each ear the level.</summary>
    public static void GetAmplitudeFactors(
        double dbHL, AudiometricCalibration.CalibrationSet calibrationSet, double calibrationFrequency, out double factorL, out double factorR,
        AudiometricCalibration.Source source = AudiometricCalibration.Source.Custom, bool safetyLimit = true)
    {
        ScalingFactors.RequireSafe(dbHL, "dB HL", safetyLimit);
        (factorL, factorR) = ScalingFactors.RequireFinite(
            LevelCalibration.Current.HearingLevelAmplitudes(dbHL, calibrationSet, calibrationFrequency, source));
    }

    /// <summary>The factors that bring a stream to a level.</summary>
    public static void GetRMSScalingFactors(
        IQuarlStream stream, double presentationLevelHL, AudiometricCalibration.CalibrationSet calibrationSet, double calibrationFrequency,
        out double scalingFactorL, out double scalingFactorR,
        AudiometricCalibration.Source source = AudiometricCalibration.Source.Custom, bool safetyLimit = true)
    {
        GetAmplitudeFactors(presentationLevelHL, calibrationSet, calibrationFrequency, out var left, out var right, source, safetyLimit);
        (scalingFactorL, scalingFactorR) = ScalingFactors.For(stream, (left, right));
    }
}
