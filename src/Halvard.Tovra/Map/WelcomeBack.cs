/*
 * Greets a returning player before the map: the playthrough is set back to its start and saved,
 * then crystals for the active games grow while the guide speaks. The panel goes on once her last
 * line is done.
 */
using Quarl.Host;

namespace Halvard.Tovra;

/// <summary>Greets whoever begins another playthrough.</summary>
internal sealed class WelcomeBack : MapPage
{
    private const double GrowTime = 0.6;

    protected override void OnStarted() => Run(Greet());

    private IEnumerator<Wait?> Greet()
    {
        // At this stage the map's guide gives her welcome next, instead of a line about games.
        User.GamesMapDialogStage = MapStage.Starting;
        User.Save();
        Node.AddLandscape(MapPictures.MapBackground);
        var guide = SpeechBubble.AddTo(Node);
        ShowCrystals(Node.Row("Crystals", 4 * Theme.Gap, alignment: new(0.5f, 0.2f)).Fill(0, SpeechBubble.Top, 0, 0));
        yield return guide.Say(User.TimesFinishedGame == 1 ? ["Welcome_SecondPlay", "Welcome_Begin"] : ["Welcome_NthPlay", "Welcome_Begin"]);
        Panel.GoOn();
    }

    /// <summary>The games are back, one after the other.</summary>
    private static void ShowCrystals(Node row)
    {
        foreach (var (number, game) in GlobalConfig.ActiveGames.Index())
        {
            var crystal = row.Image(MapPictures.Crystal(game.Name), game.Name);
            crystal.Node.Sized(300, 460);
            crystal.Node.Scale = default;
            // Each begins as the one before is full-grown: at 1, 1.6 and 2.2 seconds.
            crystal.Grow(new(1), GrowTime).With(Ease.BackOut).Delay = 1 + number * GrowTime;
        }
    }
}
