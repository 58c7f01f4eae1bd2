/*
 * Turns each number of a run into a log entry, and the counted ones into a summary. The panel
 * hands every number to Write, which picks the practice or the assessment record by whether Errors
 * is null, and adds to the shared sums only where an answer was asked for and counts. Finish then
 * writes these sums to the battery log, so it belongs after the last Write.
 */
using Brisel.Shell;
using Quarl.Data;
using Quarl.Mathematics;
using Quarl.Scripting;
using Quarl.Utility;

namespace Brisel.Tasks.Cognitive;

/// <summary>A number of the serial addition, and the answer to it.</summary>
/// <param name="Errors">Wrong answers in this practice so far; null where it counts.</param>
/// <param name="Number">Counts the numbers of a run from 0.</param>
/// <param name="PresentationTime">In ms since 1970.</param>
/// <param name="ReactionTime">Milliseconds from the one to the other, without absences.</param>
internal readonly record struct PasatPlusTrial(
    int? Errors, int Number, int Cue, int Previous, string Options, Moment PresentationTime, Moment ResponseTime, double ReactionTime,
    bool IsCorrect, bool IsTimeOut)
{
    /// <summary>
    /// A first number carries a negative Previous. A sum with it would mean nothing, so the fields
    /// that need a sum have a condition on this, and the totals skip it.
    /// </summary>
    public bool IsFirst => Previous < 0;
}

/// <summary>What the serial addition writes down.</summary>
internal sealed class PasatPlusLog(PasatPlusStageInfo stageInfo, GlobalRuntimeContext scriptContext)
{
    /// <summary>
    /// The fields that practice and assessment share, split into Start and End so that Practised
    /// can put its own field between them.
    /// </summary>
    private static readonly LogRecord<PasatPlusTrial> Start = new()
    {
        { "is_practice_trial", "Whether it was practice.", trial => trial.Errors is not null },
        { "trial_number", "Which number of the run it was, from 0. The first has nothing to be added to.", trial => trial.Number },
        { "current_cue", "The number that was shown.", trial => trial.Cue },
        { "previous_number", "The one before it, or -1.", trial => trial.Previous, trial => !trial.IsFirst },
        { "correct_sum", "Both together.", trial => trial.Cue + trial.Previous, trial => !trial.IsFirst },
        { "set_of_answer_options", "What the buttons said.", trial => trial.Options },
        { "presentation_time", "ms since 1970", "When the display showed the number.", trial => trial.PresentationTime },
        {
            "response_time", "ms since 1970", "When the answer was pressed; without one, when its time was up.",
            trial => trial.ResponseTime, trial => !trial.IsFirst
        },
        {
            "reaction_time", "ms", "From the one to the other. For three seconds of it nothing can be pressed.",
            trial => trial.ReactionTime, trial => !trial.IsFirst && !trial.IsTimeOut
        },
        { "correctly_answered", "Whether the right sum was pressed.", trial => trial.IsCorrect, trial => !trial.IsFirst },
    };

    private static readonly LogRecord<PasatPlusTrial> End = new()
    {
        { "timed_out", "Whether there was no answer in time.", trial => trial.IsTimeOut },
    };

    private static readonly LogRecord<PasatPlusTrial> Practised = new("PasatPlus", "After each number of a practice:")
    {
        Start,
        { "incorrect_practice_answers", "Wrong answers in this practice so far.", trial => trial.Errors },
        End,
    };

    private static readonly LogRecord<PasatPlusTrial> Assessed = new("PasatPlus", "After each number that counts:") { Start, End };

    /// <summary>
    /// The totals are read from the log when Finish writes. Cue and response type are fixed names
    /// and don't come from the settings.
    /// </summary>
    private static readonly LogRecord<PasatPlusLog> Summary = new("BatteryLog", "`PasatPlus`: the serial addition has ended.")
    {
        { "element", "Which part of the study it belongs to, from 0.", _ => ProtocolManager.ElementNumber },
        { "front_end_name", "\"PASAT Plus\".", _ => "PASAT Plus" },
        { "CueType", "\"Single\".", _ => $"{PasatPlusPanel.CueType.Single}" },
        { "ResponseType", "\"MultipleChoice\".", _ => $"{PasatPlusPanel.ResponseType.MultipleChoice}" },
        { "TotalTrials", "How many sums were asked for, without practice.", log => log.sums.Trials },
        { "Correct", "How many were right.", log => log.sums.Hits },
        { "Incorrect", "How many were wrong.", log => log.sums.Misses },
        { "NoResponse", "How many weren't answered.", log => log.sums.NoResponses },
    };

    private readonly GeneralBriselLog log = LogManager.CreateGeneralLog("PasatPlus", stageInfo.Serialize(), scriptContext.Serialize());
    /// <summary>
    /// Taken when the log is created, which the panel does after its title page, so the summary's
    /// time starts there.
    /// </summary>
    private readonly Moment startTime = Epoch.Time;
    private readonly TrialStats sums = new();

    public void Write(PasatPlusTrial trial)
    {
        log.Write(trial.Errors is null ? Assessed : Practised, trial);
        // Practice and the first number of a run add nothing to the totals. Two counted runs of
        // ten numbers thus give 18 sums, nine each.
        if (trial.Errors is not null || trial.IsFirst) return;
        // The time-out is tested first: such a trial isn't correct either, and would else count as
        // a miss.
        if (trial.IsTimeOut) sums.NoResponse();
        else if (trial.IsCorrect) sums.Hit(trial.ReactionTime);
        else sums.Miss(trial.ReactionTime);
    }

    public void Finish() => LogManager.GetBatteryLog().Write("PasatPlus", startTime, Summary, this);
}
