/*
 * Lays down what is logged when two numbers are compared: one record for each choice, and one for
 * the counts of a section. RUDirMagnitudePanel writes Trial after a choice and passes the same
 * choice through IsSwitch into the counts, so the logged switches and the counted ones follow one
 * rule.
 */
using Brisel.Shell;

namespace Brisel.Tasks.Sections;

/// <summary>What the comparison of numbers writes down of each section.</summary>
internal static class MagnitudeLog
{
    public static readonly LogRecord<Choice<NumberPair>> Trial = new("RUDirMagnitude", "After each trial:")
    {
        Choice<NumberPair>.Beginning,
        { "LeftValue", "The number on the left.", choice => (double)choice.Trial.Left.Value },
        { "LeftString", "The same as it was written.", choice => choice.Trial.Left.Text },
        { "RightValue", "The number on the right.", choice => (double)choice.Trial.Right.Value },
        { "RightString", "The same as it was written.", choice => choice.Trial.Right.Text },
        { "Ratio", "The left number divided by the right one.", choice => (double)choice.Trial.Left.Value / choice.Trial.Right.Value },
        { "AbsoluteDifference", "How far they are apart.", choice => (double)Math.Abs(choice.Trial.Left.Value - choice.Trial.Right.Value) },
        Choice<NumberPair>.Times,
        { "AnsweredCorrectly", "Whether the larger number was chosen.", choice => choice.IsCorrect },
        { "IsSwitch", "Whether the larger number was on the other side in the trial before.", choice => IsSwitch(choice) },
        { "IsNoResponse", "Whether there was no answer.", choice => !choice.IsAnswered },
    };

    public static readonly LogRecord<RUDirAccumulator> Summary = RUDirAccumulator.DescribeNumbers(
        "MagnitudeComparison", switches: "trials whose larger number was on the other side than before");

    /// <summary>
    /// The first trial has none before it, so it is no switch. If 14 and 23 are followed by 48 and
    /// 36, the larger number moves from right to left, which is one.
    /// </summary>
    public static bool IsSwitch(Choice<NumberPair> choice) =>
        choice.Before is { } before && before.IsLeftLarger != choice.Trial.IsLeftLarger;
}
