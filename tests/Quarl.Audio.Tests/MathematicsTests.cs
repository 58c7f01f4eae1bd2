/*
 * Checks number functions, complex arithmetic, filter design, number theory and curve drawing
 * against known results. Values and Complexes pair a computed result with the expected one and
 * feed one theory each; the calls run while the table is built, so an exception in one row takes
 * the whole table with it. Filter taps are judged by GetGain, which computes their effect on one
 * frequency. The drawing functions report pixels through a callback, and the tests collect them in
 * a list to check their order and neighbourhood.
 */
using Quarl.Mathematics;
using Quarl.Mathematics.FIRFilters;

namespace Quarl.Audio.Tests;

public class MathematicsTests
{
    /// <summary>
    /// Each row is the computed value, then the expected one, mostly at an edge. Repeat includes
    /// its lower bound but not its upper one: -5 lands on 0. PingPong turns back at the end: 3
    /// between 0 and 2 gives 1. RoundClamp takes 254.5 to the even neighbour 254. SmoothStep at
    /// 0.25 is 3 * 0.0625 - 2 * 0.015625 = 0.15625. SmoothDamp must stop at its target of 10 even
    /// when it arrives with a velocity of 1000.
    /// </summary>
    public static TheoryData<double, double> Values => new()
    {
        { GeneralMath.Mod(-1, 5), 4 },
        { GeneralMath.Mod(-1.5f, 5f), 3.5 },
        { GeneralMath.Clamp(5, 10, 0), 10 },
        { GeneralMath.Lerp(0.0, 10, 1.5), 10 },
        { GeneralMath.LerpUnclamped(0.0, 10, 1.5), 15 },
        { GeneralMath.InverseLerp(3.0, 3, 7), 0 },
        { GeneralMath.SmoothStep(0.0, 1, 0.25), 0.15625 },
        { GeneralMath.Repeat(5.5, 0, 5), 0.5 },
        { GeneralMath.Repeat(-0.5, 0, 5), 4.5 },
        { GeneralMath.Repeat(-5, 0, 5), 0 },
        { GeneralMath.PingPong(3, 0, 2), 1 },
        { GeneralMath.PingPong(-1, 2), 1 },
        { GeneralMath.PingPong(2.5, 2), 1.5 },
        { GeneralMath.CeilingToPowerOfTwo(1025), 2048 },
        { GeneralMath.CeilingToPowerOfTwo(0), 0 },
        { GeneralMath.ToNextExponentOf2(1024), 10 },
        { GeneralMath.ToNextExponentOf2(1025), 11 },
        { GeneralMath.Sinc(0.5), 2 / Math.PI },
        { GeneralMath.Accuracy(0, 0), 0 },
        { GeneralMath.SafeAverage([], -1), -1 },
        { GeneralMath.SafeAverage([1, 2]), 1.5 },
        { GeneralMath.SmoothDamp(0.0, 10, 0, 1, 100, 0.1).position, 0.1726 },
        { GeneralMath.SmoothDamp(0.0, 10, 0, 1, 100, 0.1).velocity, 3.2758 },
        { GeneralMath.SmoothDamp(9.99, 10, 1000, 0.1, 1e6, 1).position, 10 },
        { ByteMath.RoundClamp(254.5), 254 },
        { ByteMath.RoundClamp(-3.0), 0 },
        { ByteMath.RoundRepeat(255.0), 0 },
        { ByteMath.FloorRepeat(-1.5), 255 },
        { CustomRandom.RayleighDistribution(1 - Math.Exp(-0.5)), 1 },
        { CustomRandom.NormalDistribution(3, 2, Math.Exp(-0.5), 0), 5 },
        { Bessel.Bessi0(0), 1 },
        { Bessel.Bessi(2, 1), 0.135747669767 },
        { Bessel.Bessi(3, -1), -0.022168424924 },
        { Bessel.Bessi(40, 1e-17), 0 },
    };

    /// <summary>
    /// The tolerance is absolute, so rows with an expected 0 only prove that the result is tiny and
    /// not NaN.
    /// </summary>
    [Theory]
    [MemberData(nameof(Values))]
    public void Functions_have_known_values(double actual, double expected) => Assert.Equal(expected, actual, 1e-4);

    [Fact]
    public void Numbers_are_nearly_equal_within_their_last_places()
    {
        // The tolerance is relative and lies between 1e-15 and 1e-14 for numbers around 1, that
        // is, between about 5 and 45 steps of a double. Next to 0 there is no slack at all, and
        // NaN equals nothing, itself included.
        Assert.True(GeneralMath.Approximately(1, 1 + 1e-15));
        Assert.False(GeneralMath.Approximately(1, 1 + 1e-14));
        Assert.False(GeneralMath.Approximately(0, 1e-300));
        Assert.False(GeneralMath.Approximately(double.NaN, double.NaN));
    }

    [Fact]
    public void A_bessel_cache_follows_its_argument()
    {
        var cache = new Bessel.DoubleBesselCache();
        // The argument changes and then returns, so values kept for the previous argument would be
        // noticed at the second and third turn.
        foreach (var argument in (double[])[2, 3, 2])
        {
            for (var order = 0; order < 6; order++) Assert.Equal(Bessel.Bessi(order, argument), Bessel.Bessi(order, argument, cache), 1e-14);
        }

        Assert.Throws<ArgumentOutOfRangeException>(() => Bessel.Bessi(-1, 1));
    }

    [Fact]
    public void Equal_numbers_count_as_one()
    {
        // A HashSet compares hash codes before it asks for equality, so nearly equal numbers need
        // the same hash code as well. 0.1 + 0.2 and 0.3 are neighbouring doubles.
        Assert.Single(new HashSet<Complex64> { new(0.3, 1), new(0.1 + 0.2, 1) });
        Assert.Single(new HashSet<Complex32> { new(0.3f, 1), new(MathF.BitIncrement(0.3f), 1) });
    }

    /// <summary>
    /// Computed value first, then the expected one; real numbers and Complex32 are converted to
    /// Complex64. The rows with -0.0 hold that a negative zero doesn't flip the result to the other
    /// side of the cut: the root of -4 stays 2i and the phase of -1 stays pi. The row with 1e300
    /// would overflow if the magnitude were computed from plain squares.
    /// </summary>
    public static TheoryData<Complex64, Complex64> Complexes => new()
    {
        { new Complex64(1, 1) / new Complex64(1, 1), 1 },
        { Complex64.One / new Complex64(0, 2), new(0, -0.5) },
        { Complex64.Zero.Reciprocal(), 0 },
        { new Complex64(-4, -0.0).SquareRoot(), new(0, 2) },
        { Complex64.Zero.Power(0), 1 },
        { Complex64.Pow(new(0, 1), 2), -1 },
        { Complex64.Log(-1), new(0, Math.PI) },
        { Complex64.Exp(new(0, Math.PI)), -1 },
        { Complex64.Sin(Complex64.Asin(new(0.3, 0.4))), new(0.3, 0.4) },
        { Complex64.Cos(Complex64.Acos(new(0.3, -0.4))), new(0.3, -0.4) },
        { Complex64.Tan(Complex64.Atan(new(-0.3, 0.4))), new(-0.3, 0.4) },
        { new Complex64(3, 4).Rotation(Math.PI / 2), new(-4, 3) },
        { new Complex64(-1, -0.0).Phase, Math.PI },
        { new Complex64(1e300, 1e300).Magnitude / 1e300, Math.Sqrt(2) },
        { Complex32.Sqrt(new(-4, 0)), new(0, 2) },
    };

    /// <summary>
    /// The distance between both numbers is compared, so one tolerance covers the real and the
    /// imaginary part.
    /// </summary>
    [Theory]
    [MemberData(nameof(Complexes))]
    public void Complex_numbers_follow_their_rules(Complex64 actual, Complex64 expected) => Assert.Equal(0, (actual - expected).Magnitude, 1e-12);

    [Fact]
    public void Complex_numbers_have_an_infinity_and_no_equal_to_nothing()
    {
        // Division by zero gives infinity, while Reciprocal of zero, in the table above, gives 0.
        // Callers can't swap one for the other.
        Assert.Equal(Complex64.PositiveInfinity, new Complex64(1, 2) / 0);
        Assert.True((Complex64.Zero / Complex64.Zero).IsNaN());
        Assert.False(Complex64.NaN == new Complex64(double.NaN, 0));
        // The operator == is tolerant too, in line with the hash codes.
        Assert.True(Complex64.One == 1 + 1e-15);
        Assert.Equal("(1.5, -2)", new Complex64(1.5, -2).ToString());
        Assert.Equal("(1.50, -2.00)", new Complex64(1.5, -2).ToString("F2"));
    }

    [Theory]
    [InlineData(200)]
    [InlineData(201)]
    public void A_band_pass_lets_its_band_through_and_nothing_else(int order)
    {
        // An even order gives an odd number of taps with one in the middle, an odd order has none
        // there; both must be symmetric and have a gain of 1 at the centre of the band.
        var taps = FIRButterworth.BandpassCoefficients(order, 1000, 2000, 44100);

        Assert.Equal(order + 1, taps.Length);
        Assert.Equal(taps, taps.Reverse());
        Assert.Equal(1, GetGain(taps, 1500), 1e-9);
        Assert.True(GetGain(taps, 300) < 0.01 && GetGain(taps, 3000) < 0.01);
    }

    /// <summary>
    /// At 44100 samples a second nothing above 22050 Hz can be represented. A band that begins
    /// below that limit still passes 19000 Hz, even if it ends far above; one that lies wholly
    /// above, or has no width, must give silence.
    /// </summary>
    [Theory]
    [InlineData(15000, 30000, 1)]
    [InlineData(15000, 100000, 1)]
    [InlineData(25000, 30000, 0)]
    [InlineData(1000, 1000, 0)]
    public void A_band_pass_lets_nothing_else_through_where_its_band_ends_above_all_that_can_be_heard(double low, double high, double within)
    {
        var taps = FIRButterworth.BandpassCoefficients(510, low, high, 44100);
        Assert.Equal(0, GetGain(taps, 5000), 0.01);
        Assert.Equal(within, GetGain(taps, 19000), 0.01);
    }

    [Fact]
    public void Numbers_fall_into_primes()
    {
        Assert.Equal([2, 3, 5, 7, 11, 13, 17, 19, 23, 29], NumberTheory.PrimesUpTo(30));
        // The factors come in ascending order and as often as they divide the number.
        Assert.Equal([2, 2, 2, 3, 3, 5], NumberTheory.Factorize(360));
        Assert.Equal([97], NumberTheory.Factorize(97));
        Assert.Equal(60, NumberTheory.LeastCommonMultiple([4, 6, 10]));
    }

    [Fact]
    public void Lines_and_curves_have_no_gaps()
    {
        var pixels = new List<(int X, int Y)>();
        BezierCurves.PlotLine(0, 0, 3, 1, (x, y) => pixels.Add((x, y)));
        Assert.Equal([(0, 0), (1, 0), (2, 1), (3, 1)], pixels);

        pixels.Clear();
        BezierCurves.PlotCubicSplineClosedCurve([10, 90, 90, 10], [10, 10, 90, 90], (x, y) => pixels.Add((x, y)));
        // Pairs each pixel with its successor and the last with the first, since the curve is
        // closed. A step of at most 1 in each direction, diagonals included, means there is no
        // gap.
        Assert.All(pixels.Zip([.. pixels.Skip(1), pixels[0]]), step =>
            Assert.True(Math.Abs(step.First.X - step.Second.X) <= 1 && Math.Abs(step.First.Y - step.Second.Y) <= 1));
        // The expected subset comes first: the four given points must be among the pixels.
        Assert.Superset(new HashSet<(int, int)>([(10, 10), (90, 10), (90, 90), (10, 90)]), pixels.ToHashSet());

        Action[] curves =
        [
            () => BezierCurves.PlotQuadBezierSeg(10, 10, 60, 90, 90, 20, (x, y) => pixels.Add((x, y))),
            () => BezierCurves.PlotCubicBezier(10, 10, 200, 90, -90, 90, 90, 20, (x, y) => pixels.Add((x, y))),
        ];
        // The curves draw into the one shared list, which must be emptied before each, or the
        // first pixel would belong to the previous curve.
        foreach (var plot in curves)
        {
            pixels.Clear();
            plot();
            Assert.Equal(((10, 10), (90, 20)), (pixels[0], pixels[^1]));
            Assert.All(pixels.Zip(pixels.Skip(1)), step =>
                Assert.True(Math.Abs(step.First.X - step.Second.X) <= 1 && Math.Abs(step.First.Y - step.Second.Y) <= 1));
        }
        // The middle of the curve lies half way between the middle of its ends and the point that bends it.
        pixels.Clear();
        BezierCurves.PlotQuadBezierSeg(0, 0, 50, 100, 100, 0, (x, y) => pixels.Add((x, y)));
        Assert.Contains((50, 50), pixels);

        pixels.Clear();
        BezierCurves.SetPixel(0, 0, 10, 10, (x, y) => pixels.Add((x, y)));
        // At the corner only pixels without negative coordinates are reported, column by column.
        Assert.Equal([(0, 0), (0, 1), (0, 2), (1, 0), (1, 1), (2, 0)], pixels);
    }

    /// <summary>
    /// Size of the sum of all taps, each turned by its delay at the given frequency. Taking the
    /// magnitude drops the delay of the filter as a whole; 1 means that a tone keeps its strength.
    /// </summary>
    private static double GetGain(double[] taps, double frequency) => taps.Index().Aggregate(
        Complex64.Zero, (sum, tap) => sum + Complex64.FromPolarCoordinates(tap.Item, -2 * Math.PI * frequency * tap.Index / 44100)).Magnitude;
}
