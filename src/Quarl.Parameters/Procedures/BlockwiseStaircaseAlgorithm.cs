/*
 * Moves a staircase once per block of trials, while a second source runs through its own steps
 * inside each block. Initialize clears the counts and fills blockCollection; FinishInitialization
 * then puts the staircase on step 0 and draws the first trial. Each SubmitTrialResult counts the
 * answer and draws the next block step, and when the collection is empty, EndBlock first turns the
 * errors of the block into a staircase move. The track keeps the turning points for the staircase
 * threshold, while the block threshold comes from all answers of the run.
 */
using System.Text.Json.Nodes;
using Quarl.DataStructures.Generic;
using Quarl.Parameters.Algorithms.BlockwiseStaircase;

namespace Quarl.Parameters;

/// <summary>
/// A staircase that steps once for each block of trials, by the errors in the block. Within a block a second source goes through
/// all its steps.
/// </summary>
[PropertyChoiceTitle("Blockwise Staircase")]
[PropertyChoiceInfo(
    "Becomes harder or easier after each block of trials, by the errors in it. The threshold is the mean of all turning points, as with the Simple "
    + "Staircase.")]
public sealed class BlockwiseStaircaseAlgorithm : AlgorithmBase, IBinaryOutcomeAlgorithm
{
    /// <summary>
    /// These numbers are the positions in SourceTitles, so both have to change together.
    /// </summary>
    private const int StaircaseSource = 0;
    private const int BlockSource = 1;

    private StaircaseTrack track = new();
    /// <summary>
    /// Holds the block steps still to come in this block. The step now presented has already been
    /// taken out.
    /// </summary>
    private IDepletable<int> blockCollection = new DepletableList<int>();
    private double taskGuessRate;
    private int trial;
    private int correctCount;
    /// <summary>
    /// Counts finished blocks only; EndBlock raises it.
    /// </summary>
    private int block;
    private int blockTrial;
    private int blockErrorCount;

    [AppendSelection(
        typeof(BlockCountTermination), typeof(TrialCountTermination), typeof(ReversalCountTermination), typeof(TestDurationTermination))]
    public ITerminationRule TerminationRule { get; set; } = null!;

    [AppendSelection(typeof(ErrorCountStepSpecification), typeof(ErrorRateStepSpecification))]
    public IStepSpecification StepSpecification { get; set; } = null!;

    [IntFieldDisplay("Staircase Steps Up", 2, 1, 10000, "steps")]
    [FieldInfo("How many steps it goes towards easy after mistakes. Usually 2.")]
    public int StepsUp { get; set; }

    [IntFieldDisplay("Staircase Steps Down", 1, 1, 10000, "steps")]
    [FieldInfo("How many steps it goes towards hard after right answers. Usually 1.")]
    public int StepsDown { get; set; }

    [BoolDisplay("Shuffle Block Trials", true)]
    [FieldInfo("On: chance orders the trials of a block. Off: they go from easy to hard.")]
    public bool ShuffleBlockTrials { get; set; }

    [IntFieldDisplay("Block Step Count", 5, 1, 10000, "steps")]
    [FieldInfo("How many different trials a block has. Usually 5.")]
    public int BlockSteps { get; set; }

    [IntFieldDisplay("Block Track Count", 1, 1, 10000, "tracks")]
    [FieldInfo("How often each of them comes in a block. Usually 1.")]
    public int BlockTracks { get; set; }

    protected override IReadOnlyList<string> SourceTitles => ["Staircase Parameter", "Block Parameter"];

    /// <summary>
    /// The flaw test tries both extremes of a block: no errors have to give a positive direction,
    /// and all errors a negative one. With 5 trials, a step-up count of 6 and a step-down count of
    /// 1, even 5 errors give 0, so the second message appears.
    /// </summary>
    private protected override Search Search => new(StepsUp, StepsDown)
    {
        IsOpenEnded = TerminationRule is ReversalCountTermination,
        Flaw = StepSpecification.GetStep(0, BlockTrials) <= 0
                ? "Even a block without mistakes doesn't make the test harder. Set higher numbers in the \"Step Specification\"."
            : StepSpecification.GetStep(BlockTrials, BlockTrials) >= 0
                ? $"Nothing makes the test easier: a block has only {BlockTrials} trials to fail. Set lower numbers in the \"Step Specification\"."
            : null,
        Chances = FindChances,
    };

    private int BlockTrials => BlockSteps * BlockTracks;

    /// <summary>
    /// Faults of the base come first. A block with more steps than a parameter has still lets the
    /// run start, because StepToNextTrial falls back to a lower step.
    /// </summary>
    public override SettingsFault? FindFault() => base.FindFault()
        ?? (FindLed(BlockSource).Where(template => template.TryInitialize()).Select(template => FindMissingSteps(template, BlockSteps, "block"))
            .FirstOrDefault(fault => fault is not null) is { } missing ? new(missing) { LetsRun = true } : null);

    public void Initialize(double taskGuessRate)
    {
        this.taskGuessRate = taskGuessRate;
        track = new();
        trial = correctCount = block = blockTrial = blockErrorCount = 0;
        // With 3 steps and 2 tracks this gives 0, 0, 1, 1, 2, 2.
        var steps = Enumerable.Range(0, BlockSteps).SelectMany(step => Enumerable.Repeat(step, BlockTracks));
        blockCollection = ShuffleBlockTrials ? new DepletableBag<int>(steps) : new DepletableList<int>(steps);
    }

    public void SubmitTrialResult(bool correct)
    {
        trial++;
        blockTrial++;
        if (correct) correctCount++;
        else blockErrorCount++;

        // The next step is drawn only below, so an empty collection means that the answer just
        // counted was the last of its block. EndBlock has to run before StepToNextTrial, since it
        // refills the collection.
        var step = blockCollection.Count == 0 ? EndBlock() : 0;
        StepToNextTrial();
        // Zero means no move, either inside a block or when the errors were neither few nor many
        // enough.
        if (step != 0) track.Take(step, target => SetStepValue(StaircaseSource, target));
    }

    public override bool IsDone() => TerminationRule.IsDone(trial, block, track.Reversals);

    /// <summary>
    /// Read after the last answer of a block, BlockTrial and BlockErrorCount are already 0 and
    /// Block includes that block.
    /// </summary>
    public override JsonObject GetTrialMetaData() => new()
    {
        ["Trial"] = trial,
        ["CorrectCount"] = correctCount,
        ["BlockTrial"] = blockTrial,
        ["BlockErrorCount"] = blockErrorCount,
        ["Block"] = block,
        ["Reversals"] = track.Reversals,
    };

    /// <summary>
    /// Without turning points, the staircase estimate is its current step. For the block source, 15
    /// right answers of 20 at a guess rate of 0.5 are 10 true hits; with 5 steps each had 4 trials,
    /// so 2.5 steps were passed. Math.Max keeps the divisor above zero before the first trial.
    /// </summary>
    public override double? EstimateThresholdStep(int source) => source switch
    {
        StaircaseSource => Average(track.TurningPoints.DefaultIfEmpty(track.Step)),
        BlockSource => Guessing.StepsPassed(correctCount, trial, taskGuessRate, (double)Math.Max(1, trial) / BlockSteps),
        _ => null,
    };

    protected override void FinishInitialization()
    {
        SetStepValue(StaircaseSource, 0);
        StepToNextTrial();
    }

    protected override RunStatus? FindResult() => FindEnd(track, StepsUp, StepsDown);

    /// <summary>How likely the errors of a block lead up, and down.</summary>
    private (double Up, double Down) FindChances(double rate)
    {
        var (up, down) = (0.0, 0.0);
        // For a block longer than this limit, both chances stay 0 and the sum is skipped.
        if (BlockTrials > Doable.Trials) return (up, down);
        // The chance of no errors at all, where rate is the chance of a right answer.
        var chance = Math.Pow(rate, BlockTrials);
        for (var errors = 0; errors <= BlockTrials; errors++)
        {
            var direction = StepSpecification.GetStep(errors, BlockTrials);
            if (direction > 0) down += chance;
            else if (direction < 0) up += chance;
            // Goes from the binomial chance of this many errors to that of one more. With 5 trials
            // and a rate of 0.8, 0.32768 for none becomes 0.32768 * 0.25 * 5 / 1 = 0.4096 for one.
            chance *= (1 - rate) / rate * (BlockTrials - errors) / (errors + 1);
        }
        return (up, down);
    }

    private void StepToNextTrial()
    {
        // This takes the step out of the collection, which is how SubmitTrialResult later sees
        // that a block is over.
        var step = blockCollection.PopNext();
        // Where a block has more steps than there are values, the last one comes again.
        while (step > 0 && !LinkedTo(BlockSource).All(template => template.HasStep(step))) step--;
        // What this display can't show comes as near to it as it can: the value before it would count as this one.
        SetStepValue(BlockSource, step, forceStep: true);
    }

    private int EndBlock()
    {
        // Has to be read before the counts are cleared on the next line.
        var direction = StepSpecification.GetStep(blockErrorCount, blockTrial);
        blockTrial = blockErrorCount = 0;
        block++;
        blockCollection.Reset();
        // Positive is harder and negative easier: with 1 step down and 2 up, the result is 1, -2
        // or 0.
        return direction > 0 ? StepsDown : direction < 0 ? -StepsUp : 0;
    }
}
