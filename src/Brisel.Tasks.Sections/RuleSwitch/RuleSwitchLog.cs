/*
 * Defines the columns written after each rule switch trial and the summary of a section.
 * RUDirRuleSwitchPanel writes Trial and calls Count for each choice, and later writes Summary from
 * the same counts. Both the trial column and the counts take their idea of a switch from IsSwitch,
 * so they agree.
 */
using Brisel.Shell;
using Brisel.Tasks.Cognitive;
using static Brisel.Tasks.Cognitive.RuleSwitchSequenceGenerator;

namespace Brisel.Tasks.Sections;

/// <summary>What the rule switch task writes down of each section.</summary>
internal static class RuleSwitchLog
{
    public static readonly LogRecord<Choice<Trial>> Trial = new("RUDirRuleSwitch", "After each trial:")
    {
        Choice<Trial>.Beginning,
        { "ProblemType", "The rule: \"Color\" or \"Shape\".", choice => $"{choice.Trial.Rule}" },
        { "TargetColor", "\"Red\" or \"Blue\".", choice => $"{choice.Trial.Color}" },
        { "TargetShape", "\"Square\" or \"Circle\".", choice => $"{choice.Trial.Shape}" },
        { "IsCongruent", "Whether both rules ask for the same answer: for a red square and a blue circle.", choice => choice.Trial.IsCongruent },
        { "ResponseColor", "The color of the answer; \"MAX\" without one.", choice => Answer(choice)?.Color.ToString() ?? Choice<Trial>.NoResponse },
        { "ResponseShape", "Its shape; \"MAX\" without one.", choice => Answer(choice)?.Shape.ToString() ?? Choice<Trial>.NoResponse },
        { "IsCorrect", "Whether the answer matches by the rule.", choice => choice.IsCorrect },
        { "IsSwitchTrial", "Whether the trial before had the other rule.", choice => IsSwitch(choice) },
        Choice<Trial>.Times,
        { "IsNoResponse", "Whether there was no answer.", choice => !choice.IsAnswered },
    };

    /// <summary>
    /// "Color" and "Shape" must be spelled like the rules, because Count files each trial under the
    /// text of its rule.
    /// </summary>
    public static readonly LogRecord<RUDirAccumulator> Summary = RUDirAccumulator.Describe(
        "RuleSwitch",
        switches: "trials after one with the other rule",
        ("Color", "trials in which the color counted"),
        ("Shape", "trials in which the shape counted"));

    public static void Count(Choice<Trial> choice, RUDirAccumulator counts) =>
        counts.Count(choice, IsSwitch(choice), $"{choice.Trial.Rule}");

    /// <summary>
    /// The first trial has none before it and is no switch. Color, color, shape gives false, false,
    /// true.
    /// </summary>
    private static bool IsSwitch(Choice<Trial> choice) => choice.Before is { } before && before.Rule != choice.Trial.Rule;

    /// <summary>
    /// Null for anything but left or right, which the two response columns turn into "MAX". The
    /// method hides the type of the same name, so the values need the full class name.
    /// </summary>
    private static Answer? Answer(Choice<Trial> choice) => choice.Reaction.Response switch
    {
        Direction.Left => RuleSwitchSequenceGenerator.Answer.Left,
        Direction.Right => RuleSwitchSequenceGenerator.Answer.Right,
        _ => null,
    };
}
