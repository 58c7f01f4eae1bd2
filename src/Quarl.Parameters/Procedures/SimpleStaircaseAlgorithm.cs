/*
 * Moves a task's difficulty up or down after runs of responses and estimates the threshold from
 * where it turned. SubmitTrialResult feeds each response to a ResponseRun, which says whether a
 * step is due; a StaircaseTrack then takes the step and records reversals and turning points.
 * IsDone hands the trial and reversal counts to the termination rule, and EstimateThresholdStep
 * averages the turning points. Initialize replaces the track, the run and the trial count
 * together, so it belongs before the first response of a run.
 */
using System.Text.Json.Nodes;
using Quarl.Parameters.Algorithms.SimpleStaircase;

namespace Quarl.Parameters;

/// <summary>
/// The transformed up-down staircase: equal steps after so many right and so many wrong responses. Its threshold is the mean of
/// the steps on which it turned.
/// </summary>
[PropertyChoiceTitle("Simple Staircase")]
[PropertyChoiceInfo(
    "Becomes harder after a few right answers, and easier after a few wrong ones. The threshold is the mean of all turning points, and of all "
    + "steps that couldn't get any easier. So a few guesses at the start can double it: for thresholds to be published, take the Staged Staircase.")]
public sealed class SimpleStaircaseAlgorithm : AlgorithmBase, IBinaryOutcomeAlgorithm
{
    private StaircaseTrack track = new();
    private ResponseRun responses = new();
    private int trial;

    [AppendSelection(typeof(ReversalCountTermination), typeof(TrialCountTermination), typeof(TestDurationTermination))]
    public ITerminationRule TerminationRule { get; set; } = null!;

    [IntFieldDisplay("Correct Responses To Step Down", 3, 1, 10000, "hits")]
    [FieldInfo("After so many right answers in a row it gets harder, those to trials without a target included. Usually 2 or 3.")]
    public int CorrectToStepDown { get; set; }
    [DisplayInputFieldKey] public string CorrectToStepDownKey { get; set; } = "";

    [IntFieldDisplay("Incorrect Responses To Step Up", 2, 1, 10000, "misses")]
    [FieldInfo("After so many mistakes in a row it gets easier, false alarms included. Usually 1 or 2.")]
    public int WrongToStepUp { get; set; }
    [DisplayInputFieldKey] public string WrongToStepUpKey { get; set; } = "";

    [IntFieldDisplay("Steps Up", 2, 1, 10000, "steps")]
    [FieldInfo("How many steps it goes towards easy after mistakes. Usually 1 or 2.")]
    public int StepsUp { get; set; }
    [DisplayInputFieldKey] public string StepsUpKey { get; set; } = "";

    [IntFieldDisplay("Steps Down", 1, 1, 10000, "steps")]
    [FieldInfo("How many steps it goes towards hard after right answers. Usually 1.")]
    public int StepsDown { get; set; }
    [DisplayInputFieldKey] public string StepsDownKey { get; set; } = "";

    protected override IReadOnlyList<string> SourceTitles => ["Staircase Parameter"];

    private protected override Search Search => new(StepsUp, StepsDown)
    {
        IsOpenEnded = TerminationRule is ReversalCountTermination,
        Chances = rate => ResponseRun.FindChances(rate, CorrectToStepDown, WrongToStepUp),
    };

    public void Initialize(double taskGuessRate) => (track, responses, trial) = (new(), new(), 0);

    public void SubmitTrialResult(bool correct)
    {
        trial++;
        var direction = responses.Add(correct, CorrectToStepDown, WrongToStepUp);
        // Positive steps lead towards hard, negative ones towards easy. With 3 hits, 2 misses,
        // StepsDown 1 and StepsUp 2, three right answers move step 4 to 5, and two misses then
        // move it to 3.
        var step = direction > 0 ? StepsDown : direction < 0 ? -StepsUp : 0;
        // A refused step keeps the run, so the next response of the same kind tries again at once.
        // Each refusal adds a reversal and a turning point.
        if (step != 0 && track.Take(step, target => SetStepValue(0, target))) responses.Reset();
    }

    public override bool IsDone() => TerminationRule.IsDone(trial, track.Reversals);

    public override JsonObject GetTrialMetaData() => new() { ["Trial"] = trial, ["Reversals"] = track.Reversals };

    /// <summary>
    /// Before the first turning point the current step stands in, so there is always something to
    /// average. Turning points 5, 3 and 4 give 4.
    /// </summary>
    public override double? EstimateThresholdStep(int source) => Average(track.TurningPoints.DefaultIfEmpty(track.Step));

    protected override RunStatus? FindResult() => FindEnd(track, StepsUp, StepsDown);
}
