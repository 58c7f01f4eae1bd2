using Quarl.Host;
using static Brisel.Tasks.Cognitive.RuleSwitchSequenceGenerator;

namespace Brisel.Tasks.Cognitive;

/// <summary>Rule switch trials in batches: a rule holds for two to four of them, and then the other one does.</summary>
public static class RuleSwitchSetMaker
{
    /// <summary>Two trials for each rule, which change with every trial.</summary>
    public static List<Trial> ConstructPracticeSet(params ProblemType[] rules)
    {
        Trial[] trials = [.. MixedPractice.Where(trial => rules.Contains(trial.Rule))];
        Chance.Shared.Shuffle(trials);
        return [.. trials.GroupBy(trial => trial.Rule).SelectMany(rule => rule.Index()).OrderBy(trial => trial.Index).Select(trial => trial.Item)];
    }

    /// <summary>Nothing comes twice in a row, and no shape or color more than four times.</summary>
    /// <param name="sets">How often each shape comes in each color, by each rule.</param>
    /// <param name="rules">One rule or both, the first one first.</param>
    public static List<Trial> ConstructSet(int sets, params ProblemType[] rules) => new BatchGenerator(sets, rules).GenerateTrials();

    private sealed class BatchGenerator(int sets, ProblemType[] rules) : Generator(sets, rules)
    {
        private ProblemType[] order = [];

        protected override bool InitializeAttempt(int attemptNumber)
        {
            order = [.. DrawBatches()];
            return base.InitializeAttempt(attemptNumber);
        }

        protected override bool TestElement(int elementType) =>
            Kinds[elementType].Rule == order[CurrentSequence.Count] && (CurrentSequence.Count == 0 || CurrentSequence[^1] != elementType);

        /// <summary>The rule of each trial. Both rules need as many batches, or the first one more: else two of the same would meet.</summary>
        private IEnumerable<ProblemType> DrawBatches()
        {
            List<int>[] sizes;
            do sizes = [.. rules.Select(_ => DrawSizes())];
            while (rules.Length > 1 && sizes[0].Count - sizes[1].Count is not (0 or 1));
            return rules.Zip(sizes).SelectMany(rule => rule.Second.Select((size, batch) => (rule.First, size, batch)))
                .OrderBy(batch => batch.batch)
                .SelectMany(batch => Enumerable.Repeat(batch.First, batch.size));
        }

        /// <summary>No trial is left over, since a batch has at least two.</summary>
        private List<int> DrawSizes()
        {
            var sizes = new List<int>();
            for (var left = Kinds.Length / rules.Length * Sets; left > 0; left -= sizes[^1])
            {
                int size;
                do size = Chance.Shared.Next(2, 5);
                while (left - size is < 0 or 1);
                sizes.Add(size);
            }
            return sizes;
        }
    }
}
