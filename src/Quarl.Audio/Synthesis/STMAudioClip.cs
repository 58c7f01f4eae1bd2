using Quarl.Mathematics;

namespace Quarl.Audio.Synthesis;

/// <summary>
/// A ripple whose carriers are each replaced by a comb of side bands. Its level follows from the carriers' amplitudes.
/// </summary>
public sealed class STMAudioClip : RippleClip
{
    /// <summary>Side bands to either side of a carrier.</summary>
    private const int Orders = 5;

    private readonly Func<Random, IEnumerable<ComplexCarrierTone>> carrierTones;
    private readonly double modulationDepth;
    private readonly double spectralModulationRate;
    private readonly double temporalModulationRate;
    private readonly SideBandGenerator sideBandGenerator;
    private readonly Random randomizer;

    /// <summary>The tones that stand for one modulated carrier. The cache is the generator's own, emptied for each clip.</summary>
    public delegate IEnumerable<ComplexCarrierTone> SideBandGenerator(
        double modulationDepth, ComplexCarrierTone carrierTone, Dictionary<int, double> sidebandAmplitudeCache, double modulationRate,
        double spectralPhase);

    /// <summary>A rippled noise. Depth in dB, spectral rate in cycles an octave, temporal rate in Hz.</summary>
    public STMAudioClip(
        double duration, double freqLB, double freqUB, int frequencyCount, double modulationDepth, double spectralModulationRate,
        double temporalModulationRate, RippleDirection rippleDirection, NoiseAudioClip.AmplitudeDistribution distribution,
        Random? randomizer = null)
        : this(
            duration, random => NoiseAudioClip.CreateSideBands(freqLB, freqUB, frequencyCount, distribution, random), modulationDepth,
            spectralModulationRate * Sign(rippleDirection), temporalModulationRate, SideBands, randomizer)
    {
    }

    /// <summary>A ripple of one's own tones. Crests drift up where the spectral rate is positive.</summary>
    public STMAudioClip(
        double duration, IEnumerable<ComplexCarrierTone> carrierTones, double modulationDepth, double spectralModulationRate,
        double temporalModulationRate, SideBandGenerator sideBandGenerator, Random? randomizer = null)
        : this(duration, _ => carrierTones, modulationDepth, spectralModulationRate, temporalModulationRate, sideBandGenerator, randomizer)
    {
    }

    private STMAudioClip(
        double duration, Func<Random, IEnumerable<ComplexCarrierTone>> carrierTones, double modulationDepth, double spectralModulationRate,
        double temporalModulationRate, SideBandGenerator sideBandGenerator, Random? randomizer)
        : base(duration)
    {
        this.carrierTones = carrierTones;
        this.modulationDepth = modulationDepth;
        this.spectralModulationRate = spectralModulationRate;
        this.temporalModulationRate = temporalModulationRate;
        this.sideBandGenerator = sideBandGenerator;
        this.randomizer = randomizer ?? CustomRandom.Spawn();
    }

    protected override float[] Render()
    {
        var startPhase = 2 * Math.PI * randomizer.NextDouble();
        var cache = new Dictionary<int, double>();
        return ToneSum.Render(
        [
            .. carrierTones(randomizer).SelectMany(carrier => sideBandGenerator(
                modulationDepth, carrier, cache, temporalModulationRate,
                startPhase - 2 * Math.PI * spectralModulationRate * Math.Log2(carrier.frequency))),
        ], ChannelSamples);
    }

    /// <summary>A level that is -depth · sin(2π · rate · t + phase) in dB.</summary>
    private static IEnumerable<ComplexCarrierTone> SideBands(
        double depth, ComplexCarrierTone carrier, Dictionary<int, double> cache, double rate, double phase) =>
        Modulate(carrier, depth, rate, phase + Math.PI / 2, Orders);
}
