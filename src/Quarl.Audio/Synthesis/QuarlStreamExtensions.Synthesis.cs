using Quarl.Audio.Synthesis;

namespace Quarl.Audio;

public static partial class QuarlStreamExtensions
{
    /// <summary>More tones than this are made in the frequency domain.</summary>
    private const int MostSineWaves = 19;

    /// <summary>Makes a note that is held until it is released, and then fades as it did before. All times are in seconds.</summary>
    public static IQuarlStream ADSR(
        this IQuarlStream stream, double timeToPeak, double timeToSustain, double sustainAmplitude, double sustainDecayTime) =>
        stream.ADSR(timeToPeak, timeToSustain, sustainAmplitude, sustainDecayTime, sustainDecayTime);

    /// <summary>Makes a note that is held until it is released. All times are in seconds.</summary>
    public static IQuarlStream ADSR(
        this IQuarlStream stream, double timeToPeak, double timeToSustain, double sustainAmplitude, double sustainDecayTime,
        double releaseDecayTime) =>
        new ADSREnvelope(stream, timeToPeak, timeToSustain, sustainAmplitude, sustainDecayTime, releaseDecayTime);

    /// <summary>Makes a note that is released after <paramref name="timeToRelease"/> of being held. All times are in seconds.</summary>
    public static IQuarlStream ADSR(
        this IQuarlStream stream, double timeToPeak, double timeToSustain, double timeToRelease, double sustainAmplitude,
        double sustainDecayTime, double releaseDecayTime) =>
        new ADSREnvelope(stream, timeToPeak, timeToSustain, timeToRelease, sustainAmplitude, sustainDecayTime, releaseDecayTime);

    public static IQuarlStream ToWaveStream(this ComplexCarrierTone carrierTone) => new SineWave(carrierTone);

    /// <summary>The endless sum of the tones.</summary>
    public static IQuarlStream ToStream(this IEnumerable<ComplexCarrierTone> carrierTones)
    {
        ComplexCarrierTone[] tones = [.. carrierTones];
        return tones.Length switch
        {
            0 => new PerpetualSilence(),
            <= MostSineWaves => tones.Select(ToWaveStream).AddTogether(),
            _ => new ContinuousFrequencyDomainToneComposer(tones),
        };
    }
}
