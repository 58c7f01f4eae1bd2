/*
 * Lists the games with a switch, a button for their settings and two arrows each, followed by the
 * rules for opening and closing them. Every switch and arrow writes to GlobalConfig and then calls
 * the page's own rebuild, since one change can affect other rows: which arrows work, which switch
 * is locked, and the upper limit of the last number.
 */
using Brisel.Shell;
using Quarl.Host;

namespace Halvard.Tovra;

/// <summary>The games in the order in which the map offers them, and when they open and close.</summary>
internal static class GamesListPanel
{
    /// <param name="changed">Shows the page anew.</param>
    public static void AddTo(Node list, Action changed)
    {
        list.AddHeading("Games");
        var games = GlobalConfig.Games;
        // ElementAtOrDefault gives null after the last game, which disables its down arrow.
        foreach (var (place, game) in games.Index()) AddGame(list, game, isFirst: place == 0, games.ElementAtOrDefault(place + 1), changed);
        list.AddSwitch(
            "Close games that were played", "They open again when all are done. Otherwise every game can be played at any time.",
            GlobalConfig.GamesLockedAfterPlay, on =>
            {
                GlobalConfig.GamesLockedAfterPlay = on;
                changed();
            });
        var count = GlobalConfig.ActiveGames.Count;
        // An order means something only if played games close and there are at least two to put in
        // order.
        if (!GlobalConfig.GamesLockedAfterPlay || count == 1) return;
        list.AddNumber(
            "Games in this order", $"From 0 to {count}. So many open one after the other, and then all others at once.",
            GlobalConfig.PlayInOrderUntil, 0, count, until => GlobalConfig.PlayInOrderUntil = until);
    }

    /// <param name="next">The game below it; null for the last.</param>
    private static void AddGame(Node list, SuiteGame game, bool isFirst, SuiteGame? next, Action changed)
    {
        var name = GameTexts.Say(game.Title.NameKey);
        var active = GlobalConfig.ActiveGames;
        var isActive = active.Contains(game);
        // The last active game can't be switched off, so count is at least 1 as far as this page
        // decides.
        var isOnly = isActive && active.Count == 1;
        var row = list.Row(game.Name, Theme.SmallGap);
        var toggle = row.AddSwitch(name, isOnly ? "The map needs at least one game." : "", isActive, on =>
        {
            GlobalConfig.SetGameActive(game, on);
            changed();
        });
        toggle.Node.Flexible();
        toggle.Interactable = !isOnly;
        row.Button("Settings", () => GameSettings.Show(game));
        AddArrow("↑", !isFirst, () => GlobalConfig.MoveUp(game));
        // Moving a game down is moving the next one up: in A, B, C the down arrow of A calls
        // MoveUp(B), which gives B, A, C. The arrow is disabled where next is null, so the move
        // never runs without one.
        AddArrow("↓", next is not null, () => GlobalConfig.MoveUp(next!));

        void AddArrow(string arrow, bool canMove, Action move)
        {
            var button = row.Button(arrow, () =>
            {
                move();
                changed();
            });
            button.Interactable = canMove;
            button.Node.Sized(width: Theme.ControlHeight);
        }
    }
}
