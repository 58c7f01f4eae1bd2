/*
 * Feeds a click of one sample to Spatialize, so that what comes out is the impulse response of
 * both ears, interleaved with the left one first. Response turns one ear's samples into a delay
 * and two levels, which the tests compare with a spherical head or with pulses of known shape.
 * Measured responses are WAV files at the paths that GetFilterFilename gives; tests that need them
 * write them first.
 */
using Quarl.Host;
using Quarl.Mathematics;

namespace Quarl.Audio.Tests;

/// <summary>
/// xUnit creates an instance for each test case, so each case has a host of its own, disposed after
/// it.
/// </summary>
public sealed class SpatialTests : IDisposable
{
    /// <summary>There may be measured responses on this computer.</summary>
    private readonly HeadlessHost host = new();

    public void Dispose() => host.Dispose();

    [Theory]
    [InlineData(0)]
    [InlineData(30)]
    [InlineData(-60)]
    [InlineData(90)]
    public void A_click_reaches_the_far_ear_later_and_darker(double azimuth)
    {
        using var click = new SimpleAudioClip([1], 1).Spatialize(azimuth);
        var samples = click.ReadAll();
        var left = Response([.. samples.Where((_, i) => i % 2 == 0)]);
        var right = Response([.. samples.Where((_, i) => i % 2 == 1)]);

        // Around a sphere of 8.75 cm: 8.75 cm · (sin + angle) / 343 m/s.
        var angle = azimuth * Math.PI / 180;
        // At 90° this is 0.0875 / 343 · (1 + 1.571), about 656 µs. The formula is odd, so a
        // negative azimuth makes the right ear the later one.
        Assert.Equal(0.0875 / 343 * (Math.Sin(angle) + angle), left.Delay - right.Delay, 25e-6);
        Assert.Equal(0, left.Low, 1.0);
        Assert.Equal(0, right.Low, 1.0);
        // Rounding keeps a tiny numerical difference at 0° from counting as a side.
        Assert.Equal(Math.Sign(azimuth), Math.Sign(Math.Round(right.High - left.High, 3)));
    }

    /// <summary>Group delay between 3 and 6 kHz in seconds, and the levels at 100 Hz and 8 kHz in dB.</summary>
    private static (double Delay, double Low, double High) Response(float[] samples)
    {
        // One term of a Fourier transform, at a frequency that need not lie on a bin.
        Complex64 At(double frequency) => samples.Index().Aggregate(
            Complex64.Zero, (sum, sample) => sum + Complex64.FromPolarCoordinates(sample.Item, -2 * Math.PI * frequency * sample.Index / 44100));
        // Adding up steps of 100 Hz avoids unwrapping the phase, as long as a step turns by less
        // than half a cycle, which means delays below 5 ms. A delay of 0.65 ms turns it by 0.065
        // cycles.
        var turn = Enumerable.Range(0, 30).Sum(step => (At(3000 + 100 * (step + 1)) / At(3000 + 100 * step)).Phase);
        return (-turn / (2 * Math.PI * 3000), 20 * Math.Log10(At(100).Magnitude), 20 * Math.Log10(At(8000).Magnitude));
    }

    /// <summary>
    /// Azimuths are rounded to tenths, so 12.34 becomes 123, and limited to 90°, so 95 asks for the
    /// file of 90.0.
    /// </summary>
    [Theory]
    [InlineData(0, "0_impulse.wav")]
    [InlineData(-0.52, "neg0p5_impulse.wav")]
    [InlineData(12.34, "pos12p3_impulse.wav")]
    [InlineData(95, "pos90p0_impulse.wav")]
    public void Measured_responses_are_looked_for_by_tenths_of_a_degree(double azimuth, string name) =>
        Assert.Equal(name, Path.GetFileName(Spatial.GetFilterFilename(Spatial.NearestValidOffset(azimuth))));

    [Fact]
    public void Measured_responses_replace_the_computed_ones()
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Spatial.GetFilterFilename(0))!);
        WaveEncoding.SaveFile(Spatial.GetFilterFilename(0), 2, 44100, [1f, 1f]);
        // The number is in tenths, so this is 30°. The samples are interleaved: left 0 and 0.5,
        // right 1 and 0.
        WaveEncoding.SaveFile(Spatial.GetFilterFilename(300), 2, 44100, [0, 1f, 0.5f, 0]);
        var click = new SimpleAudioClip([1], 1);
        Assert.Equal([0, 1, 0.5f, 0], click.Spatialize(30).ReadAll(), (a, b) => Math.Abs(a - b) < 1e-4);
        // With measured files present, 31° has none of its own and is refused instead of computed.
        Assert.Throws<StreamCompositionException>(() => click.Spatialize(31));
    }

    /// <summary>A click reaches the near ear at once, as a pulse of 20 µs, and the far one half as loud, 0.65 ms later.</summary>
    [Theory]
    [InlineData(44100)]
    [InlineData(48000)]
    [InlineData(88200)]
    [InlineData(96000)]
    public void Measured_responses_are_as_loud_at_any_rate(int rate)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Spatial.GetFilterFilename(0))!);
        WaveEncoding.SaveFile(Spatial.GetFilterFilename(0), 2, rate, Measure(0.65e-3, 0.5), Measure(0, 1));
        var samples = new SimpleAudioClip([1], 1).Spatialize(0).ReadAll();
        var far = Response([.. samples.Where((_, i) => i % 2 == 0)]);
        var near = Response([.. samples.Where((_, i) => i % 2 == 1)]);
        Assert.Equal(0.65e-3, far.Delay - near.Delay, 2e-6);
        Assert.Equal(0, near.Low, 0.1);
        // A Gaussian pulse of 20 µs passes exp(-2π² · (20 µs · 8000 Hz)²) = 0.603 at 8 kHz, or
        // -4.4 dB. Half the gain takes another 6 dB from the far ear.
        Assert.Equal(-4.4, near.High, 0.1);
        Assert.Equal(-6.0, far.Low, 0.1);
        Assert.Equal(-10.4, far.High, 0.1);

        float[] Measure(double delay, double gain)
        {
            const double Width = 20e-6;
            // Two milliseconds, enough for the later pulse to die away.
            return [.. Enumerable.Range(0, rate / 500).Select(i =>
            {
                // Starting three widths before the peak keeps the rise whole. Both ears get this
                // offset, so it cancels in the difference of delays.
                var time = (double)i / rate - delay - 3 * Width;
                // Dividing by the rate makes the samples add up to the gain whatever the rate.
                return (float)(gain / rate / Width / Math.Sqrt(2 * Math.PI) * Math.Exp(-Math.Pow(time / Width, 2) / 2));
            })];
        }
    }
}
