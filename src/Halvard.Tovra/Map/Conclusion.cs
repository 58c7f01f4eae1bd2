/*
 * Plays the end of a playthrough as a single routine, each step waiting for the one before: a
 * white flash fades from the landscape, the guide speaks, and a card with the slides appears. Once
 * the last slide is done, the panel is left.
 */
using Quarl.Host;

namespace Halvard.Tovra;

/// <summary>Shows where the portal has led, and what somebody has reached.</summary>
internal sealed class Conclusion : MapPage
{
    // In seconds.
    private const double FlashTime = 1.5;
    private const double LookAround = 1.5;
    private const double FadeTime = 0.8;

    protected override void OnStarted() => Run(Arrive());

    private IEnumerator<Wait?> Arrive()
    {
        // The map chose its portal by `TimesFinishedGame` before this playthrough was marked as
        // ended, so the same ending now lies one lower.
        var ending = GlobalSettings.EndingOf(User.TimesFinishedGame - 1);
        Node.AddLandscape(MapPictures.Landscape(ending));
        var flash = Node.Add("Flash").Fill().Add(new Box { Tint = Color.White, CatchesPointer = false });
        yield return flash.Colour(Color.White.WithAlpha(0), FlashTime);
        flash.Node.Destroy();
        yield return SpeechBubble.AddTo(Node).Say($"Conclusion_IntroText{ending}");
        yield return Wait.Seconds(LookAround);

        var card = Node.Add("Results").Fill(SpeechBubble.GuideSide, Theme.Edge, Theme.Edge, 2 * Theme.Edge + Theme.ControlHeight).AsCard();
        card.Add(new Group { Opacity = 0 }).Fade(1, FadeTime);
        yield return Wait.For(new ConclusionSlides(User).Show(card));
        GamesPanel.Leave();
    }
}
