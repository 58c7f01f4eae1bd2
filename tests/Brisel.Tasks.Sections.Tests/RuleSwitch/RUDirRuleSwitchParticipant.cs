/*
 * Reads rule and shape from the screen to find the right side, and turns log records into the same
 * form, so that what was seen and pressed can be compared with what was logged.
 */
using System.Text.Json.Nodes;
using Quarl.Host;

namespace Brisel.Tasks.Sections.Tests;

/// <summary>Somebody who does the rule switch task in sections.</summary>
public sealed class RUDirRuleSwitchParticipant(HeadlessHost host) : ChoiceParticipant(host, "RUDirRuleSwitchTask")
{
    public override string ReadSeen(JsonNode record) => $"{record["ProblemType"]} {record["TargetColor"]} {record["TargetShape"]}";

    /// <summary>
    /// Red and square belong to the left, blue and circle to the right. Two MAX values mean that
    /// nothing was pressed, and any other pair is passed on as it is, to show up in a comparison.
    /// </summary>
    public override string? ReadPressed(JsonNode record) => $"{record["ResponseColor"]} {record["ResponseShape"]}" switch
    {
        "Red Square" => "Left",
        "Blue Circle" => "Right",
        "MAX MAX" => null,
        var other => other,
    };

    protected override (string Seen, string Right)? Look(Node stimulus)
    {
        if (stimulus.GetAll<VectorImage>().SingleOrDefault() is not { } shape) return null;
        var rule = stimulus.GetAll<Label>().Single().Text;
        // A blue square is right under the rule Color, but left under the other rule.
        var isLeft = shape.Node.Name.Contains(rule == "Color" ? "Red" : "Square");
        return ($"{rule} {shape.Node.Name}", isLeft ? "Left" : "Right");
    }
}
