/*
 * Gives enumeration values their display names, and turns amplitude choices into numbers for a
 * component. The names feed the lists of SetupMethods; the two GetFactor overloads give one
 * amplitude from the frequency and one from chance. Values outside the known members end in
 * Unexpected, which logs them, and the caller goes on with an empty name or a factor of 1.
 */
using Quarl.Audio;
using Quarl.Host;
using Quarl.Mathematics;

namespace Quarl.Parameters;

/// <summary>What the stimulus enumerations are called, and the factors that some of them stand for.</summary>
public static class StimEnumExtensions
{
    /// <summary>
    /// Shows the member's own name, so renaming a member changes what users read. The range test
    /// keeps out MAX and numbers that no member has.
    /// </summary>
    public static string ToDisplayName(this GenerationPhase phase) =>
        phase is >= GenerationPhase.Instance and < GenerationPhase.MAX ? phase.ToString() : Unexpected(phase);

    /// <summary>The name where a trial is a block of presentations.</summary>
    public static string ToAltDisplayName(this GenerationPhase phase) => phase == GenerationPhase.Trial ? "Block" : phase.ToDisplayName();

    /// <summary>
    /// With a constant ratio each octave holds equally many components, though it is twice as wide
    /// in hertz as the one below. The power per hertz thus halves with each octave, which is -3 dB.
    /// </summary>
    public static string ToDisplayName(this FrequencyDistribution distribution) => distribution switch
    {
        FrequencyDistribution.Exponential => "Exponential (-3 dB/Octave)",
        FrequencyDistribution.Linear => "Linear (White)",
        _ => Unexpected(distribution),
    };

    /// <summary>
    /// The slopes describe GetFactor and must change with it. Violet doubles the amplitude when the
    /// frequency doubles, and 20 * log10(2) is about 6 dB.
    /// </summary>
    public static string ToDisplayName(this AmplitudeFactor factor) => factor switch
    {
        AmplitudeFactor.Violet => "Frequency (+6 dB/Octave)",
        AmplitudeFactor.Blue => "Root Frequency (+3 dB/Octave)",
        AmplitudeFactor.White => "Unitary (0 dB/Octave)",
        AmplitudeFactor.Pink => "Inverse Root Frequency (-3 dB/Octave)",
        AmplitudeFactor.Brown => "Inverse Frequency (-6 dB/Octave)",
        _ => Unexpected(factor),
    };

    public static string ToDisplayName(this AmplitudeDistribution distribution) => distribution switch
    {
        AmplitudeDistribution.Unitary => "Unitary",
        AmplitudeDistribution.FlatRandom => "Random (Flat)",
        AmplitudeDistribution.Rayleigh => "Random (Rayleigh)",
        _ => Unexpected(distribution),
    };

    public static string ToDisplayName(this PlotType plotType) => plotType switch
    {
        PlotType.LimitedSpectrogram => "Spectrogram (Limited)",
        PlotType.Spectrogram => "Spectrogram (Full)",
        PlotType.Waveform => "Waveform",
        PlotType.Envelope => "Envelope",
        PlotType.PowerSpectralDensity => "Power Spectrum",
        _ => Unexpected(plotType),
    };

    /// <summary>
    /// Relies on Left, Right and Both being neighbours in the enumeration, since it tests a range
    /// and not each member.
    /// </summary>
    public static string ToSimplePresentationName(this AudioChannel channel) =>
        channel is >= AudioChannel.Left and <= AudioChannel.Both ? channel.ToString() : Unexpected(channel);

    public static string ToPresentationName(this AudioChannel channel) => channel switch
    {
        AudioChannel.Left => "Monaural Left",
        AudioChannel.Right => "Monaural Right",
        AudioChannel.Both => "Diotic",
        _ => Unexpected(channel),
    };

    /// <summary>The amplitude of a component at a frequency in hertz.</summary>
    public static double GetFactor(this AmplitudeFactor factor, double frequency)
    {
        switch (factor)
        {
            case AmplitudeFactor.Violet: return frequency;
            // From 100 to 200 Hz the root grows by about 1.414, which is 3 dB.
            case AmplitudeFactor.Blue: return Math.Sqrt(frequency);
            case AmplitudeFactor.White: return 1;
            // Pink and Brown divide by the frequency, so it has to be above 0 for a finite
            // amplitude.
            case AmplitudeFactor.Pink: return 1 / Math.Sqrt(frequency);
            case AmplitudeFactor.Brown: return 1 / frequency;
            default:
                // Called for its log entry only; the empty name it returns is dropped. The factor
                // 1 leaves the component's amplitude as it was.
                Unexpected(factor);
                return 1;
        }
    }

    /// <summary>The amplitude that chance gives a component.</summary>
    public static double GetFactor(this AmplitudeDistribution distribution, Random randomizer)
    {
        switch (distribution)
        {
            // Takes nothing from the generator, while the two random choices take one number per
            // component. Switching between them therefore shifts all later draws from the same
            // generator.
            case AmplitudeDistribution.Unitary: return 1;
            // From 0 up to but not including 1, so a component can come out silent.
            case AmplitudeDistribution.FlatRandom: return randomizer.NextDouble();
            case AmplitudeDistribution.Rayleigh: return CustomRandom.RayleighDistribution(randomizer.NextDouble());
            default:
                Unexpected(distribution);
                return 1;
        }
    }

    /// <summary>
    /// Takes any Enum, so one method serves all the types and logs the type along with the value.
    /// It returns an empty name instead of throwing, so that an unknown value does not stop the
    /// caller.
    /// </summary>
    private static string Unexpected(Enum value)
    {
        Log.Error($"Unexpected {value.GetType().Name}: {value}");
        return "";
    }
}
