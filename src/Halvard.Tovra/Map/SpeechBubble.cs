using System.Numerics;
using Brisel.Stimuli;
using Quarl.Audio;
using Quarl.Host;

namespace Halvard.Tovra;

/// <summary>The guide, who says one line after the other: <c>yield return bubble.Say("Welcome_Hello", "Welcome_Begin");</c></summary>
internal sealed class SpeechBubble : Component
{
    /// <summary>How high above the page's edge she and her bubble end.</summary>
    public const float Top = Theme.Edge + Height + Theme.Gap;

    /// <summary>How far from the page's left edge she ends.</summary>
    public const float GuideSide = Theme.Edge + GuideWidth + Theme.Gap;

    private const float Height = 400;

    /// <summary>As much as the narrowest screen has room for.</summary>
    private const float Width = 1580;
    private const float GuideWidth = 280;
    private const float DotSize = 44;
    private const float ButtonWidth = 300;

    /// <summary>Whoever swipes so far to the left goes on, as with the button.</summary>
    private const float Swipe = 200;

    // In seconds.
    private const double ArrivalTime = 1;
    private const double DotTime = 0.3;
    private const double OpenTime = 1;
    private const double CloseDelay = 0.5;
    private const double CloseTime = 0.7;
    private const double LineFadeTime = 1;
    private const double ReadingTime = 2;
    private const double ButtonFadeTime = 0.5;

    private readonly QuarlClipPlayer player = new();
    private readonly GuideVoice voice = new();
    private Node dot = null!;
    private Node body = null!;
    private Label line = null!;
    private Group lineFade = null!;
    private Tween? lineFading;
    private Button next = null!;
    private Group nextFade = null!;
    private Tween arrival = null!;
    private bool goesOn;
    private bool isSpeaking;
    private string? lastLine;

    /// <summary>What the guide looks like.</summary>
    public VectorImage Guide { get; private set; } = null!;

    /// <summary>Puts the guide into the lower left corner of a page. Her bubble takes up the rest of its lower edge.</summary>
    public static SpeechBubble AddTo(Node page) =>
        page.Add("Guide").Anchor(Vector2.Zero, new(1, 0), new(Theme.Edge), new(-Theme.Edge, Theme.Edge + Height)).Add(new SpeechBubble());

    /// <summary>Opens the bubble, says the lines, each until somebody goes on, and folds the bubble up again.</summary>
    /// <param name="keys">Of the texts.</param>
    public Wait Say(params IEnumerable<string> keys)
    {
        return Wait.For(Steps());

        IEnumerator<Wait?> Steps()
        {
            yield return Open();
            yield return Tell(keys);
            yield return Close();
        }
    }

    /// <summary>Says the last line once more, if there is one and she isn't speaking.</summary>
    public void Repeat()
    {
        if (!isSpeaking && lastLine is not null) Run(Steps(lastLine));

        IEnumerator<Wait?> Steps(string key)
        {
            yield return Say(key);
        }
    }

    /// <summary>Says lines in the open bubble, each until somebody goes on.</summary>
    public Wait Tell(params IEnumerable<string> keys)
    {
        return Wait.For(Steps());

        IEnumerator<Wait?> Steps()
        {
            foreach (var key in keys)
            {
                Begin(key);
                yield return GoOn();
            }
        }
    }

    public Wait Open()
    {
        return Wait.For(Steps());

        IEnumerator<Wait?> Steps()
        {
            isSpeaking = true;
            yield return arrival;
            Guide.Picture = MapPictures.PexaPointing;
            yield return dot.Get<Box>()!.Grow(Vector2.One, DotTime).With(Ease.BackOut);
            player.PlayStream(FeedbackSounds.HarmonicComplex(2, NoteProgression.Arpeggio, 2, 2));
            yield return Slide(OpenTime, open: true);
        }
    }

    /// <summary>Shows a line, and says it, without waiting for anybody.</summary>
    public void Begin(string key)
    {
        lastLine = key;
        line.Text = GameTexts.Say(key);
        lineFade.Opacity = 0;
        FadeLine(1, LineFadeTime);
        voice.Say(key);
        Run(Nod());
    }

    /// <summary>Offers the button that goes on, once there was time to read, and waits for it.</summary>
    private Wait GoOn()
    {
        return Wait.For(Steps());

        IEnumerator<Wait?> Steps()
        {
            yield return Wait.Seconds(ReadingTime);
            goesOn = false;
            next.Node.Active = true;
            nextFade.Opacity = 0;
            nextFade.Fade(1, ButtonFadeTime);
            yield return Wait.Until(() => goesOn);
            next.Node.Active = false;
        }
    }

    public Wait Close()
    {
        return Wait.For(Steps());

        IEnumerator<Wait?> Steps()
        {
            voice.Stop();
            FadeLine(0, CloseDelay);
            yield return Wait.Seconds(CloseDelay);
            Guide.Picture = MapPictures.Pexa;
            yield return Slide(CloseTime, open: false);
            yield return dot.Get<Box>()!.Grow(Vector2.Zero, DotTime);
            isSpeaking = false;
        }
    }

    protected override void OnCreated()
    {
        Node.Add(player);
        Node.Add(voice);
        Guide = Node.Image(MapPictures.Pexa, "Pexa");
        Guide.Node.Anchor(Vector2.Zero, new(0, 1), default, new(GuideWidth, 0));
        Guide.Node.Pivot = Align.LowerCenter;
        dot = Node.Add("Dot").At(new(0, 0.6f), new(GuideWidth + DotSize / 2, 0), new(DotSize));
        dot.Add(new Box { Corner = DotSize, Tint = Theme.Surface, Shadow = true });
        dot.Scale = Vector2.Zero;

        const float left = GuideWidth + DotSize + Theme.SmallGap;
        var place = Node.Add("Place").Anchor(new(0, 0.2f), new(0, 1), new(left, 0), new(left + Width, 0));
        body = place.Add("Bubble").Fill();
        body.Add(new Box { Corner = 2 * Theme.Corner, Tint = Theme.Surface, Shadow = true });
        body.Active = false;
        var content = place.Add("Content").Fill(1.5f * Theme.Gap, Theme.SmallGap, Theme.Gap, Theme.SmallGap);
        line = content.Text("", Theme.ReadingSize);
        line.SmallestSize = Theme.SmallSize;
        line.Node.Fill(0, 0, ButtonWidth + Theme.Gap, 0);
        lineFade = line.Node.Add<Group>();
        next = content.Button(GameTexts.Say("Games_Next"), () => goesOn = true, ButtonStyle.Primary);
        next.Node.At(Align.MiddleRight, new(-ButtonWidth / 2, 0), new(ButtonWidth, Theme.ControlHeight));
        nextFade = next.Node.Add<Group>();
        next.Node.Active = false;
        // Who listens to the drag itself would lose a press that slips a little.
        place.Add<Touchable>().Released += TakeSwipe;
        next.Released += TakeSwipe;

        var group = Guide.Node.Add<Group>();
        group.Opacity = 0;
        arrival = group.Fade(1, ArrivalTime);
    }

    private void TakeSwipe(PointerEvent release)
    {
        var way = release.Position - release.PressPosition;
        goesOn |= !release.IsTakenAway && way.X < -Swipe && Math.Abs(way.Y) < Swipe;
    }

    /// <summary>A line may have to go before it has quite appeared.</summary>
    private void FadeLine(float opacity, double seconds)
    {
        lineFading?.Stop();
        lineFading = lineFade.Fade(opacity, seconds);
    }

    /// <summary>Opens the bubble from left to right, or folds it back.</summary>
    private Tween Slide(double seconds, bool open)
    {
        body.Active = true;
        return this.Animate(seconds, share =>
        {
            var width = Width * (float)(open ? share : 1 - share);
            body.OffsetMax = new(width - Width, 0);
            body.Active = width > 0;
        });
    }

    private IEnumerator<Wait?> Nod()
    {
        foreach (var angle in new[] { -5f, 4, -3, 0 }) yield return Guide.Turn(angle, 0.18);
    }
}
