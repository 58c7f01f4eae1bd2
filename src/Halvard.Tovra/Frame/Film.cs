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
    private const float Height = 700;
    private const float KeySize = 104;
    private const float HandScale = 0.7f;
    private const double Pause = 1.5;

    /// <summary>What the hand needs below whatever it presses.</summary>
    private const float RoomForHand = 90;

    /// <summary>The screen on which the game is played.</summary>
    private static readonly Vector2 ScreenSize = new(2000, 1130);

    private static readonly Key[] Keyboard = [Key.A, Key.S, Key.D, Key.F, Key.G, Key.H, Key.J, Key.K, Key.L];

    private readonly Func<Film, IEnumerator<Wait?>> scenes;
    private readonly bool byTouch;
    private Node set = null!;
    private PointingHand hand = null!;

    private Film(bool byTouch, Func<Film, IEnumerator<Wait?>> scenes) => (this.byTouch, this.scenes) = (byTouch, scenes);

    /// <summary>The game that is shown.</summary>
    public PlayField Field { get; private set; } = null!;

    public static void AddTo(Node page, bool byTouch, Func<Film, IEnumerator<Wait?>> scenes)
    {
        var place = page.Add("Film").Sized(Width, Height);
        place.Add(new Film(byTouch, scenes));
    }

    /// <summary>Presses a button, by its key if that is how the participant plays.</summary>
    public Wait Press(Button button, Key key)
    {
        return Wait.For(Steps());

        IEnumerator<Wait?> Steps()
        {
            var cap = set.Find($"Keyboard/Key {key}");
            yield return hand.PointAt(cap ?? button.Node, new(0, -20));
            yield return hand.Press(() => Run(Light([button.Face!, .. cap is null ? [] : new[] { cap.Get<Box>()! }])));
        }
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
            set = Node.Add("Set").Fill();
            var below = RoomForHand + (byTouch ? 0 : KeySize + Theme.SmallGap);
            var game = set.Add("Game").At(Align.Center, new(0, below / 2), ScreenSize);
            game.Scale = new((Height - below) / (ScreenSize.Y + 4 * Theme.Gap));
            game.Add("Screen").Fill(-2 * Theme.Gap).Add(new Box { Tint = Theme.Sunken, Corner = 3 * Theme.Corner });
            Field = new(game, showsKeys: !byTouch);
            if (!byTouch) AddKeyboard();
            var layer = set.Add("Hands").Fill();
            layer.Scale = new(HandScale);
            hand = new(layer);
            yield return Wait.For(scenes(this));
            yield return Wait.Seconds(Pause);
        }
    }

    private void AddKeyboard()
    {
        var row = set.Row("Keyboard", Theme.SmallGap, alignment: Align.Center).Anchor(Vector2.Zero, new(1, 0), new(0, RoomForHand), new(0, RoomForHand + KeySize));
        foreach (var key in Keyboard) row.AddKeyCap(key).Sized(KeySize, KeySize);
    }
}
