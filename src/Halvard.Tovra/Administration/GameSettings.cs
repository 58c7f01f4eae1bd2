using Brisel.Shell;
using Quarl.Parameters;

namespace Halvard.Tovra;

/// <summary>Tells researchers how a game is played from the map.</summary>
internal static class GameSettings
{
    public static void Show(SuiteGame game)
    {
        var stage = game.CreateStage();
        var lines = string.Join("\n", Describe(stage));
        ModalDialog.ShowSimpleModal(
            ModalDialog.Mode.Accept, GameTexts.Say(game.Title.NameKey),
            $"{lines}\n\nThe map always plays it like this. To change it, add the stage \"{stage.GetSelectionTitle()}\" to a battery.");
    }

    /// <summary>The game's own settings, without those that do nothing and without kinds of trials that don't come.</summary>
    private static IEnumerable<string> Describe(BatteryStageInfo stage) =>
        from property in stage.GetType().GetSortedProperties()
        where property.DeclaringType == stage.GetType() && property.Name != ((IGameStageInfo)stage).Unused
        let display = stage.GetFieldDisplayAttribute(property.GetInputFieldName())
        where display is not null
        let text = property.GetValue(stage) switch
        {
            true => "yes",
            false => "no",
            0 => null,
            // All of them are shares.
            double share => $"{100 * share:0.#} %",
            var number => $"{number} {(display as IntFieldDisplayAttribute)?.Postfix}".TrimEnd(),
        }
        where text is not null
        select $"{display.DisplayTitle}: {text}";
}
