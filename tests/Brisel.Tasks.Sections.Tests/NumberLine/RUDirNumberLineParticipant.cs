using System.Numerics;
using Brisel.Testing;
using Quarl.Host;

namespace Brisel.Tasks.Sections.Tests;

/// <summary>Somebody who drags each card to where they think its number belongs.</summary>
public sealed class RUDirNumberLineParticipant(HeadlessHost host) : Participant(host, "RUDirNumberLineTask")
{
    /// <param name="Places">Where the card was let go, as parts of the line's length.</param>
    public sealed record Memory(string Number, float[] Places);

    public List<Memory> Diary { get; } = [];

    /// <summary>Where a number seems to belong. Who has no idea does nothing.</summary>
    public required Func<string, float[]> Guess { get; init; }

    /// <summary>-1 for the mouse, else a finger.</summary>
    public int Pointer { get; init; } = -1;

    protected override void Act(Node task)
    {
        if (task.Find("Trials/Line/Card") is not { } card || task.Find("Trials/Line/Mark") is not null) return;
        var memory = new Memory(string.Join("/", card.GetAll<Label>().Select(label => label.Text)), Guess(string.Join("/", card.GetAll<Label>().Select(label => label.Text))));
        Diary.Add(memory);
        if (memory.Places is []) Host.RunUntil(() => !card.ActiveInTree || ((Box)card.Get<Box>()!).Edge == Theme.Danger);
        foreach (var place in memory.Places) Drag(card, place);
        if (task.Find("Submit row") is not null && memory.Places is not []) Host.PressAfter(0.1, "Submit");
        // What is shown afterwards asks for nothing.
        Host.RunUntil(() => !task.Scene!.Loaded || !card.ActiveInTree || ((Box)card.Get<Box>()!).Edge != Theme.Danger);
    }

    private void Drag(Node card, float place)
    {
        var line = card.Parent!.WorldCorners();
        var (from, to) = (card.WorldPosition, new Vector2(float.Lerp(line[0].X, line[1].X, place), line[0].Y + 400));
        Host.PointerDown(from, Pointer);
        for (var step = 1; step <= 10; step++)
        {
            Host.StepFrame();
            Host.PointerMove(Vector2.Lerp(from, to, step / 10f), Pointer);
        }
        Host.PointerUp(to, Pointer);
        Host.StepFrame();
    }
}
