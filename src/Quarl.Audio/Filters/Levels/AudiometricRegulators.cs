/*
 * Supplies GainFilter with the two gains that bring a sound to the wanted level. GainFilter asks
 * for them once, before the first sample is heard, then scales a stereo source in place or spreads
 * a mono one over both ears. The two concrete classes differ in the channel count they require of
 * the source.
 */
using Quarl.Audio.Audiometry;

namespace Quarl.Audio.Filters;

/// <summary>Brings a sound to a hearing level, in dB HL, at both ears.</summary>
public abstract class AudiometricRegulator(
    IQuarlStream stream, double presentationLevelHL, AudiometricCalibration.CalibrationSet calibrationSet, double calibrationFrequency,
    bool safetyLimit) : GainFilter(stream, 2)
{
    /// <summary>
    /// One instance serves both ears, built from the calibration set and frequency that the gains
    /// use as well.
    /// </summary>
    private readonly PresentationConstraints constraints = new(calibrationSet, calibrationFrequency, false);

    public override IReadOnlyList<PresentationConstraints?> GetPresentationConstraints() => [constraints, constraints];

    protected override float[] FindGains()
    {
        // The stream itself is passed, since the gains depend on how loud it is. Finding them may
        // move it, which is why GainFilter seeks back to a start above 0 afterwards.
        LevelRegulation.GetRMSScalingFactors(
            stream, presentationLevelHL, calibrationSet, calibrationFrequency, out var left, out var right,
            AudiometricCalibration.Source.Custom, safetyLimit);
        // Left comes before right, in channel order. A mono source gets two gains as well, so its
        // ears can differ in level.
        return [(float)left, (float)right];
    }
}

/// <summary>The <see cref="AudiometricRegulator"/> of stereo sounds.</summary>
public class AudiometricRegulatorFilter(
    IQuarlStream stream, double presentationLevelHL, AudiometricCalibration.CalibrationSet calibrationSet, double calibrationFrequency,
    bool safetyLimit = true)
    : AudiometricRegulator(
        Require(2, stream, "AudiometricRegulatorFilter inner stream must have two channels."),
        presentationLevelHL, calibrationSet, calibrationFrequency, safetyLimit);

/// <summary>The <see cref="AudiometricRegulator"/> of mono sounds: both ears hear them.</summary>
public class AudiometricMonoRegulatorFilter(
    IQuarlStream stream, double presentationLevelHL, AudiometricCalibration.CalibrationSet calibrationSet, double calibrationFrequency,
    bool safetyLimit = true)
    : AudiometricRegulator(
        Require(1, stream, "AudiometricMonoRegulatorFilter inner stream must have one channel."),
        presentationLevelHL, calibrationSet, calibrationFrequency, safetyLimit);
