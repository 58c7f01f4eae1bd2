using Quarl.Host;

namespace Brisel.Tasks.Sections.Tests;

/// <summary>Somebody who does the flanker task in sections.</summary>
public sealed class RUDirFlankerParticipant(HeadlessHost host) : ChoiceParticipant(host, "RUDirFlankerTask")
{
    protected override (string Seen, string Right)? Look(Node stimulus)
    {
        if (stimulus.Find("Target") is not { } target) return null;
        var agree = stimulus.GetAll<VectorImage>().All(picture => picture.Node.Scale == target.Scale);
        var side = target.Scale.X > 0 ? "Left" : "Right";
        return ($"{(agree ? "Congruent" : "Incongruent")} {side}", side);
    }
}
