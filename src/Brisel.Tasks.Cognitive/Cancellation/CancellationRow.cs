using Brisel.Shell;
using Quarl.Host;
using Quarl.Utility;

namespace Brisel.Tasks.Cognitive;

/// <summary>
/// A row of pictures to tap, as wide as the screen, and an arrow that leads on. It tells what is pressed. Which taps count, what
/// they are marked with, and when the row is over, says the task.
/// </summary>
/// <example>
/// <code>
/// var row = new CancellationRow(Room, animals.Select(animal => LookAlikes.DogsAndCats[animal]));
/// row.Tapped += place => row.Check(place);
/// row.NextPressed += row.End;
/// yield return row.Ask(seconds: 6);
/// row.Node.Destroy();
/// </code>
/// </example>
public sealed class CancellationRow
{
    private const float StandardHeight = 640;
    private const float MarkSize = 120;

    /// <summary>Less than below: a face must not touch the marks above a letter.</summary>
    private const float EdgeOfFace = 8;

    private readonly Place[] places;
    private readonly Button next;
    private Onset? onset;
    private bool isOver = true;

    public CancellationRow(Node room, params IEnumerable<VectorPicture> pictures)
        : this(room, [.. pictures.Select(picture => (Action<Node>)(place => place.Image(picture, "Picture").Node.Fill()))])
    {
    }

    /// <param name="addPictures">Each fills the place of one picture.</param>
    public CancellationRow(Node room, params IReadOnlyList<Action<Node>> addPictures) : this(room, StandardHeight, addPictures)
    {
    }

    public CancellationRow(Node room, float height, params IReadOnlyList<Action<Node>> addPictures)
    {
        Node = room.Row("Row", Theme.SmallGap, alignment: Align.Center).Anchor(new(0, 0.5f), new(1, 0.5f), new(0, -height / 2), new(0, height / 2));
        places = [.. addPictures.Select((add, number) => new Place(this, number, height, add))];
        // Whoever taps the last picture in a hurry must not hit the arrow.
        Node.Add("Space").Flexible(0.25f);
        next = AddButton("Next", () => NextPressed?.Invoke());
        next.Node.Sized(height: 220).Flexible();
        next.Colors = ControlColors.Of(Theme.Success);
        // The next row may have a picture in its place.
        next.TakesDoubleClickAsOne = true;
        var arrow = next.Node.Image(Drawings.Arrow, "Arrow");
        arrow.Tint = Theme.OnAccent;
        arrow.Node.Fill(Theme.Gap).Scale = new(-1, 1);
    }

    /// <summary>A picture was pressed.</summary>
    public event Action<int>? Tapped;

    public event Action? NextPressed;

    public Node Node { get; }

    public Node NextNode => next.Node;

    /// <summary>When the display showed the row, in milliseconds since 1970.</summary>
    public Moment StartTime { get; private set; }

    /// <summary>Milliseconds since then, or from then to the press that is being handled.</summary>
    public double Age => onset!.Milliseconds;

    /// <summary>Whether the row's time was up before it ended.</summary>
    public bool TimedOut { get; private set; }

    /// <summary>Where a picture stands.</summary>
    public Node NodeOf(int place) => places[place].Picture;

    /// <summary>Lets the pictures be tapped until the row ends or its time is up. The time begins when the display shows the row.</summary>
    public Wait Ask(double seconds = double.PositiveInfinity)
    {
        return Wait.For(Steps());

        IEnumerator<Wait?> Steps()
        {
            onset = new();
            yield return onset;
            StartTime = onset.EpochTime();
            (isOver, TimedOut) = (false, false);
            yield return Wait.Until(() => isOver || (TimedOut = onset.IsOld(seconds)));
            isOver = true;
        }
    }

    public void End() => isOver = true;

    /// <summary>Marks a picture as tapped, in a colour that doesn't say whether that was right.</summary>
    public void Check(int place) => places[place].Below("✓", Theme.Accent);

    /// <summary>Says in an explanation that a picture doesn't count.</summary>
    public void Cross(int place) => places[place].Below("✗", Theme.Danger);

    /// <summary>Says whether it was right to tap a picture.</summary>
    public void ShowFace(int place, bool isHappy) => places[place].Above(isHappy ? Drawings.HappyFace : Drawings.SadFace);

    /// <summary>Takes all marks and faces away.</summary>
    public void Clear()
    {
        foreach (var place in places) place.Clear();
    }

    private Button AddButton(string name, Action press)
    {
        var button = Node.Button(name, () =>
        {
            if (!isOver) press();
        });
        button.Text = "";
        button.ActsOnPress = true;
        return button;
    }

    private sealed class Place
    {
        private readonly Node above;
        private readonly Node below;

        public Place(CancellationRow row, int number, float height, Action<Node> addPicture)
        {
            var button = row.AddButton($"Place {number}", () => row.Tapped?.Invoke(number));
            button.Colors = new(Theme.Surface, Theme.Surface, Theme.Surface, Theme.Surface);
            button.Node.Sized(height: height).Flexible();
            above = button.Node.Add("Above").Anchor(new(0, 1), new(1, 1), new(0, -MarkSize - EdgeOfFace), new(0, -EdgeOfFace));
            below = button.Node.Add("Below").Anchor(default, new(1, 0), new(0, Theme.Gap), new(0, MarkSize + Theme.Gap));
            Picture = button.Node.Add("Middle").Fill(8, MarkSize + Theme.Gap, 8, MarkSize + Theme.Gap);
            addPicture(Picture);
        }

        public Node Picture { get; }

        public void Above(VectorPicture face)
        {
            above.DestroyChildren();
            above.Image(face, "Face").Node.Fill();
        }

        public void Below(string mark, Color color)
        {
            below.DestroyChildren();
            var label = below.Text(mark, MarkSize, bold: true, Align.Center);
            label.Tint = color;
            label.Node.Fill();
        }

        public void Clear()
        {
            above.DestroyChildren();
            below.DestroyChildren();
        }
    }
}
