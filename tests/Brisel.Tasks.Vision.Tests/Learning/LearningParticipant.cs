using Brisel.Testing;
using Quarl.Host;

namespace Brisel.Tasks.Vision.Tests;

/// <summary>Somebody who does one of the learning tasks: sees what appears for a moment, and answers when there are buttons.</summary>
public sealed class LearningParticipant(HeadlessHost host) : Participant(host, "LocalPLAssessment")
{
    /// <summary>A patch that was seen; its place is that from the middle of the stimulus.</summary>
    public readonly record struct Sight(string Name, System.Numerics.Vector2 Place, float Size, GaborFeatures Features);

    /// <summary>The patches of this trial.</summary>
    public List<Sight> Patches { get; } = [];

    /// <summary>The ring of this trial: its width in virtual pixels, and where its gap was, in turns.</summary>
    public (double Size, double Gap) Ring { get; private set; }

    /// <summary>Decides on a key to be pressed; null for none.</summary>
    public Func<LearningParticipant, Key?> Think { get; set; } = _ => Key.Left;

    protected override void Act(Node task)
    {
        if (task.Find("Stimulus") is not { } stimulus) return;
        if (Host.Scenes.GetAll<Button>().Any(button => button is { Running: true, Usable: true, ActsOnPress: true }))
        {
            Host.Run(0.3);
            if (Think(this) is { } key) Host.PressKey(key);
            else Host.RunUntil(() => !Host.Scenes.GetAll<Button>().Any(button => button is { Running: true, Usable: true, ActsOnPress: true }));
            Patches.Clear();
            return;
        }
        if (Patches.Count == 0)
        {
            Patches.AddRange(
                from patch in stimulus.GetAll<Gabor>()
                where patch.Shown is not null
                select new Sight(patch.Node.Name, patch.Node.Position, patch.Node.Width, patch.Shown!.Value));
        }
        if (stimulus.GetAll<LandoltCStim>().FirstOrDefault()?.Shown is (var size, var gap, not 0)) Ring = (size, gap);
    }
}
