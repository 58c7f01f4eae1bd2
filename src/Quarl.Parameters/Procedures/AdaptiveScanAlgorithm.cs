using Quarl.Parameters.Algorithms.AdaptiveScan;

namespace Quarl.Parameters;

/// <summary>
/// Scans a range of steps from easy to hard, guesses from the correct responses where performance fell to chance, and scans there
/// again in smaller steps.
/// </summary>
[PropertyChoiceTitle("Adaptive Scan", "AdaptiveScan")]
[PropertyChoiceInfo(
    "A Divide-And-Conquer algorithm for quickly scanning a parameter space.  Ideally, you want the threshold to lie somewhere inside the "
    + "first scan.  The stepsize halves each (successful) scan, to a minimum of 1.  A successful scan is one where the estimated threshold "
    + "is inside the scan range.")]
public sealed class AdaptiveScanAlgorithm : AlgorithmBase, IBinaryOutcomeAlgorithm
{
    private readonly List<double> thresholds = [];

    /// <summary>Where scans have begun since the last one that held the threshold.</summary>
    private readonly HashSet<int> scannedStarts = [];

    private List<int>? scan;
    private double taskGuessRate;
    private int trial;
    private int correctCount;
    private int stepSize;
    private int startStep;
    private int returns;
    private bool exceededMaxNarrowing;

    /// <summary>How many scans held the threshold, or led back to where one had begun.</summary>
    private int scansAround;

    [IntFieldDisplay("Steps Per Scan", 11, 1, 10000)]
    [FieldInfo("How many trials a scan from easy to hard has. Usually 11.")]
    public int Steps { get; set; }

    [IntFieldDisplay("Initial Step Size", 4, 1, 10000)]
    [FieldInfo("How many steps apart the trials of the first scan are. Usually 4.")]
    public int InitialStepSize { get; set; }

    [IntFieldDisplay("Maximum Slide Distance", 999, 0)]
    [FieldInfo("How many steps away from the last scan the next one may begin. Usually 999: no limit.")]
    public int MaximumSlideDistance { get; set; }

    [BoolDisplay("Narrow on Invalid Scan", false)]
    [FieldInfo("On: a scan that reaches beyond the possible values is made again with smaller steps.")]
    public bool NarrowOnInvalidScan { get; set; }

    [IntFieldDisplay("Threshold Scan Count", 1, 1)]
    [FieldInfo("The threshold is the mean of the last scans, so many of them. Usually 1.")]
    public int ThresholdScanCount { get; set; }

    [AppendSelection(typeof(ScalarNarrowBehavior), typeof(DifferenceNarrowBehavior))]
    public INarrowingBehavior NarrowingBehavior { get; set; } = null!;

    [AppendSelection(typeof(ClampOutOfBoundsBehavior), typeof(RepeatOutOfBoundsBehavior), typeof(TruncateOutOfBoundsBehavior))]
    public IOutOfBoundsBehavior OutOfBoundsBehavior { get; set; } = null!;

    [AppendSelection(typeof(ErrorCountScanTerminationRule), typeof(NoScanTerminationRule))]
    public IScanTerminationRule ScanTerminationRule { get; set; } = null!;

    [AppendSelection(typeof(NoAdditionalStoppingRule), typeof(TotalScansStoppingRule), typeof(TestDurationStoppingRule))]
    public IStoppingRule StoppingRule { get; set; } = null!;

    [BoolDisplay("Stop At Max Narrowing", true)]
    [FieldInfo("On: the test ends after the scan with the smallest steps.")]
    public bool NarrowingTermination { get; set; }

    protected override IReadOnlyList<string> SourceTitles => ["Scan Parameter"];

    private protected override Search Search => new(1, 1)
    {
        // Whoever passes a whole scan is led on by half of it.
        FirstStepsDown = Math.Max(1, InitialStepSize / 2),
        IsOpenEnded = StoppingRule is NoAdditionalStoppingRule,
        Flaw = Steps == 1 ? "One step for each scan can't show where it gets too hard. Set more \"Steps Per Scan\", usually 11."
            : MaximumSlideDistance == 0 && FindLed(source: 0).Any(HasStepsBeyondScan) ? "Each scan begins where the first did, however far away the threshold is. Set a \"Maximum Slide Distance\", usually 999."
            : null,
    };

    private bool IsScanLongEnough => scan!.Count >= Math.Max(1, OutOfBoundsBehavior.MinimumSteps);

    public override SettingsFault? FindFault() =>
        OutOfBoundsBehavior.MinimumSteps > Steps
            ? $"No scan is long enough: \"Minimum Steps (Or Terminate)\" is {OutOfBoundsBehavior.MinimumSteps}, but a scan has {Steps} steps."
        : StoppingRule is not NoAdditionalStoppingRule || FindEndlessness() is not { } reason ? base.FindFault()
        : $"The test never ends, since {reason}. Change that, or choose an \"Additional Stopping Rule\".";

    public void Initialize(double taskGuessRate)
    {
        this.taskGuessRate = taskGuessRate;
        trial = correctCount = returns = scansAround = 0;
        stepSize = InitialStepSize;
        exceededMaxNarrowing = false;
        thresholds.Clear();
        scannedStarts.Clear();
    }

    public void SubmitTrialResult(bool correct)
    {
        if (correct) correctCount++;
        trial++;
        if (trial < scan!.Count && !ScanTerminationRule.IsDone(trial - correctCount))
        {
            SetStepValue(0, scan[trial]);
            return;
        }

        PlaceNextScan();
        trial = correctCount = 0;
        scan = GenerateScanWithNarrowing();
        SetStepValue(0, scan[0]);
    }

    public override bool IsDone() =>
        (NarrowingTermination && exceededMaxNarrowing) || StoppingRule.IsDone(thresholds.Count) || (scan is not null && !IsScanLongEnough);

    public override double? EstimateThresholdStep(int source) => thresholds.TakeLast(ThresholdScanCount).DefaultIfEmpty().Average();

    protected override void FinishInitialization()
    {
        // Later scans couldn't return to a start that can't be presented.
        startStep = LinkedTo(0).Select(template => template.FindPresented(0)).DefaultIfEmpty().MaxBy(Math.Abs);
        scannedStarts.Add(startStep);
        scan = GenerateScanWithNarrowing();
        if (IsScanLongEnough) SetStepValue(0, scan[0]);
    }

    private bool HasStepsBeyondScan(ControlledParameterTemplate template) => template.TryInitialize() && (template.HasStep(-1) || template.HasStep(Steps));

    private string? FindEndlessness() =>
        !NarrowingTermination ? "\"Stop At Max Narrowing\" is off"
        : NarrowingBehavior.TakesVariables() ? null
        : NarrowingBehavior switch
        {
            ScalarNarrowBehavior { Value: 1 } => "a \"Scale\" of 1 leaves the steps as they are",
            DifferenceNarrowBehavior { Value: 0 } => "a \"Step Amount\" of 0 leaves the steps as they are",
            _ => null,
        };

    protected override RunStatus? FindResult() =>
        thresholds.Count == 0 ? RunStatus.Unfinished
        : FindEnd(EstimateThresholdStep(0)!.Value, stepSize, stepSize) is not RunStatus.Found and var end ? end
        // The first scan that holds the threshold has large steps, and one lucky guess moves it by as much.
        : exceededMaxNarrowing || scansAround > 1 ? RunStatus.Found
        : RunStatus.Unfinished;

    /// <summary>Records where the scan puts the threshold, and moves the start of the next one towards it.</summary>
    private void PlaceNextScan()
    {
        // The true hits, counted from the scan's start, are the position at which performance fell to chance.
        var position = Guessing.TrueHits(correctCount, trial, taskGuessRate);
        var last = trial - 1;
        var share = position - Math.Floor(position);
        var below = scan![(int)Math.Clamp(Math.Floor(position), 0, last)];
        var above = scan[(int)Math.Clamp(Math.Ceiling(position), 0, last)];
        // Not double.Lerp: it rounds differently from machine to machine, and the next scan starts on a rounded step.
        var threshold = (1 - share) * below + share * above;
        thresholds.Add(threshold);

        var halfScan = scan.Count * stepSize / 2;
        var isInside = position >= 2 && position < last;
        if (isInside) Narrow();
        var target = isInside ? (int)Math.Round(threshold - (scan.Count - 1) * stepSize * 0.5)
            : position < 2 ? startStep - halfScan
            : startStep + halfScan;

        startStep += Math.Clamp(ClampStep(startStep, target) - startStep, -MaximumSlideDistance, MaximumSlideDistance);

        if (isInside)
        {
            scannedStarts.Clear();
            returns = 0;
        }

        // Without this, a listener who fails or passes everything would be scanned for ever, and so would one whose threshold
        // lies between two short scans.
        var isReturn = !scannedStarts.Add(startStep);
        if (isReturn && ++returns > 1) Narrow();
        if (isInside || isReturn) scansAround++;
    }

    private List<int> GenerateScanWithNarrowing()
    {
        var (steps, isValid) = GenerateScan();
        if (isValid || !NarrowOnInvalidScan) return steps;
        Narrow();
        return GenerateScan().Steps;
    }

    private (List<int> Steps, bool IsValid) GenerateScan()
    {
        List<int> steps = [startStep];
        var isValid = true;
        for (var i = 1; i < Steps; i++)
        {
            var step = startStep + i * stepSize;
            if (CouldStepTo(0, step))
            {
                steps.Add(step);
                continue;
            }

            isValid = false;
            if (OutOfBoundsBehavior.Replace(steps[^1], step, ClampStep) is { } replacement) steps.Add(replacement);
        }

        return (steps, isValid);
    }

    private void Narrow()
    {
        stepSize = NarrowingBehavior.Narrow(stepSize);
        if (stepSize >= 1) return;
        exceededMaxNarrowing = true;
        stepSize = 1;
    }

    /// <summary>The last step that can be reached on the way, found by halving: what can be reached is one unbroken range.</summary>
    private int ClampStep(int fromStep, int toStep)
    {
        if (CouldStepTo(0, toStep)) return toStep;
        var reached = 0;
        var direction = Math.Sign(toStep - fromStep);
        for (var beyond = Math.Abs(toStep - fromStep); beyond - reached > 1;)
        {
            var middle = reached + (beyond - reached) / 2;
            if (CouldStepTo(0, fromStep + direction * middle)) reached = middle;
            else beyond = middle;
        }

        return fromStep + direction * reached;
    }
}
