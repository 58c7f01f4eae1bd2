using Quarl.Audio.Audiometry;
using Quarl.Audio.Filters;

namespace Quarl.Audio;

public static partial class QuarlStreamExtensions
{
    /// <summary>Multiplies the sound. A mono one becomes stereo.</summary>
    public static IQuarlStream Scale(this IQuarlStream stream, double scaleValue) => ForMonoOrStereo(
        stream, () => new NormalizerMonoFilter(stream, scaleValue, scaleValue), () => new NormalizerFilter(stream, scaleValue, scaleValue));

    /// <summary>Brings the sound to a level in dB SPL. A mono one becomes stereo.</summary>
    public static IQuarlStream Normalize(this IQuarlStream stream, double presentationLevel, bool safetyLimit = true) =>
        stream.Normalize((presentationLevel, presentationLevel), safetyLimit);

    /// <summary>Brings the sound to a level in dB SPL at each ear. A mono one becomes stereo.</summary>
    public static IQuarlStream Normalize(
        this IQuarlStream stream, (double Left, double Right) presentationLevels, bool safetyLimit = true) =>
        ForMonoOrStereo(
            stream,
            () => new NormalizerMonoFilter(stream, presentationLevels, safetyLimit),
            () => new NormalizerFilter(stream, presentationLevels, safetyLimit));

    /// <summary>Brings the sound to a level in dB HL. A mono one becomes stereo.</summary>
    public static IQuarlStream AudiometricRegulate(
        this IQuarlStream stream, double presentationLevelHL, AudiometricCalibration.CalibrationSet calibrationSet,
        double calibrationFrequency, bool safetyLimit = true) => ForMonoOrStereo(
        stream,
        () => new AudiometricMonoRegulatorFilter(stream, presentationLevelHL, calibrationSet, calibrationFrequency, safetyLimit),
        () => new AudiometricRegulatorFilter(stream, presentationLevelHL, calibrationSet, calibrationFrequency, safetyLimit));

    /// <summary>Says which calibration the level of each channel refers to.</summary>
    public static IQuarlStream OverridePresentationConstraints(
        this IQuarlStream stream, IEnumerable<PresentationConstraints?> presentationConstraints) =>
        new PresentationConstraintOverrideFilter(stream, presentationConstraints);

    /// <summary>Says which calibration the level refers to.</summary>
    public static IQuarlStream OverridePresentationConstraints(
        this IQuarlStream stream, AudiometricCalibration.CalibrationSet calibrationSet, double frequency = double.NaN) =>
        new PresentationConstraintOverrideFilter(stream, calibrationSet, frequency);

    /// <summary>Makes the loudest sample as loud as a sample can be.</summary>
    public static IQuarlStream SlowRangeFitter(this IQuarlStream stream) => new SlowRangeFitterFilter(stream);

    /// <summary>Limits every sample to ±1.</summary>
    public static IQuarlStream HardClip(this IQuarlStream stream) => new HardClipFilter(stream);

    /// <summary>Scales a mono sound to an RMS.</summary>
    public static IQuarlStream StandardizeRMS(this IQuarlStream stream, double rms = 0.0078125) => new StreamRMSStandardizer(stream, rms);

    private static IQuarlStream ForMonoOrStereo(IQuarlStream stream, Func<IQuarlStream> mono, Func<IQuarlStream> stereo) =>
        stream.Channels switch
        {
            1 => mono(),
            2 => stereo(),
            _ => throw new StreamCompositionException("Cannot normalize stream of more than 2 channels"),
        };
}
