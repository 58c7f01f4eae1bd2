/*
 * Defines the columns written after each comparison of animals and the summary of a section.
 * RUDirStroopPanel writes Trial for each choice and counts it with the help of IsSwitch, then
 * writes Summary from those counts.
 */
using Brisel.Shell;

namespace Brisel.Tasks.Sections;

/// <summary>What the comparison of animals writes down of each section.</summary>
internal static class StroopLog
{
    public static readonly LogRecord<Choice<StroopTrial>> Trial = new("RUDirStroop", "After each trial:")
    {
        Choice<StroopTrial>.Beginning,
        { "LeftValue", "How many animals were on the left.", choice => choice.Trial.Left },
        { "LeftSize", "Their size: \"Small\" or \"Large\".", choice => $"{choice.Trial.LeftSize}" },
        { "RightValue", "How many animals were on the right.", choice => choice.Trial.Right },
        { "RightSize", "Their size.", choice => $"{choice.Trial.RightSize}" },
        {
            "ProblemType",
            "\"Congruent\" when the side with more animals had the larger ones, \"Incongruent\" when it had the smaller ones, \"Neutral\" when all had one size.",
            choice => $"{choice.Trial.Congruency}"
        },
        Choice<StroopTrial>.Times,
        { "IsSwitchTrial", "Whether the trial before was of another type.", choice => IsSwitch(choice) },
        { "AnsweredCorrectly", "Whether the side with more animals was chosen.", choice => choice.IsCorrect },
        { "IsNoResponse", "Whether there was no answer.", choice => !choice.IsAnswered },
    };

    /// <summary>
    /// The three names must match those of Congruency, because the panel counts each trial under
    /// that text.
    /// </summary>
    public static readonly LogRecord<RUDirAccumulator> Summary = RUDirAccumulator.Describe(
        "NumericalStroop",
        switches: "trials after one of another type",
        ("Congruent", "trials in which the side with more animals had the larger ones"),
        ("Incongruent", "trials in which the side with more animals had the smaller ones"),
        ("Neutral", "trials in which all animals had one size"));

    /// <summary>
    /// Compares the types and not the sides: a congruent trial with more on the left, followed by
    /// one with more on the right, is no switch. The first trial has none before it and gives
    /// false.
    /// </summary>
    public static bool IsSwitch(Choice<StroopTrial> choice) => choice.Before is { } before && before.Congruency != choice.Trial.Congruency;
}
