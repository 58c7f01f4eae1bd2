using Quarl.Audio.AnalyticStreams;
using Quarl.Audio.Envelopes;
using Quarl.Audio.Filters;
using Quarl.Audio.Synthesis;

namespace Quarl.Audio.Midi;

/// <summary>The sounds of the instruments that musical files name by number.</summary>
public static class InstrumentLookup
{
    /// <summary>On this channel, each key is a drum of its own.</summary>
    private const int PercussionChannel = 9;

    /// <summary>Note 57 has 440 Hz.</summary>
    public static double GetNoteFrequency(int note) => 440 * Math.Pow(2, (note - 57) / 12.0);

    /// <summary>A note that sounds until it is released; null for a key that has no drum.</summary>
    /// <param name="program">The instrument.</param>
    /// <param name="velocity">How hard the key is struck, from 0 to 127.</param>
    public static IQuarlStream? GetNote(int channel, int program, int note, int velocity)
    {
        var (amplitude, frequency) = (velocity / 127.0, GetNoteFrequency(note));
        return channel == PercussionChannel ? GetDrum(note, amplitude, frequency) : GetTone(program, amplitude, frequency);
    }

    private static IQuarlStream GetTone(int program, double a, double f) => program switch
    {
        // Pianos, harpsichord and clavichord
        <= 3 or 6 or 7 => Sine(a, f).Add(Sine(a / 2, 3 * f), Sine(a / 4, 5 * f), Sine(a / 8, 7 * f)).FrequencyModulation(15, 2.5)
            .ToQuarlStream().ADSR(0.0125, 0.25, 0.8, 1, 0.05),
        // Electric pianos
        4 or 5 => new SquareWave(a, f, 0, 0.66).ADSR(0.0125, 0.25, 0.8, 1, 0.05),
        // Xylophone
        13 => Sine(a, f).FrequencyModulation(f / 2, 20).ToQuarlStream().ADSR(0.0125, 0.05, 1, 0.125, 0.05),
        // Organs
        >= 16 and <= 23 => new[] { (0.1, 0.5), (1, 1), (1, 1.5), (1, 2), (1, 4), (1, 8) }
            .Select(pipe => (IQuarlStream)new TriangleWave(a / 5 * pipe.Item1, f * pipe.Item2)).AddTogether().ADSR(0.0125, 0.25, 0.8, 100, 0.25),
        // Guitars and basses
        >= 24 and <= 39 => new SquareWave(a, f, 0, 0.33)
            .ContinuousFilter(new LinearEnvelope(0.25, 1.5), ContinuousFilter.FilterType.LowPass, 20 * f, 3 * f).ADSR(0.0125, 0.33, 0.2, 2, 0.05),
        // Flutes
        >= 72 and <= 79 => new SquareWave(0.75 * a, f, 0, 0.6).AddWith(Noise(0.0125, 20, 10000).ToQuarlStream())
            .ContinuousFilter(new SineWave(1, 6), ContinuousFilter.FilterType.LowPass, 2 * f, (0.125 * a + 2.125) * f, 0.0125)
            .BiQuadHighpassFilter(200).ADSR(0.125, 0.33, 0.8, 100, 0.125),
        80 => new SquareWave(a, f).ADSR(0.0125, 0.25, 0.8, 1, 0.05),
        81 => new SawtoothWave(a, f).ADSR(0.0125, 0.25, 0.8, 1, 0.05),
        _ => Sine(a, f).FrequencyModulation(f / 3, 10).ToQuarlStream().ADSR(0.0125, 0.25, 0.8, 1, 0.05),
    };

    private static IQuarlStream? GetDrum(int key, double a, double f) => key switch
    {
        // Bass drums
        35 or 36 => Beat(a, f, 0.1, 0.125),
        // Stick and clap
        37 or 39 => Beat(a, 4 * f, 0.1, 0.125),
        // Snares
        38 or 40 => Sine(a, f).FrequencyModulation(30, 30).ADSR(0.0125, 0.0125, 1, 0.05)
            .Add(Noise(a / 2, f, 4 * f).ADSR(0.0125, 0.0125, 1, 0.25)).ToQuarlStream().ADSR(0.0125, 0.0125, 0.15, 1, 0.125, 0.05),
        // Hi-hats
        42 => Hiss(a, 1000, 8000, NoiseAudioClip.AmplitudeDistribution.White).ADSR(0.02, 0.15, 0.05, 0.0125),
        44 => Hiss(a, 500, 4000, NoiseAudioClip.AmplitudeDistribution.White).ADSR(0.02, 0.2, 0.1, 0.025),
        46 => Hiss(a, 1000, 8000, NoiseAudioClip.AmplitudeDistribution.Blue).ADSR(0.02, 0.2, 0.1, 0.125),
        // Cymbals, and what else rings for long
        49 or 54 or 57 or 72 or 81 => Beat(a, f, 0.4, 0.5),
        >= 51 and <= 59 or >= 69 and <= 75 or >= 78 and <= 80 => Beat(a, f, 0.1, 0.5),
        // Toms, bongos, congas, timbales and blocks
        >= 41 and <= 77 => Sine(a, f).FrequencyModulation(55, 15).ToQuarlStream().ADSR(0.01, 0.125, 0.2, 1, 0.25, 0.05),
        _ => null,
    };

    private static IQuarlStream Beat(double a, double f, double held, double decay) =>
        Sine(a, f).FrequencyModulation(30, 30).ToQuarlStream().ADSR(0.0125, 0.0125, held, 1, decay, 0.05);

    private static AnalyticWave Sine(double amplitude, double frequency) => new(amplitude, frequency, 0);

    private static AnalyticNoiseStream Noise(double rms, double lowest, double highest) =>
        new(rms, lowest, highest, 1000, AnalyticNoiseStream.AmplitudeDistribution.White);

    private static NoiseAudioClip Hiss(double a, double lowest, double highest, NoiseAudioClip.AmplitudeDistribution colour) =>
        new(2, a, lowest, highest, 1000, colour);
}
