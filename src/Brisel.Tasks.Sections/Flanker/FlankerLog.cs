/*
 * Writes each flanker trial down as a row and adds it to the counts for the section's summary.
 * Both ask IsSwitch, so a switch means the same in the two, unlike in the countermanding task.
 */
using Brisel.Shell;

namespace Brisel.Tasks.Sections;

/// <summary>What the flanker task writes down of each section.</summary>
internal static class FlankerLog
{
    public static readonly LogRecord<Choice<FlankerTrial>> Trial = new("RUDirFlanker", "After each trial:")
    {
        Choice<FlankerTrial>.Beginning,
        { "ProblemType", "\"Congruent\" when all pictures faced the same way, else \"Incongruent\".", choice => $"{choice.Trial.Order.Type}" },
        { "Target", "Where the middle picture faced.", choice => $"{choice.Trial.Order.Direction}" },
        { "Response", "The answer; \"MAX\" without one.", choice => choice.Response },
        { "IsCorrect", "Whether they are the same.", choice => choice.IsCorrect },
        { "IsSwitchTrial", "Whether the trial before was of the other type.", choice => IsSwitch(choice) },
        Choice<FlankerTrial>.Times,
        { "IsNoResponse", "Whether there was no answer.", choice => !choice.IsAnswered },
    };

    /// <summary>
    /// Count files a trial under the name of its type, so these names have to be spelled like the
    /// types.
    /// </summary>
    public static readonly LogRecord<RUDirAccumulator> Summary = RUDirAccumulator.Describe(
        "Flanker",
        switches: "trials after one of the other type",
        ("Congruent", "trials in which all pictures faced the same way"),
        ("Incongruent", "trials in which the middle picture faced the other way"));

    public static void Count(Choice<FlankerTrial> choice, RUDirAccumulator counts) =>
        counts.Count(choice, IsSwitch(choice), $"{choice.Trial.Order.Type}");

    /// <summary>
    /// Only the type matters: another direction or another animal is no switch. The first trial has
    /// none before it and is no switch either.
    /// </summary>
    private static bool IsSwitch(Choice<FlankerTrial> choice) =>
        choice.Before is { } before && before.Order.Type != choice.Trial.Order.Type;
}
