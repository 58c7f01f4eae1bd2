using Quarl.Mathematics;

namespace Quarl.Audio.Filters;

/// <summary>
/// Convolves each channel of a stream with one or more impulse responses. It goes through the spectra of long blocks, where
/// a convolution is a product. A transform takes complex numbers, so two rows of samples share one: two channels, or a block
/// and the next where a channel has no partner.
/// </summary>
public abstract class BlockConvolver : OverlapAddFilter
{
    private const int SmallestTransform = 512;

    private readonly int sourceChannels;
    private readonly int taps;
    private readonly int blockFrames;
    private readonly int blocks;
    private readonly float[] input;
    private readonly Complex64[][] responses;
    private readonly Complex64[] spectrum;
    private readonly Complex64[] product;
    private bool ended;

    private protected BlockConvolver(IQuarlStream stream, double[][] impulses, TransformRMSBehavior rmsBehavior)
        : this(stream, impulses, Math.Max(SmallestTransform, 2 * GeneralMath.CeilingToPowerOfTwo(impulses[0].Length)), rmsBehavior) { }

    private BlockConvolver(IQuarlStream stream, double[][] impulses, int transformSize, TransformRMSBehavior rmsBehavior)
        : base(stream, (1 + stream.Channels % 2) * transformSize * stream.Channels * impulses.Length, rmsBehavior)
    {
        sourceChannels = stream.Channels;
        Channels = sourceChannels * impulses.Length;
        taps = impulses[0].Length;
        blockFrames = transformSize - taps;
        blocks = 1 + sourceChannels % 2;
        input = new float[blocks * blockFrames * sourceChannels];
        spectrum = new Complex64[transformSize];
        product = new Complex64[transformSize];

        // There and back again, the transforms multiply by their length.
        responses = Array.ConvertAll(impulses, _ => new Complex64[transformSize]);
        for (var filter = 0; filter < impulses.Length; filter++)
        {
            for (var i = 0; i < taps; i++) responses[filter][i] = impulses[filter][i] / transformSize;
        }
    }

    public override int Channels { get; }

    public override int ChannelSamples => IQuarlStream.Length((long)stream.ChannelSamples + taps - 1);

    protected override void OnInitialize()
    {
        foreach (var response in responses) Fourier.Transform(response, inverse: false);
    }

    protected override int AddBlock(float[] sums)
    {
        if (ended) return 0;
        var read = stream.Read(input, 0, input.Length);
        Array.Clear(input, read, input.Length - read);
        ended = read < input.Length;
        for (var row = 0; row < blocks * sourceChannels; row += 2) Convolve(row, sums);
        return Channels * (ended ? read / sourceChannels + taps - 1 : blocks * blockFrames);
    }

    /// <summary>Convolves a row and the next. The first rows are the channels of the first block, those of the second follow.</summary>
    private void Convolve(int row, float[] sums)
    {
        var (first, second) = (IndexIn(row), IndexIn(row + 1));
        for (var i = 0; i < blockFrames; i++) spectrum[i] = new(input[first + i * sourceChannels], input[second + i * sourceChannels]);
        Array.Clear(spectrum, blockFrames, taps);
        Fourier.Transform(spectrum, inverse: false);

        for (var filter = 0; filter < responses.Length; filter++)
        {
            var response = responses[filter];
            for (var k = 0; k < product.Length; k++) product[k] = spectrum[k] * response[k];
            Fourier.Transform(product, inverse: true);
            (first, second) = (IndexOut(row, filter), IndexOut(row + 1, filter));
            for (var i = 0; i < product.Length - 1; i++)
            {
                sums[first + i * Channels] += (float)product[i].Real;
                sums[second + i * Channels] += (float)product[i].Imaginary;
            }
        }
    }

    /// <summary>The channels of a stream, each an impulse response.</summary>
    private protected static double[][] ReadImpulses(IQuarlStream filter, string complaint)
    {
        if (filter.ChannelSamples == IQuarlStream.Endless) throw new StreamCompositionException(complaint);
        return [.. Enumerable.Range(0, filter.Channels).Select(
            channel => Array.ConvertAll(filter.ComplexSamples(channel, -1), sample => sample.Real))];
    }

    private int IndexIn(int row) => row / sourceChannels * blockFrames * sourceChannels + row % sourceChannels;

    private int IndexOut(int row, int filter) =>
        row / sourceChannels * blockFrames * Channels + row % sourceChannels * responses.Length + filter;

    protected override void Forget()
    {
        base.Forget();
        ended = false;
    }
}
