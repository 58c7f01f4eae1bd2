/*
 * Compares each envelope with values of its formula at chosen positions. Shapes gives an envelope,
 * its expected length in samples and pairs of position and value; the one test reads each pair in
 * two ways and then, if the envelope ends, reads past its end.
 */
using Quarl.Audio.Envelopes;

namespace Quarl.Audio.Tests;

public class EnvelopeTests
{
    /// <summary>
    /// At 44100 samples a second, 0.01 s are 441 samples. A Gaussian of 882 samples peaks at 441
    /// and spans three deviations on each side, so one deviation is 147 samples and position 735 is
    /// two from the peak.
    /// </summary>
    public static TheoryData<IQuarlEnvelopeStream, int, (int Position, double Value)[]> Shapes => new()
    {
        { new ConstantEnvelope(0.3, 0.01), 441, [(0, 0.3), (440, 0.3)] },
        { new LinearEnvelope(0.01), 441, [(0, -1), (220, 2 * 220 / 441.0 - 1), (440, 2 * 440 / 441.0 - 1)] },
        { new LinearEnvelope(0.01, 0.02), IQuarlStream.Endless, [(0, -1), (441, -1), (662, 2 * 221 / 441.0 - 1), (882, 1), (100_000, 1)] },
        { new SigmoidEnvelope(0.01, 2), 441, [(0, Math.Tanh(-2)), (440, Math.Tanh(2 * (440 / 220.5 - 1)))] },
        { CosineEnvelope.HannWindow(101, true), 101, [(0, 0), (50, 0.5), (100, 1)] },
        { CosineEnvelope.HammingWindow(101, false), 101, [(0, 1), (50, 0.54), (100, 0.08)] },
        { CosineEnvelope.HannWindow(1, true), 1, [(0, 1)] },
        { new GaussianEnvelope(0.02), 882, [(0, 0), (441, 1), (294, Bell(1)), (588, Bell(1)), (735, Bell(2))] },
        { new GaussianEnvelope(totalDuration: 0.1, 0.02, 0.03), 4410, [(881, 0), (1323, 1), (1470, Bell(1)), (1764, 0), (4409, 0)] },
        { new BlackmanHarrisEnvelope(101), 101, [(0, 6e-5), (50, 1), (100, 6e-5)] },
    };

    /// <summary>A Gaussian curve some standard deviations from its peak, cut and set down at three.</summary>
    private static double Bell(double deviations) => (Math.Exp(-deviations * deviations / 2) - Math.Exp(-4.5)) / (1 - Math.Exp(-4.5));

    [Theory]
    [MemberData(nameof(Shapes))]
    public void Envelopes_follow_their_formula(IQuarlEnvelopeStream envelope, int samples, (int Position, double Value)[] values)
    {
        Assert.Equal(samples, envelope.Samples);
        foreach (var (position, value) in values)
        {
            envelope.Seek(position);
            Assert.Equal(value, envelope.ReadNextSample(), 1e-6);
            // The read above has moved the position on, so it is set back before the same sample
            // is read as a block.
            envelope.Seek(position);
            Assert.Equal(value, envelope.ReadNext(1)[0], 1e-6);
        }

        // An endless envelope has no end to read up to.
        if (samples == IQuarlStream.Endless) return;
        envelope.Reset();
        // Ten samples too many are asked for, and the block is cut to what is left. After that,
        // single reads give zero and don't throw.
        Assert.Equal(samples, envelope.ReadNext(samples + 10).Length);
        Assert.False(envelope.HasMoreSamples());
        Assert.Equal(0, envelope.ReadNextSample());
    }
}
