/*
 * Turns each choice of the countermanding task into a row of the trial log and into counts for the
 * section's summary. Both take the name of the trial's type from ProblemType, and Summary
 * describes its counts under the same two names. A trial with none before it is no switch in
 * either.
 */
using Brisel.Shell;
using static Brisel.Tasks.Cognitive.DogsAndMonkeysSequenceGenerator;

namespace Brisel.Tasks.Sections;

/// <summary>What the countermanding task writes down of each section.</summary>
internal static class CountermandingLog
{
    public static readonly LogRecord<Choice<Stim>> Trial = new("RUDirCountermanding", "After each trial:")
    {
        Choice<Stim>.Beginning,
        { "ProblemType", "\"Congruent\" for the yellow alien, \"Incongruent\" for the blue one.", choice => ProblemType(choice) },
        { "StimPos", "Where it was: \"Left\" or \"Right\".", choice => $"{choice.Trial.Side}" },
        { "ResponsePos", "Which button was pressed; \"MAX\" without an answer.", choice => choice.Response },
        { "IsCorrect", "Whether it was the right one.", choice => choice.IsCorrect },
        { "TimedOut", "Whether there was no answer in time.", choice => !choice.IsAnswered },
        { "IsSwitchTrial", "Whether the trial before had the other alien.", choice => choice.Before is { } before && before.IsTarget != choice.Trial.IsTarget },
        Choice<Stim>.Times,
    };

    /// <summary>
    /// Yellow on the left and then yellow on the right shows the difference: IsSwitchTrial is
    /// false, yet Count adds a switch.
    /// </summary>
    public static readonly LogRecord<RUDirAccumulator> Summary = RUDirAccumulator.Describe(
        "RUDirCountermanding",
        switches: "trials in which the alien or its side was another one than before",
        remark: " Another side counts as a switch, too: take the cost of a switch from `IsSwitchTrial`, in the task's own log.",
        [("Congruent", "trials with the yellow alien"), ("Incongruent", "trials with the blue alien")]);

    /// <remarks>For the summary another side makes a switch too, for the trial's own record it doesn't.</remarks>
    public static void Count(Choice<Stim> choice, RUDirAccumulator counts) =>
        counts.Count(choice, isSwitch: choice.Before is { } before && before != choice.Trial, ProblemType(choice));

    /// <summary>
    /// The target is the yellow alien, whose button is on its own side, hence "Congruent".
    /// </summary>
    private static string ProblemType(Choice<Stim> choice) => choice.Trial.IsTarget ? "Congruent" : "Incongruent";
}
