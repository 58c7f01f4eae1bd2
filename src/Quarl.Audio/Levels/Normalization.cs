namespace Quarl.Audio;

/// <summary>From levels in dB SPL to factors for samples.</summary>
public static class Normalization
{
    /// <summary>The RMS amplitude that gives each ear its level.</summary>
    public static void GetAmplitudeFactors(
        double dbSPLL, double dbSPLR, out double factorL, out double factorR,
        Calibration.Source source = Calibration.Source.Custom, bool safetyLimit = true)
    {
        ScalingFactors.RequireSafe(double.MaxNumber(dbSPLL, dbSPLR), "dB", safetyLimit);
        (factorL, factorR) = ScalingFactors.RequireFinite(LevelCalibration.Current.SoundPressureAmplitudes(dbSPLL, dbSPLR, source));
    }

    /// <summary>The factors that bring a stream to a level.</summary>
    public static void GetRMSScalingFactors(
        IQuarlStream stream, double desiredLevel, out double scalingFactorL, out double scalingFactorR,
        Calibration.Source source = Calibration.Source.Custom, bool safetyLimit = true)
    {
        GetAmplitudeFactors(desiredLevel, desiredLevel, out var left, out var right, source, safetyLimit);
        (scalingFactorL, scalingFactorR) = ScalingFactors.For(stream, (left, right));
    }

    /// <summary>The factors that bring mono samples to a level.</summary>
    public static void GetMonoRMSScalingFactors(
        float[] monoSamples, double desiredLevel, out double scalingFactorL, out double scalingFactorR,
        Calibration.Source source = Calibration.Source.Custom, bool safetyLimit = true)
    {
        GetAmplitudeFactors(desiredLevel, desiredLevel, out var left, out var right, source, safetyLimit);
        var rms = monoSamples.Length == 0 ? 0 : Math.Sqrt(monoSamples.Sum(sample => (double)sample * sample) / monoSamples.Length);
        (scalingFactorL, scalingFactorR) = ScalingFactors.For(rms, (left, right));
    }
}
