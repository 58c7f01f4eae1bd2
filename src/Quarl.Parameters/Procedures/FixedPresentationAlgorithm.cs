/*
 * Runs a set number of trials and reports the share of right answers. Initialize clears both
 * counts, SubmitTrialResult raises them, and IsDone and Accuracy read them. No step is ever
 * changed here.
 */
namespace Quarl.Parameters;

/// <summary>A fixed number of trials that adapt to nothing.</summary>
[PropertyChoiceTitle("Fixed Presentation")]
[PropertyChoiceInfo("So many trials, all alike. Nothing follows the answers.")]
public sealed class FixedPresentationAlgorithm : AlgorithmBase, IBinaryOutcomeAlgorithm
{
    private int trial;
    private int correctCount;

    [IntFieldDisplay("Trials", 12, 1, 10000)]
    [FieldInfo("How many trials there are. Usually 12.")]
    public int Trials { get; set; }

    /// <summary>
    /// The cast keeps the fraction: 9 right of 12 give 0.75, not 0.
    /// </summary>
    [OutputField] public double Accuracy => (double)correctCount / trial;
    [DisplayOutputFieldKey, StringFieldDisplay("Accuracy")]
    [FieldInfo("The share of right answers, from 0 to 1.")]
    public string AccuracyKey { get; set; } = "";

    protected override IReadOnlyList<string> SourceTitles => [];

    /// <summary>
    /// The guess rate isn't needed, because Accuracy isn't corrected for guessing.
    /// </summary>
    public void Initialize(double taskGuessRate) => trial = correctCount = 0;

    public void SubmitTrialResult(bool correct)
    {
        if (correct) correctCount++;
        trial++;
    }

    public override bool IsDone() => trial >= Trials;

    public override double? EstimateThresholdStep(int source) => 0;
}
