/*
 * Decides when a blockwise staircase ends and which way it steps after a block, by two kinds of
 * interchangeable rule. BlockwiseStaircaseAlgorithm passes its running counts to IsDone, and the
 * errors and length of a finished block to GetStep. It uses only the sign of GetStep's answer and
 * applies its own step sizes. The count rules and the step specifications hold settings alone, so
 * the counts come in with each call.
 */
namespace Quarl.Parameters.Algorithms.BlockwiseStaircase;

/// <summary>When a staircase of blocks ends.</summary>
[PropertyGroupTitle("Termination Rule")]
[PropertyGroupInfo("When the staircase ends.")]
public interface ITerminationRule : IPropertyGroup
{
    bool IsDone(int trials, int blocks, int reversals);
}

[PropertyChoiceTitle("Block Count")]
[PropertyChoiceInfo("After so many blocks.")]
[IntFieldDisplay("Value", "Trial Count", 10, 1, 10000, "blocks")]
public sealed class BlockCountTermination : SimpleValueStore<int>, ITerminationRule
{
    /// <summary>
    /// The caller raises blocks only when a block is complete, so this rule ends a run between
    /// blocks.
    /// </summary>
    public bool IsDone(int trials, int blocks, int reversals) => blocks >= Value;
}

[PropertyChoiceTitle("Trial Count")]
[PropertyChoiceInfo("After so many trials.")]
[IntFieldDisplay("Value", "Trial Count", 40, 1, 10000, "trials")]
public sealed class TrialCountTermination : SimpleValueStore<int>, ITerminationRule
{
    /// <summary>
    /// This can end a run inside a block: with 40 trials and blocks of 7, it stops after five
    /// trials of the sixth block.
    /// </summary>
    public bool IsDone(int trials, int blocks, int reversals) => trials >= Value;
}

[PropertyChoiceTitle("Total Reversal Count")]
[PropertyChoiceInfo("After so many changes between harder and easier.")]
[IntFieldDisplay("Value", "Reversal Count", 12, 1, 10000, "reversals")]
public sealed class ReversalCountTermination : SimpleValueStore<int>, ITerminationRule
{
    public bool IsDone(int trials, int blocks, int reversals) => reversals >= Value;
}

public sealed class TestDurationTermination : TestDuration, ITerminationRule
{
    /// <summary>
    /// Ignores the counts and relies on IsOver from TestDuration.
    /// </summary>
    public bool IsDone(int trials, int blocks, int reversals) => IsOver;
}

/// <summary>Which way a block's errors lead: 1 for a step down, -1 for a step up, 0 for none.</summary>
[PropertyGroupTitle("Step Specification")]
[PropertyGroupInfo("How the errors of a block decide about the next step.")]
public interface IStepSpecification : IPropertyGroup
{
    int GetStep(int errors, int blockTrials);
}

[PropertyChoiceTitle("Error Count")]
[PropertyChoiceInfo("By how many answers were wrong.")]
public sealed class ErrorCountStepSpecification : StimulusPropertyGroup, IStepSpecification
{
    [IntFieldDisplay("Step Down Error Count", 1, -1, 100000)]
    [FieldInfo("With so many mistakes or fewer, the next block is harder. Usually 1.")]
    public int StepDownErrorCount { get; set; }

    [IntFieldDisplay("Step Up Error Count", 3, 0, 100000)]
    [FieldInfo("With so many mistakes or more, the next block is easier. Usually 3.")]
    public int StepUpErrorCount { get; set; }

    /// <summary>
    /// The step up is tested first, so it wins where both limits hold. With limits 1 and 3, 0 or 1
    /// errors give 1, 2 give 0, and 3 or more give -1. A down limit of -1 never makes the test
    /// harder.
    /// </summary>
    public int GetStep(int errors, int blockTrials) => errors >= StepUpErrorCount ? -1 : errors <= StepDownErrorCount ? 1 : 0;
}

[PropertyChoiceTitle("Error Rate")]
[PropertyChoiceInfo("By which part of the answers was wrong.")]
public sealed class ErrorRateStepSpecification : StimulusPropertyGroup, IStepSpecification
{
    [DoubleFieldDisplay("Step Down Error Threshold", 0.2, 0, 1)]
    [FieldInfo("With this share of mistakes or less, the next block is harder. Usually 0.2.")]
    public double StepDownErrorThreshold { get; set; }

    [DoubleFieldDisplay("Step Up Error Threshold", 0.4, 0, 1)]
    [FieldInfo("With this share of mistakes or more, the next block is easier. Usually 0.4.")]
    public double StepUpErrorThreshold { get; set; }

    public int GetStep(int errors, int blockTrials)
    {
        // Without the cast, integer division would make the rate 0 unless all answers were wrong.
        var rate = (double)errors / blockTrials;
        // Both limits count as reached when equal. With 0.2 and 0.4, one error in 5 gives 1, two
        // give -1, and 3 in 10 give 0.
        return rate >= StepUpErrorThreshold ? -1 : rate <= StepDownErrorThreshold ? 1 : 0;
    }
}
