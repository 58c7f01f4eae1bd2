/*
 * Counts blocks that its caller plays, and gives back the share of right answers in each.
 * Initialize sets the count to 0, SubmitBlockResults raises it, and the termination rule judges it
 * in IsDone.
 */
using System.Text.Json.Nodes;
using Quarl.Parameters.Algorithms.SimpleStaircase;

namespace Quarl.Parameters;

/// <summary>Blocks of trials that adapt to nothing. It tells how well each went, and counts them.</summary>
[PropertyChoiceTitle("Listen Block Algorithm")]
[PropertyChoiceInfo("Blocks of trials, all alike. Nothing follows the answers.")]
public sealed class ListenBlockAlgorithm : AlgorithmBase
{
    private int blocks;

    [AppendSelection(typeof(TrialCountTermination), typeof(TestDurationTermination))]
    public ITerminationRule TerminationRule { get; set; } = null!;

    [NoEffect("whoever plays the blocks decides how long they are.")]
    [IntFieldDisplay("Maximum number of trials in a block.", 5, 1, 10000)]
    public int MaxTrialsPerBlock { get; set; }

    protected override IReadOnlyList<string> SourceTitles => ["Staircase Parameter"];

    public void Initialize() => blocks = 0;

    /// <returns>The share of right answers.</returns>
    public double SubmitBlockResults(int trials, int correct)
    {
        // Only the number of blocks is kept; the caller has to hold on to the share.
        blocks++;
        return (double)correct / trials;
    }

    /// <summary>
    /// Blocks are passed where the rule expects trials, so a trial count of 10 means 10 blocks.
    /// Nothing adapts, hence no reversals.
    /// </summary>
    public override bool IsDone() => TerminationRule.IsDone(blocks, reversals: 0);

    public override JsonObject GetTrialMetaData() => new() { ["Trial"] = blocks };

    public override double? EstimateThresholdStep(int source) => null;
}
