using Quarl.Audio;
using Quarl.Audio.Audiometry;
using Quarl.Parameters;

namespace Brisel.Stimuli.CustomCalibration;

/// <summary>A steady sound of a known amplitude, to be heard with a sound level meter. It lasts until it is stopped; noise lasts 30 s.</summary>
[PropertyChoiceTitle("Calibration Stimulus", "Calibration")]
public sealed class CalibrationStimulus : StimulusBase
{
    public double StimulusRMS { get; set; }

    public AudioChannel PresentationChannel { get; set; }

    public AudiometricCalibration.CalibrationSet StimulusType { get; set; }

    public Calibration.Tone StimulusFrequency { get; set; }

    public override SoundBase ConstructSound() => new CalibrationRenderer(this);

    public override bool HasLevelRegulation(bool target) => true;
}

internal sealed class CalibrationRenderer(CalibrationStimulus stimulus) : SoundBase(stimulus)
{
    protected override IQuarlStream? BuildBuffer(bool target, int index)
    {
        var (sound, frequency) = MeasuringSounds.Carrier(stimulus.StimulusType, stimulus.StimulusFrequency, Randomizer);
        return sound?.AtRMS(stimulus.StimulusRMS, stimulus.PresentationChannel).FadeIn()
            .OverridePresentationConstraints(stimulus.StimulusType, frequency);
    }
}
