/*
 * Follows the games' settings, sign-in and languages across restarts of the program. A restart is
 * a further NewDevice on the same data folder, added to a list whose last entry is the device in
 * use, so what a test finds afterwards must have been saved. The helpers at the end find a setting
 * by its label, scroll to it and type into its field, and the tests compare the screen with
 * GlobalConfig, PlayerData and GameLanguage.
 */
using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Stimuli;
using Halvard.Tovra;
using Quarl.Data;
using Quarl.Host;

namespace Brisel.EndToEnd;

/// <summary>An operator sets up the map of the games, and a participant finds it.</summary>
public sealed class GamesOfAStudyTests : IDisposable
{
    private readonly List<NewDevice> starts = [new(1280, 800)];

    private NewDevice Device => starts[^1];

    public void Dispose()
    {
        // The newest start is disposed first, and the one that the test began with last.
        for (var i = starts.Count; i-- > 0;) starts[i].Dispose();
    }

    [Fact]
    public void What_the_operator_sets_holds_after_a_restart()
    {
        Device.Press("Unlock");
        Assert.False(Device.Host.Shows("Games"));
        Device.Press("Settings", "Games", "Offer the map/Switch", "ZAZA/↑", "TNT/Two Hands/Switch");
        Enter("Games in this order", "7");
        // What is typed can be corrected to fit: below, 0 days is kept as 1 and 7 games in order
        // as 2, which is also the number of active games, while 4 stars stay 4.
        Enter("Days until a new beginning", "0");
        Enter("Fewest stars", "4");
        Press("Show the score/Switch");
        Restart();

        Device.Press("Settings", "Games");
        Assert.Equal(["ZAZA", "ZadiDaroro2"], GlobalConfig.ActiveGames.Select(game => game.Name));
        Assert.Equal((2, 1, 4, false), (
            GlobalConfig.PlayInOrderUntil, GlobalConfig.DaysBeforeClosingSession, GlobalConfig.MinimumStars, GlobalConfig.ShowScore));
        Assert.Equal("4", FieldOf("Fewest stars").Text);
    }

    [Fact]
    public void The_operator_puts_right_what_is_known_of_somebody_and_clears_only_the_games()
    {
        Device.Press("Unlock", "Who is taking part?");
        Device.Host.Type("Mia");
        Device.Press("Continue", "Settings", "Games", "Offer the map/Switch");
        Enter("Age", "7.5");
        // An age of 7.5 is refused and leaves the field empty, whereas 31 is kept and is still
        // there after the restart.
        Assert.Equal("", FieldOf("Age").Text);
        Enter("Age", "31");
        // This value has nothing to do with the games, so it has to outlast the deletion below,
        // while data.users has to be gone.
        PlayerData.SetInt("OfABattery", 5);
        var unsent = Path.Combine(Directory.CreateDirectory(Path.Combine(Folders.Data, "GameSessions", "Mia")).FullName, "1.jsons");
        File.WriteAllText(unsent, "{}\n");
        Restart();

        PlayerData.LogIn("Mia");
        Device.Press("Settings", "Games");
        Assert.Equal("31", FieldOf("Age").Text);
        Press("On this device/Delete");
        Device.Host.Await(() => Device.Host.Shows("Delete the data"));
        Assert.True(Device.Host.Shows("1 game session waits"));
        Device.Press("Buttons/Delete");
        // Deleting takes a while. When the games are off, the unsent session must be gone too.
        Device.Host.Await(() => !GlobalConfig.IsOn);
        Assert.False(File.Exists(unsent));
        Restart();
        PlayerData.LogIn("Mia");
        Assert.False(PlayerData.HasKey("data.users"));
        Assert.Equal(5, PlayerData.GetInt("OfABattery", 0));
    }

    [Fact]
    public void On_a_locked_device_the_games_ask_who_takes_part()
    {
        GlobalConfig.IsOn = true;
        Administrator.LogIn();
        Administrator.SetPassword("secret");
        Restart();
        // The password was set before the restart, so this start comes up locked and Start has to
        // ask for a name.
        Assert.True(PlayerData.GlobalData.IsLocked);
        foreach (var name in new[] { "Ada", "Ben" })
        {
            Device.Press("Start");
            Device.Host.Type(name);
            Device.Press("Continue");
            Assert.Equal((GamesPanel.Window, name), (MenuManager.Current, PlayerData.UserName));
            Device.Press("Quit");
        }
        // The guide is still putting her recordings into the data folder, which goes with the test.
        if (ModuleLibrary.FindInstallation(ModuleLibrary.Get(ModuleType.Guide)) is { } installation) Device.Host.Await(installation.Task);
    }

    /// <summary>Somebody looks around in Chinese, and goes back. A boy who speaks Russian comes next, and then his sister.</summary>
    [Fact]
    public void A_language_belongs_to_whoever_signs_in_where_it_was_chosen()
    {
        GlobalConfig.IsOn = true;
        Users.Create("Dima");
        PlayerData.LogIn("Dima");
        GameLanguage.Choose(GameLanguage.Find("ru")!);
        PlayerData.LogOut();
        Restart();
        // Leaving the games drops the Chinese that was chosen there, so Dima signs in with an
        // English Continue and then finds his own Russian.
        Device.Press("Games", "Start", "English", "中文", "← 返回", "Who is taking part?");
        SignIn("Dima", "Continue");
        Device.Press("Games", "Start");
        Assert.Equal("Russian", GameLanguage.Current.Name);
        Device.Press("Выйти");

        PlayerData.LogOut();
        Restart();
        Device.Press("Games", "Start", "English", "Deutsch");
        // Here the sign-in happens within the games, so the German just chosen goes to the new
        // user. The name is kept without its accent, as Liga.
        SignIn("Līga", "Weiter");
        Assert.Equal(("Liga", "German"), (PlayerData.UserName, GameLanguage.Current.Name));
        AwaitGuide();

        void SignIn(string name, string go)
        {
            Device.Host.Type(name);
            Device.Press(go);
        }
    }

    [Fact]
    public void The_next_session_begins_with_a_question_in_the_language_of_the_games()
    {
        // A protocol with nothing but an end lets the session finish as soon as the question is
        // answered.
        ProtocolManager.Add("Weeks", [new JsonObject { ["Type"] = "End" }]);
        Users.Create("7");
        PlayerData.LogIn("7");
        ProtocolManager.Assign("Weeks");
        PlayerData.TakePart();
        GlobalConfig.IsOn = true;
        GlobalConfig.Language = GameLanguage.Find("ge")!;
        Device.Press("Start");
        Assert.True(Device.Host.Shows("Bist du 7?"));
        Device.Press("Ja");
        Assert.True(Device.Host.Shows("That is all for today."));
    }

    private void Restart()
    {
        // The order matters: the guide's recordings have to be finished and the player's data
        // saved before another start opens the same folder. The earlier device stays open until
        // Dispose.
        AwaitGuide();
        PlayerData.Save();
        starts.Add(new(1280, 800, Folders.Data));
    }

    /// <summary>Her recordings come onto the device meanwhile. Two starts of the program must not bring them at the same time.</summary>
    private void AwaitGuide()
    {
        if (ModuleLibrary.FindInstallation(ModuleLibrary.Get(ModuleType.Guide)) is { } installation) Device.Host.Await(installation.Task);
    }

    private TextField FieldOf(string setting) => Device.Host.Find($"{setting}/Words").Parent!.GetAll<TextField>().Single();

    private void Enter(string setting, string text)
    {
        Press(FieldOf(setting).Node);
        // With the old text selected, typing replaces it, and the Enter key afterwards completes
        // the entry.
        FieldOf(setting).SelectAll();
        Device.Host.Type(text);
        Device.Host.PressKey(Key.Enter);
    }

    private void Press(string name) => Press(Device.Host.Find(name));

    private void Press(Node node)
    {
        // A setting can lie outside the visible part of the list, so it is scrolled into view and
        // given half a second before the press. The node must have a ScrollView above it.
        node.GetAbove<ScrollView>()!.Show(node);
        Device.Host.Run(0.5);
        Device.Host.Press(node);
        Device.Host.Run(0.5);
    }
}
