using System.Numerics;
using Quarl.Host;

namespace Brisel.Tasks.Cognitive;

/// <summary>
/// Twelve places that light up, or that let something rise and sink. They carry numbers and take taps. <see cref="CorsiSequences"/> say
/// in which order.
/// </summary>
public sealed class PlacesBoard
{
    private static readonly Vector2 Size = new(1600, 1000);

    private const float PlaceSize = 220;

    /// <summary>
    /// The middle of each place, from the lower left. How long a sequence somebody remembers depends on where they lie, so they must
    /// never move. No three of them are in line, or people would remember rows.
    /// </summary>
    private static readonly Vector2[] Middles =
    [
        new(1480, 530), new(1110, 690), new(820, 570), new(130, 500), new(370, 800), new(680, 890),
        new(1140, 340), new(1450, 180), new(880, 110), new(500, 140), new(170, 200), new(1360, 870),
    ];

    /// <param name="withHoles">Shows holes in place of plain blocks.</param>
    public PlacesBoard(Node parent, bool withHoles)
    {
        var node = parent.Add("Board");
        node.Add(new FitAspect { Aspect = Size.X / Size.Y });
        Places = [.. Middles.Select((middle, number) => Add(node, middle, number, withHoles))];
    }

    public IReadOnlyList<BoardPlace> Places { get; }

    /// <summary>A tap counts when the finger lifts.</summary>
    public event Action<int>? Tapped;

    /// <summary>Whether the places can be tapped.</summary>
    public bool Open
    {
        set
        {
            foreach (var place in Places) place.Button.Interactable = value;
        }
    }

    public void ClearNumbers()
    {
        foreach (var place in Places) place.Number = "";
    }

    /// <summary>Lets everything rise or sink at once.</summary>
    public Wait MoveAll(bool up, double seconds)
    {
        foreach (var place in Places) place.Move(up, seconds);
        return Wait.Seconds(seconds);
    }

    private BoardPlace Add(Node node, Vector2 middle, int number, bool withHoles)
    {
        var place = node.Add($"Place {number}");
        place.Anchor((middle - new Vector2(PlaceSize / 2)) / Size, (middle + new Vector2(PlaceSize / 2)) / Size, default, default);
        var added = new BoardPlace(place, withHoles);
        added.Button.Click += () => Tapped?.Invoke(number);
        return added;
    }
}
