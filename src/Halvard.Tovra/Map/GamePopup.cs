/*
 * Shows one game on a card above a shade that covers the map. The shade, layer and fade are made
 * once and stay on the node, while `Open` builds a new card for each game. The node's active state
 * is the only record of whether the popup is open.
 */
using System.Numerics;
using Quarl.Host;
using static Halvard.Tovra.GameTexts;

namespace Halvard.Tovra;

/// <summary>Says what a game is called, what it tests and how hard it is, and lets people play it.</summary>
internal sealed class GamePopup : Component
{
    private const float Width = 1000;
    private const float IconSize = 300;
    private const double Time = 0.25;

    private Group fade = null!;

    /// <summary>Whether a game is on the screen.</summary>
    public bool IsOpen => Node.Active;

    public void Open(SuiteGame game)
    {
        // `Close` only hides the node, so the card of the game before is still there.
        Node.DestroyChildren();
        Node.Active = true;
        var card = Node.Centered(Width, "Card", Theme.Gap, Margins.All(2 * Theme.Gap)).AsCard();
        // Takes clicks on the card itself, which would otherwise count as clicks on the shade and
        // close the popup.
        card.Add<Touchable>();
        card.Image(MapPictures.Icon(game.Name), "Icon").Node.Sized(IconSize, IconSize);
        card.Text(Say(game.Title.NameKey), Theme.TitleSize, bold: true, alignment: Align.Center);
        card.Text(Say($"{game.Name}_TestingCategory"), Theme.ReadingSize, alignment: Align.Center);
        card.Text(Say($"{game.Name}_Difficulty"), Theme.TextSize, alignment: Align.Center).Tint = Theme.Muted;
        card.Button(Say("Games_Play"), () => MapVisit.Play(game), ButtonStyle.Primary).Large();
        card.Button(Say("Map_OtherGame"), Close, ButtonStyle.Quiet);
        card.Scale = new(0.8f);
        fade.Fade(1, Time);
        card.Add<Group>().Grow(Vector2.One, Time).With(Ease.BackOut);
    }

    /// <summary>
    /// `IsOpen` stays true until the fade has ended, as the node is only then switched off.
    /// </summary>
    public void Close() => fade.Fade(0, Time).Then(() => Node.Active = false);

    protected override void OnCreated()
    {
        Node.Add(new Box { Tint = Theme.Shade });
        Node.Add<Touchable>().Clicked += click =>
        {
            // A double-click on a crystal opens it, too.
            if (!click.IsDoubleClick) Close();
        };
        Node.Add(new Layer { Order = 1, Modal = true, Escaped = Close });
        fade = Node.Add(new Group { Opacity = 0 });
        Node.Active = false;
    }
}
