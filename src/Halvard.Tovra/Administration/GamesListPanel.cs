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
        foreach (var game in games) AddGame(list, game, isFirst: game == games[0], isLast: game == games[^1], changed);
        list.AddSwitch(
            "Close games that were played", "They open again when all are done. Otherwise every game can be played at any time.",
            GlobalConfig.GamesLockedAfterPlay, on =>
            {
                GlobalConfig.GamesLockedAfterPlay = on;
                changed();
            });
        var count = GlobalConfig.ActiveGames.Count;
        if (!GlobalConfig.GamesLockedAfterPlay || count == 1) return;
        list.AddNumber(
            "Games in this order", $"From 0 to {count}. So many open one after the other, and then all others at once.",
            GlobalConfig.PlayInOrderUntil, 0, count, until => GlobalConfig.PlayInOrderUntil = until);
    }

    private static void AddGame(Node list, SuiteGame game, bool isFirst, bool isLast, Action changed)
    {
        var name = GameTexts.Say(game.Title.NameKey);
        var active = GlobalConfig.ActiveGames;
        var isActive = active.Contains(game);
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
        AddArrow("↓", !isLast, () => GlobalConfig.MoveUp(GlobalConfig.Games.SkipWhile(other => other != game).ElementAt(1)));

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
