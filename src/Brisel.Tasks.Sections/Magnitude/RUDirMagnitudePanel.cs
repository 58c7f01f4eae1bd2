/*
 * Asks which of two numbers is larger, with whole numbers or fractions as the settings say.
 * Practice and assessment each take their pairs from the number set and pass them through Mix, and
 * Compare turns a pair into two cards and the side that is right. Each choice is then logged and
 * counted in Record, and Summarize closes the counts.
 */
using Brisel.Tasks.Cognitive;
using Quarl.Host;

namespace Brisel.Tasks.Sections;

/// <summary>Which of two numbers is larger?</summary>
public sealed class RUDirMagnitudePanel : RUDirComparisonPanel<RUDirMagnitudeTaskStageInfo, NumberPair>
{
    private const float NumberSize = 280;

    protected override string Subtitle => Instructions;

    protected override string Instructions => "Pick the larger number.";

    protected override string PracticeTip => "Be fast and accurate.";

    /// <summary>
    /// Each set has one example for either side: 23 is larger on the right and 48 on the left, as
    /// are 2/3 on the right and 3/16 (0.1875 against 0.125) on the left.
    /// </summary>
    protected override IReadOnlyList<Comparison> Examples => StageInfo.NumberType == NumberSetLabel.WholeNumbers
        ? [Compare("14", "23"), Compare("48", "36")]
        : [Compare("1/3", "2/3"), Compare("3/16", "1/8")];

    /// <summary>Puts pairs into a random order, and turns some of them round, at most half.</summary>
    internal static IReadOnlyList<NumberPair> Mix(NumberPair[] pairs)
    {
        var turned = 0;
        return Array.ConvertAll(pairs.Shuffled(), pair =>
        {
            // The limit is tested first, and half is rounded down: of 5 pairs at most 2 are
            // turned, and chance may turn fewer.
            if (turned >= pairs.Length / 2 || Chance.Shared.Next(2) == 0) return pair;
            turned++;
            return pair.Mirrored;
        });
    }

    protected override IReadOnlyList<NumberPair> CreatePractice() => Mix(StageInfo.NumberType.ToPractiseComparing());

    protected override IReadOnlyList<NumberPair> CreateAssessment() => Mix(StageInfo.NumberType.ToCompare());

    protected override Comparison Show(NumberPair trial) => Compare(trial);

    protected override void Record(Choice<NumberPair> choice, RUDirAccumulator counts)
    {
        SectionLog.Write(MagnitudeLog.Trial, choice);
        counts.Count(choice, MagnitudeLog.IsSwitch(choice));
    }

    protected override void Summarize(RUDirAccumulator counts)
    {
        // The counts don't know the number set, so its largest number has to be filled in before
        // they are written.
        counts.MaxValue = StageInfo.NumberType.Largest();
        SectionLog.Summarize("MagnitudeComparison", MagnitudeLog.Summary, counts);
    }

    private static Comparison Compare(string left, string right) => Compare(new NumberPair(new(left), new(right)));

    internal static Comparison Compare(NumberPair pair) => new(
        card => pair.Left.AddTo(card, NumberSize),
        card => pair.Right.AddTo(card, NumberSize),
        pair.IsLeftLarger ? Direction.Left : Direction.Right);
}
