/*
 * Tests the drawing of trial orders, weighted random choice, combinations and running statistics.
 * Orders come from ElementTypeSequenceGenerator, partly through a nested subclass that relaxes its
 * rule from attempt to attempt. Random results are compared with expected counts within a margin,
 * the others with values worked out by hand.
 */
using Quarl.Host;
using Quarl.Mathematics;

namespace Quarl.Audio.Tests;

public class TrialOrderTests
{
    /// <summary>No element twice in a row; from the second attempt on, a given number of repetitions is allowed.</summary>
    private sealed class Alternating(int attempts, params int[] counts) : ElementTypeSequenceGenerator(counts)
    {
        /// <summary>
        /// Set at the start of an attempt and read by TestElement as the number of repetitions
        /// allowed.
        /// </summary>
        private int attempt;

        /// <summary>
        /// Returning false ends the search, so attempts numbered 0 up to attempts - 1 are made. The
        /// base class is given 0 whatever the attempt, and its answer is not used.
        /// </summary>
        protected override bool InitializeAttempt(int attemptNumber)
        {
            base.InitializeAttempt(0);
            attempt = attemptNumber;
            return attemptNumber < attempts;
        }

        /// <summary>
        /// Adds the repetition that the candidate would make to those already in the sequence. The
        /// default of -1 equals no element type, so the first element never counts as a repetition.
        /// </summary>
        protected override bool TestElement(int elementType) =>
            CurrentSequence.Zip(CurrentSequence.Skip(1)).Count(pair => pair.First == pair.Second)
                + (CurrentSequence.LastOrDefault(-1) == elementType ? 1 : 0) <= attempt;
    }

    [Fact]
    public void An_order_holds_every_element_and_keeps_to_its_rule()
    {
        for (var run = 0; run < 20; run++)
        {
            var order = new Alternating(1, 5, 5, 4).GenerateFullList()!;
            Assert.Equal([5, 5, 4], Enumerable.Range(0, 3).Select(type => order.Count(element => element == type)));
            Assert.All(order.Zip(order.Skip(1)), pair => Assert.NotEqual(pair.First, pair.Second));
        }
    }

    [Fact]
    public void Where_no_order_fits_the_next_attempt_begins_until_none_is_allowed()
    {
        // Four of one kind and one of another make at least two repetitions, as in 0 0 1 0 0.
        // Attempts 0 and 1 allow fewer and give null; a third attempt allows two and succeeds.
        Assert.Null(new Alternating(2, 4, 1).GenerateFullList());
        Assert.Equal(5, new Alternating(3, 4, 1).GenerateFullList()!.Count);
        // Nothing to order gives an empty list, whereas null means that no order was found.
        Assert.Empty(new ElementTypeSequenceGenerator(0, 0).GenerateFullList()!);
        var refused = Assert.Throws<ArgumentException>(() => new ElementTypeSequenceGenerator(1, -1));
        Assert.StartsWith("elementCount[1] cannot be less than zero (-1).", refused.Message);
    }

    [Fact]
    public void Frequent_elements_come_first_more_often()
    {
        using var host = new HeadlessHost();
        // Two of the three elements are of type 0, so it should lead in 2/3 of 3000 orders. The
        // standard deviation is about 26, well within the margin of 150.
        var firsts = Enumerable.Range(0, 3000).Count(_ => new ElementTypeSequenceGenerator(2, 1).GenerateFullList()![0] == 0);
        Assert.Equal(2000, firsts, 150.0);
    }

    [Fact]
    public void Weights_decide_how_often_an_index_is_drawn()
    {
        using var host = new HeadlessHost();
        // Sorted by index, so that position i holds the count of index i. An index that is never
        // drawn is missing, and the shorter array fails the comparison.
        int[] Count(Func<int> draw) => [.. Enumerable.Range(0, 8000).CountBy(_ => draw()).OrderBy(count => count.Key).Select(count => count.Value)];

        Assert.Equal([2000, 6000], Count(() => Probability.GetRandomIndexBasedOnWeights([1, 3])), Near);
        Assert.Equal([4000, 4000], Count(() => Probability.GetRandomIndexBasedOnWeights([0, 0])), Near);
        // The expected counts stand as 2 : 1 : 2 : 3, which is the distance from the previous
        // index 1, plus one.
        Assert.Equal([2000, 1000, 2000, 3000], Count(() => Probability.GetIndexWIthPreviousLowerProbability(4, 1)), Near);
        Assert.Equal(-1, Probability.GetRandomIndexBasedOnWeights(null));
    }

    /// <summary>
    /// With 8000 draws the standard deviation is at most about 45, so chance alone hardly ever
    /// reaches 250.
    /// </summary>
    private static bool Near(int expected, int actual) => Math.Abs(expected - actual) < 250;

    [Fact]
    public void All_combinations_come_once()
    {
        // Order counts and values may repeat, which makes 3 * 3 = 9 pairs. Tuples compare by
        // value, as Distinct needs.
        var combinations = Combinatorics.AllCombinationsGenerator([1, 2, 3], 2).Select(pair => (pair[0], pair[1])).ToArray();
        Assert.Equal(9, combinations.Length);
        Assert.Equal(9, combinations.Distinct().Count());
    }

    [Fact]
    public void Statistics_run_along()
    {
        var plain = new StatsAccumulator();
        // NaN is not counted. The other eight have mean 40 / 8 = 5 and squared deviations that add
        // up to 32, divided by 8 - 1.
        foreach (var value in (double[])[2, 4, 4, 4, 5, 5, 7, 9, double.NaN]) plain.Append(value);
        Assert.Equal((8, 5.0), (plain.Count, plain.Mean));
        Assert.Equal(32 / 7.0, plain.Variance, 1e-12);

        var weighted = new WeightedStatsAccumulator();
        // Entries of zero or negative weight change nothing. The rest give (1 + 3 * 3) / 4 = 2.5
        // and a variance of (2.25 + 3 * 0.25) / 4, divided by the whole weight and not by one
        // less.
        foreach (var (value, weight) in ((double, double)[])[(1, 1), (3, 3), (100, 0), (100, -1)]) weighted.Append(value, weight);
        Assert.Equal((4, 2.5, 0.75), (weighted.Weight, weighted.Mean, weighted.Variance));

        var trials = new TrialStats();
        foreach (var time in (double[])[1, 2, 3]) trials.Hit(time);
        trials.Miss(5);
        // Counts as a trial but brings no time: accuracy is 3 / 5, while the average time is (1 +
        // 2 + 3 + 5) / 4 = 2.75.
        trials.NoResponse();
        Assert.Equal((3, 1, 1, 5, 0.6), (trials.Hits, trials.Misses, trials.NoResponses, trials.Trials, trials.HitAccuracy));
        Assert.Equal((2.75, 2.0, 5.0), (trials.AverageReactionTime, trials.HitAverageReactionTime, trials.MissAverageReactionTime));
    }
}
