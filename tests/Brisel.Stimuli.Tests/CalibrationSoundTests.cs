using Brisel.Stimuli;
using Brisel.Stimuli.CustomCalibration;
using Quarl.Audio;
using Quarl.Audio.Audiometry;
using Quarl.Audio.Tests;
using Quarl.Host;

namespace Brisel.Tests;

/// <summary>The sounds that a sound level meter listens to.</summary>
public sealed class CalibrationSoundTests : IDisposable
{
    /// <summary>Gives every run the same noise.</summary>
    private readonly HeadlessHost host = new();

    public void Dispose() => host.Dispose();

    private static float[] Play(StimulusBase stimulus, double seconds)
    {
        (stimulus.ApplyToTargetInterval, stimulus.TransformCollection) = (true, new());
        return stimulus.ConstructSound().BuildStream(true, 0)!.Truncate(seconds).Cache().Samples;
    }

    [Theory]
    [InlineData(AudiometricCalibration.CalibrationSet.PureTone, Calibration.Tone._1000Hz, 1000, 1000)]
    [InlineData(AudiometricCalibration.CalibrationSet.Narrowband, Calibration.Tone._1000Hz, 890.9, 1122.5)]
    [InlineData(AudiometricCalibration.CalibrationSet.Narrowband, Calibration.Tone._8000Hz, 7551, 8475.7)]
    [InlineData(AudiometricCalibration.CalibrationSet.Broadband, Calibration.Tone._1000Hz, 2000, 14000)]
    public void A_calibration_sound_has_its_band_and_its_amplitude_at_one_ear(
        AudiometricCalibration.CalibrationSet type, Calibration.Tone tone, double lowest, double highest)
    {
        var heard = Play(new CalibrationStimulus
        {
            StimulusRMS = 0.05,
            PresentationChannel = AudioChannel.Right,
            StimulusType = type,
            StimulusFrequency = tone,
        }, 30);

        Assert.Equal(0, heard.At(AudioChannel.Left).Max(Math.Abs));
        var right = heard.At(AudioChannel.Right);
        Assert.Equal(0.05, Math.Sqrt(right.Average(sample => (double)sample * sample)), 0.0001);
        Assert.True(right.Take(44).Max(Math.Abs) < 0.05 * Math.Sqrt(2) / 5);
        var spectrum = new Spectrum(right[44100..88200]);
        var inside = spectrum.Level(lowest - 2, highest + 2);
        Assert.True(inside - spectrum.Level(lowest * 0.8, lowest * 0.95) > 30);
        Assert.True(inside - spectrum.Level(highest * 1.05, highest * 1.2) > 30);
    }

    [Fact]
    public void A_sound_to_verify_has_the_level_that_the_calibration_promises()
    {
        var heard = Play(new VerificationStimulus { StimulusLevel = 95, PresentationChannel = AudioChannel.Both }, 1);
        Assert.Equal(95, heard.LevelAt(AudioChannel.Left), 0.1);
        Assert.Equal(95, heard.LevelAt(AudioChannel.Right), 0.1);

        heard = Play(new VerificationStimulus { UsePod = true, StimulusLevel = 95 }, 1);
        Assert.Equal(0.03125 * Math.Pow(10, (95 - 110) / 20.0), Math.Sqrt(heard.At(AudioChannel.Left).Average(sample => sample * sample)), 1e-4);
    }

    [Fact]
    public void Sounds_for_the_Pod_have_their_amplitude()
    {
        foreach (var stimulus in (StimulusBase[])
        [
            new PodCalibrationTone { TargetRMS = 0.01, Frequency = 1000 },
            new PodCalibrationBand { TargetRMS = 0.01, LowerFrequency = 900, UpperFrequency = 1100, Duration = 1, CenterFrequency = 1000 },
        ])
        {
            var left = Play(stimulus, 1).At(AudioChannel.Left);
            Assert.Equal(0.01, Math.Sqrt(left.Average(sample => sample * sample)), 0.0002);
        }
    }
}
