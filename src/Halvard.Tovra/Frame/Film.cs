using System.Numerics;
using Brisel.Shell;
using Quarl.Host;

namespace Halvard.Tovra;

/// <summary>
/// Shows on a page how a game is played, over and over: the game itself, only smaller, and a hand that plays it. Who plays with keys
/// sees a keyboard below.
/// </summary>
internal sealed class Film : Component
{
    private const float Width = 1512;
    private const float Height = 650;
    private const float KeySize = 130;
    private const float HandScale = 0.6f;
    private const float MouseSize = 130;

    /// <summary>How far the mouse lies from the middle.</summary>
    private const float MousePlace = 600;
    private const double Pause = 1.5;

    /// <summary>What the hand needs below whatever it presses.</summary>
    private const float RoomForHand = 155;

    /// <summary>How far a finger comes over the edge of what it presses, so that everybody sees what that is.</summary>
    private const float Reach = 16;

    /// <summary>The size of the keys on the buttons: larger than in the game, since the film is so small.</summary>
    private const float KeySizeOnButtons = 170;

    /// <summary>The screen on which the game is played.</summary>
    private static readonly Vector2 ScreenSize = new(2600, 1000);

    private static readonly Key[] Keyboard = [Key.D, Key.F, Key.G, Key.H, Key.J, Key.K];

    private readonly Func<Film, IEnumerator<Wait?>> scenes;
    private readonly bool byTouch;
    private Node set = null!;
    private PointingHand leftHand = null!;
    private PointingHand rightHand = null!;
    private Node? mouse;
    private float gameScale;

    private Film(bool byTouch, Func<Film, IEnumerator<Wait?>> scenes) => (this.byTouch, this.scenes) = (byTouch, scenes);

    /// <summary>The game that is shown.</summary>
    public PlayField Field { get; private set; } = null!;

    public static void AddTo(Node page, bool byTouch, Func<Film, IEnumerator<Wait?>> scenes)
    {
        page.Miniature("Film", new(Width, Height)).Add(new Film(byTouch, scenes));
    }

    /// <summary>Holds the hand ready before a button, or before its key if that is how the participant plays.</summary>
    public Wait PointAt(Button button, Key key) => PointAt(button, key, 0);

    /// <summary>Presses a button, or its key.</summary>
    public Wait Press(Button button, Key key)
    {
        return Wait.For(Steps());

        IEnumerator<Wait?> Steps()
        {
            yield return PointAt(button, key, Reach);
            yield return HandAt(key).Press(() => Run(Light([button.Face!, .. FindKey(key) is { } cap ? new[] { cap.Get<Box>()! } : []])));
            // The hand goes back by itself, while the film goes on.
            PointAt(button, key);
        }
    }

    /// <summary>Lets the other hand lead to a place on the board, by touch or by moving a mouse beside the keyboard.</summary>
    public void Lead(Vector2 place)
    {
        if (!byTouch)
        {
            const float mouseSpeed = 0.2f;
            if (mouse is null)
            {
                mouse = set.Image(Pictures.Mouse, "Mouse").Node;
                mouse.Order = -1;
            }
            var home = new Vector2(WritingHand.IsLeft ? MousePlace : -MousePlace, RoomForHand + KeySize / 2);
            mouse.At(new(0.5f, 0), home + (place - Field.Board.WorldPosition) * mouseSpeed, new(MouseSize));
            place = mouse.WorldPosition;
        }
        (WritingHand.IsLeft ? rightHand : leftHand).Place = place;
    }

    protected override void OnStarted() => Run(Repeat());

    private static IEnumerator<Wait?> Light(Graphic[] faces)
    {
        foreach (var face in faces) face.Tint = Theme.Accent.Towards(Color.White, 0.4f);
        yield return Wait.Seconds(0.35);
        foreach (var face in faces) face.Tint = Theme.Surface;
    }

    private IEnumerator<Wait?> Repeat()
    {
        while (true)
        {
            set?.Destroy();
            mouse = null;
            set = Node.Add("Set").Fill();
            var below = RoomForHand + (byTouch ? 0 : KeySize + Theme.SmallGap);
            var game = set.Add("Game").At(Align.Center, new(0, below / 2), ScreenSize);
            gameScale = (Height - below) / (ScreenSize.Y + 4 * Theme.Gap);
            game.Scale = new(gameScale);
            game.Add("Screen").Fill(-2 * Theme.Gap).Add(new Box { Tint = PlayField.Night, Corner = 3 * Theme.Corner });
            Field = new(game, byTouch ? 0 : KeySizeOnButtons);
            if (!byTouch) AddKeyboard();
            var layer = set.Add("Hands").Fill();
            layer.Scale = new(HandScale);
            (leftHand, rightHand) = (new(layer, isLeft: true), new(layer));
            yield return Wait.For(scenes(this));
            yield return Wait.Seconds(Pause);
        }
    }

    /// <param name="reach">How far the finger comes over the lower edge.</param>
    private Wait PointAt(Button button, Key key, float reach)
    {
        // What the film has just put there has no place yet.
        Engine.Arrange();
        var (place, height) = FindKey(key) is { } cap ? (cap, KeySize) : (button.Node, PlayField.ButtonHeight * gameScale);
        return HandAt(key).PointAt(place, new(0, (reach - height / 2) / HandScale));
    }

    private PointingHand HandAt(Key key) => key == Key.F ? leftHand : rightHand;

    /// <summary>The key on the keyboard, if there is one.</summary>
    private Node? FindKey(Key key) => set.Find($"Keyboard/Key {key}");

    private void AddKeyboard()
    {
        var row = set.Row("Keyboard", Theme.SmallGap, alignment: Align.Center).Anchor(Vector2.Zero, new(1, 0), new(0, RoomForHand), new(0, RoomForHand + KeySize));
        foreach (var key in Keyboard) row.AddKeyCap(key, KeySize).Sized(KeySize, KeySize);
    }
}
