/*
 * Walks through the settings screens as a person would, pressing labels and typing on the
 * inherited host, then checks both what is shown and what PlayerData, StandardSettings,
 * SettingsStore and Administrator hold. Labels given to Press are pressed in their order, so a
 * test is a path through the screens on which each step relies on the ones before it. The paths
 * differ mainly in access: no password is set yet, the right one is typed, or a wrong one.
 */
using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Shell.Tests;
using Quarl.Data;
using Quarl.Host;

namespace Brisel.Laboratory.Tests;

public sealed class SettingsTests : ScreensHost
{
    private const string Lock = "Locked for participants";
    private const string Protected = "Require Maximum Volume";

    /// <summary>
    /// Two pages come before the inherited ones. Of these two just the second is marked as
    /// protected, so it has to be opened with "Open it" before its content shows.
    /// </summary>
    protected override SettingsTab[] Tabs =>
    [
        new(SettingFrameMode.General, "General", _ => new GeneralSettings()),
        new(SettingFrameMode.Verification, "Check the Sound", _ => new SoundVerificationPanel()) { IsProtected = true },
        .. base.Tabs,
    ];

    [Fact]
    public void Protected_settings_open_with_the_administrators_password()
    {
        Press("Settings");
        Assert.False(host.Shows(Protected));
        Press("Open them");
        SwitchProtected();
        Assert.False(StandardSettings.RequireMaxVolume.IsOn);

        // Up to here no password existed and the settings opened without a question. From now on
        // opening them asks for it.
        Press("Set a password");
        Answer("secret");
        Answer("secret");
        // The upper bound keeps the message from being broken into a tall column of short lines.
        Assert.InRange(host.Find("The administrator's settings are open.").Height, 1, 2 * Theme.TextSize);
        Press("Close them", "Open them");
        Answer("guess");
        Press("Ok");
        Assert.False(host.Shows(Protected));

        // The device is still locked, so this switch asks for the password. The right answer lifts
        // the lock and gives access too, which is why "Close them" can be pressed next.
        Press(Lock);
        Answer("secret");
        Assert.False(PlayerData.GlobalData.IsLocked);
        Press("Close them");
        // Access has just been given up, so the press must leave the value alone: a second switch
        // would have turned it on again.
        SwitchProtected();
        Assert.False(StandardSettings.RequireMaxVolume.IsOn);
        // Locking asks nothing this time, because a password exists already.
        Press(Lock);
        Assert.Equal((true, false), (PlayerData.GlobalData.IsLocked, Administrator.HasAccess));

        void SwitchProtected()
        {
            var setting = host.Find(Protected);
            // The setting may lie outside the visible part of its list. It is scrolled into view,
            // and a frame is run so that the press meets it in its new place.
            setting.GetAbove<ScrollView>()!.Show(setting);
            host.StepFrame();
            Press(Protected);
        }
    }

    [Fact]
    public void A_lock_needs_a_password()
    {
        // "Confirm" comes with nothing typed, and an empty password is refused.
        Press("Unlock", "Settings", Lock, "Confirm");
        Assert.True(host.Shows("A locked device needs a password."));
        Press("Ok", Lock);
        Answer("secret");
        // The repetition has two letters swapped. Neither the password nor the lock may then take
        // effect.
        Answer("secrte");
        Press("Ok");
        Assert.Equal((false, false), (PlayerData.GlobalData.IsLocked, Administrator.HasPassword));
    }

    [Fact]
    public void Nobody_lifts_the_limit_of_sounds_by_a_slip_nor_without_a_sign()
    {
        Administrator.LogIn();
        foreach (var setting in new[] { "(Global) Limit Output Level to 90dB", "(User) Ignore Global Output Limit" })
        {
            // Lifting the limit asks for a confirmation, while restoring it further down takes a
            // single press. Each round must end with the limit on again, since the next one starts
            // by expecting it.
            Press("Settings", setting, "No");
            Assert.True(StandardSettings.LimitsLevel);
            Press("← Back");
            Assert.False(host.Shows("The limit of 90 dB is off"));
            Press("Settings", setting, "Yes");
            Assert.False(StandardSettings.LimitsLevel);
            Press("← Back");
            Assert.True(host.Shows("The limit of 90 dB is off"));
            Press("Settings", setting);
            Assert.True(StandardSettings.LimitsLevel);
            Press("← Back");
        }
    }

    [Fact]
    public void Settings_explain_themselves_and_numbers_stay_in_their_range()
    {
        // The explanation is needed: the check of all settings below demands one of each that is
        // listed.
        SettingsStore.Declare(Setting.Number("Latency", "Estimated Latency", 250).Explained("How late it is.") with { Minimum = 0 });
        Press("Settings", "Open them");
        Assert.All(SettingsStore.Settings, setting =>
        {
            Assert.Equal(setting.IsListed, host.Shows(setting.Title));
            Assert.Equal(setting.IsListed, setting.Explanation != "");
        });

        var field = host.Find("Latency").GetAll<TextField>().Single();
        field.TakeFocus();
        // Selecting everything first makes "-3" replace the 250 instead of being added to it. It
        // is below the minimum of 0, so the field falls back to "0".
        host.PressKey(Key.A, Key.LeftControl);
        host.Type("-3");
        host.PressKey(Key.Enter);
        Assert.Equal("0", field.Text);
    }

    [Fact]
    public void A_text_that_cannot_be_right_is_refused_and_the_old_one_stays()
    {
        // Check returns an empty text for what it accepts, otherwise the message to show. "bc"
        // fails whether it replaces the "a" or is added to it.
        SettingsStore.Declare(Setting.Text("Mark", "Letter", "a").Explained("Just one.") with { Check = text => text.Length == 1 ? "" : "One letter, please." });
        Press("Settings", "Open them");
        var field = host.Find("Mark").GetAll<TextField>().Single();
        field.TakeFocus();
        host.Type("bc");
        host.PressKey(Key.Enter);
        host.Run(0.5);
        Assert.True(host.Shows("One letter, please."));
        Assert.Equal(("a", "a"), (field.Text, SettingsStore.Settings.Single(setting => setting.Name == "Mark").ReadText()));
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
    public void Participants_are_named_only_by_what_is_typed_into_the_field()
    {
        Press("Settings", "Participants");
        // Typing throws while no field has the focus. So the page must not take the focus by
        // itself, nor keep it after "Continue", or a password typed too early could become a name.
        Assert.Throws<InvalidOperationException>(() => host.Type("secret"));
        Press("Name or number");
        host.Type("Ada");
        Press("Continue");
        Assert.Equal("Ada", PlayerData.UserName);
        Assert.Throws<InvalidOperationException>(() => host.Type("secret"));
    }

    /// <summary>What a study is called tells what people are treated for, or that they aren't.</summary>
    [Fact]
    public void Only_the_password_shows_studies_and_people_are_enrolled_and_put_right_until_the_page_is_left()
    {
        // The labels count from 1 and include the "End" between the batteries, while ElementNumber
        // counts from 0: "3: Training" is element 2.
        ProtocolManager.Add("Placebo", JsonNode.Parse("""[{"Type":"Battery","Battery":"Pre-test"},{"Type":"End"},{"Type":"Battery","Battery":"Training"}]""")!.AsArray());
        foreach (var name in new[] { "Ada", "Ben" }) Users.Create(name);
        Administrator.LogIn();
        Administrator.SetPassword("secret");
        Administrator.Lock();
        Press("Settings", "Participants");
        SignIn("Ada");
        Press("Show the study");
        Answer("guess");
        Press("Ok");
        Assert.False(host.Shows("Study:"));

        Press("Show the study");
        Answer("secret");
        // The password was given once, and it serves for both people as long as the page stays
        // open.
        foreach (var name in new[] { "Ada", "Ben" })
        {
            SignIn(name);
            Press("None yet", "Placebo", "1: Pre-test", "3: Training");
            Assert.Equal((name, "Placebo", 2), (PlayerData.UserName, ProtocolManager.Protocol, ProtocolManager.ElementNumber));
        }
        Press("3: Training", "Nothing, all is done");
        Assert.False(ProtocolManager.StartSession());

        // Access gained through "Show the study" ends with leaving the page. Access gained through
        // "Open it" below lasts across pages and even after going back.
        Press("Check the Sound");
        Assert.True(host.Shows("This page is for the administrator."));
        Press("Participants");
        Assert.False(host.Shows("Placebo"));
        Press("Check the Sound", "Open it");
        Answer("secret");
        Press("Participants");
        Assert.True(host.Shows("Placebo"));
        Press("← Back");
        Assert.True(Administrator.HasAccess);

        void SignIn(string name)
        {
            Press("Name or number");
            host.Type(name);
            Press("Continue");
        }
    }

    [Fact]
    public void The_licences_can_be_read()
    {
        Press("Settings", "About", "Inter");
        Assert.True(host.Shows("SIL OPEN FONT LICENSE"));
        Press("Close");
        // The list is longer than the screen, so a later entry shows up only after scrolling,
        // which gets half a second to finish.
        host.Scroll(host.Engine.Screen.Size / 2, new(0, -6));
        host.Run(0.5);
        Assert.True(host.Shows("ANGLE"));
    }

    private void Answer(string password)
    {
        host.Type(password);
        Press("Confirm");
    }
}
