/*
 * Plays a study from its page on a NewDevice and checks what ends up in logs, player data and the
 * protocol. The first test builds everything by presses; the others make short batteries in code
 * and look at one matter each: the weekly pause, a session without its test, and the move to
 * another computer. Days pass by setting ClockChange, which counts from the real time and not from
 * the last change. GetCode takes the page's blocks by position: 0 and 1 are scripts, 2 is the
 * protocol, 3 and 4 are lines for its pauses.
 */
using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Testing;
using Quarl.Data;
using Quarl.Data.Tests;
using Quarl.Host;
using Quarl.IO;
using static Brisel.EndToEnd.DeskTests;
using static Brisel.EndToEnd.FirstStudyTests;

namespace Brisel.EndToEnd;

/// <summary>Does what the page about studies over weeks says, word for word, from the first battery to the last session.</summary>
public sealed class StudyOverWeeksTests
{
    private const string Page = "study-over-weeks.md";

    [Fact]
    public void The_study_is_built_and_everybody_gets_their_next_session_once_a_day()
    {
        using var device = new NewDevice(1280, 800);
        var host = device.Host;
        device.Press("Unlock", "Build batteries");
        // The order matters: the clones and batteries are made on the screen that was just opened,
        // and the protocol has to be there before Enrol chooses it.
        CloneHearingCheck(device);
        BuildBatteries(device);
        WriteProtocol();

        device.Press("Settings", "Participants");
        Enrol(device, "7");
        device.Press("← Back", "Your study");
        Listener listener = new(host);
        string[] sessions = ["Pre-test", "Training", "Training", "Post-test"];
        for (var day = 0; day < sessions.Length; day++)
        {
            ((VirtualTime)Time.Provider).ClockChange = TimeSpan.FromDays(day);
            // The second number halves from day to day, 40, 20, 10 and 5, so that the sessions
            // don't all end with the same result.
            listener.JustNoticeable = (1, 40 >> day);
            // From the second day on, a question comes after Start and takes a Yes.
            device.Press(day == 0 ? ["Start"] : ["Start", "Yes"]);
            listener.Play(() => host.Shows("That is all for today."));
            device.Press("Ok");
            if (day == sessions.Length - 1) break;
            // More tries on the same day have to end at the closing message at once, without a
            // battery.
            for (var press = 0; press < 3; press++)
            {
                device.Press("Start", "Yes");
                Assert.True(host.Shows("That is all for today."));
                device.Press("Ok");
            }
        }
        // The last session is done, so nothing is left to start, not even on another day.
        Assert.False(ProtocolManager.StartSession());
        Assert.Empty(host.Problems);

        var logs = Directory.GetFiles(Path.Combine(Folders.Data, "Logs", "Converted", "7"), "*_BatteryLog_*").Order()
            .Select(file => JsonNode.Parse(File.ReadAllText(file))!).ToArray();
        // Sessions are three elements apart, as what stands between the batteries in the protocol
        // is counted too.
        Assert.Equal(
            ["Pre-test Pitch 1", "Training Pitch 4", "Training Pitch 7", "Post-test Pitch 10"],
            logs.Select(log => log["meta_data"]!["additional_headers"]!).Select(about => $"{about["Battery"]} {about["Protocol"]} {about["Element"]}"));
        // The variables are taken from the last entry of each log. Indices 1 and 2 are the two
        // trainings.
        var variables = logs.Select(log => log["data"]!.AsArray()[^1]!["ScriptContext"]!).ToArray();
        Assert.Equal("1080", $"{variables[1]["start"]}");
        // The second training starts at the threshold where the first one ended. The next line
        // makes sure that this isn't just 1080 again.
        Assert.Equal($"{variables[1]["threshold"]}", $"{variables[2]["start"]}");
        Assert.NotEqual("1080", $"{variables[2]["start"]}");
        Assert.Equal(["Pitch 4", "Pitch 7"], ResultsTable.Make(Folders.Data, "Training", "Training.csv", out _).Select(row => $"{row["study"]} {row["element"]}"));

        device.Press("Settings", "Participants", "Nothing, all is done", "4: Training");
        // The list on the screen counts from 1 and ElementNumber from 0, so "4: Training" is
        // element 3.
        Assert.Equal(3, ProtocolManager.ElementNumber);
        device.Press("← Back", "Build batteries", "Training", "Hide", "← Back", "Settings", "General", "Locked for participants");
        // The password has to be entered a second time before the lock holds.
        for (var time = 0; time < 2; time++)
        {
            host.Type("secret");
            device.Press("Confirm");
        }
        // Locking also logs out whoever was logged in, so participant 7 has to give their name
        // again below.
        Assert.False(PlayerData.IsLoggedIn);
        device.Press("Ok", "Participants", "Name or number");
        host.Type("7");
        device.Press("Continue");
        Assert.True(host.Shows("Show the study"));
        // Has to come last: Press gathers in Seen what was on the way, and nothing that the page
        // names may be missing from it.
        Assert.Equal([], FindUnseen(Page, device));
    }

    [Fact]
    public void With_the_line_for_a_week_the_next_session_waits_for_the_same_day_of_the_week()
    {
        using var device = new NewDevice(1280, 800);
        foreach (var battery in (string[])["Pre-test", "Training", "Post-test"])
            BatterySerialization.AddBattery(new(battery, "", [new InstructionsStageInfo(battery, "")]), replace: true);
        // The first line of block 3 and all of block 4 together take the place of each pause.
        WriteProtocol(GetCode(Page)[3].Split('\n')[0] + GetCode(Page)[4]);
        Users.Create("7");
        PlayerData.LogIn("7");
        ProtocolManager.Assign("Pitch");
        List<int> sessions = [];
        // The second try on day 0 and those on days 1 and 6 come too early, and day 7 is right.
        // Day 13 is early again, and day 15 is late but good. The week then counts from day 15,
        // not 14, so day 21 is refused and day 22 taken. On day 40 all four sessions are done.
        foreach (var day in (int[])[0, 0, 1, 6, 7, 13, 15, 21, 22, 40])
        {
            ((VirtualTime)Time.Provider).ClockChange = TimeSpan.FromDays(day);
            if (!ProtocolManager.StartSession()) continue;
            device.Host.Run(1);
            // StartSession can be true without a battery. Then the day isn't counted, and just the
            // message with Ok is left to press away.
            if (BatteryManager.IsRunning)
            {
                sessions.Add(day);
                device.Press("Continue");
            }
            device.Press("Ok");
        }
        Assert.Equal([0, 7, 15, 22], sessions);
        Assert.Empty(device.Host.Problems);
    }

    [Fact]
    public void Whoever_leaves_out_the_test_keeps_the_pitch_that_they_had()
    {
        using var device = new NewDevice(1280, 800);
        Users.Create("7");
        PlayerData.LogIn("7");
        PlayerData.SetDouble("pitch", 1015);
        var (first, last) = (GetCode(Page)[0], GetCode(Page)[1]);
        // An instructions page stands where the test would be, so the last script runs without a
        // result from this session.
        BatteryManager.RunBattery(new BatteryInfo("Training", "", [Script(first), new InstructionsStageInfo("Training", "Not today."), Script(last)]));
        device.Host.RunUntil(() => device.Host.Shows("Not today."));
        device.Host.Run(1);
        device.Press("Continue");
        device.Host.RunUntil(() => !BatteryManager.IsRunning);
        // The fallback of 0 differs from 1015, so a pitch that was lost can't pass for one that
        // was kept.
        Assert.Equal(1015, PlayerData.GetDouble("pitch", 0));
        Assert.Empty(device.Host.Problems);

        static ScriptStageInfo Script(string text) => new() { ScriptText = text };
    }

    /// <summary>Somebody has done their first session on the old computer, and its record still waits for the server.</summary>
    [Fact]
    public void Whoever_replaces_a_computer_loses_nothing_and_nobody_does_a_session_twice()
    {
        // The server's reply reads this variable at each request: 503 keeps the record waiting on
        // the old computer, and 200 lets it through later.
        var status = 503;
        using var server = new LocalServer(_ => new Reply(status));
        var place = Directory.CreateTempSubdirectory("brisel-");
        var (old, replacement) = (Path.Combine(place.FullName, "Old"), Path.Combine(place.FullName, "New"));
        Use(old, device =>
        {
            device.Press("Unlock");
            foreach (var battery in (string[])["Pre-test", "Training", "Post-test"])
                BatterySerialization.AddBattery(new(battery, "", [new InstructionsStageInfo(battery, "")]), replace: true);
            WriteProtocol();
            SettingsStore.SetSetting("DeviceApplicationAPIEndpoint", server.Url);
            SettingsStore.SetSetting("PushLogs", true);
            device.Press("Settings", "Participants");
            Enrol(device, "7");
            PlayerData.SetDouble("pitch", 1015);
            device.Press("← Back", "Your study", "Start", "Continue", "Ok", "Settings", "General", "Locked for participants");
            for (var time = 0; time < 2; time++)
            {
                device.Host.Type("secret");
                device.Press("Confirm");
            }
        });
        // Starts the app once on the new computer, so that the move below replaces a folder
        // already in use.
        Use(replacement, _ => { });

        // Directory.Move needs a target that doesn't exist, so the new folder goes first.
        Directory.Delete(replacement, recursive: true);
        Directory.Move(old, replacement);
        status = 200;
        // Forgets the refused requests of the old computer, so that those counted below come from
        // the replacement.
        server.Requests.Clear();
        Use(replacement, device =>
        {
            ((VirtualTime)Time.Provider).ClockChange = TimeSpan.FromDays(1);
            // An empty staging folder means that the waiting record is gone. The next line checks
            // that it reached the server, and just once.
            device.Host.Await(() => Directory.GetFiles(LogDirectories.UserStagingDirectory("7")).Length == 0);
            Assert.Single(server.Requests, request => request.Body.Contains("\"7_000_BatteryLog"));
            SignIn(device);
            Assert.Equal(("Pitch", 1015), (ProtocolManager.Protocol, PlayerData.GetDouble("pitch", 0)));
            device.Press("Your study", "Start", "Yes");
            Assert.True(device.Host.Shows("Training"));
            // The lock and its password came along with the folder.
            Assert.True(Administrator.HasLocked && Administrator.LogIn("secret"));
        });
        // The old folder was moved away, so the app begins there with nothing: 7 can sign in but
        // finds no study to go on with.
        Use(old, device =>
        {
            SignIn(device);
            Assert.False(device.Host.Shows("Your study"));
        });
        place.Delete(recursive: true);

        // Opens the app on a folder, uses it and ends it before the device is disposed, so that
        // two computers never run at once.
        static void Use(string folder, Action<NewDevice> use)
        {
            using var device = new NewDevice(1280, 800, folder);
            use(device);
            BriselApp.End();
        }

        static void SignIn(NewDevice device)
        {
            device.Press("Who is taking part?");
            device.Host.Type("7");
            device.Press("Continue");
        }
    }

    /// <summary>Nothing in the clone changes with an update.</summary>
    private static void CloneHearingCheck(NewDevice device)
    {
        foreach (var name in (string[])["Hearing check tones", "Hearing check"])
        {
            device.Press(name, "Clone");
            device.Host.Type($"My {name}");
            device.Press("Clone As Local Only", "Confirm");
        }
        // Hearing check was cloned last and is the one open now. Its stage is turned to the clone
        // of the tones, which had to be made before it could be chosen here.
        device.Press("Edit", "3.  One frequency after the other (Hearing check tones)", "Edit", "Hearing check tones", "My Hearing check tones", "Done", "Save");
        Assert.Equal(["My Hearing check tones"], BatterySerialization.GetSubBatteries("My Hearing check"));
        Assert.Empty(BatterySerialization.GetSharedAssessments("My Hearing check tones"));
        device.Press("← Back");
    }

    private static void BuildBatteries(NewDevice device)
    {
        var host = device.Host;
        device.Press("New battery", "+ Add a stage", "← Back", "Name of the battery");
        host.Type("Pre-test");
        AddTest();
        // Post-test is a clone of Pre-test, so both measure with the same settings.
        device.Press("Save", "← Back", "Pre-test", "Clone");
        host.Type("Post-test");
        device.Press("Confirm");

        device.Press("New battery", "Name of the battery");
        host.Type("Training");
        // Stages run in the order in which they are added: this script sets start, the test uses
        // it, and the second script follows the test.
        AddScript(0);
        AddTest();
        device.Press("Edit", "Algorithm");
        // {x} makes the field take the name of a variable instead of a number, here start.
        PressBeside<Button>(device, "Base Value:", "{x}");
        host.Type("start");
        device.Press("Save", "← Back");
        AddScript(1);
        device.Press("Save");
        Assert.True(host.Shows("✓ Saved"));
        device.Press("← Back", "← Back");

        void AddTest()
        {
            Add(device, "Higher or not");
            PressBeside<Toggle>(device, "Copy As Local:");
            device.Press("Add to battery");
        }

        void AddScript(int number)
        {
            Add(device, "Script");
            EnterScript(device, Page, number);
            device.Press("Add to battery");
        }
    }

    /// <param name="pause">What stands in the place of each end but the last one: without it, the page's lines for one session a day.</param>
    private static void WriteProtocol(string? pause = null)
    {
        var file = GetCode(Page)[2];
        const string end = "{ \"Type\": \"End\" },";
        // Four pieces mean three ends with a comma, one between each two sessions. The last end
        // has no comma after it, so it isn't found and stays as it is.
        Assert.Equal(4, file.Split(end).Length);
        // The file's name is the name by which the protocol is chosen, as in Enrol.
        File.WriteAllText(Path.Combine(Folders.Data, "Protocols", "Pitch.json"), file.Replace(end, pause ?? GetCode(Page)[3]));
    }

    /// <summary>
    /// Expects the participants' screen to be open. A new name has no protocol yet, and after the
    /// choice it stands at element 0.
    /// </summary>
    private static void Enrol(NewDevice device, string name)
    {
        device.Press("Name or number");
        device.Host.Type(name);
        device.Press("Continue", "None yet", "Pitch");
        Assert.Equal(("Pitch", 0), (ProtocolManager.Protocol, ProtocolManager.ElementNumber));
    }
}
