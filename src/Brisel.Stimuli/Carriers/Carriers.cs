using Brisel.Stimuli.Synthesized;
using Quarl.Audio;
using Quarl.Parameters;

namespace Brisel.Stimuli;

/// <summary>What a carrier can be had as.</summary>
public enum CarrierScheme
{
    /// <summary>One tone, or anything else.</summary>
    Tone = 0,

    /// <summary>Tones, or a stream.</summary>
    ToneCollection = 1,

    /// <summary>Only a stream.</summary>
    Stream = 2,

    MAX = 3,
}

/// <summary>The spectral raw material of a stimulus.</summary>
public interface ICarrier : IPropertyGroup
{
    CarrierScheme CarrierScheme { get; }

    ComplexCarrierTone GetCarrierTone(bool target) => throw new NotSupportedException($"{GetType().Name} has more than one tone.");

    /// <summary>The carrier's tones. Each enumeration draws new ones.</summary>
    IEnumerable<ComplexCarrierTone> GetCarrierTones(bool target);
}

/// <summary>A carrier for stimuli that render its tones themselves.</summary>
[PropertyGroupTitle("Carrier Distribution")]
[PropertyGroupInfo("The tones that carry the modulation.")]
public interface ICarrierDistribution : ICarrier;

/// <summary>A carrier that comes with the waveform of its tones.</summary>
[PropertyGroupTitle("Carrier Composition")]
[PropertyGroupInfo("The sound that carries the modulation.")]
public interface ICarrierComposition : ICarrier
{
    IWaveform GetWaveform();

    /// <param name="seconds">How much of it the stimulus needs.</param>
    IQuarlStream GetCarrierStream(bool target, double seconds) => CarrierScheme == CarrierScheme.Tone
        ? GetWaveform().GetStream(GetCarrierTone(target), seconds)
        : GetWaveform().GetStream(GetCarrierTones(target), seconds);
}
