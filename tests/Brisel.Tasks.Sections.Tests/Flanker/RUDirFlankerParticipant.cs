/*
 * Tells kind and side of a flanker trial from how the pictures are mirrored, and puts log records
 * into the same form.
 */
using System.Text.Json.Nodes;
using Quarl.Host;

namespace Brisel.Tasks.Sections.Tests;

/// <summary>Somebody who does the flanker task in sections.</summary>
public sealed class RUDirFlankerParticipant(HeadlessHost host) : ChoiceParticipant(host, "RUDirFlankerTask")
{
    public override string ReadSeen(JsonNode record) => $"{record["ProblemType"]} {record["Target"]}";

    public override string? ReadPressed(JsonNode record) => $"{record["Response"]}" is var side and not "MAX" ? side : null;

    protected override (string Seen, string Right)? Look(Node stimulus)
    {
        if (stimulus.Find("Target") is not { } target) return null;
        // The target is among these pictures and agrees with itself, so one flanker mirrored the
        // other way makes the trial incongruent.
        var agree = stimulus.GetAll<VectorImage>().All(picture => picture.Node.Scale == target.Scale);
        var side = target.Scale.X > 0 ? "Left" : "Right";
        return ($"{(agree ? "Congruent" : "Incongruent")} {side}", side);
    }
}
