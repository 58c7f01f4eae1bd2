/*
 * Plays participants and operators at a locked device, through the buttons and texts they would
 * see. The constructor locks one device on its own screen and starts a second over the same data,
 * and the tests work with that second one. Answer enters a password wherever one is asked for.
 * Many tests let 310 seconds pass, after which the device must treat whoever touches it as
 * somebody new.
 */
using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Tasks.Cognitive;
using Brisel.Tasks.Cognitive.Tests;
using Quarl.Data;
using Quarl.Host;

namespace Brisel.EndToEnd;

/// <summary>A device in the hands of participants, after an operator has locked it and started it again.</summary>
public sealed class LockedDeviceTests : IDisposable
{
    /// <summary>
    /// Used only to lock the device, but kept until the end, since the second device works on its
    /// data folder.
    /// </summary>
    private readonly NewDevice before = new(1280, 800);
    private readonly NewDevice device;

    public LockedDeviceTests()
    {
        Users.Create("Ben");
        before.Press("Lock");
        // The new password is entered twice before the lock holds.
        Answer(before, "secret");
        Answer(before, "secret");
        // The argument is evaluated before the second device is built, so it names the folder of
        // the first, with its lock, password and user.
        device = new(1280, 800, Folders.Data);
    }

    /// <summary>
    /// The device that borrows the folder goes before the one that made it.
    /// </summary>
    public void Dispose()
    {
        device.Dispose();
        before.Dispose();
    }

    [Fact]
    public void A_participant_finds_no_way_out_and_nothing_of_others()
    {
        Assert.DoesNotContain(device.Host.Texts(), text => text is "Unlock" or "Files");
        device.Press("Settings");
        // Three places in the settings ask for the password. After a wrong one the device must
        // still be locked and give no access.
        foreach (var (way, from) in new[] { ("Locked for participants", "General"), ("Open them", "General"), ("Open it", "Sound verification") })
        {
            device.Press(from, way);
            Answer(device, "guess");
            device.Press("Ok");
            Assert.Equal((true, false), (PlayerData.GlobalData.IsLocked, Administrator.HasAccess));
        }

        device.Press("← Back", "Which Way - Arrows", "Start");
        // The beginning of an existing name must not bring up the rest of it.
        device.Host.Type("Be");
        Assert.False(device.Host.Shows("Ben"));
        device.Press("Continue");
        // Neither closing twice, nor Escape, nor a wrong password may end the battery or offer a
        // way to quit.
        device.Host.CloseWindow();
        device.Host.PressKey(Key.Escape);
        device.Host.CloseWindow();
        Answer(device, "guess");
        device.Press("Ok");
        Assert.False(device.Host.Shows("Quit"));
        Assert.True(BatteryManager.IsRunning);
        Assert.False(device.Host.Engine.Quitting);
    }

    [Fact]
    public void The_operator_tries_a_battery_and_comes_back_to_the_desk()
    {
        Assert.False(device.Host.Shows("Build batteries"));
        device.Press("Settings", "Open them");
        Answer(device, "secret");
        device.Press("← Back", "Build batteries", "Which Way - Arrows", "Test");
        Assert.Equal("Flanker", MenuManager.Current);
        // A battery started with Test returns to the page it was started from, not to the title.
        device.Press("Quit", "Yes, quit");
        Assert.Equal("Manage", MenuManager.Current);
        Assert.False(device.Host.Find("Buttons/Edit").Get<Button>()!.Usable);

        // Even unlocked, the device asks for the password before batteries are built after a new
        // start, and a wrong one has to be followed by another try.
        Administrator.Unlock("secret");
        using var nextDay = new NewDevice(1280, 800, Folders.Data);
        nextDay.Press("Build batteries");
        Answer(nextDay, "guess");
        nextDay.Press("Ok", "Build batteries");
        Answer(nextDay, "secret");
        Assert.Equal("Manage", MenuManager.Current);
    }

    /// <summary>Whoever took part last is still signed in.</summary>
    [Theory]
    [InlineData("20", "20")]
    [InlineData("", "1")]
    public void What_is_tried_at_the_desk_counts_for_nobody(string participant, string nameInScripts)
    {
        // The script raises the user's level by one and the report shows name and level, so the
        // screen tells whose data was used. The task at the end keeps the battery running until
        // somebody quits.
        BatterySerialization.AddBattery(new BatteryInfo("Level", "",
        [
            new ScriptStageInfo
            {
                ScriptText = """
                    global string name = ""; global int level = 0;
                    void Run() { name = User.GetUserName(); level = User.GetInt("level") + 1; User.SetInt("level", level); User.AddToReport("Level", "reached"); }
                    """,
            },
            new ReportStageInfo { Elements = { new() { LabelText = "Name", Key = "name" }, new() { LabelText = "Level", Key = "level" } } },
            new FlankerStageInfo(),
        ]), replace: true);
        // The battery was added while the title was open, so the page is left and entered again
        // before the battery is pressed.
        device.Press("Settings", "← Back");
        if (participant != "")
        {
            device.Press("Level", "Start");
            device.Host.Type(participant);
            device.Press("Continue");
            device.Host.CloseWindow();
            Answer(device, "secret");
        }
        // Taken after the participant has left, so a later difference can only come from the
        // operator's try.
        var before = ReadFilesOfOthers();

        device.Press("Settings", "Open them");
        Answer(device, "secret");
        device.Press("← Back", "Build batteries", "Level", "Test");
        // Participant 20 has reached level 1, so the try starts from there and shows 20 and 2.
        // Without a participant, the script sees the name 1 and begins at level 1. Other texts are
        // filtered out.
        Assert.Equal([nameInScripts, participant == "" ? "1" : "2"], device.Host.Texts().Where(text => text is "1" or "2" or "20"));
        device.Press("Continue", "Quit", "Yes, quit", "← Back");

        // The try showed level 2, but what is stored for participant 20 must not have changed.
        Assert.Equal(before, ReadFilesOfOthers());
        Assert.Equal(participant != "", device.Host.Shows("20"));
        var logs = Directory.GetFiles(Path.Combine(Folders.Data, "Logs", "Converted", "Default"));
        // The try writes its logs under Default, and each header must mark it as a test run.
        Assert.Equal(2, logs.Length);
        Assert.All(logs, log => Assert.True((bool)JsonNode.Parse(File.ReadAllText(log))!["meta_data"]!["additional_headers"]!["TestRun"]!));
        Assert.Single(Directory.GetFiles(Path.Combine(Folders.Data, "Reports"), "Default_Level_*"));
    }

    /// <summary>
    /// Maps each path to its text, so a new, lost or changed file makes two readings differ. Files
    /// with Default anywhere in their path are left out, as tries write there.
    /// </summary>
    private static SortedDictionary<string, string> ReadFilesOfOthers() => new(
        Directory.GetFiles(Folders.Data, "*", SearchOption.AllDirectories).Where(file => !file.Contains("Default"))
            .ToDictionary(file => file, File.ReadAllText));

    [Fact]
    public void The_operator_gets_everywhere_and_leaves_nothing_open()
    {
        device.Press("Settings", "Open them");
        Answer(device, "secret");
        device.Press("← Back");
        Assert.True(device.Host.Shows("Files"));

        device.Press("Which Way - Arrows", "Start");
        device.Host.Type("Ada");
        device.Press("Continue");
        // Starting a battery for a participant takes the operator's access back, without anybody
        // locking anything.
        Assert.False(Administrator.HasAccess);
        device.Host.CloseWindow();
        Answer(device, "secret");
        // The password ends the battery and leads to the title. It neither opens the device again
        // nor closes the program.
        Assert.Equal(("Title", false, false), (MenuManager.Current, Administrator.HasAccess, device.Host.Engine.Quitting));

        // The next participant isn't recorded as Ada.
        device.Press("Start");
        device.Host.Type("Mia");
        device.Press("Continue");
        Assert.Equal(("Flanker", "Mia"), (MenuManager.Current, PlayerData.UserName));
    }

    [Fact]
    public void Whoever_comes_next_finds_neither_open_settings_nor_a_name()
    {
        OpenSettings();
        device.Press("Who is taking part?");
        Assert.False(device.Host.Shows("Ben"));
        // Going to the sign-in page is enough to close what the operator had opened.
        device.Press("← Back");
        Assert.False(device.Host.Shows("Files"));
        OpenSettings();
        device.Host.Run(310);
        Assert.False(device.Host.Shows("Files"));
        // The same wait again, but with the settings page open instead of the title.
        OpenSettings();
        device.Press("Settings");
        device.Host.Run(310);
        device.Press("About", "← Back");
        Assert.False(device.Host.Shows("Files"));

        // Ada leaves her battery, comes back, and is called away while she is asked whether it's her.
        Begin();
        device.Host.CloseWindow();
        Answer(device, "secret");
        Begin();
        Assert.True(device.Host.Shows("Ada has already begun this. Is that you?"));
        device.Host.Run(310);
        // The question contains her name, so it has to go with her.
        Assert.DoesNotContain(device.Host.Texts(), text => text.Contains("Ada"));
        device.Press("Start");
        Assert.True(device.Host.Shows("Who is taking part?"));

        void OpenSettings()
        {
            device.Press("Settings", "Open them");
            Answer(device, "secret");
            device.Press("← Back");
            Assert.True(device.Host.Shows("Files"));
        }

        void Begin()
        {
            device.Press("Which Way - Arrows", "Start");
            device.Host.Type("Ada");
            device.Press("Continue");
        }
    }

    [Fact]
    public void Whoever_opens_the_settings_long_after_the_last_press_isnt_asked_twice()
    {
        // The pause lies before the password. Entering it counts as activity, so the old pause
        // must not take away the access just given.
        device.Press("Settings");
        device.Host.Run(310);
        device.Press("Open them");
        Answer(device, "secret");
        device.Press("← Back");
        Assert.True(device.Host.Shows("Files"));
    }

    /// <summary>Ada has said her name, and went. The administrator has looked after something since, and Ben sits down.</summary>
    [Fact]
    public void The_administrators_password_doesnt_tell_who_takes_part()
    {
        device.Press("Who is taking part?");
        device.Host.Type("Ada");
        device.Press("Continue", "Settings");
        // Ada's name is now too old to be taken for granted, and the presses of the administrator
        // must not make it fresh again.
        device.Host.Run(310);
        device.Press("Open them");
        Answer(device, "secret");
        device.Press("← Back", "Which Way - Arrows", "Start");
        // The name is still known, but the next person is asked instead of being recorded under
        // it.
        Assert.True(device.Host.Shows("Are you Ada?"));
    }

    /// <summary>Right after trials, buttons take no press for a moment. What is typed then is a password all the same.</summary>
    [Fact]
    public void The_password_ends_a_battery_just_after_trials()
    {
        BatterySerialization.AddBattery(new BatteryInfo("Arrows", "",
        [
            new FlankerStageInfo { AssessmentRoundsPerStim = 1, SkipEndScreen = true }, new InstructionsStageInfo("Thank you", "That was it."),
        ]), replace: true);
        device.Press("Settings", "← Back", "Arrows", "Start");
        device.Host.Type("Ada");
        device.Press("Continue");
        // Plays the trials to their end. There is no end screen, so the instructions follow
        // directly and keep the battery running.
        new FlankerParticipant(device.Host).Play();

        device.Host.CloseWindow();
        // Six letters with 0.15 seconds before each take about a second, so the first ones fall
        // into the time in which buttons take no press. None may get lost.
        foreach (var letter in "secret")
        {
            device.Host.Run(0.15);
            device.Host.Type($"{letter}");
        }
        device.Press("Confirm");
        Assert.Equal(("Title", false), (MenuManager.Current, BatteryManager.IsRunning));
    }

    [Fact]
    public void Half_a_name_is_no_part_of_the_next_ones()
    {
        device.Press("Start");
        device.Host.Type("12");
        // The 12 was never confirmed. If it stayed in the field, the next name would become 127.
        device.Host.Run(310);
        device.Press("Start");
        device.Host.Type("7");
        device.Press("Continue");
        Assert.Equal(("7", true), (PlayerData.UserName, BatteryManager.IsRunning));
    }

    /// <summary>Somebody sits down, finds the screen as the last one has left it, and gets what is theirs.</summary>
    [Fact]
    public void People_of_a_study_see_what_is_next_for_them_and_nothing_else()
    {
        BatterySerialization.AddBattery(new BatteryInfo("Training", "", [new InstructionsStageInfo("Training", "Let us begin.")]), replace: true);
        // Two sessions, each a battery followed by an End, make four elements. They are cloned
        // because a node that belongs to one array can't be put into another.
        ProtocolManager.Add("Weeks", [.. Enumerable.Repeat("""{"Type":"Battery","Battery":"Training"},{"Type":"End"}""", 2)
            .SelectMany(session => JsonNode.Parse($"[{session}]")!.AsArray()).Select(element => element!.DeepClone())]);
        foreach (var name in new[] { "P01", "P02", "P03" })
        {
            Users.Create(name);
            PlayerData.LogIn(name);
            // P01 and P02 get the protocol. P03 exists without one, for the case in which nothing
            // is prepared.
            if (name != "P03") ProtocolManager.Assign("Weeks");
        }
        PlayerData.LogOut();

        // The first battery of the list is shown, but nobody has pressed it.
        device.Press("Settings", "← Back", "Start");
        SignIn("P02");
        PlaySession();

        PlayerData.LogOut();
        // With no battery left to choose, only the protocol decides what is offered. The names are
        // copied first, as hiding one changes the list that is being walked.
        foreach (var name in BatterySerialization.GetVisibleBatteryNames().ToArray()) SystemSettings.HiddenBatteries.Add(name);
        device.Press("Settings", "← Back");
        SignIn("P01");
        Assert.True(device.Host.Shows("The next session is ready."));
        device.Press("Start");
        PlaySession();
        // That was the first of P01's two sessions, so another one is waiting.
        Assert.True(device.Host.Shows("The next session is ready."));
        // P02 mistypes their number.
        device.Press("Start");
        SignIn("P01");
        // The name before is still P01, so the device asks, and another name can be given instead.
        device.Press("No, another name");
        SignIn("P02");
        device.Press("Yes");
        PlaySession();
        // P02 had a first session at the start of the test, so this was the second and last.
        Assert.True(device.Host.Shows("The study is done."));
        Assert.False(device.Host.Shows("Start"));
        device.Press("Who is taking part?");
        SignIn("P03");
        Assert.True(device.Host.Shows("Nothing is prepared for P03. Is the name right?"));

        // P01 signs in and leaves.
        device.Press("Who is taking part?");
        SignIn("P01");
        // After the wait, the next name can be typed at once, and P02 must not get the session
        // that was ready for P01.
        device.Host.Run(310);
        SignIn("P02");
        Assert.Equal(("P02", false), (PlayerData.UserName, BatteryManager.IsRunning));
        Assert.True(device.Host.Shows("The study is done."));

        void SignIn(string name)
        {
            device.Host.Type(name);
            device.Press("Continue");
        }

        // A session is one page of instructions and the message after it.
        void PlaySession() => device.Press("Continue", "Ok");
    }

    /// <summary>
    /// Works for right and wrong passwords alike; callers check what came of it and close a refusal
    /// with Ok.
    /// </summary>
    private static void Answer(NewDevice device, string password)
    {
        device.Host.Type(password);
        device.Press("Confirm");
    }
}
