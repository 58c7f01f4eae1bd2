using static Quarl.Audio.Audiometry.AudiometricCalibration;

namespace Quarl.Audio.Audiometry;

/// <summary>From hearing levels, in dB HL, to factors for samples.</summary>
public static class LevelRegulation
{
    /// <summary>The RMS amplitude that gives each ear the level, though it may be more than samples can hold.</summary>
    public static void GetAmplitudeFactors(
        double dbHL, CalibrationSet calibrationSet, double calibrationFrequency, out double factorL, out double factorR,
        Source source = Source.Custom, bool safetyLimit = true)
    {
        var (left, right) = GetEarLevels(dbHL, calibrationSet, calibrationFrequency, source, safetyLimit);
        (factorL, factorR) = (left.Known, right.Known);
    }

    /// <inheritdoc cref="ScalingFactors.FindExcess(double, bool, EarLevel, EarLevel)"/>
    /// <param name="calibrationFrequency">0 where only the run will tell. Then the headphones may reach any level.</param>
    public static double FindExcess(double level, CalibrationSet calibrationSet, double calibrationFrequency, bool safetyLimit)
    {
        if (calibrationFrequency == 0) return ScalingFactors.FindExcess(level, safetyLimit);
        // Whoever only asks, as an editor does, needs no word in the log about a missing calibration.
        var source = HasCalibrationProfile() ? Source.Custom : Source.Default;
        var (left, right) = GetEarLevels(level, calibrationSet, calibrationFrequency, source, safetyLimit: false);
        var excess = ScalingFactors.FindExcess(level, safetyLimit, left, right);
        return safetyLimit && source == Source.Default
            ? Math.Max(excess, Calibration.GetLouderLevel(left.RMS, right.RMS) - Calibration.SafetyLimit)
            : excess;
    }

    /// <summary>The factors that bring a stream to a level.</summary>
    public static void GetRMSScalingFactors(
        IQuarlStream stream, double presentationLevelHL, CalibrationSet calibrationSet, double calibrationFrequency,
        out double scalingFactorL, out double scalingFactorR, Source source = Source.Custom, bool safetyLimit = true)
    {
        var (left, right) = GetEarLevels(presentationLevelHL, calibrationSet, calibrationFrequency, source, safetyLimit);
        (scalingFactorL, scalingFactorR) = ScalingFactors.For(stream, left, right);
    }

    /// <summary>The factors that bring interleaved stereo samples to a level.</summary>
    public static void GetRMSScalingFactors(
        float[] stereoSamples, double presentationLevelHL, CalibrationSet calibrationSet, double calibrationFrequency,
        out float scalingFactorL, out float scalingFactorR, Source source = Source.Custom, bool safetyLimit = true)
    {
        GetRMSScalingFactors(
            new SimpleAudioClip(stereoSamples, 2), presentationLevelHL, calibrationSet, calibrationFrequency,
            out var left, out var right, source, safetyLimit);
        (scalingFactorL, scalingFactorR) = ((float)left, (float)right);
    }

    /// <summary>The factors that bring mono samples to a level.</summary>
    public static void GetMonoRMSScalingFactors(
        float[] monoSamples, double presentationLevelHL, CalibrationSet calibrationSet, double calibrationFrequency,
        out double scalingFactorL, out double scalingFactorR, Source source = Source.Custom, bool safetyLimit = true) =>
        GetRMSScalingFactors(
            new SimpleAudioClip(monoSamples, 1), presentationLevelHL, calibrationSet, calibrationFrequency,
            out scalingFactorL, out scalingFactorR, source, safetyLimit);

    /// <inheritdoc cref="Normalization.NormalizeRMSMono"/>
    public static void NormalizeRMSMono(float[] samples) => Normalization.NormalizeRMSMono(samples);

    /// <inheritdoc cref="Normalization.NormalizeRMSStereo"/>
    public static void NormalizeRMSStereo(float[] samples) => Normalization.NormalizeRMSStereo(samples);

    private static (EarLevel Left, EarLevel Right) GetEarLevels(
        double level, CalibrationSet calibrationSet, double frequency, Source source, bool safetyLimit)
    {
        ScalingFactors.RequireSafe(level, "dB HL", safetyLimit);
        var left = GetLevelRMS(level, calibrationSet, frequency, AudioChannel.Left, source);
        var right = GetLevelRMS(level, calibrationSet, frequency, AudioChannel.Right, source);
        // Nominal levels are those of usual headphones. The calibration for dB SPL may know that these are louder.
        if (HasOnlyNominalLevels(source)) ScalingFactors.RequireSafe(Calibration.GetLouderLevel(left, right), "dB SPL", safetyLimit);
        return (new("left", level, "dB HL", left), new("right", level, "dB HL", right));
    }
}
