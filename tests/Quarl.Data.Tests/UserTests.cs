/*
 * Checks how progress, settings and the administrator's password are kept, by going through the
 * static PlayerData, Users, SettingsStore and Administrator and then looking at values, reports
 * and files. PlayerData stands for whoever is logged in, so the order of LogIn, Set and LogOut
 * decides whose profile a value lands in. Several tests go behind its back: they write, lock,
 * damage or delete the files under Root and then read again. Where a restart matters, a second
 * HeadlessHost starts on the same data folder.
 */
using Quarl.Host;
using Quarl.IO;

namespace Quarl.Data.Tests;

public class UserTests : TestHost
{
    [Fact]
    public void Everybody_finds_their_own_progress()
    {
        Users.Create("bob");
        Users.Create("Alice", loggingName: "study1-07");
        PlayerData.LogIn("Alice");
        PlayerData.SetInt("Level", 7);
        PlayerData.LogIn("bob");
        // Bob never set a level, so he gets the fallback 1. A 7 here would mean that Alice's value
        // had leaked through the login.
        Assert.Equal(1, PlayerData.GetInt("Level", 1));
        PlayerData.LogIn("Alice");
        Assert.Equal((7, "Alice", "study1-07"), (PlayerData.GetInt("Level", 1), PlayerData.UserName, PlayerData.LoggingName));
        PlayerData.LogOut();
        Assert.Equal("Default", PlayerData.UserName);
        // Bob was created first, yet Alice comes first: the names are expected in order, not as
        // they were created.
        Assert.Equal(["Alice", "bob"], Users.Names);
    }

    /// <summary>
    /// The cases come in near pairs. "J.K." ends in a dot and fails, "J.K" passes; "Con" and
    /// "com1.Smith" are device names on Windows, even with something behind a dot, while "Conny"
    /// only begins like one. "admin" and "Default" are taken although nobody created them.
    /// </summary>
    [Theory]
    [InlineData(" ", UserNameProblem.Empty)]
    [InlineData("jane#home", UserNameProblem.InvalidCharacter)]
    [InlineData("..", UserNameProblem.InvalidCharacter)]
    [InlineData("J.K.", UserNameProblem.InvalidCharacter)]
    [InlineData("Con", UserNameProblem.InvalidCharacter)]
    [InlineData("com1.Smith", UserNameProblem.InvalidCharacter)]
    [InlineData("BOB", UserNameProblem.Taken)]
    [InlineData("07", UserNameProblem.Taken)]
    [InlineData("admin", UserNameProblem.Taken)]
    [InlineData("Default", UserNameProblem.Taken)]
    [InlineData("Jane Doe (2)", UserNameProblem.None)]
    [InlineData("J.K", UserNameProblem.None)]
    [InlineData("Conny", UserNameProblem.None)]
    public void A_new_name_is_checked(string name, UserNameProblem problem)
    {
        // Bob brings two names into play: "BOB" collides with his user name despite the capitals,
        // and "07" with his logging name. Below, "jane" is itself a free name, so the exception
        // can only come from the logging name.
        Users.Create("bob", loggingName: "07");
        Assert.Equal(problem, Users.Check(name));
        // The name on somebody's logs needs the same care: it must not lead to another's.
        if (problem != UserNameProblem.None) Assert.Throws<ArgumentException>(() => Users.Create("jane", loggingName: name));
    }

    [Fact]
    public void Whoever_has_long_had_a_name_that_new_users_cant_have_keeps_their_progress()
    {
        // Users.Create would refuse "J.K.", so the profile is written straight to disk. The file
        // is called after the user plus ".json", hence the two dots.
        File.WriteAllText(
            DataManagement.PathForDataFile("SaveData", "J.K..json", create: true), """{"UserName":"J.K.","LoggingName":"J.K.","UserData":{"Level":7}}""");
        // Single also asserts that the file alone is enough to make the user appear in the list.
        PlayerData.LogIn(Users.Names.Single());
        Assert.Equal(7, PlayerData.GetInt("Level", 1));
    }

    [Fact]
    public void Values_are_read_as_what_they_are()
    {
        PlayerData.SetDouble("whole", 3);
        PlayerData.SetDouble("half", 0.5);
        PlayerData.SetDouble("large", 1e12);
        // A number is read as an integer only if it is one and fits: 3 gives 3, while 0.5 has a
        // fraction and 1e12 exceeds the int range of about 2.1e9, so both give the fallback -1
        // rather than a rounded or cut value.
        Assert.Equal((3, -1, -1), (PlayerData.GetInt("whole", -1), PlayerData.GetInt("half", -1), PlayerData.GetInt("large", -1)));
        Assert.True(PlayerData.GetBool("whole", false));
        Assert.False(PlayerData.GetBool("half", false));
        // A number isn't turned into text: the fallback comes back, not "3".
        Assert.Equal("none", PlayerData.GetString("whole", "none"));

        // "whole" holds the number 3 here. Going to a Bool is a warning, going from there to an
        // Int an error, and the second SetInt adds nothing, as the list below is compared in full.
        PlayerData.SetBool("whole", true);
        PlayerData.SetInt("whole", 1);
        PlayerData.SetInt("whole", 2);
        Assert.Equal(
            [
                "Warning: PlayerData \"whole\" Datatype changed from Number to Bool",
                "Error: PlayerData \"whole\" Datatype changed from Boolean to Int",
            ],
            host.Problems.Select(problem => problem.ToString()));
    }

    [Fact]
    public void Progress_that_the_disk_hid_for_a_moment_is_not_replaced_by_defaults()
    {
        Users.Create("bob");
        PlayerData.LogIn("bob");
        PlayerData.SetInt("Level", 7);
        PlayerData.Save();
        var file = DataManagement.PathForDataFile("SaveData", "bob.json");
        // A second object for the same profile, which has not read the file yet and so knows
        // nothing of Level 7.
        var profile = new UserData("bob", "bob");
        // FileShare.None makes the file unreadable for as long as the stream is open. Deserialize
        // still returns true, so its result doesn't tell that the stored values are missing.
        using (File.Open(file, FileMode.Open, FileAccess.ReadWrite, FileShare.None)) Assert.True(profile.Deserialize());
        profile.SetInt("Lives", 3);
        profile.Serialize();
        PlayerData.LogIn("bob");
        // Lives was set on the separate profile and Level only by PlayerData, so getting both back
        // shows that Serialize added its change to the stored values instead of writing just what
        // it held.
        Assert.Equal((7, 3), (PlayerData.GetInt("Level", 1), PlayerData.GetInt("Lives", 1)));

        profile = new("bob", "bob");
        // This time the file stays locked during Serialize as well, so the stored values can't be
        // read even when the change is to be written.
        using (File.Open(file, FileMode.Open, FileAccess.ReadWrite, FileShare.None))
        {
            Assert.True(profile.Deserialize());
            profile.SetInt("Lives", 4);
            profile.Serialize();
        }

        // Windows lets nobody move a file aside that is open. Then the changes wait.
        profile.Serialize();
        // The pattern counts bob.json and whatever has its name as a beginning. Elsewhere the
        // locked file was moved aside and a new one stands beside it, which makes 2; on Windows
        // there is just the one.
        Assert.Equal(OperatingSystem.IsWindows() ? 1 : 2, Directory.GetFiles(Path.GetDirectoryName(file)!, "bob.json*").Length);
        PlayerData.LogIn("bob");
        Assert.Equal((7, 4), (PlayerData.GetInt("Level", 1), PlayerData.GetInt("Lives", 1)));
    }

    [Fact]
    public void Progress_that_the_disk_refuses_outlasts_the_next_user()
    {
        Users.Create("ada");
        Users.Create("bob");
        PlayerData.LogIn("ada");
        var file = Path.Combine(Folders.Data, "SaveData", "ada.json");
        File.Delete(file);
        // A folder in the place of ada.json makes writing that file fail on every system. The file
        // has to go first, since both have the same path.
        Directory.CreateDirectory(file);
        PlayerData.SetInt("Level", 7);
        // Changing the user is what tries to save Ada's level, and fails. From then on the value
        // lives in memory only, and IsAwaited tells that something is still to be written.
        PlayerData.LogIn("bob");
        Assert.True(DiskRoom.IsAwaited);
        // The second round logs Ada in while she is logged in already, which must not swap the
        // unsaved 7 for what the disk has.
        for (var time = 0; time < 2; time++)
        {
            PlayerData.LogIn("ada");
            Assert.Equal(7, PlayerData.GetInt("Level", 1));
        }

        PlayerData.LogIn("bob");
        // Without the recursive flag this throws unless the folder is empty, so it also shows that
        // nothing was put into it.
        Directory.Delete(file);
        // Bob is logged in now, yet Save must also write what is still waiting for Ada.
        PlayerData.Save();
        Assert.False(DiskRoom.IsAwaited);
        PlayerData.LogIn("ada");
        Assert.Equal(7, PlayerData.GetInt("Level", 1));
    }

    [Fact]
    public void A_fresh_device_is_locked_and_one_step_opens_it()
    {
        Assert.True(PlayerData.GlobalData.IsLocked);
        // As long as no password is set, Unlock needs none. Once there is one, the same call
        // returns false and leaves the device locked.
        Assert.True(Administrator.Unlock());
        Assert.False(PlayerData.GlobalData.IsLocked);

        Administrator.SetPassword("opensesame");
        Administrator.Lock();
        Assert.False(Administrator.Unlock());
        Assert.True(PlayerData.GlobalData.IsLocked);
        Assert.True(Administrator.Unlock("opensesame"));
    }

    /// <summary>Also on a device that comes from an earlier version, and has no copies yet.</summary>
    [Fact]
    public void A_device_whose_password_is_damaged_stays_locked_until_somebody_deletes_the_file()
    {
        Administrator.LogIn();
        Administrator.SetPassword("opensesame");
        Administrator.Lock();
        var (root, file) = (Root, Administrator.FilePath);
        File.WriteAllText(file, "{");
        // "{" is broken JSON, but the password still works, because a copy lies in KeptSaveData.
        // Once that folder is deleted below, the same damage counts as a lost password.
        using (new HeadlessHost(dataFolder: root)) Assert.True(Administrator.Unlock("opensesame"));

        Directory.Delete(Path.Combine(root, "KeptSaveData"), recursive: true);
        File.WriteAllText(file, "{");
        // Two starts, because the first must not replace the damaged file by a fresh one without a
        // password: the second would then unlock freely.
        for (var start = 1; start <= 2; start++)
        {
            using (new HeadlessHost(dataFolder: root)) Assert.Equal((true, false), (Administrator.HasLostPassword, Administrator.Unlock()));
        }

        File.Delete(file);
        using (new HeadlessHost(dataFolder: root)) Assert.True(Administrator.Unlock());
    }

    [Fact]
    public void Settings_belong_to_the_device_or_the_user_and_some_to_the_administrator()
    {
        Users.Create("bob");
        Assert.True(StandardSettings.LimitsLevel);
        // Values that can't be read as on or off must leave the limit on, whether they stand in
        // the device's data or the user's.
        PlayerData.GlobalData.SetString("SafetyLimit", "neither on nor off");
        PlayerData.SetString("OVerrideSafetyLimit", "neither on nor off");
        Assert.True(StandardSettings.LimitsLevel);
        Assert.Throws<UnauthorizedAccessException>(() => SettingsStore.SetSetting("OVerrideSafetyLimit", true));
        // It once belonged to the user.
        PlayerData.SetBool("RequireMaxVolume", false);
        Assert.True(StandardSettings.RequireMaxVolume.IsOn);

        PlayerData.LogIn("bob");
        // SetSetting threw above for want of this login. The access ends with the user's LogOut,
        // as the last assertion shows.
        Administrator.LogIn();
        SettingsStore.SetSetting("OVerrideSafetyLimit", true);
        SettingsStore.SetSetting("PodEstimatedLatency", -5);
        SettingsStore.SetSetting("RequireMaxVolume", false);
        Assert.False(StandardSettings.LimitsLevel);
        PlayerData.LogOut();
        // The override was Bob's and goes with him, while RequireMaxVolume stays off because it
        // belongs to the device. The latency of -5 reads as 0.
        Assert.True(StandardSettings.LimitsLevel);
        Assert.Equal(0, StandardSettings.PodLatency.ReadNumber());
        Assert.False(StandardSettings.RequireMaxVolume.IsOn);
        Assert.False(Administrator.HasAccess);
    }

    [Fact]
    public void A_setting_that_cannot_be_set_is_told()
    {
        // Neither call throws: an unknown name and a wrong type just end up among the errors, in
        // the order of the calls.
        SettingsStore.SetSetting("Unheard", 1);
        SettingsStore.SetSetting("ClippingResponse", true);
        Assert.Equal(
            [
                "Requested a setting that doesn't exist: Unheard",
                "Used the wrong SettingType for setting.\tExpected: Integer\tReceived: Boolean",
            ],
            Errors);
    }

    [Fact]
    public void A_key_is_readable_for_nobody_else_and_in_no_profile()
    {
        Administrator.LogIn();
        SettingsStore.SetSetting("APIKey", "very secret");
        // Writes the profiles, so that a key kept in one of them would give FindKey a second match
        // and fail the test.
        PlayerData.Save();
        Assert.Equal("very secret", ServerSettings.APIKey.ReadText());
        var root = Root;
        var file = FindKey();
        Assert.Equal("", Path.GetExtension(file));
        // The secret is still in the file as text, but a host that starts on it must read no key
        // at all.
        File.AppendAllText(file, "damage");
        using (new HeadlessHost(dataFolder: root)) Assert.Equal("", ServerSettings.APIKey.ReadText());
        // The damaged file may have got a longer name, but it must still be there. That is why its
        // mode is asked for through FindKey again below.
        Assert.StartsWith(file, FindKey());
        if (!OperatingSystem.IsWindows())
        {
            Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute, File.GetUnixFileMode(Path.GetDirectoryName(file)!));
            Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(FindKey()));
        }

        // Reads all files under the root and fails unless exactly one contains the key, so each
        // call also checks that there is no second copy.
        string FindKey() =>
            Assert.Single(Directory.GetFiles(root, "*", SearchOption.AllDirectories), path => File.ReadAllText(path).Contains("very secret"));
    }
}
