/*
 * Checks the trial orders of three generators: both rule switch generators, and the one for dogs
 * and monkeys. The rule switch orders are generated 20 times per case and tested for equal counts
 * and for the length of their runs, which LongestRun measures. For dogs and monkeys, LimitOf reads
 * off the strictest limit that an order keeps, and it must equal the one that StrictestLimit finds
 * by search or that a case states.
 */
using static Brisel.Tasks.Cognitive.DogsAndMonkeysSequenceGenerator;
using static Brisel.Tasks.Cognitive.RuleSwitchSequenceGenerator;

namespace Brisel.Tasks.Cognitive.Tests;

public sealed class OrderTests
{
    /// <summary>
    /// Must go from strict to loose, because First picks the earliest that fits. The last one fits
    /// any order, so First always finds something.
    /// </summary>
    private static readonly int[] Limits = [3, 4, 6, int.MaxValue];

    [Theory]
    [InlineData(5, ProblemType.Color)]
    [InlineData(250, ProblemType.Shape)]
    [InlineData(1, ProblemType.Color, ProblemType.Shape)]
    [InlineData(8, ProblemType.Color, ProblemType.Shape)]
    [InlineData(125, ProblemType.Color, ProblemType.Shape)]
    public void No_rule_shape_or_color_comes_more_than_four_times_in_a_row(int sets, params ProblemType[] rules)
    {
        for (var run = 0; run < 20; run++)
        {
            var order = RuleSwitchSequenceGenerator.GenerateStimList(sets, rules);
            Assert.Equal(4 * rules.Length, order.Distinct().Count());
            Assert.All(order.CountBy(trial => trial), kind => Assert.Equal(sets, kind.Value));
            Assert.InRange(LongestRun(order, trial => trial.Shape), 1, 4);
            Assert.InRange(LongestRun(order, trial => trial.Color), 1, 4);
            if (rules.Length > 1) Assert.InRange(LongestRun(order, trial => trial.Rule), 1, 4);
        }
    }

    [Theory]
    [InlineData(1, ProblemType.Color)]
    [InlineData(10, ProblemType.Shape)]
    [InlineData(1, ProblemType.Shape, ProblemType.Color)]
    [InlineData(25, ProblemType.Color, ProblemType.Shape)]
    public void A_rule_holds_for_two_to_four_trials_and_nothing_comes_twice_in_a_row(int sets, params ProblemType[] rules)
    {
        for (var run = 0; run < 20; run++)
        {
            var order = RuleSwitchSetMaker.ConstructSet(sets, rules);
            Assert.Equal(rules[0], order[0].Rule);
            Assert.All(order.CountBy(trial => trial), kind => Assert.Equal(sets, kind.Value));
            Assert.Equal((4 * rules.Length, 1), (order.Distinct().Count(), LongestRun(order, trial => trial)));
            Assert.InRange(LongestRun(order, trial => trial.Shape), 1, 4);
            // With one rule the whole order is a single batch, so its length has no bound.
            if (rules.Length == 1) continue;
            var changes = order.Index().Where(trial => trial.Index == 0 || trial.Item.Rule != order[trial.Index - 1].Rule).Select(trial => trial.Index);
            // Pairs the start of each batch with the start of the next, and the last with the end
            // of the order. Starts at 0, 3 and 5 in 8 trials give batches of 3, 2 and 3.
            Assert.All(changes.Zip([.. changes.Skip(1), order.Count]), batch => Assert.InRange(batch.Second - batch.First, 2, 4));
        }
        Assert.Equal(2 * rules.Length, RuleSwitchSetMaker.ConstructPracticeSet(rules).Count);
        if (rules.Length > 1) Assert.Equal(1, LongestRun(RuleSwitchSetMaker.ConstructPracticeSet(rules), trial => trial.Rule));
    }

    [Fact]
    public void Uneven_counts_get_the_strictest_limit_that_they_can_meet()
    {
        const int most = 5;
        var counts = from left in Enumerable.Range(0, most + 1)
                     from right in Enumerable.Range(0, most + 1)
                     from otherLeft in Enumerable.Range(0, most + 1)
                     from otherRight in Enumerable.Range(0, most + 1)
                     select new[] { left, right, otherLeft, otherRight };
        Assert.All(counts, rounds => Assert.Equal(StrictestLimit(rounds), LimitOf(Order(rounds))));
    }

    /// <summary>
    /// These counts are too large to search, so the expected limit is given. With 990 and 10, the
    /// ten rare trials leave at most 11 stretches for the others, about 90 in each, so not even a
    /// limit of 6 can be met.
    /// </summary>
    [Theory]
    [InlineData(3, 250, 250, 250, 250)]
    [InlineData(3, 399, 8, 8, 127)]
    [InlineData(4, 600, 100, 100, 100)]
    [InlineData(6, 1242, 46, 46, 172)]
    [InlineData(int.MaxValue, 990, 0, 0, 10)]
    [InlineData(3, 1000, 0, 0, 0)]
    public void So_do_many_trials(int limit, params int[] rounds) => Assert.Equal(limit, LimitOf(Order(rounds)));

    private static List<Stim> Order(int[] rounds)
    {
        var order = DogsAndMonkeysSequenceGenerator.GenerateStimList(rounds[0], rounds[1], rounds[2], rounds[3]);
        Assert.Equal(rounds, Enum.GetValues<Stim>().Select(stim => order.Count(other => other == stim)));
        return order;
    }

    /// <summary>The strictest of the task's limits that an order keeps. What all trials have in common doesn't count.</summary>
    private static int LimitOf(List<Stim> order)
    {
        // If all trials are on one side, the run would be as long as the order, whatever the
        // generator does. It counts as 0 then, which is why 1000 trials of one kind still keep the
        // limit of 3.
        var sides = order.DistinctBy(stim => stim.Side).Count() > 1 ? LongestRun(order, stim => stim.Side) : 0;
        var types = order.DistinctBy(stim => stim.IsTarget).Count() > 1 ? LongestRun(order, stim => stim.IsTarget) : 0;
        return Limits.First(limit => Math.Max(sides, types) <= limit);
    }

    /// <summary>Tries all orders.</summary>
    private static int StrictestLimit(int[] rounds)
    {
        var present = Enum.GetValues<Stim>().Where(stim => rounds[(int)stim] > 0).ToArray();
        var (bySide, byType) = (present.DistinctBy(stim => stim.Side).Count() > 1, present.DistinctBy(stim => stim.IsTarget).Count() > 1);
        // The runs begin at 0, so the first trial makes a run of 1 whether or not it resembles the
        // default value. Each limit needs a new set, as a dead end under 3 may be passable under
        // 4.
        return Limits.First(limit => CanGoOn(limit, [.. rounds], default, 0, 0, []));

        // Tries each trial that is left as the next one. What can follow depends only on the
        // counts left, the last trial and the two runs. A success ends the search at once, so a
        // state that is already in the set has failed or is being tried, and needs no second look.
        bool CanGoOn(int limit, int[] left, Stim last, int sideRun, int typeRun, HashSet<string> tried) =>
            left.Sum() == 0
            || tried.Add($"{string.Join(' ', left)} {last} {sideRun} {typeRun}")
            && present.Where(stim => left[(int)stim] > 0).Any(next =>
            {
                var side = next.Side == last.Side ? sideRun + 1 : 1;
                var type = next.IsTarget == last.IsTarget ? typeRun + 1 : 1;
                if ((bySide && side > limit) || (byType && type > limit)) return false;
                // Copied, so that the other choices at this step still start from the full counts.
                int[] rest = [.. left];
                rest[(int)next]--;
                return CanGoOn(limit, rest, next, side, type, tried);
            });
    }

    private static int LongestRun<T, TKind>(List<T> order, Func<T, TKind> kindOf)
    {
        var (longest, run) = (0, 0);
        for (var i = 0; i < order.Count; i++)
        {
            run = i > 0 && Equals(kindOf(order[i]), kindOf(order[i - 1])) ? run + 1 : 1;
            longest = Math.Max(longest, run);
        }
        return longest;
    }
}
