namespace Quarl.Audio;

/// <summary>
/// From levels in dB SPL to factors for samples. The louder channel of a stereo sound gets the level, the other keeps
/// its distance.
/// </summary>
public static partial class Normalization
{
    /// <summary>What of a signal is brought to the level.</summary>
    public enum Scheme
    {
        RMS,

        /// <summary>The peak, taken to be <see cref="Calibration.RmsToPeak"/> times the RMS.</summary>
        Peak,

        /// <summary>An RMS that the caller knows.</summary>
        RMSAssigned,
        MAX,
    }

    /// <summary>The RMS amplitude that gives each ear its level, though it may be more than samples can hold.</summary>
    public static void GetAmplitudeFactors(
        double dbSPLL, double dbSPLR, out double factorL, out double factorR,
        Calibration.Source source = Calibration.Source.Custom, bool safetyLimit = true)
    {
        var (left, right) = GetEarLevels(dbSPLL, dbSPLR, source, safetyLimit);
        (factorL, factorR) = (left.Known, right.Known);
    }

    /// <inheritdoc cref="ScalingFactors.FindExcess(double, bool, EarLevel, EarLevel)"/>
    public static double FindExcess(double level, bool safetyLimit)
    {
        var (left, right) = GetEarLevels(level, level, Calibration.Source.Custom, safetyLimit: false);
        return ScalingFactors.FindExcess(level, safetyLimit, left, right);
    }

    /// <summary>The factors that bring a stream to a level.</summary>
    public static void GetRMSScalingFactors(
        IQuarlStream stream, double desiredLevel, out double scalingFactorL, out double scalingFactorR,
        Calibration.Source source = Calibration.Source.Custom, bool safetyLimit = true)
    {
        var (left, right) = GetEarLevels(desiredLevel, desiredLevel, source, safetyLimit);
        (scalingFactorL, scalingFactorR) = ScalingFactors.For(stream, left, right);
    }

    /// <summary>The factors that bring interleaved stereo samples to a level.</summary>
    public static void GetRMSScalingFactors(
        float[] stereoSamples, double desiredLevel, out float scalingFactorL, out float scalingFactorR,
        Calibration.Source source = Calibration.Source.Custom, bool safetyLimit = true)
    {
        GetRMSScalingFactors(new SimpleAudioClip(stereoSamples, 2), desiredLevel, out var left, out var right, source, safetyLimit);
        (scalingFactorL, scalingFactorR) = ((float)left, (float)right);
    }

    /// <summary>The factors that bring mono samples to a level.</summary>
    public static void GetMonoRMSScalingFactors(
        float[] monoSamples, double desiredLevel, out double scalingFactorL, out double scalingFactorR,
        Calibration.Source source = Calibration.Source.Custom, bool safetyLimit = true) =>
        GetRMSScalingFactors(new SimpleAudioClip(monoSamples, 1), desiredLevel, out scalingFactorL, out scalingFactorR, source, safetyLimit);

    internal static (EarLevel Left, EarLevel Right) GetEarLevels(double left, double right, Calibration.Source source, bool safetyLimit)
    {
        ScalingFactors.RequireSafe(double.MaxNumber(left, right), "dB", safetyLimit);
        var (factorL, factorR) = Calibration.GetLevelFactors(left, right, source);
        return (new("left", left, "dB SPL", factorL), new("right", right, "dB SPL", factorR));
    }
}
