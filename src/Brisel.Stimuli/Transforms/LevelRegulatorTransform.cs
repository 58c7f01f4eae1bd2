/*
 * Scales a sound to a requested level in dB SPL, either one for the whole sound or a set of them
 * for a dichotic one. ApplyTransform takes the levels from StimulusLevel and normalizes the stream
 * under the safety limit of the output settings, while FindExcess judges a bare level without any
 * stream.
 */
using Quarl.Audio;
using Quarl.Data;
using Quarl.Parameters;

namespace Brisel.Stimuli.Transforms;

[PropertyChoiceTitle("Level Regulator")]
[PropertyChoiceInfo(
    "Sets the loudness in dB SPL, as a sound level meter shows it. "
    + "The level is that of the whole sound, pauses included: digits with pauses are 2 to 3 dB louder.  "
    + "Level Regulator Transforms scale the stream's RMS to match the requested level (dB SPL).  If the underlying stimulus provides the "
    + "RMS Level, it is not recalculated.  For example, by default a Sine wave with a Ramp will not be scaled considering the ramp since "
    + "windowing does not force a recalculation of the RMS level.  Level Regulation after Spatialization will scale the stimulus based on "
    + "the Pre-Spatialization RMS Level")]
public sealed class LevelRegulatorTransform : TransformBase, ILevelSetter
{
    [AppendSelection(
        typeof(FixedStimulusLevel), typeof(RovingStimulusLevel), typeof(ControlledStimulusLevel), typeof(DichoticStimulusLevel))]
    public IStimulusLevel StimulusLevel { get; set; } = null!;

    public override bool RegulatesLevel => true;

    public override IQuarlStream ApplyTransform(IQuarlStream inputStream)
    {
        var safetyLimit = OutputSettings.Cached.SafetyLimit;
        // IsDichotic decides which getter is asked, and with it which overload of Normalize runs.
        // The safety limit goes to both.
        var regulated = StimulusLevel.IsDichotic()
            ? inputStream.Normalize(StimulusLevel.GetStimulusLevels(), safetyLimit)
            : inputStream.Normalize(StimulusLevel.GetStimulusLevel(), safetyLimit);
        // A level in dB SPL refers to none of the calibrations for hearing levels, also when the sound did before.
        return regulated.OverridePresentationConstraints([null, null]);
    }

    /// <summary>
    /// The limit comes from the standard settings here, not from the cached output settings.
    /// </summary>
    public double FindExcess(double level) => Normalization.FindExcess(level, StandardSettings.LimitsLevel);
}
