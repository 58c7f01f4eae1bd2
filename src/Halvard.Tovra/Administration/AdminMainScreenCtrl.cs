/*
 * Builds the settings page from the current values of GlobalConfig and writes each change straight
 * back there. The scrolling list is made once; Rebuild then empties and refills it when the page
 * gets the focus and after changes on which other rows depend. Number fields write their value
 * without a rebuild. The rows of AddStudy exist only while the map is on, and GamesListPanel is
 * handed Rebuild so that its changes redraw the whole page.
 */
using Brisel.Shell;
using Quarl.Host;

namespace Halvard.Tovra;

/// <summary>The page of the settings on which a study decides about the map, and looks after whoever plays there.</summary>
public sealed class AdminMainScreenCtrl : SubFrame
{
    private Node list = null!;

    public override void FocusAcquired()
    {
        // Rows keep the values with which they were built, so coming back to the page has to read
        // them again.
        Rebuild();
    }

    public override void FocusLost() => Engine.Input.Focus = null;

    protected override void OnCreated() => list = Node.Add("Settings").Fill(Theme.Gap).Scroll(Theme.Gap, Margins.All(Theme.Gap));

    private void Rebuild()
    {
        list.DestroyChildren();
        list.AddHeading("The map of the games");
        AddSwitch(
            "Offer the map", "The first screen then begins with \"Games\": games of attention that people come back to for days or weeks.",
            GlobalConfig.IsOn, on => GlobalConfig.IsOn = on);
        // Evaluated at each rebuild: the switch above stores its value first, so these rows come
        // and go with it.
        if (GlobalConfig.IsOn) AddStudy();

        list.AddHeading("Results");
        AddSwitch("Show the score", "In all games, also in those that are part of a battery.", GlobalConfig.ShowScore, on => GlobalConfig.ShowScore = on);
        AddSwitch("Show stars", "Up to five, by the score, at the end of each game.", GlobalConfig.ShowStars, on => GlobalConfig.ShowStars = on);
        list.AddNumber(
            "Fewest stars", "Everybody who plays a game to its end gets so many, from 1 to 5.",
            GlobalConfig.MinimumStars, 1, Stars.Most, stars => GlobalConfig.MinimumStars = stars);

        list.AddHeading("Data of the games");
        list.AddSetting("On this device", "What everybody has reached on the map, and the settings of this page.")
            .Button("Delete", AskToClear, ButtonStyle.Danger);
    }

    private void AddStudy()
    {
        // The index chosen here is used on GameLanguage.All, so the options must keep the order of
        // that list.
        list.AddSetting("Language", "What the games say to whoever hasn't chosen for themselves. Other tasks follow where they can: they know English and Spanish.").DropDown(
            [.. GameLanguage.All.Select(language => language.OwnName)], GameLanguage.All.IndexOf(GlobalConfig.Language), chosen =>
            {
                GlobalConfig.Language = GameLanguage.All[chosen];
                Rebuild();
            });
        // A typed 0 becomes 1, because AddNumber clamps to the limits.
        list.AddNumber(
            "Days until a new beginning", "At least 1. Whoever stays away for so long gets all games anew.",
            GlobalConfig.DaysBeforeClosingSession, 1, int.MaxValue, days => GlobalConfig.DaysBeforeClosingSession = days);
        AddSwitch(
            "Demonstration", "All games are open all the time, to show them to somebody.", GlobalConfig.DemoMode, on => GlobalConfig.DemoMode = on);
        AddSwitch(
            "Show how fast the device is", "Beside each game: how many pictures it draws, and how late the program hears of a press.",
            GlobalConfig.ActiveStats, on => GlobalConfig.ActiveStats = on);
        // With all games open, their order and their closing decide nothing, so the list is left
        // out. Rebuild brings it back once the demonstration ends.
        if (!GlobalConfig.DemoMode) GamesListPanel.AddTo(list, Rebuild);
        UserInfoPanel.AddTo(list);
    }

    /// <summary>Adds a switch on which other rows depend.</summary>
    private void AddSwitch(string title, string explanation, bool on, Action<bool> changed) => list.AddSwitch(title, explanation, on, now =>
    {
        // Store before rebuilding: Rebuild reads GlobalConfig, and would otherwise show the old
        // state.
        changed(now);
        Rebuild();
    });

    private async void AskToClear()
    {
        // Clearing also drops records that haven't been sent, so the question names how many there
        // are. With none waiting, the text starts at "Everybody begins anew".
        var waiting = await SyncBuffer.FindWaitingAsync();
        var loss = waiting.Count == 0 ? "" : $"{waiting.CountText}. What isn't there yet will be lost.\n\n";
        var stays = SuiteDatabase.IsSet ? " What the study's database has of somebody comes back with their password." : "";
        var isSure = await ModalDialog.Ask(
            "Delete the data of the games?",
            $"{loss}Everybody begins anew on the map, and this page as it was at first. Participants, their batteries and all logs stay.{stays}",
            "Delete", "Cancel");
        if (!isSure) return;

        await SyncBuffer.ClearAsync();
        User.ForgetAll();
        Account.ForgetAll();
        // Must come before Rebuild, which then shows the page with its first values.
        GlobalConfig.Clear();
        Rebuild();
    }
}
