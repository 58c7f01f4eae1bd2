/*
 * Draws patches and noise in a square room, and compares their measured light with the formula of
 * a grating under a Gaussian window. Measure turns the pixels of successive pictures into linear
 * light and averages them. Fit then projects that light onto the expected patch, which gives its
 * contrast, size and number of stripes. Mean light is 0.5 throughout.
 */
using Quarl.Host;

namespace Brisel.Tasks.Vision.Tests;

/// <summary>Measures the light of pictures, averaged over those that follow each other, as an eye does.</summary>
public sealed class LightTests : IDisposable
{
    private const int Width = 384;
    private readonly HeadlessHost host = new();
    private Node room = null!;

    /// <summary>
    /// The centre lies half a width from the corner, so the room covers the first 384 rows and
    /// columns of the picture, which are those that Measure reads.
    /// </summary>
    public LightTests() => host.Show(root => room = root.Add("Room").At(Align.UpperLeft, new(Width / 2, -Width / 2), new(Width)).OnMeanLight());

    public void Dispose() => host.Dispose();

    [Theory]
    [InlineData(1, 0.01)]
    [InlineData(0.1, 0.01)]
    [InlineData(0.01, 0.01)]
    [InlineData(0.001, 0.05)]
    public void A_patch_is_what_it_should_be(double contrast, double tolerance)
    {
        Add(new(contrast, 0.1, 0.25, 9));
        // Near mean light one step of a byte is about 0.006 of light, while a contrast of 0.001
        // moves it by only 0.0005. Such a patch shows only in the mean of many pictures.
        var light = Measure(pictures: contrast < 0.01 ? 60 : 20);
        Assert.Equal(0.5, light.Average(), 0.0001);
        var seen = Fit(light, 0.1, 9, 0.25);
        Assert.Equal(contrast, seen.Amplitude, contrast * tolerance);
        // Fit divides size and cycles by the amplitude, so the fainter the patch, the more any
        // noise distorts them.
        if (contrast < 0.01) return;
        Assert.Equal(1, seen.Size, 0.01);
        Assert.Equal(9, seen.Cycles, 0.09);
    }

    [Fact]
    public void The_finest_stripes_are_as_strong_wherever_they_lie()
    {
        // Here a virtual pixel is one of the display.
        var cycles = VisualCalibration.InForce.GetFinestGrating() * VisualCalibration.InForce.GetDegreesPerPixel() * Width;
        var patch = Add(new(0.8, 0, 0, cycles));
        // Phases from 0 to 5/12 of a cycle are enough: half a cycle more only flips the sign,
        // which the squares ignore.
        double[] strengths = [.. Enumerable.Range(0, 6).Select(step =>
        {
            patch.Show(new(0.8, 0, step / 12.0, cycles));
            return Measure(pictures: 1).Sum(light => Math.Pow(light - 0.5, 2));
        })];
        Assert.All(strengths, strength => Assert.Equal(strengths.Average(), strength, strengths.Average() / 100));
    }

    [Fact]
    public void A_patch_of_grains_lies_as_one_without()
    {
        Add(new(0.8, 0.1, 0.25, 9, Dither: 0.5));
        // Half of the grains leave half of the contrast, 0.8 × 0.5 = 0.4.
        Assert.Equal(0.4, Fit(Measure(), 0.1, 9, 0.25).Amplitude, 0.03);
    }

    [Fact]
    public void Patches_and_noise_add_to_each_other()
    {
        var noise = new NoiseZone(room);
        noise.Node.Fill();
        noise.Show(0.2);
        // The noise must stand still from picture to picture. Otherwise averaging would shrink its
        // deviation, and it could not be subtracted below.
        var alone = Measure();
        Assert.Equal(0.5, alone.Average(), 0.001);
        // Values that lie evenly between -0.1 and 0.1 deviate by 0.1 / √3.
        Assert.Equal(0.1 / Math.Sqrt(3), Math.Sqrt(alone.Average(value => Math.Pow(value - 0.5, 2))), 0.0006);
        Assert.InRange(alone.Min(), 0.398, 0.402);

        Add(new(0.3, 0, 0, 9));
        Add(new(0.2, 0.5, 0, 17));
        // Takes the noise away and puts back the mean light that Fit expects.
        var added = Measure().Zip(alone, (all, before) => all - before + 0.5).ToArray();
        Assert.Equal(0.3, Fit(added, 0, 9, 0).Amplitude, 0.003);
        Assert.Equal(0.2, Fit(added, 0.5, 17, 0).Amplitude, 0.002);
    }

    /// <summary>How strong a patch is, how wide in comparison with what it should be, and how many stripes it has.</summary>
    private static (double Amplitude, double Size, double Cycles) Fit(double[] light, double orientation, double cycles, double phase)
    {
        // Least squares against three patterns: the patch itself and its change with size and with
        // cycles. Being a first-order estimate, it holds only near the expected values. With an
        // amplitude of 0.5, a width / wide of 0.01 means a size of 1.02.
        double energy = 0, wide = 0, fine = 0, strength = 0, width = 0, fineness = 0;
        var (sin, cos) = Math.SinCos(orientation * Math.PI);
        for (var i = 0; i < light.Length; i++)
        {
            // Pixel centres, from -0.5 to 0.5 across the room, with y pointing up while rows count
            // down.
            var (x, y) = ((i % Width + 0.5) / Width - 0.5, 0.5 - (i / Width + 0.5) / Width);
            var along = x * cos + y * sin;
            var (wave, slope) = Math.SinCos(2 * Math.PI * (cycles * along + phase));
            // A standard deviation of 1/8 of the room. In the next step, the -1 keeps a stronger
            // patch from passing for a wider one, since 64 r² averages 1 under the squared window.
            var window = Math.Exp(-32 * (x * x + y * y));
            // How the patch would change if it were wider, or its stripes finer.
            var (wider, finer) = ((64 * (x * x + y * y) - 1) * wave * window, 2 * Math.PI * along * slope * window);
            var seen = light[i] / 0.5 - 1;
            energy += wave * window * wave * window;
            wide += wider * wider;
            fine += finer * finer;
            strength += wave * window * seen;
            width += wider * seen;
            fineness += finer * seen;
        }
        var amplitude = strength / energy;
        return (amplitude, 1 + width / wide / amplitude, cycles + fineness / fine / amplitude);
    }

    private Gabor Add(GaborFeatures features)
    {
        var gabor = new Gabor(room);
        gabor.Node.Fill();
        // Laid out before Show, so that the features meet a node that already fills the room.
        host.Engine.Arrange();
        gabor.Show(features);
        return gabor;
    }

    private double[] Measure(int pictures = 20)
    {
        var light = new double[Width * Width];
        for (var picture = 0; picture < pictures; picture++)
        {
            host.StepFrame();
            using var seen = host.Picture();
            var pixels = seen.GetPixelSpan();
            for (var i = 0; i < light.Length; i++)
            {
                // Rows may be padded, hence RowBytes. One channel of the four is enough, as the
                // stimuli are gray.
                var value = pixels[i / Width * seen.RowBytes + i % Width * 4] / 255.0;
                // Undoes the sRGB curve, because light adds up linearly and byte values do not:
                // 188 of 255 is about half the light.
                light[i] += (value <= 0.04045 ? value / 12.92 : Math.Pow((value + 0.055) / 1.055, 2.4)) / pictures;
            }
        }
        return light;
    }
}
