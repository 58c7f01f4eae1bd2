/*
 * Pins down how batteries are kept as JSON files: saving, replacing, renaming, hiding, deleting
 * and installing them. Most tests put files in place, let DeserializeAll read the folders and then
 * ask BatterySerialization by name. Standard, custom and user batteries have folders of their own,
 * and a file that can't be used ends up in ErrorBatteries with a text that tells why.
 * BatterySerialization, SystemSettings and Administrator are static, so the tests share them and
 * rely on the shell that FilesHost sets up for each.
 */
using Quarl.Data;
using Quarl.IO;

namespace Brisel.Shell.Tests;

public sealed class BatteryFileTests : FilesHost
{
    [Fact]
    public void Saved_batteries_are_files_that_come_back()
    {
        Assert.Equal(SaveDataResult.SavedNew, BatterySerialization.AddBattery(Battery("My Battery"), replace: false));
        Assert.Equal(["Type", "Name", "Description", "Stages", "Version"], Read("Batteries/MyBattery.json").Select(member => member.Key));
        // Without its blank, "My Battery" is kept in MyBattery.json, the very file that this
        // second name would take. Both must survive, and the first must keep its file.
        Assert.Equal(SaveDataResult.SavedNew, BatterySerialization.AddBattery(Battery("MyBattery"), replace: false));
        BatterySerialization.DeserializeAll();
        Assert.Equal(["MyBattery", "My Battery"], BatterySerialization.GetBatteryNames());
        Assert.Equal(PathOf("Batteries/MyBattery.json"), BatterySerialization.GetBattery("My Battery")!.FilePath);

        Assert.True(BatterySerialization.DeleteBattery("My Battery"));
        Assert.False(BatterySerialization.DeleteBattery("My Battery"));
        Assert.False(Exists("Batteries/MyBattery.json"));
    }

    [Fact]
    public void What_is_stored_does_not_follow_an_editor()
    {
        var edited = Battery("Edited");
        Assert.True(BatterySerialization.HasUnsavedChanges(edited));
        BatterySerialization.AddBattery(edited, replace: false);
        Assert.False(BatterySerialization.HasUnsavedChanges(edited));
        // If the store held the editor's own object, the stored description would read "Changed"
        // as well, and no unsaved change could be found.
        edited.Description = "Changed";
        Assert.Equal("", BatterySerialization.GetBattery("Edited")!.Description);
        Assert.True(BatterySerialization.HasUnsavedChanges(edited));
        BatterySerialization.AddBattery(edited, replace: true);
        Assert.False(BatterySerialization.HasUnsavedChanges(edited));
    }

    [Fact]
    public void Only_who_insists_replaces_a_battery_and_a_standard_one_makes_room_for_a_custom_one()
    {
        PutBattery("StandardBatteries/Standard.json", "Standard");
        BatterySerialization.DeserializeAll();
        // Without replace, a standard battery answers OverwriteLocked and a custom one, as at the
        // end of this test, OverwriteQuery. Neither is touched.
        Assert.Equal(SaveDataResult.OverwriteLocked, BatterySerialization.AddBattery(Battery("Standard"), replace: false));
        Assert.Equal("From StandardBatteries/Standard.json", OriginOf("Standard"));

        Assert.Equal(SaveDataResult.Overwritten, BatterySerialization.AddBattery(Battery("Standard"), replace: true));
        Assert.Equal(BatteryFolder.Custom, BatterySerialization.GetBattery("Standard")!.BatteryFolder);
        // The replacement is written to Batteries and the standard file goes, so that the next
        // reading doesn't find two batteries of one name.
        Assert.False(Exists("StandardBatteries/Standard.json"));
        Assert.True(Exists("Batteries/Standard.json"));
        Assert.Equal(SaveDataResult.OverwriteQuery, BatterySerialization.AddBattery(Battery("Standard"), replace: false));
    }

    [Theory]
    [InlineData("StandardBatteries")]
    [InlineData("Batteries")]
    public void A_failed_write_is_told_and_changes_nothing(string folder)
    {
        PutBattery($"{folder}/A.json", "A");
        BatterySerialization.DeserializeAll();
        // In the custom case the battery's own file occupies the path and has to make way for the
        // folder. In the standard case the path is still free.
        if (folder == "Batteries") File.Move(PathOf("Batteries/A.json"), PathOf("Kept.json"));
        // Where a folder stands, no file can be written.
        Directory.CreateDirectory(PathOf("Batteries/A.json"));

        Assert.Equal(SaveDataResult.None, BatterySerialization.AddBattery(Battery("A"), replace: true));
        Assert.True(ModalDialog.IsShown);
        Assert.True(shell.Host.Shows("\"A\" could not be saved"));
        Assert.Equal($"From {folder}/A.json", OriginOf("A"));
        // The standard file may only go once the custom one has been written. In the other case
        // the test itself moved the file away, so there is nothing to look for.
        Assert.True(folder == "Batteries" || Exists("StandardBatteries/A.json"));
    }

    [Fact]
    public void Of_two_batteries_with_one_name_the_second_is_renamed_for_good()
    {
        PutBattery("StandardBatteries/A.json", "A");
        PutBattery("Batteries/A.json", "A");
        PutBattery("Batteries/B.json", "A");
        // The second pass reads what the first has left on disk, so the new names must hold
        // without being given again.
        for (var start = 0; start < 2; start++)
        {
            BatterySerialization.DeserializeAll();
            Assert.Equal(["A", "A (1)", "A (2)"], BatterySerialization.GetBatteryNames());
            // Renaming changes the name and the file but not the stages, so the header still tells
            // the path at which the battery was first put.
            Assert.Equal("From Batteries/A.json", OriginOf("A (1)"));
            Assert.Equal("A (1)", Read("Batteries/A(1).json")["Name"]!.ToString());
        }
        // Both messages come from the first pass, one for each file in Batteries. A third would
        // mean that a renaming had not been saved.
        Assert.Equal(2, Problems.Count(problem => problem.StartsWith("Battery named A already loaded.")));
    }

    /// <summary>
    /// In plain character order each copy here comes before its original: "Copy" before "Part", and
    /// a blank before the dot. Giving the name to whichever file is read first would therefore
    /// favour the copy.
    /// </summary>
    [Theory]
    [InlineData("Batteries/Part.json", "Batteries/Copy of Part.json")]
    [InlineData("Batteries/Part.json", "Batteries/Part (1).json")]
    [InlineData("StandardBatteries/2-Part.json", "StandardBatteries/2-Part (1).json")]
    public void A_copied_file_leaves_the_name_to_its_original(string original, string copy)
    {
        PutBattery(original, "Part");
        PutBattery(copy, "Part");
        for (var start = 0; start < 2; start++)
        {
            BatterySerialization.DeserializeAll();
            Assert.Equal($"From {original}", OriginOf("Part"));
            Assert.Equal($"From {copy}", OriginOf("Part (1)"));
        }
    }

    [Fact]
    public void A_copied_file_takes_no_name_from_others_either()
    {
        PutBattery("Batteries/Part.json", "Part");
        // The copy's name can't become "Part (1)", since a battery in Part(1).json already bears
        // it. The copy has to go on to "Part (2)", whichever of the files is read first.
        PutBattery("Batteries/Part (1).json", "Part");
        PutBattery("Batteries/Part(1).json", "Part (1)");
        BatterySerialization.DeserializeAll();
        Assert.Equal("From Batteries/Part(1).json", OriginOf("Part (1)"));
        Assert.Equal("From Batteries/Part (1).json", OriginOf("Part (2)"));
    }

    [Fact]
    public void A_bad_file_is_set_aside_under_a_free_name_and_the_others_load()
    {
        // The second pass brings the same bad file again while the first one still lies in
        // ErrorBatteries, so it must get a free name there, "Bad (2).json", instead of replacing
        // it.
        for (var start = 0; start < 2; start++)
        {
            Put("Batteries/Bad.json", "{\"Name\":");
            PutBattery("Batteries/Good.json", "Good");
            BatterySerialization.DeserializeAll();
            Assert.Equal(["Good"], BatterySerialization.GetBatteryNames());
        }
        Assert.False(Exists("Batteries/Bad.json"));
        Assert.True(Exists("ErrorBatteries/Bad.json_error.txt"));
        Assert.True(Exists("ErrorBatteries/Bad (2).json"));
    }

    [Fact]
    public void A_battery_whose_stages_make_no_sense_is_set_aside_when_it_is_asked_for()
    {
        // The text is sound JSON of the current version, so no update has to look into its stages.
        // The unknown type comes to light when GetBattery builds them, which is why that call
        // comes before the look at the names.
        Put("Batteries/Odd.json", """{"Name":"Odd","Stages":[{"Type":"Unavailable"}],"Version":9}""");
        BatterySerialization.DeserializeAll();
        Assert.Null(BatterySerialization.GetBattery("Odd"));
        Assert.Empty(BatterySerialization.GetBatteryNames());
        Assert.True(Exists("ErrorBatteries/Odd.json"));
    }

    [Fact]
    public void A_study_user_sees_only_the_batteries_that_are_theirs()
    {
        PutBattery("Batteries/General.json", "General");
        PutBattery("UserBatteries/Ada/Own.json", "Own");
        BatterySerialization.DeserializeAll();
        BatterySerialization.SetUser("Ada");
        // The batteries of a user are read from their own folder, so a change of user is followed
        // by a new reading here.
        BatterySerialization.DeserializeAll();
        Assert.Equal(["Own"], BatterySerialization.GetBatteryNames());
        // For its user such a battery is as locked as a standard one.
        Assert.Equal(SaveDataResult.OverwriteLocked, BatterySerialization.AddBattery(BatterySerialization.GetBattery("Own")!, replace: false));
        // Going back to no user needs no new reading: the general batteries are there at once.
        BatterySerialization.SetUser("");
        Assert.Equal(["General"], BatterySerialization.GetBatteryNames());
    }

    [Fact]
    public void Deleting_the_batteries_of_a_user_deletes_nothing_else()
    {
        PutBattery("Batteries/General.json", "General");
        PutBattery("UserBatteries/Ada/Own.json", "Own");
        // Joined to UserBatteries, the first two names lead to that folder itself, ".." to the
        // whole data folder and "../Batteries" to the custom batteries. Each must be ignored, as
        // must a user who has no folder.
        foreach (var name in (string[])["", ".", "..", "../Batteries", "Nobody"]) BatterySerialization.DeleteUserBatteries(name);
        Assert.True(Exists("Batteries/General.json") && Exists("UserBatteries/Ada/Own.json"));
        BatterySerialization.DeleteUserBatteries("Ada");
        Assert.False(Directory.Exists(PathOf("UserBatteries/Ada")));
    }

    [Fact]
    public void Hidden_batteries_that_are_gone_are_forgotten()
    {
        PutBattery("Batteries/Here.json", "Here");
        PutBattery("Batteries/There.json", "There");
        SystemSettings.HiddenBatteries.Add("Gone");
        SystemSettings.HiddenBatteries.Add("Here");
        // Reading drops "Gone" from the hidden names because no battery bears it, and keeps
        // "Here".
        BatterySerialization.DeserializeAll();
        Assert.Equal(["Here"], SystemSettings.HiddenBatteries);
        Assert.Equal(["There"], BatterySerialization.GetVisibleBatteryNames());
    }

    [Fact]
    public void A_new_battery_is_shown_though_a_deleted_one_of_its_name_was_hidden()
    {
        BatterySerialization.AddBattery(Battery("Tones", "Old"), replace: false);
        SystemSettings.HiddenBatteries.Add("Tones");
        BatterySerialization.DeleteBattery("Tones");
        BatterySerialization.AddBattery(Battery("Tones", "New"), replace: false);
        Assert.Equal(["Tones"], BatterySerialization.GetVisibleBatteryNames());
        // The name must leave the settings file too, or the new battery would be hidden again
        // after the next start.
        Assert.DoesNotContain("Tones", File.ReadAllText(PathOf("System/SystemSettings.json")));
    }

    [Fact]
    public void Batteries_of_the_program_are_installed_once_and_again_when_they_change()
    {
        PutBattery("Program/1-Welcome.json", "Welcome");
        PutBattery("Program/2-Numbers.json", "Numbers");
        Start("Welcome", "Numbers");
        Assert.Equal(BatteryFolder.Standard, BatterySerialization.GetBattery("Welcome")!.BatteryFolder);

        // As long as the program's files stay the same, a deleted battery must not come back, and
        // a replaced one must not return beside its replacement.
        BatterySerialization.DeleteBattery("Numbers");
        BatterySerialization.AddBattery(Battery("Welcome", "Mine"), replace: true);
        Start("Welcome");
        // A different version number is enough to make both files count as changed. "Numbers" is
        // then installed again although it was deleted, but "Welcome" stays the laboratory's own.
        // The custom battery is now listed after the standard one.
        PutBattery("Program/1-Welcome.json", "Welcome", version: 8);
        PutBattery("Program/2-Numbers.json", "Numbers", version: 8);
        Start("Numbers", "Welcome");
        Assert.Equal("Mine", ((InstructionsStageInfo)BatterySerialization.GetBattery("Welcome")!.Stages[0]).InstructionsText);

        static void Start(params string[] expected)
        {
            BatterySerialization.InstallStandardBatteries(PathOf("Program"));
            BatterySerialization.DeserializeAll();
            Assert.Equal(expected, BatterySerialization.GetBatteryNames());
        }
    }

    /// <summary>
    /// The names after the device are those expected to be visible after the update, so "all
    /// hidden" expects none. "New" shows up on the open device only: where everything was hidden,
    /// or the administrator has locked the device, it arrives hidden.
    /// </summary>
    [Theory]
    [InlineData("open", "New", "Old", "Shown")]
    [InlineData("all hidden")]
    [InlineData("locked", "Old", "Shown")]
    public void An_update_leaves_shown_and_hidden_batteries_as_they_are(string device, params string[] visible)
    {
        PutBattery("Program/Old.json", "Old");
        PutBattery("Examples/Shown.json", "Shown");
        PutBattery("Examples/Hidden.json", "Hidden");
        Start();
        Assert.Equal(["Old"], BatterySerialization.GetVisibleBatteryNames());
        // The examples were installed hidden. Taking one off the list stands for a user's choice,
        // which the update must respect.
        SystemSettings.HiddenBatteries.Remove("Shown");
        if (device == "all hidden")
        {
            foreach (var name in (string[])["Old", "Shown"]) SystemSettings.HiddenBatteries.Add(name);
        }
        else if (device == "locked")
        {
            Administrator.SetPassword("secret");
            Administrator.Lock();
        }

        // Changed contents make the examples install again, and again with hidden set. Even so,
        // "Shown" must stay visible and "Hidden" must not appear.
        foreach (var name in (string[])["Shown", "Hidden"]) PutBattery($"Examples/{name}.json", name, version: 8);
        PutBattery("Program/New.json", "New");
        Start();
        Assert.Equal(visible, BatterySerialization.GetVisibleBatteryNames());

        static void Start()
        {
            BatterySerialization.InstallStandardBatteries(PathOf("Program"));
            BatterySerialization.InstallStandardBatteries(PathOf("Examples"), hidden: true);
            BatterySerialization.DeserializeAll();
        }
    }

    [Fact]
    public void A_battery_tells_what_it_runs()
    {
        BatterySerialization.AddBattery(
            new("Outer", "", [new SubBatteryStageInfo { BatteryName = "A" }, new ConditionalSubBatteryStageInfo { BatteryName = "B" }]), replace: false);
        Assert.Equal(["A", "B"], BatterySerialization.GetSubBatteries("Outer"));
        Assert.Empty(BatterySerialization.GetSharedAssessments("Outer"));
        // ToList walks through the result, so the exception is caught even if it comes only when
        // the names are enumerated.
        Assert.Throws<KeyNotFoundException>(() => BatterySerialization.GetSubBatteries("Lost").ToList());
    }
}
