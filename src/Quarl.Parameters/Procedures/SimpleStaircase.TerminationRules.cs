/*
 * Offers the rules that can end a staircase: a number of reversals, a number of trials, or a
 * duration. Each gets both counts through IsDone and looks only at what it needs.
 */
namespace Quarl.Parameters.Algorithms.SimpleStaircase;

/// <summary>When a staircase of single trials ends.</summary>
[PropertyGroupTitle("Termination Rule")]
[PropertyGroupInfo("When the staircase ends.")]
public interface ITerminationRule : IPropertyGroup
{
    bool IsDone(int trials, int reversals);
}

[PropertyChoiceTitle("Total Reversal Count")]
[PropertyChoiceInfo("After so many changes between harder and easier.")]
[IntFieldDisplay("Value", "Reversal Count", 12, 1, 10000, "reversals")]
public sealed class ReversalCountTermination : SimpleValueStore<int>, ITerminationRule
{
    /// <summary>
    /// Reaching the value is enough: with 12, the twelfth reversal ends it.
    /// </summary>
    public bool IsDone(int trials, int reversals) => reversals >= Value;
}

[PropertyChoiceTitle("Trial Count")]
[PropertyChoiceInfo("After so many trials.")]
[IntFieldDisplay("Value", "Trial Count", 40, 1, 10000, "trials")]
public sealed class TrialCountTermination : SimpleValueStore<int>, ITerminationRule
{
    public bool IsDone(int trials, int reversals) => trials >= Value;
}

public sealed class TestDurationTermination : TestDuration, ITerminationRule
{
    /// <summary>
    /// Both counts are ignored, as IsOver from TestDuration decides alone.
    /// </summary>
    public bool IsDone(int trials, int reversals) => IsOver;
}
