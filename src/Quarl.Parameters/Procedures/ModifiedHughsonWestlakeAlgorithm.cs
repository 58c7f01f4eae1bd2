/*
 * Searches for a hearing threshold on one source, where a higher step is softer. Initialize starts
 * at step 0; each SubmitTrialResult then judges the answer at the current step, chooses the next
 * move from the answer and the phase, and tries to make it. A run ends when IsThreshold accepts a
 * step, when CountBlockedStep sees too many blocked moves, or when the caller uses LapseAbort. All
 * three set endTriggered, and status tells how it ended. The engagement monitoring only answers
 * HadLapse and doesn't end a run itself.
 */
namespace Quarl.Parameters;

/// <summary>
/// The clinical search for a hearing threshold: down after every response, up after every miss, until one level is heard often
/// enough on the way up.
/// </summary>
[PropertyChoiceTitle("Modified Hughson-Westlake", "ModifiedHughsonWestlake")]
[PropertyChoiceInfo(
    "An implementation of the Modified Hughson-Westlake adaptive procedure used in audiometric testing. To implement proper support, "
    + "presentation should begin at 30dB HL. Terminates after a given step obtains at least half positive responses from ascending "
    + "trials, with a minimum of 3 data points. A Status code of 0 indicates success, -1 is a failure at Floor, 1 is a failure at "
    + "Ceiling, 2 is a failure due to lapses, 3 indicates a requested break.")]
public sealed class ModifiedHughsonWestlakeAlgorithm : AlgorithmBase, IBinaryOutcomeAlgorithm
{
    /// <summary>
    /// For each step, the trials that were reached on the way up, and how many of them were heard.
    /// Kept for the whole run, so counts add up over several ascents.
    /// </summary>
    private readonly Dictionary<int, (int Trials, int Hits)> ascendingTrials = [];
    private Phase phase;
    /// <summary>
    /// Counted from the start at 0; louder steps are negative.
    /// </summary>
    private int currentStep;
    private int thresholdStep;
    /// <summary>
    /// Blocked moves in a row towards soft, and in the next field towards loud. A move that
    /// succeeds clears both.
    /// </summary>
    private int floorSteps;
    private int ceilingSteps;
    private bool endTriggered;
    /// <summary>
    /// Stays Found unless a limit or LapseAbort changes it.
    /// </summary>
    private RunStatus status;

    private enum Phase { InitialBigAscension, InitialAscension, Descending, Ascending }

    [IntFieldDisplay("Initial Jump Steps Up", 4, 1, 10000, "steps")]
    [FieldInfo("How many steps louder it gets if the very first sound isn't heard. Usually 4.")]
    public int InitialJumpStepsUp { get; set; }
    [DisplayInputFieldKey] public string InitialJumpStepsUpKey { get; set; } = "";

    [IntFieldDisplay("Initial Steps Up", 2, 1, 10000, "steps")]
    [FieldInfo("How many steps louder it gets after that, until a sound is heard. Usually 2.")]
    public int InitialStepsUp { get; set; }
    [DisplayInputFieldKey] public string InitialStepsUpKey { get; set; } = "";

    [IntFieldDisplay("Steps Up", 1, 1, 10000, "steps")]
    [FieldInfo("How many steps louder it gets after a sound that wasn't heard. Usually 1.")]
    public int StepsUp { get; set; }
    [DisplayInputFieldKey] public string StepsUpKey { get; set; } = "";

    [IntFieldDisplay("Steps Down", 2, 1, 10000, "steps")]
    [FieldInfo("How many steps softer it gets after a sound that was heard. Usually 2.")]
    public int StepsDown { get; set; }
    [DisplayInputFieldKey] public string StepsDownKey { get; set; } = "";

    [IntFieldDisplay("Minimum Threshold Trials", 3, 1, 10000, "trials")]
    [FieldInfo("So often a level has to come on the way up before it can be the threshold. Usually 3.")]
    public int MinimumThresholdTrials { get; set; }

    [DoubleFieldDisplay("Minimum Passing Threshold", 0.5, 0, 1)]
    [FieldInfo("This share of them has to be heard. Usually 0.5: every second one.")]
    public double MinimumPassingThreshold { get; set; }

    [BoolDisplay("Short Circuit", false)]
    [FieldInfo("On: ends as soon as the missing trials can't change the result.")]
    public bool ShortCircuit { get; set; }

    [IntFieldDisplay("Max Sequential Trials At Limits", 2, 1, 10000, "trials")]
    [FieldInfo("Ends after so many trials in a row at the softest or loudest sound. Usually 2.")]
    public int MaxTrialsAtLimits { get; set; }
    [DisplayInputFieldKey] public string MaxTrialsAtLimitsKey { get; set; } = "";

    [AppendSelection(typeof(DisabledEngagementMonitoring), typeof(LapseMonitoring))]
    public IEngagementMonitoring EngagementMonitoring { get; set; } = null!;

    /// <summary>How the run ended: 0 with a threshold, else why without one.</summary>
    [OutputField(MayBeNegative = true)] public int StatusCode => (int)(Verdict ?? status);
    [DisplayOutputFieldKey, StringFieldDisplay("Status Code Output")]
    [FieldInfo("0: threshold found. -1: heard everything. 1: heard nothing. 2: stopped listening. 3: wanted a break. 6: there was no sound.")]
    public string StatusCodeKey { get; set; } = "";

    protected override IReadOnlyList<string> SourceTitles => ["Hughson-Westlake Parameter"];

    private protected override Search Search => new(StepsUp, StepsDown) { IsOpenEnded = true, FindsEnds = true };

    public void Initialize(double taskGuessRate)
    {
        ascendingTrials.Clear();
        phase = Phase.InitialBigAscension;
        currentStep = thresholdStep = floorSteps = ceilingSteps = 0;
        status = RunStatus.Found;
        endTriggered = false;
        // The monitoring object outlives a run, so its last hit is put back to the first step.
        EngagementMonitoring.MarkHit(0);
    }

    public void SubmitTrialResult(bool correct)
    {
        if (correct) EngagementMonitoring.MarkHit(currentStep);

        // The phase is still the one that led to this trial, so only steps reached by going up
        // after a descent are counted. IsThreshold also records the trial, and the order of the
        // two conditions keeps it from recording others.
        if (phase == Phase.Ascending && IsThreshold(correct))
        {
            endTriggered = true;
            // Has to be saved before the move below changes currentStep. A miss can end the run
            // too, if enough earlier trials at this step were heard.
            thresholdStep = currentStep;
        }

        // With the usual settings, misses at 0 and -4 lead to -4 and -6. A hit at -6 leads to -4,
        // and a miss there to -5, the first step that counts as ascending.
        var step = correct ? StepsDown : phase switch
        {
            Phase.InitialBigAscension => -InitialJumpStepsUp,
            Phase.InitialAscension => -InitialStepsUp,
            _ => -StepsUp,
        };
        // The first hit ends the initial phases for good: from then on, a miss always leads to
        // Ascending.
        phase = correct ? Phase.Descending
            : phase is Phase.InitialBigAscension or Phase.InitialAscension ? Phase.InitialAscension
            : Phase.Ascending;

        // If the move fails, currentStep stays, so the next answer is again counted for the same
        // step.
        if (SetStepValue(0, currentStep + step) == StepStatus.Success)
        {
            currentStep += step;
            floorSteps = ceilingSteps = 0;
        }
        else if (!endTriggered)
        {
            // Skipped once a threshold is found, so that a blocked last move can't replace its
            // step and status.
            CountBlockedStep(step);
        }
    }

    public override bool IsDone() => endTriggered;

    /// <summary>
    /// After SubmitTrialResult, currentStep is already the step moved to, not the one just
    /// answered.
    /// </summary>
    public bool HadLapse() => EngagementMonitoring.IsLapseDetected(currentStep);

    /// <summary>Ends the run of a listener who no longer attends.</summary>
    public void LapseAbort(bool breakRequested)
    {
        // The threshold step keeps its last value, so the status has to be read with it.
        status = breakRequested ? RunStatus.BreakWanted : RunStatus.Lapsed;
        endTriggered = true;
    }

    public override double? EstimateThresholdStep(int source) => thresholdStep;

    protected override RunStatus? FindResult() => status;

    protected override string Describe(RunStatus status) => status switch
    {
        RunStatus.AtHardest => "Even the softest sound was heard: the threshold is there or below.",
        RunStatus.AtEasiest => "Even the loudest sound wasn't heard: the threshold is there or above.",
        _ => base.Describe(status),
    };

    private bool IsThreshold(bool hit)
    {
        // A step not met before starts from 0 trials and 0 hits.
        var (trials, hits) = ascendingTrials.GetValueOrDefault(currentStep);
        (trials, hits) = ascendingTrials[currentStep] = (trials + 1, hits + (hit ? 1 : 0));
        // Trials still missing from the minimum count as misses. With a minimum of 3 and a share
        // of 0.5, two hits in two trials give 2 / 3, which ends the run at once with ShortCircuit
        // and else only after a third trial. One hit in three isn't enough, but a hit on the
        // fourth gives 2 / 4 and is.
        return (ShortCircuit || trials >= MinimumThresholdTrials)
            && (double)hits / Math.Max(trials, MinimumThresholdTrials) >= MinimumPassingThreshold;
    }

    private void CountBlockedStep(int step)
    {
        // The limit stands in as the threshold for now; if the run goes on, IsThreshold may still
        // replace it.
        thresholdStep = currentStep;
        var blocked = step < 0 ? ++ceilingSteps : ++floorSteps;
        // With 2 allowed trials, the first blocked move only counts and the second ends the run.
        if (blocked < MaxTrialsAtLimits) return;
        status = step < 0 ? RunStatus.AtEasiest : RunStatus.AtHardest;
        endTriggered = true;
    }
}

/// <summary>Notices that a listener stopped attending.</summary>
[PropertyGroupTitle("Engagement Monitoring")]
[PropertyGroupInfo("Notices when a listener has stopped paying attention.")]
public interface IEngagementMonitoring : IPropertyGroup
{
    /// <summary>
    /// Lower steps are louder, so a lapse shows at a step far below the last hit.
    /// </summary>
    bool IsLapseDetected(int step);

    void MarkHit(int step);
}

[PropertyChoiceTitle("Disabled")]
[PropertyChoiceInfo("Nobody watches.")]
public sealed class DisabledEngagementMonitoring : StimulusPropertyGroup, IEngagementMonitoring
{
    public bool IsLapseDetected(int step) => false;

    public void MarkHit(int step)
    {
    }
}

/// <summary>What was heard once and is now missed so many steps louder was missed for want of attention.</summary>
[PropertyChoiceTitle("Lapse")]
[PropertyChoiceInfo("Whoever misses a sound that is much louder than one they have heard has stopped listening.")]
[IntFieldDisplay("Value", "Steps Above Last Hit", 8, 1, 10000, "steps")]
public sealed class LapseMonitoring : SimpleValueStore<int>, IEngagementMonitoring
{
    /// <summary>
    /// The step of the latest hit, not of the softest one.
    /// </summary>
    private int lastHit;

    /// <summary>
    /// With a last hit at step 10 and a value of 8, step 2 is no lapse yet, but step 1 is.
    /// </summary>
    public bool IsLapseDetected(int step) => step < lastHit - Value;

    public void MarkHit(int step) => lastHit = step;
}
