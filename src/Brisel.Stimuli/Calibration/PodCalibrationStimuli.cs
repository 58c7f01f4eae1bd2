using Quarl.Audio;
using Quarl.Audio.Audiometry;
using Quarl.Audio.Synthesis;
using Quarl.Parameters;

namespace Brisel.Stimuli.CustomCalibration;

/// <summary>A tone of a known amplitude, to measure what the Pod and the headphones make of it.</summary>
[PropertyChoiceTitle("Pod Calibration Tone", "PodCalibrationTone")]
public sealed class PodCalibrationTone : StimulusBase
{
    public AudioChannel PresentationChannel { get; set; }

    public double TargetRMS { get; set; }

    /// <summary>Hz.</summary>
    public double Frequency { get; set; }

    public override SoundBase ConstructSound() => new PodCalibrationToneRenderer(this);

    public override bool HasLevelRegulation(bool target) => true;
}

internal sealed class PodCalibrationToneRenderer(PodCalibrationTone stimulus) : SoundBase(stimulus)
{
    protected override IQuarlStream BuildBuffer(bool target, int index) =>
        new SineWave(1, stimulus.Frequency).AtRMS(stimulus.TargetRMS, stimulus.PresentationChannel).FadeIn()
            .OverridePresentationConstraints(AudiometricCalibration.CalibrationSet.PureTone, stimulus.Frequency);
}

/// <summary>A band of noise of a known amplitude, to measure what the Pod and the headphones make of it.</summary>
[PropertyChoiceTitle("Pod Calibration Band", "PodCalibrationBand")]
public sealed class PodCalibrationBand : StimulusBase
{
    public AudioChannel PresentationChannel { get; set; }

    public double TargetRMS { get; set; }

    /// <summary>Hz.</summary>
    public double LowerFrequency { get; set; }

    public double UpperFrequency { get; set; }

    /// <summary>Seconds.</summary>
    public double Duration { get; set; } = 30;

    /// <summary>The frequency under which the band is calibrated; NaN for a broadband noise.</summary>
    public double CenterFrequency { get; set; }

    public override SoundBase ConstructSound() => new PodCalibrationBandRenderer(this);

    public override bool HasLevelRegulation(bool target) => true;
}

internal sealed class PodCalibrationBandRenderer(PodCalibrationBand stimulus) : SoundBase(stimulus)
{
    protected override IQuarlStream BuildBuffer(bool target, int index) =>
        MeasuringSounds.Band(stimulus.LowerFrequency, stimulus.UpperFrequency, stimulus.Duration, Randomizer)
            .AtRMS(stimulus.TargetRMS, stimulus.PresentationChannel).FadeIn()
            .OverridePresentationConstraints(
                double.IsNaN(stimulus.CenterFrequency)
                    ? AudiometricCalibration.CalibrationSet.Broadband
                    : AudiometricCalibration.CalibrationSet.Narrowband,
                stimulus.CenterFrequency);
}
