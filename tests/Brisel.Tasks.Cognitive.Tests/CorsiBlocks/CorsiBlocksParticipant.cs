using Quarl.Host;

namespace Brisel.Tasks.Cognitive.Tests;

/// <summary>Somebody who does Corsi blocks. They sort every animal right.</summary>
public sealed class CorsiBlocksParticipant(HeadlessHost host) : SequenceParticipant(host, "CorsiBlocks")
{
    /// <summary>How many animals were sorted.</summary>
    public int Sorted { get; private set; }

    protected override void DoOther(Node task)
    {
        if (task.Find("Distractor") is not { } distractor) return;
        var animal = distractor.Find("Animal")!;
        var food = animal.Get<VectorImage>()!.Picture == Brisel.Shell.Drawings.DogFace ? "BonePlace" : "BananaPlace";
        Host.Drag(animal.WorldPosition, distractor.Find(food)!.WorldPosition);
        Host.RunUntil(() => task.Find("Distractor") is null);
        Sorted++;
    }
}
