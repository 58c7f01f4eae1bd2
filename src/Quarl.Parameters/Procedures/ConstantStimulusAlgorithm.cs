using Quarl.DataStructures.Generic;

namespace Quarl.Parameters;

/// <summary>
/// The method of constant stimuli: every combination of steps equally often, in random order. The threshold of a dimension is the
/// number of its steps passed, without those that guessing explains.
/// </summary>
[PropertyChoiceTitle("Method of Constant Stimulus", "ConstantStimulus")]
[PropertyChoiceInfo("Presents each value equally often, in random order, whatever the answers. " + Guessing.ThresholdInfo)]
[IntFieldDisplay("Steps", "Steps", 10, 1, 10000, "steps")]
public sealed class ConstantStimulusAlgorithm : AlgorithmBase, IBinaryOutcomeAlgorithm, IPlansTrials
{
    // Nobody sits through a fraction of this, and a larger grid would fill the memory.
    private const long MostTrialsPerRepetition = 1_000_000;

    private DepletableBag<ConstantStimSet> bag = [];
    private double taskGuessRate;
    private int trial;
    private int repetitions;
    private int correctCount;

    [IntFieldDisplay("Tracks", 1, 1, 10000, "tracks")]
    [FieldInfo("How often each combination of values comes in a set. Usually 1.")]
    public int Tracks { get; set; }

    [AppendSelection(typeof(ConstantStim1Dim), typeof(ConstantStim2Dim), typeof(ConstantStim3Dim), typeof(ConstantStim4Dim))]
    public IConstantStimulusDimensions StimDimensions { get; set; } = null!;

    [IntFieldDisplay("Repetitions", 2, 1, 10000, "sets")]
    [FieldInfo("How many such sets are played. Usually 2.")]
    public int Repetitions { get; set; }

    protected override IReadOnlyList<string> SourceTitles => ["Dimension 1", "Dimension 2", "Dimension 3", "Dimension 4"];

    public override int GetSourceCount() => StimDimensions.DimensionLimit;

    public void Initialize(double taskGuessRate)
    {
        this.CheckWhole(); // before the grid fills the memory
        this.taskGuessRate = taskGuessRate;
        trial = repetitions = correctCount = 0;
        bag = BuildBag();
    }

    public void SubmitTrialResult(bool correct)
    {
        trial++;
        if (correct) correctCount++;
        if (bag.Count == 0)
        {
            repetitions++;
            bag.Reset();
        }

        StepToNextSet();
    }

    public override bool IsDone() => repetitions >= Repetitions;

    /// <remarks>A game may be over before the run, so only the trials that came count.</remarks>
    public override double? EstimateThresholdStep(int source) => source is >= 0 and < 4
        ? Guessing.StepsPassed(correctCount, trial, taskGuessRate, (double)Math.Max(1, trial) / StimDimensions.GetSteps(source))
        : null;

    /// <summary>How many trials of a whole run each step of a source gets.</summary>
    public long GetOrthogonalCount(int targetParameter) =>
        Enumerable.Range(0, 4).Where(dimension => dimension != targetParameter)
            .Aggregate((long)Repetitions * Tracks, (count, dimension) => count * StimDimensions.GetSteps(dimension));

    public long CountTrials() => GetOrthogonalCount(targetParameter: 0) * StimDimensions.GetSteps(0);

    public override SettingsFault? FindFault()
    {
        int[] steps = [.. Enumerable.Range(0, GetSourceCount()).Select(StimDimensions.GetSteps)];
        if (steps.Aggregate((double)Tracks, (trials, count) => trials * count) > MostTrialsPerRepetition)
        {
            return $"{string.Join(" x ", steps)} steps with {Tracks} tracks are more trials than can be run. "
                + $"At most {MostTrialsPerRepetition} trials make one repetition. Lower \"Dimension {Array.IndexOf(steps, steps.Max()) + 1} Steps\".";
        }
        return FindMissingSteps(Enumerable.Range(0, steps.Length).SelectMany(FindLed).Where(template => template.TryInitialize()));
    }

    protected override void FinishInitialization()
    {
        // Scripts and variables have their say only now.
        if (FindMissingSteps(Enumerable.Range(0, GetSourceCount()).SelectMany(LinkedTo)) is { } fault) throw new SettingsFault(fault) { Group = this }.ToException();
        StepToNextSet();
    }

    protected override RunStatus? FindResult() => FindResult(EstimateThresholdStep(0)!.Value, StimDimensions.GetSteps(0));

    /// <summary>A step beyond the limits of a parameter would present the value of another one, and count as its own.</summary>
    private string? FindMissingSteps(IEnumerable<ControlledParameterTemplate> templates) => templates
        .Select(template => FindMissingSteps(template, StimDimensions.GetSteps(template.ControllerParameter), "dimension"))
        .FirstOrDefault(fault => fault is not null);

    private void StepToNextSet()
    {
        var set = bag.PopNext();
        // What this device can't present comes as near to it as it can: the value before it would count as this one.
        for (var source = 0; source < 4; source++) SetStepValue(source, set[source], forceStep: true);
    }

    private DepletableBag<ConstantStimSet> BuildBag()
    {
        int[] steps = [.. Enumerable.Range(0, 4).Select(StimDimensions.GetSteps)];
        return new(
            from first in Enumerable.Range(0, steps[0])
            from second in Enumerable.Range(0, steps[1])
            from third in Enumerable.Range(0, steps[2])
            from fourth in Enumerable.Range(0, steps[3])
            from track in Enumerable.Range(0, Tracks)
            select new ConstantStimSet(first, second, third, fourth));
    }

    /// <summary>One step for each source.</summary>
    private readonly record struct ConstantStimSet(int Dim1Step, int Dim2Step, int Dim3Step, int Dim4Step)
    {
        public int this[int dimension] => dimension switch { 0 => Dim1Step, 1 => Dim2Step, 2 => Dim3Step, 3 => Dim4Step, _ => 0 };
    }
}
