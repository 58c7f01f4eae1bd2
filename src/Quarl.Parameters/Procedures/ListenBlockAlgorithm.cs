using System.Text.Json.Nodes;
using Quarl.Parameters.Algorithms.SimpleStaircase;

namespace Quarl.Parameters;

/// <summary>Scores whole blocks of trials. It steps nothing.</summary>
[PropertyChoiceTitle("Listen Block Algorithm")]
[PropertyChoiceInfo("Counts the right answers of whole blocks. Nothing follows them.")]
public sealed class ListenBlockAlgorithm : AlgorithmBase, IListenBlockOutcomeAlgorithm
{
    private int block;

    [AppendSelection(typeof(TrialCountTermination), typeof(TestDurationTermination))]
    public ITerminationRule TerminationRule { get; set; } = null!;

    [IntFieldDisplay("Maximum number of trials in a block.", 5, 1, 10000)]
    public int MaxTrialsPerBlock { get; set; }

    protected override IReadOnlyList<string> SourceTitles => ["Staircase Parameter"];

    public void Initialize() => block = 0;

    public void SubmitBlockResults(int trialsPerBlock, int trialCorrectCount, out double performance)
    {
        block++;
        performance = (double)trialCorrectCount / trialsPerBlock;
    }

    public override bool IsDone() => TerminationRule.IsDone(block, 0);

    public override JsonObject GetTrialMetaData() => new() { ["Trial"] = block };

    /// <summary>A block has a score, not a threshold.</summary>
    public override double? EstimateThresholdStep(int source) => null;
}
