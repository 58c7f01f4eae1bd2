/*
 * Checks how roving values are drawn, when they are drawn anew, and how standards, factors and
 * display names are worked out. The distribution tests hand a fixed draw straight to a rove, so
 * that the expected numbers can be calculated by hand. Tests of a whole level build it with
 * Sample.Complete, give it a generator through InitializeRandomizers and begin a phase before they
 * read DoubleValue. The private types at the end supply the level, the count and the fixed
 * generator.
 */
using Quarl.Audio;
using Quarl.Parameters.Exceptions;

namespace Quarl.Parameters.Tests;

public class RovingTests
{
    /// <summary>
    /// A draw of 0 must give the lower end and 0.5 the middle. The linear range then gives 900 +
    /// 0.5 * 211 = 1005.5, the radial factor runs from 1000 / 2 to 1000 * 2, and the geometric
    /// middle is the square root of 900 * 1111, about 999.95.
    /// </summary>
    [Theory]
    [InlineData(0, 900, 900, 500, 900)]
    [InlineData(0.5, 1000, 1005.5, 1000, 999.9499987499374)]
    public void Each_rove_has_its_distribution(double draw, double radial, double range, double radialFactor, double geometric)
    {
        FixedDraw random = new(draw);

        Assert.Equal(radial, new LinearRadialRove { CentralValue = 1000, RovingRadius = 100 }.GetRandomValue(random));
        Assert.Equal(range, new LinearRangeRove { LowerBound = 900, UpperBound = 1111 }.GetRandomValue(random));
        Assert.Equal(radialFactor, new ExponentialRadialRove { CentralValue = 1000, RovingRadialFactor = 2 }.GetRandomValue(random), 9);
        Assert.Equal(geometric, new ExponentialRangeRove { LowerBound = 900, UpperBound = 1111 }.GetRandomValue(random), 9);
    }

    [Fact]
    public void No_value_can_be_drawn_exponentially_from_0()
    {
        // With a lower bound of 0 there is no ratio between the ends to raise to a power.
        // FindFaults tells of it beforehand, while setup and the start of the phase still go
        // through; the exception comes when the value is read.
        RovingLevel level = Sample.Complete<RovingLevel>(level => level.RovingBehavior = new ExponentialRangeRove { LowerBound = 0, UpperBound = 10 });
        Assert.Single(level.FindFaults());
        level.InitializeRandomizers(() => new(1));
        level.InitiatePhase(GenerationPhase.Task);

        Assert.Equal(
            "Nothing can be drawn exponentially between 0 and 10.", Assert.Throws<ParameterizedCompositionException>(() => level.DoubleValue).Message);
        // Multiplying a centre of 0 by any factor leaves 0, so this rove has an answer and doesn't
        // throw.
        Assert.Equal(0, new ExponentialRadialRove { CentralValue = 0, RovingRadialFactor = 2 }.GetRandomValue(new(1)));
    }

    [Fact]
    public void Whole_numbers_include_both_ends()
    {
        Random random = new(1);
        RadialIntRove rove = new() { CentralValue = 8, RovingRadius = 2 };

        // The upper end, 8 + 2 = 10, must turn up too, although Random.Next excludes its upper
        // bound. The seed makes the 200 draws repeatable.
        Assert.Equal([6, 7, 8, 9, 10], Enumerable.Range(0, 200).Select(_ => rove.GetRandomValue(random)).Distinct().Order());
    }

    [Theory]
    [InlineData(GenerationPhase.Instance, false, false, false)]
    [InlineData(GenerationPhase.Interval, true, true, false)]
    [InlineData(GenerationPhase.Trial, true, false, true)]
    [InlineData(GenerationPhase.Task, true, false, false)]
    public void A_value_is_drawn_anew_when_its_phase_begins(GenerationPhase frequency, bool isKept, bool changesOnInterval, bool changesOnTrial)
    {
        RovingLevel level = Sample.Complete<RovingLevel>(level => level.GenerationFrequency = frequency);
        Random random = new(1);
        level.InitializeRandomizers(() => random);
        level.InitiatePhase(GenerationPhase.Task);

        var before = level.DoubleValue;
        // With Instance two successive reads already differ, so no kept value is left to follow
        // through the later phases.
        Assert.Equal(isKept, level.DoubleValue == before);
        if (!isKept) return;

        level.InitiatePhase(GenerationPhase.Interval);
        Assert.Equal(changesOnInterval, level.DoubleValue != before);
        // Read again because the interval may have replaced the value; otherwise the Interval row
        // would seem to change on the trial.
        before = level.DoubleValue;
        level.InitiatePhase(GenerationPhase.Trial);
        Assert.Equal(changesOnTrial, level.DoubleValue != before);
    }

    [Fact]
    public void Intervals_built_side_by_side_keep_their_own_values()
    {
        RovingLevel level = Sample.Complete<RovingLevel>(level => level.GenerationFrequency = GenerationPhase.Interval);
        Random shared = new(1);
        level.InitializeRandomizers(() => shared);

        // All threads share one level and one generator. Each must read back the value of the
        // interval it began itself, even while others begin theirs, and draws must not overlap,
        // since a seeded Random isn't thread-safe.
        Parallel.For(0, 20_000, _ =>
        {
            level.InitiatePhase(GenerationPhase.Interval);
            var value = level.DoubleValue;
            Assert.InRange(value, 40, 60);
            Assert.Equal(value, level.DoubleValue);
        });

        // A generator that two threads broke gives the same number for ever.
        Assert.NotEqual(shared.NextDouble(), shared.NextDouble());
    }

    [Fact]
    public void Standards_follow_the_target_or_stay()
    {
        FixedCount count = Sample.Complete<FixedCount>(count => count.Value = 7);
        Assert.Equal((7, 7), (count.GetValue(true), count.GetValue(false)));

        // Until a behavior is set that splits them, the standard (false) repeats the target's 7.
        count.StandardBehavior = new SplitStandardBehavior<int> { StandardValue = 3 };
        Assert.Equal((7, 3), (count.GetValue(true), count.GetValue(false)));
    }

    [Fact]
    public void Factors_and_names_of_the_stimulus_enumerations()
    {
        // For 400 the factors are the number itself, its root 20, 1, 1/20 and 1/400. SkipLast
        // drops the enumeration's last member, which has no expected factor here.
        Assert.Equal([400, 20, 1, 0.05, 0.0025], Enum.GetValues<AmplitudeFactor>().SkipLast(1).Select(factor => factor.GetFactor(400)));
        // Inverting the Rayleigh distribution at 0.5 gives the root of -2 * ln 0.5, about 1.1774.
        Assert.Equal(1.1774100225154747, AmplitudeDistribution.Rayleigh.GetFactor(new FixedDraw(0.5)), 12);
        Assert.Equal([new(2, "Block"), new(3, "Task")], SetupMethods.GenFreqBlock23());
        Assert.Equal((int)TransformRMSBehavior.Passthrough, SetupMethods.GetRMSBehaviorChoices()[0].Value);

        using LogCapture log = new();
        Assert.Equal("", GenerationPhase.MAX.ToDisplayName());
        Assert.Equal("Unexpected GenerationPhase: MAX", Assert.Single(log.Messages));
    }

    /// <summary>
    /// The attributes name inherited members and give their initial values: 50 with a radius of 10
    /// is where the bounds 40 and 60 in the parallel test come from.
    /// </summary>
    [EnumDropdownDisplay("GenerationFrequency", "Level Changes", GenerationPhase.Trial, nameof(SetupMethods.GenFreq0123))]
    [DoubleFieldDisplay("CentralValue", "Central Level", 50, 0, 90, "dB")]
    [DoubleFieldDisplay("RovingRadius", "Roving Radius", 10, 0, 90, "dB")]
    private sealed class RovingLevel : RandomizingDoubleProperty;

    [IntFieldDisplay("Value", "Count", 1, 0, 10)]
    private sealed class FixedCount : SimpleIntValueStore;

    /// <summary>
    /// Replaces NextDouble alone, so it fixes the result only for code that draws through that
    /// method.
    /// </summary>
    private sealed class FixedDraw(double draw) : Random
    {
        public override double NextDouble() => draw;
    }
}
