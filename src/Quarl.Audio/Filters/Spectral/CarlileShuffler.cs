using Quarl.Mathematics;

namespace Quarl.Audio.Filters;

/// <summary>Shifts each band of a sound by a random time, round and round, so that the bands no longer go together.</summary>
public class CarlileShuffler : WholeSoundFilter
{
    private readonly IEnumerable<double> frequencyDistribution;
    private readonly Random randomizer;

    public CarlileShuffler(
        IQuarlStream stream, double freqLowerBound = 20, double freqUpperBound = 16000, int bandCount = 22,
        TransformRMSBehavior rmsBehavior = TransformRMSBehavior.Passthrough, Random? randomizer = null)
        : this(stream, FrequencyBands.GetExponentialDistribution(freqLowerBound, freqUpperBound, bandCount), rmsBehavior, randomizer) { }

    /// <param name="frequencyDistribution">The edges of the bands, in Hz, from low to high.</param>
    public CarlileShuffler(
        IQuarlStream stream, IEnumerable<double> frequencyDistribution,
        TransformRMSBehavior rmsBehavior = TransformRMSBehavior.Passthrough, Random? randomizer = null)
        : base(
            Require(1, stream, $"Carlile Shuffler requires a mono input stream. Input stream has {stream.Channels} channels."),
            rmsBehavior)
    {
        if (stream.ChannelSamples == IQuarlStream.Endless)
        {
            throw new StreamCompositionException(
                "Carlile Shuffler cannot be performed on a stream of infinite duration. Try truncating first.");
        }

        this.frequencyDistribution = frequencyDistribution;
        this.randomizer = randomizer ?? CustomRandom.Spawn();
    }

    protected override float[] Render()
    {
        var sound = stream.ComplexSamples();
        Fourier.Forward(sound);
        var edges = frequencyDistribution.Select(frequency => FrequencyDomain.GetComplexFrequencyBin(sound.Length, frequency)).ToArray();
        foreach (var (low, high) in edges.Zip(edges.Skip(1)))
        {
            var shift = 2 * Math.PI * randomizer.NextDouble();
            for (var k = low; k < Math.Min(high, sound.Length / 2); k++) sound[k] *= Complex64.FromPolarCoordinates(2, shift * k);
        }

        // Without its upper half, the spectrum is that of a sound whose real part is heard.
        Array.Clear(sound, sound.Length / 2, sound.Length - sound.Length / 2);
        Fourier.Inverse(sound);
        return Array.ConvertAll(sound, sample => (float)sample.Real);
    }
}
