/*
 * Runs a staircase whose step sizes depend on its stage, and takes the threshold from turns in the
 * last stage. Each response goes to a ResponseRun, which decides whether a step is due, and then
 * to a StaircaseTrack, which takes it and counts reversals. The stage isn't stored: GetStage
 * derives it from the reversal count and the stage settings, and it decides both the step size and
 * whether a turn counts. Initialize clears the state before a run. Search describes the settings,
 * with a message from FindEarlyEnd where the test would end too soon.
 */
using System.Text.Json.Nodes;
using Quarl.Parameters.Algorithms.SimpleStaircase;

namespace Quarl.Parameters;

/// <summary>
/// A staircase that begins with large steps and takes smaller ones after so many reversals. Only the turns of the last stage
/// count for the threshold.
/// </summary>
[PropertyChoiceTitle("Staged Staircase")]
[PropertyChoiceInfo(
    "A staircase that begins with large steps and goes on with smaller ones. The threshold is the mean of the last stage's turning points alone. "
    + "Take this one, with 2 stages, 3 hits and 1 miss, for thresholds to be published.")]
[IntFieldDisplay("BigSteps", "BigSteps", 3, 1, 10000)]
[IntFieldDisplay("Steps", "Steps", 1, 1, 10000)]
[IntFieldDisplay("Reversals", "Reversals", 5, 1, 10000)]
public sealed class StagedStaircaseAlgorithm : AlgorithmBase, IBinaryOutcomeAlgorithm
{
    private StaircaseTrack track = new();
    private ResponseRun responses = new();
    private int trial;

    /// <summary>The step of the latest correct response, unless that response made a turn that counts already.</summary>
    private int? lastCorrectStep;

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

    [BoolDisplay("Last Correct Trial Is Reversal", false)]
    [FieldInfo("On: the last right answer counts for the threshold like a turning point.")]
    public bool LastCorrectTrialIsReversal { get; set; }
    [DisplayInputFieldKey] public string LastCorrectTrialIsReversalKey { get; set; } = "";

    [AppendSelection(typeof(Staircase1Stage), typeof(Staircase2Stage), typeof(Staircase3Stage))]
    public IStaircaseStage StaircaseValues { get; set; } = null!;

    protected override IReadOnlyList<string> SourceTitles => ["Staircase Parameter"];

    // A step that is too large for the values counts as a reversal, and so leads on to the last stage.
    private protected override Search? Search => StaircaseValues.TakesVariables() ? null
        : new(StaircaseValues.GetStepsUp(LastStage), StaircaseValues.GetStepsDown(LastStage))
        {
            FirstStepsDown = StaircaseValues.GetStepsDown(StaircaseStage.Stage1),
            IsOpenEnded = TerminationRule is ReversalCountTermination,
            Flaw = FindEarlyEnd(),
            Chances = rate => ResponseRun.FindChances(rate, CorrectToStepDown, WrongToStepUp),
        };

    private StaircaseStage LastStage => (StaircaseStage)StaircaseValues.GetStageLimit();

    public void Initialize(double taskGuessRate) => (track, responses, trial, lastCorrectStep) = (new(), new(), 0, null);

    public void SubmitTrialResult(bool correct)
    {
        trial++;
        // Set before the track moves, so it is the step at which the answer was given, not the one
        // that follows from it. Wrong answers leave it alone.
        if (correct) lastCorrectStep = track.Step;

        var direction = responses.Add(correct, CorrectToStepDown, WrongToStepUp);
        var step = direction > 0 ? GetStepDownSize() : direction < 0 ? -GetStepUpSize() : 0;
        if (step == 0) return;

        var turningPoints = track.TurningPoints.Count;
        // The stage is read before Take raises the reversal count, so the turn that completes a
        // stage still has that stage's step size and doesn't count: with 5 reversals in stage 1,
        // the sixth is the first that can. A refused step is a reversal but no turning point, and
        // keeps the run for another try at the next response of its kind.
        if (track.Take(step, target => SetStepValue(0, target), isCounted: InFinalReversalStage(), countsBlock: false)) responses.Reset();
        // The turn was recorded at the very step that lastCorrectStep holds; clearing it keeps
        // that step from entering the mean twice.
        if (correct && track.TurningPoints.Count > turningPoints) lastCorrectStep = null;
    }

    public override bool IsDone() => TerminationRule.IsDone(trial, track.Reversals);

    public override JsonObject GetTrialMetaData() => new() { ["Trial"] = trial, ["Reversals"] = track.Reversals };

    public bool InFinalReversalStage() => GetStage() == LastStage;

    public int GetStepUpSize() => StaircaseValues.GetStepsUp(GetStage());

    public int GetStepDownSize() => StaircaseValues.GetStepsDown(GetStage());

    public override double? EstimateThresholdStep(int source)
    {
        IEnumerable<int> steps = track.TurningPoints;
        // Turning points 6 and 4 with a last right answer at 2 give 4 instead of 5.
        if (LastCorrectTrialIsReversal && lastCorrectStep is { } last) steps = steps.Append(last);
        return Average(steps.DefaultIfEmpty(track.Step));
    }

    protected override RunStatus? FindResult() => FindEnd(track, GetStepUpSize(), GetStepDownSize());

    /// <summary>What ends the test before anything counts for the threshold.</summary>
    private string? FindEarlyEnd()
    {
        // The reversals that pass before the last stage. With one stage the range is empty and the
        // sum 0, as turns count from the start.
        var before = Enumerable.Range(0, (int)LastStage).Sum(stage => StaircaseValues.GetReversals((StaircaseStage)stage));
        if (before == 0 || TerminationRule.TakesVariables()) return null;
        // Nobody turns faster than by steps down and up in turns.
        var leastTrials = (before + 3) / 2 * CorrectToStepDown + (before + 2) / 2 * WrongToStepUp;
        // With 5 reversals before the last stage, 3 hits and 2 misses, leastTrials is 4 * 3 + 3 *
        // 2 = 18: four steps down and three up make six turns, and the sixth is the first that
        // counts. A trial count of 17 then brings the advice 54, and a reversal count of 5 the
        // advice 12.
        var remedy = TerminationRule switch
        {
            ReversalCountTermination rule when rule.Value <= before => $"\"Total Reversal Count\" of {before + 7}",
            TrialCountTermination rule when rule.Value < leastTrials => $"\"Trial Count\" of {3 * leastTrials}",
            _ => null,
        };
        return remedy is null ? null : $"The test ends before the last stage has a turning point, and only those count for the threshold. Set a {remedy} or more.";
    }

    private StaircaseStage GetStage()
    {
        var stage = StaircaseStage.Stage1;
        // The variable end adds up the reversals of the stages passed. With 5 and 5 in three
        // stages, 4 reversals are still Stage1, 5 give Stage2 and 10 give Stage3. The comparison
        // with LastStage comes first, because the last stage's 0 reversals would otherwise carry
        // the loop beyond it.
        for (var end = 0; stage < LastStage && track.Reversals >= (end += StaircaseValues.GetReversals(stage)); stage++)
        {
        }

        return stage;
    }
}
