/*
 * Uses the first screen as participants and administrators do: choosing a battery, giving a name,
 * beginning, quitting and coming back. The base constructor runs the two steps below before each
 * test, so each one starts with the batteries Welcome and Numbers and with one failed step behind
 * it. Tests that change something behind the screen's back mostly go to the settings and back, so
 * that the first screen is opened again. Who is signed in and whose batteries are listed is static
 * state, which some tests reset by hand between two visits.
 */
using System.Text.Json.Nodes;
using Quarl.Audio;
using Quarl.Data;
using Quarl.Host;
using Quarl.IO;

namespace Brisel.Shell.Tests;

public sealed class TitleScreenTests : ScreensHost
{
    /// <summary>
    /// The base constructor reads this before any constructor body of this class could run, so it
    /// mustn't depend on anything set up there. Welcome is the battery that "Start" begins when no
    /// other has been chosen.
    /// </summary>
    protected override InitializationStep[] Steps =>
    [
        new("Reading of the future", () => throw new IOException("No such file.")),
        new("Reading of batteries", () => TestShell.Store(
            new("Welcome", "A first look.", [new InstructionsStageInfo("Hello", "Let us begin.")]),
            new("Numbers", "Remember them.", [new InstructionsStageInfo("Numbers", "Here they come.")]))),
    ];

    [Fact]
    public void A_failed_step_of_the_start_is_logged_by_its_name_and_the_next_one_runs()
    {
        // The message is the name of the step with "Failed" after it. Single also makes sure that
        // the second step has reported nothing.
        Assert.Equal("Reading of the future Failed", Assert.Single(host.Problems).Message);
        Assert.True(host.Shows("A first look."));
    }

    [Fact]
    public void A_lost_calibration_is_told_until_there_is_a_new_one()
    {
        Calibration.RecalibrationNeeded = true;
        // Nothing tells the open screen about the flag, so the test leaves it and returns before
        // it looks for the warning.
        Press("Settings", "← Back");
        Assert.True(host.Shows("sounds may be too loud"));
        Calibration.FinishCalibration(90, 90);
        Calibration.PushCalibrationResults();
        Press("Settings", "← Back");
        Assert.False(host.Shows("sounds may be too loud"));
    }

    [Fact]
    public void A_device_without_sound_says_so_until_headphones_are_connected()
    {
        // Starting and ending with headphones checks both changes, losing them and getting them
        // back. The screen stays open and has 1.1 seconds to notice by itself.
        foreach (var isThere in new[] { true, false, true })
        {
            host.HasHeadphones = isThere;
            host.Run(1.1);
            Assert.Equal(!isThere, host.Shows("This device has no sound"));
        }
    }

    [Fact]
    public void The_administrator_can_look_at_the_files()
    {
        Assert.False(host.Shows("Files"));
        Press("Unlock", "Files", "SaveData", "Global.json");
        Assert.True(host.Shows("IsLocked"));
        // One press leads from the opened file straight to the first screen, not up through the
        // folders.
        Press("← Back");
        Assert.True(host.Shows("A first look."));
    }

    [Fact]
    public void A_new_user_is_in_a_task_after_three_presses()
    {
        host.Press("Start");
        host.Run(0.2);
        // Nothing is pressed between "Start" and the typing, so the field for the name must have
        // the focus by itself within 0.2 seconds.
        host.Type("Ada");
        Press("Continue");
        Assert.True(host.Shows("Let us begin."));
        Assert.Equal("Ada", PlayerData.UserName);
        Press("Continue");
        Assert.True(host.Shows("Done. Thank you!"));
    }

    [Fact]
    public void A_battery_without_one_of_its_parts_isnt_done()
    {
        // No battery called Lost is stored, so the only stage of Long has nothing to play. The
        // battery still comes to its end, but without the tick.
        TestShell.Store(new BatteryInfo("Long", "", [new SubBatteryStageInfo { BatteryName = "Lost" }]));
        Press("Settings", "← Back", "Long", "Start");
        host.Type("Ada");
        Press("Continue", "Continue");
        Assert.True(host.Shows("Thank you! A part of this is missing."));
        Assert.False(host.Shows("✓"));
    }

    [Fact]
    public void Whoever_has_lost_their_progress_reads_it_and_can_begin_anew()
    {
        // A lone brace is no complete JSON, so the profile exists but can't be read. Ada is told
        // so first, and is signed in only after one more "Continue".
        File.WriteAllText(DataManagement.PathForDataFile("SaveData", "Ada.json", create: true), "{");
        Press("Who is taking part?");
        host.Type("Ada");
        Press("Continue");
        Assert.True(host.Shows("What was kept for Ada can't be read."));
        Press("Ok");
        Assert.True(host.Shows("What you did here before is lost."));
        Press("Continue");
        Assert.Equal("Ada", PlayerData.UserName);
    }

    [Fact]
    public void Known_participants_press_or_type_their_name_and_bad_names_are_explained()
    {
        Users.Create("Ada");
        Users.Create("Ben");
        Press("Unlock", "Who is taking part?", "Ben");
        Assert.Equal("Ben", PlayerData.UserName);

        Press("Change", "Who is taking part?");
        host.Type("a/b");
        Press("Continue");
        Assert.True(host.Shows("Please use only letters"));
        Press("Name or number");
        // The refused name is still in the field. Selecting it first makes the new text replace
        // it.
        host.PressKey(Key.A, Key.LeftControl);
        host.Type("ádà");
        host.PressKey(Key.Enter);
        host.Run(0.2);
        Assert.Equal("Ada", PlayerData.UserName);
        // "ádà" has found Ada in spite of its accents and its small letter. Had it been taken for
        // a new name, there would be a third entry here.
        Assert.Equal(["Ada", "Ben"], Users.Names);
    }

    /// <summary>Files and servers take plain letters only.</summary>
    [Theory]
    [InlineData("Groß", "Gross")]
    [InlineData("GROẞ", "GROSS")]
    [InlineData("Işıl İnan", "Isil Inan")]
    [InlineData("Łukasz Żółć", "Lukasz Zolc")]
    [InlineData("Ægir Þórður Đorđe", "Aegir Thordur Dorde")]
    [InlineData("Œdipe Ångström Ștefan Őri", "Oedipe Angstrom Stefan Ori")]
    [InlineData("zoë", "Zoë")]
    [InlineData("۷۱", "71")]
    public void Every_letter_of_Europe_and_every_digit_can_stand_in_a_name(string typed, string written)
    {
        // Somebody's profile was brought here from elsewhere.
        Users.Create("Zoe");
        var folder = Path.Combine(Folders.Data, "SaveData");
        // Renaming the file puts a name with an accent among the profiles, which typing wouldn't:
        // "Groß" becomes "Gross". So "zoë" must find this profile and stay "Zoë", and not be
        // flattened to "Zoe".
        File.Move(Path.Combine(folder, "Zoe.json"), Path.Combine(folder, "Zoë.json"));
        Press("Who is taking part?");
        host.Type(typed);
        Press("Continue");
        Assert.Equal(written, PlayerData.UserName);
    }

    /// <summary>Older devices know people whose names differ only in capitals or blanks.</summary>
    [Theory]
    [InlineData("Anna", "Anna")]
    [InlineData("anna", "anna")]
    [InlineData("eva  lu", "Eva  Lu")]
    [InlineData("eva lu", "Eva Lu")]
    [InlineData("ben lee", "Ben  Lee")]
    [InlineData("Anna  Lena", "Anna Lena")]
    public void Nobody_becomes_somebody_else_by_a_capital_or_a_blank(string typed, string meant)
    {
        // The closest name wins. "eva  lu" and "eva lu" each find the one with as many blanks,
        // "ben lee" finds "Ben  Lee" because no other comes nearer, and "Anna  Lena" is nobody yet
        // and becomes a new name with a single blank.
        foreach (var name in new[] { "Anna", "Eva Lu", "Eva  Lu", "Ben  Lee" }) Users.Create(name);
        var folder = Path.Combine(Folders.Data, "SaveData");
        // Where file names differ by capitals, this makes a second person, anna. Elsewhere both
        // paths are the same file, which is read completely before it is written again, so nothing
        // is lost. That is why capitals count only on Linux below.
        File.WriteAllText(Path.Combine(folder, "anna.json"), File.ReadAllText(Path.Combine(folder, "Anna.json")));
        Press("Unlock", "Who is taking part?");
        host.Type(typed);
        Press("Continue");
        Assert.Equal(meant, PlayerData.UserName, ignoreCase: !OperatingSystem.IsLinux());
    }

    [Fact]
    public void The_chosen_battery_runs_and_hidden_ones_are_left_out()
    {
        SystemSettings.HiddenBatteries.Add("Welcome");
        // The list is read anew when the first screen opens again, so the change is stored before
        // the visit to the settings.
        SystemSettings.Serialize();
        Press("Settings", "← Back");
        Assert.False(host.Shows("Welcome"));
        SystemSettings.HiddenBatteries.Clear();
        Press("Settings", "← Back", "Numbers", "Start");
        host.Type("7");
        Press("Continue");
        Assert.True(host.Shows("Here they come."));
    }

    [Fact]
    public void Whoever_has_a_list_of_their_own_is_told_why_another_battery_doesnt_start()
    {
        Users.Create("Ben");
        // While Ben is set, a battery for the user folder is stored as his. Setting null
        // afterwards brings back the shared list, so the screen starts without knowing who will
        // come.
        BatterySerialization.SetUser("Ben");
        TestShell.Store(new BatteryInfo("Numbers", "", [new InstructionsStageInfo("Ben's numbers", "")]) { BatteryFolder = BatteryFolder.User });
        BatterySerialization.SetUser(null);

        SignInFrom("Welcome");
        Assert.True(host.Shows("This isn't on the list of Ben."));
        Press("Ok");
        PlayerData.LogOut();
        // The first try has left Ben signed in and his list in use. Both are reset, so that he
        // again chooses from the shared list before he gives his name.
        BatterySerialization.SetUser(null);
        Press("Settings", "← Back");
        SignInFrom("Numbers");
        // Both lists have a battery called Numbers. Ben gets his own, not the shared one that says
        // "Here they come."
        Assert.True(host.Shows("Ben's numbers"));

        void SignInFrom(string battery)
        {
            Press(battery, "Start");
            host.Type("Ben");
            Press("Continue");
        }
    }

    [Fact]
    public void Whoever_types_a_name_that_has_begun_the_battery_is_asked_whether_it_is_theirs()
    {
        Press("Unlock");
        Begin("7");
        // Quitting is enough for the battery to count as begun by 7. It needs the unlocked device.
        Press("Quit", "Yes, quit");
        PlayerData.LogOut();
        Press("Settings", "← Back");

        Begin("7");
        Assert.True(host.Shows("7 has already begun this. Is that you?"));
        Press("No, another name");
        Assert.False(PlayerData.IsLoggedIn);
        // The refused name has signed nobody in, and the dialog for the name is open again. The
        // battery chosen before is kept, so 8 is in it without another "Start".
        host.Type("8");
        Press("Continue");
        Assert.Equal(("8", true), (PlayerData.UserName, BatteryManager.IsRunning));
        Press("Quit", "Yes, quit");
        PlayerData.LogOut();
        Press("Settings", "← Back");

        Begin("8");
        Press("Yes, begin again");
        Assert.True(host.Shows("Let us begin."));
        Press("Quit", "Yes, quit");

        // It's the same for a name that was typed before the battery was chosen.
        Press("Change");
        host.Type("7");
        // Here the name comes first, so the question can only follow "Start".
        Press("Continue", "Start");
        Assert.True(host.Shows("7 has already begun this. Is that you?"));

        void Begin(string name)
        {
            Press("Start");
            host.Type(name);
            Press("Continue");
        }
    }

    [Fact]
    public void Whoever_has_a_study_gets_it_whatever_was_pressed_before_they_came()
    {
        ProtocolManager.Add("Pitch", [new JsonObject { ["Type"] = "End" }]);
        Users.Create("Ben");
        Users.Create("Ada");
        Press("Unlock", "Who is taking part?", "Ben");
        // Only the study is named, so it goes to whoever is signed in, which is Ben. The open
        // screen must show it within 0.1 seconds, without being left.
        ProtocolManager.Assign("Pitch");
        host.Run(0.1);
        Assert.True(host.Shows("The next session is ready."));

        // Ada's choice of Numbers must not stay for Ben, whose study comes first when he returns.
        Press("Change", "Ada", "Numbers", "Change", "Ben");
        Assert.True(host.Shows("The next session is ready."));
    }

    [Fact]
    public void A_long_list_can_be_searched()
    {
        TestShell.Store([.. Enumerable.Range(1, 30).Select(number => new BatteryInfo($"Part {number}", "", []))]);
        Press("Settings", "← Back", "Find");
        // The search ignores capitals. Of the thirty names, "part 2" fits eleven: Part 2 and Part
        // 20 to Part 29.
        host.Type("part 2");
        Press("Part 21");
        Assert.Equal("Part 21", host.Find("Details").GetAll<Label>().First().Text);
    }

    [Fact]
    public void One_press_unlocks_a_fresh_device_and_then_tasks_can_be_left()
    {
        Press("Unlock");
        Assert.False(host.Shows("Setting up this device?"));
        Press("Start");
        host.Type("Ada");
        Press("Continue", "Quit", "Yes, quit");
        // Quitting ends the battery but not the visit: Ada is still signed in on the first screen.
        Assert.True(host.Shows("Ada"));
        Assert.False(BatteryManager.IsRunning);
    }
}
