/*
 * Lays down what the number-line task logs: a record for each placed card, and a summary of the
 * section. RUDirNumberLinePanel makes a Placement after each card, writes it with Trial and keeps
 * it in a list, which Section later wraps for Summary. Values on the line are its parts multiplied
 * by the largest number, so both number sets share one set of formulas. Placement itself supplies
 * the -1 of unanswered trials, and Section keeps those trials out of the averages.
 */
using System.Text.Json.Nodes;
using Brisel.Shell;

namespace Brisel.Tasks.Sections;

/// <summary>What the number-line task writes down of each section.</summary>
internal static class NumberLineLog
{
    /// <summary>
    /// With a line from 1 to 1000, the card 500 belongs at 499/999 of the length, so its CardValue
    /// is about 499.5 and not 500. Dropped at 0.55 it has the answer 550, a difference of about
    /// 50.5 and an error of about 5 %, which is correct but not perfect. A difference of -1 can
    /// also be a real one; TimedOut tells the two apart.
    /// </summary>
    public static readonly LogRecord<Placement> Trial = new("RUDirNumberLine", "After each trial:")
    {
        { "Event", "\"Trial\".", _ => "Trial" },
        { "TrialNumber", "Number of the trial within its section, from 0.", trial => trial.Trial },
        { "CardValue", "Where the number belongs: its part of the line's length, for whole numbers times 1000.", trial => (double)trial.TargetValue },
        { "CardString", "The number as it was written.", trial => trial.Number.Text },
        { "PresentationTime", "ms since 1970", "When the display showed the card.", trial => trial.PresentationTime },
        {
            "FirstClickTime", "ms since 1970", "When the card was first taken up; -1 without an answer.",
            trial => trial.FirstClick, trial => trial.IsAnswered
        },
        {
            "FirstAnswer", "Where it was first let go, measured like the card's value; -1 without an answer.",
            trial => (double)trial.FirstAnswer, trial => trial.IsAnswered
        },
        { "FinalAnswer", "Where it was let go last; -1 without an answer.", trial => (double)trial.FinalAnswer, trial => trial.IsAnswered },
        {
            "ResponseTime", "ms since 1970",
            "When the card was let go, or \"Submit\" pressed where there is that button; without an answer, when its time was up.",
            trial => trial.ResponseTime
        },
        { "ReactionTime", "ms", "From the presentation to that; -1 without an answer.", trial => trial.ReactionTime, trial => trial.IsAnswered },
        {
            "DifferenceBetweenCardAndAnswer", "The final answer without the card's value; -1 without an answer.",
            trial => (double)trial.Difference, trial => trial.IsAnswered
        },
        {
            "PercentageAbsoluteError", "%", "The same without its sign, as a share of the largest number; -1 without an answer.",
            trial => (double)trial.Error, trial => trial.IsAnswered
        },
        { "AnsweredPerfectly", "Whether there was no difference at all.", trial => trial.IsPerfect },
        { "AnsweredWithinCorrectnessThreshold", "Whether the error was 10 % at most.", trial => trial.IsCorrect },
        { "TimedOut", "Whether there was no answer.", trial => !trial.IsAnswered },
    };

    /// <summary>
    /// NumCorrect, NumIncorrect and NoResponse add up to TotalTrials, because a trial without an
    /// answer is never correct and NumIncorrect looks only at answered ones. The variables are
    /// cloned since a JSON node can have only one parent, and the original may already belong to
    /// another tree.
    /// </summary>
    public static readonly LogRecord<Section> Summary = new("BatteryLog", "`NumberLine`: a section of the number-line task has ended, also one of practice.")
    {
        { "Parameters", "The battery's variables.", section => section.Variables.DeepClone() },
        { "NumberSet", "Which numbers were shown.", section => $"{section.Set}" },
        { "MinValue", "0.", _ => 0 },
        { "MaxValue", "1000 for whole numbers, 1 for fractions.", section => section.Set.Largest() },
        { "ValueRange", "The difference of the two.", section => section.Set.Largest() },
        { "TotalTrials", "How many trials the section had.", section => section.Trials.Count },
        { "NumCorrect", "Answers with an error of 10 % at most.", section => section.Trials.Count(trial => trial.IsCorrect) },
        { "NumIncorrect", "The other answers.", section => section.Answered.Count(trial => !trial.IsCorrect) },
        { "NoResponse", "How often there was no answer.", section => section.Trials.Count(trial => !trial.IsAnswered) },
        {
            "AverageAbsoluteError", "%", "Average error of all answers; 0 without any.",
            section => section.Average(trial => trial.Error), section => section.Answered.Any()
        },
        {
            "AverageDifference", "Average difference of answer and card; 0 without any answer.",
            section => section.Average(trial => trial.Difference), section => section.Answered.Any()
        },
    };

    public sealed record Section(JsonObject Variables, NumberSetLabel Set, IReadOnlyList<Placement> Trials)
    {
        /// <summary>
        /// Filters anew at each use, so it follows a list of trials that is still growing.
        /// </summary>
        public IEnumerable<Placement> Answered => Trials.Where(trial => trial.IsAnswered);

        /// <summary>
        /// Without any answer, DefaultIfEmpty supplies a single 0, where Average alone would throw.
        /// Errors of 5 and 15 beside an unanswered trial give 10, as the -1 of that trial isn't
        /// counted.
        /// </summary>
        public double Average(Func<Placement, double> value) => Answered.Select(value).DefaultIfEmpty().Average();
    }
}
