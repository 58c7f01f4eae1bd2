using Brisel.Testing;
using Quarl.Host;

namespace Brisel.Tasks.Cognitive.Tests;

/// <summary>Somebody who watches places one after the other, and taps them back. They forget whatever is longer than their span.</summary>
public abstract class SequenceParticipant(HeadlessHost host, string window) : Participant(host, window)
{
    private readonly List<(int Place, VectorPicture? Figure)> seen = [];
    private bool shows;

    /// <param name="Page">What the page before it began with.</param>
    public sealed record Memory(string Page, int[] Sequence, int[] Taps, bool IsRight);

    /// <summary>What was seen and done.</summary>
    public List<Memory> Diary { get; } = [];

    /// <summary>Whether a sequence of this length comes back as it should.</summary>
    public Func<int, bool> Remembers { get; set; } = length => length <= 5;

    /// <summary>Whether they do anything at all.</summary>
    public bool Taps { get; set; } = true;

    /// <summary>Whether they send what they have tapped, or let the time pass.</summary>
    public bool Sends { get; set; } = true;

    /// <summary>Forgets what was seen of a sequence that begins anew.</summary>
    public void Forget() => seen.Clear();

    protected sealed override void Act(Node task)
    {
        if (task.Find("Demonstration") is not null) return;
        if (task.Find("Places/Board") is not { } board)
        {
            DoOther(task);
            return;
        }
        Node[] places = [.. Enumerable.Range(0, 12).Select(number => board.Find($"Place {number}")!)];
        if (places[0].Get<Button>()!.Usable)
        {
            Answer(task, places);
            return;
        }
        var shown = Array.FindAll(places, Shows);
        if (shown.Length == 1 && !shows) seen.Add((Array.IndexOf(places, shown[0]), FigureIn(shown[0])?.Picture));
        shows = shown.Length > 0;
    }

    /// <summary>Does what there is to do while there are no places.</summary>
    protected virtual void DoOther(Node task)
    {
    }

    private static VectorImage? FigureIn(Node place) => place.Find("Above/Figure")?.Get<VectorImage>();

    private static bool Shows(Node place) =>
        FigureIn(place) is { } figure ? figure.Node.AnchorMin.Y > -0.5f : place.Get<Box>()!.Tint.G > place.Get<Box>()!.Tint.B;

    private void Answer(Node task, Node[] places)
    {
        var page = Pages.LastOrDefault("");
        var kind = task.Find("Kind")?.Get<VectorImage>()!.Picture;
        int[] sequence = [.. seen.Where(one => kind is null || one.Figure == kind).Select(one => one.Place)];
        if (page.Contains("<b>reverse</b>")) Array.Reverse(sequence);
        var isRight = Remembers(seen.Count);
        int[] taps = !Taps ? [] : isRight ? sequence : [.. sequence.Skip(1), (sequence.FirstOrDefault() + 1) % 12];
        foreach (var place in taps) Host.Press(places[place]);
        if (Sends)
        {
            Host.RunUntil(() => task.Find("Done")!.Get<Button>()!.Usable || !places[0].Get<Button>()!.Usable);
            if (places[0].Get<Button>()!.Usable) Host.Press(task.Find("Done")!);
        }
        Host.RunUntil(() =>
            task.Find("Places/Board") is null || !places[0].Get<Button>()!.Usable || task.Find("Kind")?.Get<VectorImage>()!.Picture != kind);
        Diary.Add(new(page.Split(" | ")[0], sequence, taps, isRight));
        if (kind is null || kind == Brisel.Shell.Drawings.DogFace) seen.Clear();
    }
}
