using static Brisel.Tasks.Cognitive.DogsAndMonkeysSequenceGenerator;
using static Brisel.Tasks.Cognitive.RuleSwitchSequenceGenerator;

namespace Brisel.Tasks.Cognitive.Tests;

public sealed class OrderTests
{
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

    [Fact]
    public void Uneven_counts_get_the_strictest_limit_that_they_can_meet()
    {
        for (var i = 0; i < 6 * 6 * 6 * 6; i++)
        {
            var (a, b, c, d) = (i % 6, i / 6 % 6, i / 36 % 6, i / 216);
            var order = DogsAndMonkeysSequenceGenerator.GenerateStimList(a, b, c, d);
            Assert.Equal([a, b, c, d], Enum.GetValues<Stim>().Select(stim => order.Count(other => other == stim)));
            var (sides, types) = (Runs(order, stim => stim.IsRight), Runs(order, stim => stim.IsTarget));
            var longest = Math.Max(sides, types);
            foreach (var limit in (int[])[3, 4, 6])
            {
                if (longest <= limit) break;
                if (Exists(limit, a, b, c, d)) Assert.Fail($"{a} {b} {c} {d}: {limit} {longest} {string.Join(' ', order)}");
            }
        }

        static int Runs(List<Stim> order, Func<Stim, bool> kind) => order.Select(kind).Distinct().Count() < 2 ? 1 : LongestRun(order, kind);
    }

    private static bool Exists(int limit, params int[] counts)
    {
        var dead = new HashSet<(int, int, int, int, int, int, Stim)>();
        var bySide = counts[0] + counts[2] > 0 && counts[1] + counts[3] > 0;
        var byType = counts[0] + counts[1] > 0 && counts[2] + counts[3] > 0;
        return Go(0, 0, default);

        bool Go(int side, int type, Stim last)
        {
            if (counts.Sum() == 0) return true;
            if (!dead.Add((counts[0], counts[1], counts[2], counts[3], side, type, last))) return false;
            foreach (var next in Enum.GetValues<Stim>())
            {
                if (counts[(int)next] == 0) continue;
                var (s, t) = (next.IsRight == last.IsRight ? side + 1 : 1, next.IsTarget == last.IsTarget ? type + 1 : 1);
                if ((bySide && s > limit) || (byType && t > limit)) continue;
                counts[(int)next]--;
                var found = Go(s, t, next);
                counts[(int)next]++;
                if (found) return true;
            }
            return false;
        }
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
