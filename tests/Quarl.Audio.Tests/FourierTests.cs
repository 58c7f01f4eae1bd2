/*
 * Checks the in-place transforms against a directly computed sum, against the energy of the signal
 * and, in single precision, against values worked out by hand. All of them rest on one convention:
 * Forward turns by a negative angle and divides by the length, and Inverse undoes it without a
 * further factor.
 */
using Quarl.Mathematics;

namespace Quarl.Audio.Tests;

public class FourierTests
{
    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    [InlineData(4)]
    [InlineData(8)]
    [InlineData(16)]
    [InlineData(30)]
    [InlineData(128)]
    [InlineData(1000)]
    [InlineData(1024)]
    public void A_transform_equals_the_sum_it_stands_for_and_can_be_undone(int length)
    {
        var random = new Random(length);
        var samples = new Complex64[length];
        foreach (ref var sample in samples.AsSpan()) sample = new(random.NextDouble() - 0.5, random.NextDouble() - 0.5);

        var spectrum = (Complex64[])samples.Clone();
        Fourier.Forward(spectrum);

        for (var k = 0; k < length; k++)
        {
            var sum = Complex64.Zero;
            // The remainder keeps the angle within one turn, where sine and cosine lose no
            // precision.
            for (var n = 0; n < length; n++) sum += samples[n].Rotation(-2 * Math.PI * (k * n % length) / length);
            Assert.Equal(0, (sum * (1.0 / length) - spectrum[k]).Magnitude, 1e-13);
        }

        Fourier.Inverse(spectrum);
        for (var n = 0; n < length; n++) Assert.Equal(0, (samples[n] - spectrum[n]).Magnitude, 1e-13);
    }

    [Theory]
    [InlineData(44100)]
    [InlineData(65536)]
    public void A_long_transform_keeps_the_energy(int length)
    {
        var random = new Random(5);
        var samples = new Complex64[length];
        foreach (ref var sample in samples.AsSpan()) sample = random.NextDouble() - 0.5;
        // Because Forward divides by the length, the bins add up to the mean energy, not the
        // total: four ones give the bins 1, 0, 0, 0, and both sides are 1.
        var energy = samples.Sum(sample => sample.MagnitudeSquared) / length;

        Fourier.Forward(samples);

        Assert.Equal(energy, samples.Sum(bin => bin.MagnitudeSquared), 1e-12);
    }

    [Fact]
    public void Single_precision_follows_the_same_convention()
    {
        Complex32[] samples = [0, 1, 0, 0];
        Fourier.Forward(samples);
        // A single 1 at index 1 gives a quarter of a full turn's steps: 1/4, -i/4, -1/4, i/4.
        Complex32[] expected = [0.25, new(0, -0.25f), -0.25, new(0, 0.25f)];
        Assert.All(samples.Zip(expected), pair => Assert.Equal(0, (pair.First - pair.Second).Magnitude, 1e-7f));
    }
}
