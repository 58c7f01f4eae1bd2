using Quarl.Host;

namespace Brisel.Tasks.Cognitive.Tests;

/// <summary>Somebody who does Corsi blocks.</summary>
public sealed class CorsiBlocksParticipant(HeadlessHost host) : SequenceParticipant(host, "CorsiBlocks")
{
    /// <summary>How many animals were sorted.</summary>
    public int Sorted { get; private set; }

    /// <summary>Whether an animal gets its own food, by its number from 0; null for none at all.</summary>
    public Func<int, bool?> Sorts { get; set; } = _ => true;

    protected override void DoOther(Node task)
    {
        if (task.Find("Distractor") is not { } distractor) return;
        var animal = distractor.Find("Animal")!;
        var isDog = animal.Get<VectorImage>()!.Picture == Brisel.Shell.Drawings.DogFace;
        if (Sorts(Sorted) is { } isRight) Host.Drag(animal.WorldPosition, distractor.Find(isDog == isRight ? "BonePlace" : "BananaPlace")!.WorldPosition);
        Host.RunUntil(() => task.Find("Distractor") is null);
        Sorted++;
    }
}
