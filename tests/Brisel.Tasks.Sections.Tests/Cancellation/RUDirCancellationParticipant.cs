using Brisel.Tasks.Cognitive;
using Brisel.Testing;
using Quarl.Host;

namespace Brisel.Tasks.Sections.Tests;

/// <summary>Somebody who taps the pets to find, from left to right, and then the arrow.</summary>
public sealed class RUDirCancellationParticipant(HeadlessHost host) : Participant(host, "RUDirCancellationTask")
{
    private int found;

    public sealed record Memory(string Page, int[] Pets, List<int> Tapped)
    {
        public IEnumerable<int> ToFind => Pets.Index().Where(place => place.Item < 2).Select(place => place.Index);
    }

    /// <summary>Every row that was seen.</summary>
    public List<Memory> Diary { get; } = [];

    /// <summary>Seconds between two taps.</summary>
    public double Pace { get; set; } = 0.4;

    /// <summary>Whether the next pet is tapped, given how many have been found so far, and the title of the page before.</summary>
    public Func<int, string, bool> Notices { get; set; } = (_, _) => true;

    protected override void Act(Node task)
    {
        if (task.Find("Room/Row") is not { } row) return;
        var pets = row.GetAll<VectorImage>().Where(image => image.Node.Name == "Picture").Select(image => IndexOf(image.Picture!)).ToArray();
        var memory = new Memory(Pages.LastOrDefault("").Split(" | ")[0], pets, []);
        Diary.Add(memory);
        foreach (var place in memory.ToFind)
        {
            if (!Notices(found++, memory.Page)) continue;
            if (!Tap(row, $"Place {place}")) return;
            memory.Tapped.Add(place);
        }
        Tap(row, "Next");
    }

    private static int IndexOf(VectorPicture picture) => LookAlikes.DogsAndCats.Index().Single(pet => pet.Item == picture).Index;

    private bool Tap(Node row, string name)
    {
        var time = Time.Now + Pace - 0.1;
        Host.RunUntil(() => !row.Exists || Time.Now >= time);
        if (!row.Exists) return false;
        Host.PressAfter(0.1, name);
        return true;
    }
}
