/*
 * Brings the JSON of older assessments to the present layout, editing it in place, one step after
 * another. The order counts: the first step gives templates the controller "Algorithm", which the
 * second looks for when it moves the algorithm into the task.
 */
using System.Text.Json.Nodes;

namespace Brisel.Shell;

internal static class AssessmentUpgrades
{
    private const string Algorithm = "Algorithm";
    private const string Controller = "Controller";
    private const string TaskConfiguration = "Task Configuration";

    public static DocumentUpgrades All { get; } = new(UpdateAssessmentToVer2, UpdateAssessmentToVer3, UpdateAssessmentToVer4);

    /// <summary>Templates left the algorithm: other things may drive parameters too.</summary>
    public static void UpdateAssessmentToVer2(JsonObject assessment)
    {
        // Take detaches the templates, since a JSON node that still has a parent can't be assigned
        // elsewhere.
        if ((assessment[Algorithm] as JsonObject)?.Take("Templates") is not { } templates) return;
        assessment["Templates"] = templates;
        foreach (var template in assessment.GetObjects("Templates"))
        {
            template[Controller] = Algorithm;
            // Slots become zero-based numbers: "Dimension_3" gives 2, and anything unlisted gives
            // 0.
            template["ControllerParameter"] = template.Take("AlgorithmSlot").ToText() switch
            {
                "Dimension_2" => 1,
                "Dimension_3" => 2,
                "Dimension_4" => 3,
                _ => 0,
            };
        }
    }

    /// <summary>The algorithm became a part of the task.</summary>
    public static void UpdateAssessmentToVer3(JsonObject assessment)
    {
        if (assessment.Take(Algorithm) is JsonObject algorithm && assessment[TaskConfiguration] is JsonObject task)
        {
            if (task.IsOfType("Dial")) algorithm["Type"] = "Fixed Collection";
            task[Algorithm] = algorithm;
        }

        // Controllers follow the moved algorithm: "Algorithm" becomes "Task
        // Configuration.Algorithm", and others stay.
        foreach (var template in assessment.GetObjects("Templates"))
            if (template[Controller].ToText() == Algorithm) template[Controller] = $"{TaskConfiguration}.{Algorithm}";
    }

    /// <summary>A task of four intervals got more than two looks.</summary>
    public static void UpdateAssessmentToVer4(JsonObject assessment)
    {
        if (assessment[TaskConfiguration] is JsonObject task && task.IsOfType("Four Interval"))
        {
            // An existing Style wins, but the old flag is taken out either way, as arguments are
            // evaluated first.
            task.TryAdd("Style", task.Take("CartoonVersion").IsTrue() ? "Cartoon" : "Sterile");
        }
    }
}
