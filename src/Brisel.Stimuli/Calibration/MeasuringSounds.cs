using Brisel.Stimuli.Synthesized;
using Quarl.Audio;
using Quarl.Audio.Audiometry;
using Quarl.Audio.Envelopes;
using Quarl.Audio.Synthesis;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Stimuli.CustomCalibration;

/// <summary>What the sounds consist of that headphones are measured with.</summary>
internal static class MeasuringSounds
{
    private const double FadeInSeconds = 0.01;
    private const double NoiseSeconds = 30;

    /// <summary>The sound of a kind at any level, and the frequency that its calibration stands under. Nothing for a kind that there isn't.</summary>
    public static (IQuarlStream? Sound, double Frequency) Carrier(
        AudiometricCalibration.CalibrationSet type, Calibration.Tone tone, Random random)
    {
        var frequency = Calibration.GetFrequency(tone);
        switch (type)
        {
            case AudiometricCalibration.CalibrationSet.PureTone: return (new SineWave(1, frequency), frequency);
            case AudiometricCalibration.CalibrationSet.Narrowband:
                // A third of an octave; half as much where hearing and headphones change faster with frequency.
                var edge = Math.Pow(2, frequency < 8000 ? 1 / 6.0 : 1 / 12.0);
                return (Band(frequency / edge, frequency * edge, NoiseSeconds, random), frequency);
            case AudiometricCalibration.CalibrationSet.Broadband: return (Band(2000, 14000, NoiseSeconds, random), double.NaN);
            default:
                Log.Error($"Unexpected CalibrationSet: {type}");
                return default;
        }
    }

    /// <summary>Noise between two frequencies.</summary>
    public static IQuarlStream Band(double lowest, double highest, double duration, Random random) => new SingleFrequencyDomainToneComposer(
        Tones.Pack(lowest, highest, (int)Math.Ceiling(duration * StimulusBase.SamplingRate))
            .Select(frequency => Tones.Draw(frequency, AmplitudeFactor.White, AmplitudeDistribution.Rayleigh, random)),
        duration, TransformRMSBehavior.Recalculate);

    /// <summary>Brings a mono sound to an RMS on the channels where it is heard.</summary>
    public static IQuarlStream AtRMS(this IQuarlStream sound, double rms, AudioChannel channel) =>
        sound.StandardizeRMS(rms).SelectiveUpChannel(channel);

    /// <summary>Begins without a click.</summary>
    public static IQuarlStream FadeIn(this IQuarlStream sound) => sound.ApplyEnvelope(
        new EnvelopeConcatenator(CosineEnvelope.HammingWindow(FadeInSeconds, open: true), new ConstantEnvelope(1)));
}
