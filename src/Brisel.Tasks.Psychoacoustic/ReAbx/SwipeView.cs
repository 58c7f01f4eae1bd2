using System.Numerics;
using Brisel.Shell;
using Quarl.Host;
using Quarl.Utility;

namespace Brisel.Tasks.Psychoacoustic;

internal enum CardType { TargetCue, StandardCue, Trial }

/// <summary>
/// What a participant sees: a deck of cards, one for each sound, and two places to which they are swiped. The cards of the references
/// have the colours of their places.
/// </summary>
internal sealed class SwipeView
{
    /// <summary>A card that is let go nearer to its place lies there again.</summary>
    private const float LeastSwipe = 40;

    private const int PreviewCount = 4;
    private static readonly Vector2 CardSize = new(860, 700);
    private static readonly Color TargetColor = Color.Rgb(0x9BD3C4);
    private static readonly Color StandardColor = Color.Rgb(0xF3C58B);

    /// <summary>Each card of the deck is so much darker than the one before it.</summary>
    private static readonly Color Shading = Color.Gray(0.94f);

    private readonly IREABXTask task;
    private readonly (Node Node, Box Face, Label Label, Button Play)[] zones = new (Node, Box, Label, Button)[(int)SwipeTargetDirection.MAX];
    private readonly Card main;

    /// <summary>The cards to come, the next first.</summary>
    private readonly Card[] previews;

    private SwipeTargetDirection targetDirection;

    public SwipeView(Node room, IREABXTask task)
    {
        this.task = task;
        AddZone(room, SwipeTargetDirection.Right, new(1, 0), Vector2.One, new(-300, 0), default);
        AddZone(room, SwipeTargetDirection.Left, default, new(0, 1), default, new(300, 0));
        AddZone(room, SwipeTargetDirection.Up, new(0, 1), Vector2.One, new(0, -220), default);
        AddZone(room, SwipeTargetDirection.Down, default, new(1, 0), default, new(0, 220));

        previews = [.. Enumerable.Range(0, PreviewCount).Select(_ => new Card(room, "Preview", task.AllowStimReplay)).Reverse()];
        foreach (var card in previews) card.OnlyShow();
        main = new(room, "Card", task.AllowStimReplay);
        main.Node.Active = false;
        main.Replay.Click += () => ReplayWanted?.Invoke(null);
        var touch = main.Node.Add(new Touchable { DragsAtOnce = true });
        touch.DragMoved += drag => main.Node.Position += drag.Movement;
        touch.DragEnded += drag => Drop(drag.IsTakenAway ? default : main.Node.Position);
        main.Node.Add(new KeyStrokes(new Dictionary<Key, Action>
        {
            [Key.Right] = () => Swipe(SwipeTargetDirection.Right),
            [Key.Left] = () => Swipe(SwipeTargetDirection.Left),
            [Key.Up] = () => Swipe(SwipeTargetDirection.Up),
            [Key.Down] = () => Swipe(SwipeTargetDirection.Down),
        }));
    }

    /// <summary>Somebody wants to hear a reference again: the target's or the standard's; or, without a value, the card's own sound.</summary>
    public event Action<bool?>? ReplayWanted;

    /// <summary>The answer to the card: whether it was swiped to the place of the targets, and when.</summary>
    public (bool IsTarget, double Time)? Answer { get; private set; }

    /// <summary>Shows where targets go, and where the rest.</summary>
    /// <param name="isAgain">Whether an interruption lets the card come again. Whoever has forgotten the references can hear them in any case.</param>
    public void SetDirection(SwipeTargetDirection direction, bool isAgain)
    {
        targetDirection = direction;
        foreach (var (zone, _, _, _) in zones) zone.Active = false;
        Show(direction, TargetColor, task.TargetLabel, task.AllowTargetCueReplay || isAgain && task.ShowTargetCue != PrecursorDisplay.Never);
        Show(Opposite(direction), StandardColor, task.StandardLabel, task.AllowStandardCueReplay || isAgain && task.ShowStandardCue != PrecursorDisplay.Never);

        void Show(SwipeTargetDirection side, Color color, string label, bool canPlay)
        {
            var zone = zones[(int)side];
            zone.Node.Active = true;
            zone.Face.Tint = color;
            zone.Label.Text = label;
            zone.Play.Node.Active = canPlay;
        }
    }

    /// <summary>Slides the deck on by one place.</summary>
    /// <param name="cards">The cards from the one that is to come.</param>
    /// <param name="progress">From 0 to 1.</param>
    public void Advance(IEnumerable<CardType> cards, float progress)
    {
        SetUsable(false);
        main.Node.Active = false;
        foreach (var (place, (card, type)) in previews.Zip(cards).Index())
        {
            SetLook(card, type, place);
            card.Node.Position = Vector2.Lerp(HomeOf(place), place == 0 ? Vector2.Zero : HomeOf(place - 1), progress);
        }
    }

    /// <summary>Lays the cards in their places, and lets the first one be swiped.</summary>
    public void ShowCard(IEnumerable<CardType> cards)
    {
        Answer = null;
        Advance(cards.Skip(1), 0);
        SetLook(main, cards.First(), 0);
        main.Node.Position = Vector2.Zero;
        main.Node.Active = true;
        SetUsable(true);
    }

    private static SwipeTargetDirection Opposite(SwipeTargetDirection direction) => direction switch
    {
        SwipeTargetDirection.Right => SwipeTargetDirection.Left,
        SwipeTargetDirection.Left => SwipeTargetDirection.Right,
        SwipeTargetDirection.Up => SwipeTargetDirection.Down,
        _ => SwipeTargetDirection.Up,
    };

    private static Vector2 VectorOf(SwipeTargetDirection direction) => direction switch
    {
        SwipeTargetDirection.Right => new(1, 0),
        SwipeTargetDirection.Left => new(-1, 0),
        SwipeTargetDirection.Up => new(0, 1),
        _ => new(0, -1),
    };

    private void Swipe(SwipeTargetDirection direction) => Drop(2 * LeastSwipe * VectorOf(direction));

    /// <param name="place">Where the card was let go, seen from where it lay.</param>
    private void Drop(Vector2 place)
    {
        var distance = Vector2.Dot(place, VectorOf(targetDirection));
        main.Node.Position = Vector2.Zero;
        if (Math.Abs(distance) <= LeastSwipe || Answer is not null) return;
        Answer = (distance > 0, Epoch.Time);
        main.Node.Active = false;
        SetUsable(false);
    }

    /// <summary>Where a card of the deck lies. The last one waits outside of the screen.</summary>
    private Vector2 HomeOf(int preview)
    {
        var screen = Engine.Current.Screen.Size;
        var isHorizontal = VectorOf(targetDirection).Y == 0;
        var offset = isHorizontal
            ? new Vector2(20, (CardSize.Y - 0.3f * screen.Y) * 0.1f)
            : new Vector2((0.3f * screen.X - CardSize.X) * 0.1f, 10);
        if (preview < PreviewCount - 1) return offset * (preview + 1);
        return isHorizontal
            ? offset / Math.Abs(offset.Y) * (0.5f * CardSize.Y + 0.85f * screen.Y)
            : new Vector2(1, 0) * (0.5f * CardSize.X + 0.85f * screen.X);
    }

    private void SetLook(Card card, CardType type, int depth)
    {
        var (title, body, color) = type switch
        {
            CardType.TargetCue => (task.TargetLabel, task.TargetBody, TargetColor),
            CardType.StandardCue => (task.StandardLabel, task.StandardBody, StandardColor),
            _ => (task.StimulusLabel, task.StimulusBody, Theme.Surface),
        };
        for (; depth > 0; depth--) color *= Shading;
        card.Title.SetText(title);
        card.Body.SetText(body);
        card.Face.Tint = color;
    }

    private void SetUsable(bool usable)
    {
        main.Replay.Interactable = usable;
        foreach (var (_, _, _, play) in zones) play.Interactable = usable;
    }

    private void AddZone(
        Node room, SwipeTargetDirection side, Vector2 anchorMin, Vector2 anchorMax, Vector2 offsetMin, Vector2 offsetMax)
    {
        var zone = side is SwipeTargetDirection.Right or SwipeTargetDirection.Left
            ? room.Column($"{side}", Theme.Gap, Margins.All(Theme.Gap), Align.Center)
            : room.Row($"{side}", Theme.Gap * 2, Margins.All(Theme.Gap), Align.Center);
        zone.Anchor(anchorMin, anchorMax, offsetMin, offsetMax);
        var face = zone.Add(new Box { Corner = 48 });
        var arrow = zone.Image(Drawings.Arrow, "Arrow");
        (arrow.CatchesPointer, arrow.Tint) = (false, Theme.Text);
        arrow.Node.Sized(110, 110);
        arrow.Node.Rotation = float.RadiansToDegrees(MathF.Atan2(-VectorOf(side).Y, -VectorOf(side).X));
        var label = zone.Text("", Theme.TextSize, bold: true, Align.Center);
        label.CatchesPointer = false;
        var play = zone.Button($"Play {side.ToString().ToLower()}", () => ReplayWanted?.Invoke(side == targetDirection));
        ShowAsPlayButton(play);
        zones[(int)side] = (zone, face, label, play);
    }

    private static void ShowAsPlayButton(Button button)
    {
        button.Text = "▶";
        button.Node.Sized(160, Theme.ControlHeight);
    }

    /// <summary>A card with a title, a text and a button to hear its sound again.</summary>
    private sealed class Card
    {
        public Card(Node room, string name, bool canReplay)
        {
            Node = room.Column(name, Theme.Gap, Margins.All(Theme.Edge), Align.Center).At(Align.Center, default, CardSize);
            Face = Node.Add(new Box { Corner = 48, Shadow = true, Edge = Theme.Border });
            Title = Node.Text("", Theme.TitleSize, bold: true, Align.Center);
            Body = Node.Text("", Theme.ReadingSize, alignment: Align.Center);
            Replay = Node.Button("Replay");
            ShowAsPlayButton(Replay);
            Replay.Node.Active = canReplay;
        }

        public Node Node { get; }

        public Box Face { get; }

        public Label Title { get; }

        public Label Body { get; }

        public Button Replay { get; }

        /// <summary>Lets pointers and keys pass by, for a card that slides over what can be pressed. It looks as if it could be used.</summary>
        public void OnlyShow()
        {
            Node.Add(new Group { Touchable = false });
            Replay.Interactable = false;
            Replay.Colors = Replay.Colors with { Disabled = Replay.Colors.Normal };
            Replay.TextColors = Replay.TextColors with { Disabled = Replay.TextColors.Normal };
        }
    }
}
