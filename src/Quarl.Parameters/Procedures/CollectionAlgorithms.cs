/*
 * Gathers the steps that a participant picks and gives their mean as the result. Initialize
 * empties the shared list Picks, SubmitTrialResult adds to it, and the subclasses differ in how
 * IsDone judges it: one by a fixed count, the other also by how far the first picks lie apart.
 */
namespace Quarl.Parameters;

/// <summary>Collects the steps that the participant picks, and puts out their mean.</summary>
public abstract class PickCollectionAlgorithm : AlgorithmBase, IResponseCollectionAlgorithm
{
    protected List<int> Picks { get; } = [];

    protected override IReadOnlyList<string> SourceTitles => [];

    public void Initialize() => Picks.Clear();

    public void SubmitTrialResult(int stepValue) => Picks.Add(stepValue);

    /// <summary>
    /// Picks of 3 and 4 give 3.5. Without picks the result is NaN, where Average alone would throw
    /// on an empty list.
    /// </summary>
    public double GetOutputStepValue() => Picks.Select(pick => (double)pick).DefaultIfEmpty(double.NaN).Average();

    public override double? EstimateThresholdStep(int source) => 0;
}

[PropertyChoiceTitle("Fixed Collection")]
[PropertyChoiceInfo("Asks so many times, and takes the mean.")]
public sealed class FixedCollectionAlgorithm : PickCollectionAlgorithm
{
    [IntFieldDisplay("Trials", 3, 1, 10000)]
    [FieldInfo("How often people are asked. Usually 3.")]
    public int Trials { get; set; }
    [DisplayInputFieldKey] public string TrialsKey { get; set; } = "";

    public override bool IsDone() => Picks.Count >= Trials;
}

/// <summary>Asks for more picks when the first ones disagree.</summary>
[PropertyChoiceTitle("Expanding Collection")]
[PropertyChoiceInfo("Asks more often when the first answers disagree.")]
public sealed class ExpandingCollectionAlgorithm : PickCollectionAlgorithm
{
    [IntFieldDisplay("Initial Trials", 2, 1, 10000)]
    [FieldInfo("How often people are asked at first. Usually 2.")]
    public int InitialTrials { get; set; }
    [DisplayInputFieldKey] public string InitialTrialsKey { get; set; } = "";

    [IntFieldDisplay("Step Difference Limit", 2, 0, 10000)]
    [FieldInfo("If these answers lie further apart, people are asked again. Usually 2.")]
    public int StepDiffLimit { get; set; }
    [DisplayInputFieldKey] public string StepDiffLimitKey { get; set; } = "";

    [IntFieldDisplay("Expanded Trials", 2, 1, 10000)]
    [FieldInfo("How often they are asked again then. Usually 2.")]
    public int ExpandedTrials { get; set; }
    [DisplayInputFieldKey] public string ExpandedTrialsKey { get; set; } = "";

    /// <summary>
    /// Becomes true only with the first extra pick, not when the first picks turn out to disagree.
    /// </summary>
    [OutputField] public bool Expanded => Picks.Count > InitialTrials;
    [DisplayOutputFieldKey, StringFieldDisplay("Trials Expanded")]
    [FieldInfo("Whether they were asked again.")]
    public string ExpandedKey { get; set; } = "";

    /// <summary>
    /// The spread is tested only at exactly InitialTrials picks; after one more, the run goes on to
    /// the full count. With all settings at 2, picks of 5 and 7 end it, while 5 and 8 lead to two
    /// more and an end at four.
    /// </summary>
    public override bool IsDone() =>
        Picks.Count >= InitialTrials + ExpandedTrials
        || (Picks.Count == InitialTrials && Picks.Max() - Picks.Min() <= StepDiffLimit);
}
