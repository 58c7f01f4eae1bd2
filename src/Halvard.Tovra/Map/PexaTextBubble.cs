/*
 * Plays the guide's part of a visit to the map as one sequence, run when the component starts. The
 * first case that fits decides: a welcome, the portal once all games are played, no speech without
 * news, or a line about the progress so far. The map holds the state tested and changed here, and
 * the bubble does the speaking.
 */
using Quarl.Host;

namespace Halvard.Tovra;

/// <summary>What the guide says whenever somebody comes to the map, and what happens there meanwhile.</summary>
internal sealed class PexaTextBubble(GamesMap map, SpeechBubble bubble) : Component
{
    // In seconds.
    private const double TimeToLook = 1;
    private const double TimeToCelebrate = 2;

    private static readonly string[] Cheers = ["Map_Cheer1", "Map_Cheer2", "Map_Cheer3"];

    protected override void OnStarted()
    {
        Run(Receive());
        bubble.Guide.Node.Add<Button>().Click += bubble.Repeat;
    }

    private IEnumerator<Wait?> Receive()
    {
        var playthroughs = map.User.TimesFinishedGame;
        // Tested first, so a playthrough at its start gets its welcome whatever the counts of
        // games say.
        if (map.IsExplained || map.User.GamesMapDialogStage == MapStage.Starting)
        {
            map.IsExplained = true;
            // This precedes the welcome, because the one for a first playthrough closes only when
            // map.ShowsGame turns true.
            map.ActivateGames();
            yield return Welcome(playthroughs);
            map.IsExplained = false;
        }
        else if (map.Played == map.Total)
        {
            map.AcknowledgeGames();
            map.ActivateGames();
            yield return OpenPortal(playthroughs == 0 ? "Map_FirstFinish" : "Map_NthFinish");
        }
        else if (!map.HasNews)
        {
            map.ActivateGames();
        }
        else
        {
            // With news, the games become active only after both pauses, 1 + 2 = 3 seconds in.
            yield return Wait.Seconds(TimeToLook);
            map.AcknowledgeGames();
            yield return Wait.Seconds(TimeToCelebrate);
            map.ActivateGames();
            yield return bubble.Say(LineAfter(map.Played, playthroughs == 0));
        }
    }

    /// <summary>What there is to say after a game.</summary>
    /// <param name="played">How many were played in this playthrough.</param>
    private static string LineAfter(int played, bool isFirstTime) => played switch
    {
        // No flower grows where a game stays open.
        <= 1 when GlobalConfig.GamesStayOpen => "Map_Cheer3",
        <= 1 => isFirstTime ? "Map_FirstGame" : "Map_NthGame",
        2 => "Map_SecondGame",
        3 => "Map_ThirdGame",
        _ => Cheers[Chance.Shared.Next(Cheers.Length)],
    };

    private Wait Welcome(int playthroughs)
    {
        // Counts ended playthroughs: 0 gets the steps below, 1 the line for a second, 2 or more
        // that for later ones.
        if (playthroughs > 0) return bubble.Say(playthroughs == 1 ? "Map_SecondPlay" : "Map_NthPlay");
        return Wait.For(Steps());

        // Whoever is here for the first time only has to try it.
        IEnumerator<Wait?> Steps()
        {
            yield return bubble.Open();
            yield return bubble.Tell("Map_FirstPlay1", "Map_FirstPlay2");
            bubble.Begin("Map_FirstPlay3");
            yield return Wait.Until(() => map.ShowsGame);
            yield return bubble.Close();
        }
    }

    private Wait OpenPortal(string lines)
    {
        return Wait.For(Steps());

        IEnumerator<Wait?> Steps()
        {
            yield return bubble.Open();
            // Begin waits for nobody, so "Map_FirstFinish" gives "Map_FirstFinish1" while the
            // stone rises, and "Map_FirstFinish2" once the portal is open.
            bubble.Begin($"{lines}1");
            yield return map.Platform.Raise();
            yield return bubble.Tell($"{lines}2");
            yield return bubble.Close();
        }
    }
}
