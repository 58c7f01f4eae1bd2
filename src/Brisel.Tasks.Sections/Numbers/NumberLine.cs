using System.Numerics;
using Brisel.Shell;
using Quarl.Host;

namespace Brisel.Tasks.Sections;

/// <summary>
/// A line with a number at each end, and a card above it that people drag to where its number belongs. The card keeps to the pointer,
/// as far as the line reaches.
/// </summary>
public sealed class NumberLine
{
    public const float CardSize = 300;

    /// <summary>What a card shows whose number isn't to be seen yet.</summary>
    public static readonly WrittenNumber FaceDown = new("?");

    /// <summary>Where the card hangs before anybody moves it.</summary>
    public static readonly Vector2 Home = new(0.5f, 1);

    /// <summary>Marks where a number belongs, on light and on dark ground.</summary>
    public static readonly Color RightPlace = Color.Rgb(0x2EBD73);

    private const float NumberSize = 115;
    private const float MarkSize = 64;
    private static readonly Vector2 CaptionSize = new(420, 96);
    private const float BarHeight = 14;
    private const float SettlingTime = 0.2f;
    private const float OutlineWidth = 14;

    // Heights above the lower edge, in which the labels lie below the line.
    private const float LineHeight = 130;
    private const float PipHeight = 50;
    private const float RestingHeight = LineHeight + PipHeight + CardSize / 2;

    private readonly Node track;
    private readonly Color ink;
    private readonly Node pile;
    private readonly Box card;
    private readonly Node pip;
    private readonly Touchable touch;
    private readonly List<Node> marks = [];
    private Tween? motion;
    private int? holder;

    /// <summary>Where the card belongs while nobody holds it.</summary>
    private Vector2 rest = Home;

    /// <param name="ink">The color of the line.</param>
    public NumberLine(Node room, int from, int to, Color? ink = null)
    {
        var color = this.ink = ink ?? Theme.Text;
        // The card may lie at either end, and the whole of it must be seen.
        track = room.Add("Line").Fill(CardSize / 2, 0, CardSize / 2, 0);
        track.Add("Bar").Anchor(default, new(1, 0), new(0, LineHeight - BarHeight / 2), new(0, LineHeight + BarHeight / 2))
            .Add(new Box { Tint = color, Corner = BarHeight / 2 });
        foreach (var (end, number) in new[] { (0, from), (1, to) })
        {
            track.Add("End").At(new(end, 0), new(0, LineHeight), new(BarHeight, 60)).Add(new Box { Tint = color, Corner = BarHeight / 2 });
            var label = track.Text($"{number}", Theme.HeadingSize, bold: true, Align.Center);
            label.Tint = color;
            label.Node.At(new(end, 0), new(0, LineHeight / 2 - 15), new(CardSize, 80));
        }

        pile = track.Add("Pile").At(Home, new(0, -CardSize / 2), new(CardSize));
        card = track.Add("Card").Add(new Box { Corner = Theme.Corner, Tint = Theme.Surface, Shadow = true });
        card.Node.Size = new(CardSize);
        pip = card.Node.Add("Pip").At(new(0.5f, 0), new(0, -PipHeight / 2), new(BarHeight / 2, PipHeight));
        pip.Add(new Box { Tint = Theme.Accent });
        card.Node.Add("Content").Fill().Add<Group>().Touchable = false;
        touch = card.Node.Add<Touchable>();
        touch.DragBegan += Grab;
        touch.DragMoved += Follow;
        touch.DragEnded += LetGo;
        Place = Home;
        ShowsCard = false;
    }

    /// <summary>Somebody begins to drag the card.</summary>
    public event Action? Grabbed;

    /// <summary>Somebody has let go of it, at this part of the line's length.</summary>
    public event Action<float>? Dropped;

    /// <summary>The system has taken away the touch that held it, so it goes back.</summary>
    public event Action? Returned;

    /// <summary>Whether the card can be dragged. Who still holds it when that ends, holds it no more.</summary>
    public bool CanDrag
    {
        get;
        set
        {
            field = value;
            if (!value) holder = null;
        }
    }

    public bool ShowsCard
    {
        set => card.Node.Active = value;
    }

    public Node Card => card.Node;

    /// <summary>
    /// Where the card is: along the line from 0 to 1, and between its rest on the line, at 0, and its home, at 1.
    /// </summary>
    public Vector2 Place
    {
        get => card.Node.AnchorMin;
        set
        {
            motion?.Stop();
            Put(value);
        }
    }

    /// <summary>Hangs the card above the line, with another number.</summary>
    public void Show(WrittenNumber number)
    {
        Outline(false);
        var content = card.Node.Find("Content", inactive: true)!;
        content.DestroyChildren();
        number.AddTo(content, NumberSize);
        Place = rest = Home;
        ShowsCard = true;
    }

    /// <summary>Makes the place where the card is let go an answer. It can be moved again where that isn't final.</summary>
    public void AnswerBy(Answers<float> answers)
    {
        answers.Opened += isOpen => CanDrag = isOpen;
        answers.Chosen += _ => Settle();
        Grabbed += () => answers.IsChanging = true;
        Returned += () => answers.IsChanging = false;
        Dropped += answers.Choose;
    }

    /// <summary>Shows up to two of the cards that lie behind this one.</summary>
    public void ShowBehind(int cards)
    {
        pile.DestroyChildren();
        for (var place = Math.Min(cards, 2); place > 0; place--)
        {
            var shift = ComparisonScreen.PileShift * place;
            var next = pile.Add("Behind").Fill(shift, -shift, -shift, shift);
            next.Add(new Box { Tint = Theme.Surface, Corner = Theme.Corner, Edge = Theme.Border });
            FaceDown.AddTo(next, NumberSize);
        }
    }

    /// <summary>Marks the card when its time is up.</summary>
    public void Outline(bool isTimeUp) =>
        (card.Edge, card.EdgeWidth) = isTimeUp ? (Theme.Danger, OutlineWidth) : (Theme.Border, Theme.LineWidth);

    public Wait MoveTo(Vector2 place, double seconds)
    {
        motion?.Stop();
        var from = Place;
        return motion = card.Animate(seconds, share => Put(Vector2.Lerp(from, place, (float)share)));
    }

    /// <summary>An empty place where the card could rest.</summary>
    public Node AddRest(float share) => track.Add("Rest").At(new(share, 0), new(0, RestingHeight), default);

    /// <summary>Shows for so many seconds where the card was put.</summary>
    public void MarkAnswer(float share, double seconds) => AddCaption(Mark(share, Color.White, seconds), "Your answer", row: 2);

    /// <summary>Shows for so many seconds where the number belongs. Comes after the answer's mark, whose caption is higher up.</summary>
    public void MarkRightPlace(float share, double seconds) => AddCaption(Mark(share, RightPlace, seconds), "Right place", row: 1);

    /// <summary>Marks a part of the line's length, for so many seconds.</summary>
    public Node Mark(float share, Color color, double seconds)
    {
        var mark = track.Add("Mark").At(new(share, 0), new(0, LineHeight), new(MarkSize));
        mark.Add(new Box { Tint = color, Corner = MarkSize / 2, Edge = Theme.Text, EdgeWidth = 6 }).Run(GoAway());
        marks.Add(mark);
        return mark;

        IEnumerator<Wait?> GoAway()
        {
            yield return Wait.Seconds(seconds);
            mark.Destroy();
        }
    }

    public void ClearMarks()
    {
        foreach (var mark in marks) mark.Destroy();
        marks.Clear();
    }

    /// <summary>Says what a mark means, on a flag above it. The marks may lie side by side, so each has its own height.</summary>
    private void AddCaption(Node mark, string text, int row)
    {
        var height = row * (CaptionSize.Y + Theme.SmallGap);
        mark.Add("Pole").At(Align.UpperCenter, new(0, height / 2), new(BarHeight / 2, height)).Add(new Box { Tint = ink });
        var caption = mark.Add("Caption").At(Align.UpperCenter, new(0, height), CaptionSize).AsCard();
        caption.Text(text, Theme.HeadingSize, bold: true, Align.Center).Node.Fill();
    }

    /// <summary>Puts the card down on the line, where it can be taken up again.</summary>
    private void Settle() => MoveTo(rest = Place with { Y = 0 }, SettlingTime);

    private void Put(Vector2 place)
    {
        place = Vector2.Clamp(place, Vector2.Zero, Vector2.One);
        card.Node.AnchorMin = card.Node.AnchorMax = place;
        card.Node.Position = new(0, float.Lerp(RestingHeight, -CardSize / 2, place.Y));
        pip.Active = place.Y < 1;
        // A tap on a card that hangs there is no answer, though fingers always slip a little. On the line, little is what people want.
        touch.DragsAtOnce = place != Home;
    }

    private void Grab(PointerEvent drag)
    {
        if (!CanDrag || holder is not null) return;
        motion?.Stop();
        holder = drag.Pointer;
        Grabbed?.Invoke();
    }

    private void Follow(PointerEvent drag)
    {
        if (drag.Pointer != holder) return;
        var point = track.FromWorld(drag.Position) + track.Pivot * track.Size;
        Place = new(point.X / track.Width, (point.Y - RestingHeight) / (track.Height - CardSize / 2 - RestingHeight));
    }

    private void LetGo(PointerEvent drag)
    {
        if (drag.Pointer != holder) return;
        holder = null;
        if (!drag.IsTakenAway)
        {
            Dropped?.Invoke(Place.X);
            return;
        }
        MoveTo(rest, SettlingTime);
        Returned?.Invoke();
    }
}
