/*
 * Reads a trial from the screen as kind and side and works out the right answer. ReadSeen and
 * ReadPressed put log records into the same words, with "MAX" standing for no answer.
 */
using System.Text.Json.Nodes;
using Quarl.Host;

namespace Brisel.Tasks.Sections.Tests;

/// <summary>Somebody who does the countermanding task.</summary>
public sealed class RUDirCountermandingParticipant(HeadlessHost host) : ChoiceParticipant(host, "RUDirCountermandingTask")
{
    public override string ReadSeen(JsonNode record) => $"{record["ProblemType"]} {record["StimPos"]}";

    public override string? ReadPressed(JsonNode record) => $"{record["ResponsePos"]}" is var side and not "MAX" ? side : null;

    protected override (string Seen, string Right)? Look(Node stimulus)
    {
        if (stimulus.GetAll<VectorImage>().SingleOrDefault() is not { } alien) return null;
        var centre = (alien.Node.WorldCorners()[0] + alien.Node.WorldCorners()[2]) / 2;
        var isLeft = centre.X < stimulus.WorldPosition.X;
        var isYellow = alien.Node.Name.StartsWith("Yellow");
        // A yellow alien asks for its own side, any other for the opposite one: not yellow on the
        // left means "Right".
        return ($"{(isYellow ? "Congruent" : "Incongruent")} {(isLeft ? "Left" : "Right")}", isLeft == isYellow ? "Left" : "Right");
    }
}
