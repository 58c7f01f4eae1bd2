using Quarl.Mathematics;

namespace Quarl.Audio.Synthesis;

/// <summary>
/// A ripple whose carriers are each replaced by a comb of side bands. Its level follows from the carriers' amplitudes.
/// </summary>
/// <param name="duration">In seconds.</param>
/// <param name="carrierTones">Read once, when the clip is made.</param>
/// <param name="modulationDepth">In dB to either side.</param>
/// <param name="spectralModulationRate">In cycles an octave. Crests drift up where it is positive.</param>
/// <param name="temporalModulationRate">In Hz.</param>
/// <param name="sideBandGenerator">Makes the comb of one carrier.</param>
/// <param name="randomizer">For the phase at which the ripple begins.</param>
public sealed class STMAudioClip(
    double duration, IEnumerable<ComplexCarrierTone> carrierTones, double modulationDepth, double spectralModulationRate,
    double temporalModulationRate, STMAudioClip.SideBandGenerator sideBandGenerator, Random? randomizer = null) : RippleClip(duration)
{
    /// <summary>Side bands to either side of a carrier.</summary>
    private const int Orders = 5;

    private readonly Random randomizer = randomizer ?? CustomRandom.Spawn();

    /// <summary>The tones that stand for one modulated carrier. The cache is the generator's own, empty for each clip.</summary>
    public delegate IEnumerable<ComplexCarrierTone> SideBandGenerator(
        double modulationDepth, ComplexCarrierTone carrierTone, Dictionary<int, double> sidebandAmplitudeCache, double modulationRate,
        double spectralPhase);

    /// <summary>A rippled noise.</summary>
    public STMAudioClip(
        double duration, double freqLB, double freqUB, int frequencyCount, double modulationDepth, double spectralModulationRate,
        double temporalModulationRate, RippleDirection rippleDirection, NoiseAudioClip.AmplitudeDistribution distribution,
        Random? randomizer = null)
        : this(
            duration, NoiseAudioClip.CreateSideBands(freqLB, freqUB, frequencyCount, distribution, randomizer ??= CustomRandom.Spawn()),
            modulationDepth, spectralModulationRate * Sign(rippleDirection), temporalModulationRate, SideBands, randomizer)
    {
    }

    protected override float[] Render()
    {
        var startPhase = 2 * Math.PI * randomizer.NextDouble();
        var cache = new Dictionary<int, double>();
        return ToneSum.Render(
        [
            // 0 Hz isn't heard, and lies infinitely many octaves below the others.
            .. carrierTones.Where(carrier => carrier.Frequency > 0).SelectMany(carrier => sideBandGenerator(
                modulationDepth, carrier, cache, temporalModulationRate,
                startPhase - 2 * Math.PI * spectralModulationRate * Math.Log2(carrier.Frequency))),
        ], ChannelSamples);
    }

    /// <summary>A level that is -depth · sin(2π · rate · t + phase) in dB.</summary>
    public static IEnumerable<ComplexCarrierTone> SideBands(
        double depth, ComplexCarrierTone carrier, Dictionary<int, double> cache, double rate, double phase) =>
        Modulate(carrier, depth, rate, phase + Math.PI / 2, Orders);
}
