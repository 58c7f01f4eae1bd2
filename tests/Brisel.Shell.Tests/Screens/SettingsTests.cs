/*
 * Walks through the settings pages by pressing the texts on them, then reads the stored settings
 * or the labels shown. The inherited constructor starts the shell for each test, and the inherited
 * Press runs half a second after each button, so a dialog can open before Answer types into it.
 * The presses in a test build on each other.
 */
using Quarl.Data;
using Quarl.Host;

namespace Brisel.Shell.Tests;

public sealed class SettingsTests : ScreensHost
{
    private const string Lock = "Locked for participants: nobody can leave a task that has begun";
    private const string Protected = "Require Maximum Volume";

    [Fact]
    public void Protected_settings_open_with_the_administrators_password()
    {
        // Pressed while the page is closed, the setting stays on. The same press after "Open them"
        // turns it off.
        Press("Settings", Protected);
        Assert.True(BaseSettingsMenu.GetSettingBool("RequireMaxVolume"));
        Press("Open them", Protected);
        Assert.False(BaseSettingsMenu.GetSettingBool("RequireMaxVolume"));

        Press("Set a password");
        Answer("secret");
        Answer("secret");
        Press("← Back", "Keep it locked", "Settings", "Open them");
        Answer("guess");
        Press("Ok", Protected);
        Assert.False(BaseSettingsMenu.GetSettingBool("RequireMaxVolume"));

        // The lock asks for the password itself. The right one also opens the other settings, so
        // the next press on the protected one works without "Open them".
        Press(Lock);
        Answer("secret");
        Assert.False(PlayerData.GlobalData.IsLocked);
        Press(Protected);
        Assert.True(BaseSettingsMenu.GetSettingBool("RequireMaxVolume"));
        Press(Lock);
        Assert.Equal((true, false), (PlayerData.GlobalData.IsLocked, Administrator.HasAccess));
    }

    [Fact]
    public void Every_declared_setting_is_listed_and_numbers_stay_in_their_range()
    {
        Press("Settings", "Open them");
        foreach (var setting in BaseSettingsMenu.Settings) Assert.True(host.Shows(setting.Title), setting.Title);

        var field = host.Find("PodEstimatedLatency").GetAll<TextField>().Single();
        field.TakeFocus();
        // Ctrl+A selects the old number, so "-3" replaces it. Enter takes it over, and it comes
        // out as 0.
        host.PressKey(Key.A, Key.LeftControl);
        host.Type("-3");
        host.PressKey(Key.Enter);
        Assert.Equal("0", field.Text);
    }

    [Fact]
    public void Participants_are_kept_from_protected_pages()
    {
        Press("Settings", "Check the Sound");
        Assert.False(host.Shows("Sound verification"));
        Press("Open it");
        Assert.True(host.Shows("Sound verification"));
    }

    [Fact]
    public void The_licences_can_be_read()
    {
        Press("Settings", "About", "Inter");
        Assert.True(host.Shows("SIL OPEN FONT LICENSE"));
        Press("Close");
        host.Scroll(host.Engine.Screen.Size / 2, new(0, -5));
        host.Run(0.5);
        Assert.True(host.Shows("ANGLE"));
    }

    private void Answer(string password)
    {
        host.Type(password);
        Press("Confirm");
    }
}
