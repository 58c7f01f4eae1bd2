using Quarl.Host;
using Quarl.Mathematics;

namespace Quarl.Audio.Synthesis;

/// <summary>
/// A ripple of tones that are spaced evenly or logarithmically, all of amplitude 1 and each with a phase of its own.
/// No tone's spectrum reaches further from it than the highest temporal velocity.
/// </summary>
/// <param name="duration">In seconds.</param>
/// <param name="lowestFrequency">Of the tones, in Hz.</param>
/// <param name="componentBandwidth">From the lowest to the highest tone, in octaves.</param>
/// <param name="frequencySpacing">In octaves, or in Hz where the tones are harmonics.</param>
/// <param name="modulationDepth">In dB to either side.</param>
/// <param name="spectralModulationRate">In cycles an octave.</param>
/// <param name="temporalModulationRate">In Hz.</param>
/// <param name="maxTemporalVelocity">In Hz.</param>
/// <param name="rippleDirection">Where the crests drift.</param>
/// <param name="componentSpacing">How the tones are spaced.</param>
/// <param name="randomizer">For the phases.</param>
public sealed class ChiSTMAudioClip(
    double duration, double lowestFrequency, double componentBandwidth, double frequencySpacing, double modulationDepth,
    double spectralModulationRate, double temporalModulationRate, double maxTemporalVelocity, RippleClip.RippleDirection rippleDirection,
    ChiSTMAudioClip.ComponentSpacing componentSpacing, Random? randomizer = null)
    : RippleClip(duration)
{
    /// <summary>No modulation that ears can stand leaves anything to hear in further side bands.</summary>
    private const int MostOrders = 40;

    private readonly Random randomizer = randomizer ?? CustomRandom.Spawn();

    public enum ComponentSpacing { Harmonic, Log, MAX }

    /// <summary>The tones that a clip with these settings is made of.</summary>
    public static IEnumerable<double> GetFrequencies(
        double lowestFrequency, double componentBandwidth, double frequencySpacing, ComponentSpacing componentSpacing)
    {
        if (componentSpacing == ComponentSpacing.Harmonic)
        {
            var first = (int)Math.Round(lowestFrequency / frequencySpacing);
            var last = (int)Math.Round(lowestFrequency * Math.Pow(2, componentBandwidth) / frequencySpacing);
            return Enumerable.Range(first, last - first + 1).Select(harmonic => harmonic * frequencySpacing);
        }

        if (componentSpacing != ComponentSpacing.Log) Log.Error($"Unexpected ComponentSpacing: {componentSpacing}");
        return Enumerable.Range(0, (int)(0.5 * Math.Round(2 * componentBandwidth / frequencySpacing)))
            .Select(i => lowestFrequency * Math.Pow(2, frequencySpacing * i));
    }

    protected override float[] Render()
    {
        var rate = spectralModulationRate * Sign(rippleDirection);
        var orders = (int)Math.Min(MostOrders, maxTemporalVelocity / Math.Abs(temporalModulationRate));
        return ToneSum.Render(
        [
            .. GetFrequencies(lowestFrequency, componentBandwidth, frequencySpacing, componentSpacing).SelectMany(frequency => Modulate(
                new(frequency, Complex64.FromPolarCoordinates(1, 2 * Math.PI * randomizer.NextDouble())), modulationDepth,
                temporalModulationRate, -2 * Math.PI * rate * Math.Log2(frequency / lowestFrequency), orders)),
        ], ChannelSamples);
    }
}
