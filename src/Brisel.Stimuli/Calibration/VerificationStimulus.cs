using Quarl.Audio;
using Quarl.Audio.Audiometry;
using Quarl.Audio.Filters;
using Quarl.Parameters;

namespace Brisel.Stimuli.CustomCalibration;

/// <summary>
/// The sounds of <see cref="CalibrationStimulus"/> at a level that the calibration promises, for the sound level meter to
/// confirm. Nobody listens, so there is no safety limit.
/// </summary>
[PropertyChoiceTitle("Verification Stimulus", "Verification")]
public sealed class VerificationStimulus : StimulusBase
{
    /// <summary>Whether the level is one in dB HL, through the calibration for these, and not in dB SPL.</summary>
    public bool UsePod { get; set; }

    public double StimulusLevel { get; set; }

    public AudiometricCalibration.CalibrationSet StimulusType { get; set; }

    public Calibration.Tone StimulusFrequency { get; set; }

    public AudioChannel PresentationChannel { get; set; }

    public Calibration.Source CalibrationSource { get; set; }

    public override SoundBase ConstructSound() => new VerificationRenderer(this);

    public override bool HasLevelRegulation(bool target) => true;
}

internal sealed class VerificationRenderer(VerificationStimulus stimulus) : SoundBase(stimulus)
{
    protected override IQuarlStream? BuildBuffer(bool target, int index)
    {
        var (carrier, frequency) = MeasuringSounds.Carrier(stimulus.StimulusType, stimulus.StimulusFrequency, Randomizer);
        var sound = carrier?.SelectiveUpChannel(stimulus.PresentationChannel).OverridePresentationConstraints(stimulus.StimulusType, frequency);
        if (sound is null) return null;
        sound = stimulus.UsePod
            ? sound.AudiometricRegulate(
                stimulus.StimulusLevel, stimulus.StimulusType, Calibration.GetFrequency(stimulus.StimulusFrequency), safetyLimit: false)
            : new NormalizerFilter(sound, stimulus.StimulusLevel, stimulus.CalibrationSource, safetyLimit: false);
        return sound.FadeIn();
    }
}
