/*
 * Presents a fixed plan of Tracks trials on each of Steps steps, and lets the answers count only
 * towards the threshold. SubmitTrialResult counts them and moves on after each full group, until
 * IsDone finds the plan used up. Initialize must come first, as it clears the counts and keeps the
 * guess rate for the estimate.
 */
namespace Quarl.Parameters;

/// <summary>
/// The same number of trials on every step, from easy to hard, whatever the responses. The threshold is the number of steps
/// passed, without those that guessing explains.
/// </summary>
[PropertyChoiceTitle("Progressive")]
[PropertyChoiceInfo("Goes from easy to hard, with equally many trials on each step. " + Guessing.ThresholdInfo)]
public sealed class ProgressiveAlgorithm : AlgorithmBase, IBinaryOutcomeAlgorithm, IPlansTrials
{
    private int trial;
    private int correctCount;
    private double taskGuessRate;

    [IntFieldDisplay("Tracks", 2, 1, 10000)]
    [FieldInfo("How many trials each step has. Usually 2.")]
    public int Tracks { get; set; }

    [IntFieldDisplay("Steps", 10, 1, 10000)]
    [FieldInfo("How many steps there are from easy to hard. Usually 10.")]
    public int Steps { get; set; }

    protected override IReadOnlyList<string> SourceTitles => ["Progressive Parameter"];

    private protected override Search Search => new(0, 1);

    public void Initialize(double taskGuessRate)
    {
        trial = correctCount = 0;
        this.taskGuessRate = taskGuessRate;
    }

    public void SubmitTrialResult(bool correct)
    {
        if (correct) correctCount++;
        trial++;
        // With 2 Tracks, the second answer leads to step 1 and the fourth to step 2. Tracks must
        // not be 0, or the remainder would throw.
        if (trial % Tracks == 0) SetStepValue(0, trial / Tracks);
    }

    public override bool IsDone() => trial >= CountTrials();

    public override double? EstimateThresholdStep(int source) => Guessing.StepsPassed(correctCount, trial, taskGuessRate, Tracks);

    protected override RunStatus? FindResult() => FindResult(EstimateThresholdStep(0)!.Value, Steps);

    /// <summary>
    /// Widened before multiplying, so the product can't overflow an int. The defaults give 2 * 10 =
    /// 20 trials.
    /// </summary>
    public long CountTrials() => (long)Tracks * Steps;
}
