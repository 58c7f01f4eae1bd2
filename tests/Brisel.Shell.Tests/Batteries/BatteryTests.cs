/*
 * Plays whole batteries in a test shell and checks the order of stages, variables, loops,
 * sub-batteries, logs, and sessions of a study. Start leaves the battery at the first stage that
 * shows something, and GoOn leaves that stage; Play goes through to the end and returns the diary.
 * The diary has a line for each thing shown, so most tests compare it with the expected lines.
 * Inner batteries must be stored before a stage that names them is reached. The static methods at
 * the end make the stages and are shared with other tests.
 */
using System.Text.Json.Nodes;
using Quarl.Data;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Shell.Tests;

public sealed class BatteryTests : IDisposable
{
    private readonly TestShell shell = new();

    public void Dispose() => shell.Dispose();

    [Fact]
    public void Stages_follow_one_another_and_the_menu_comes_back()
    {
        shell.Start(Say("One"), Say("Two"));
        Assert.Equal(0, RunCounter.RunNumber);
        // Two calls before the host runs again count as one step, as with a button pressed twice.
        // Otherwise "Two" would be passed over and the battery would be at its end.
        BatteryManager.AdvanceBatteryStage();
        BatteryManager.AdvanceBatteryStage();
        shell.Host.Run(0.1);
        Assert.Equal(["Say: One", "Say: Two"], shell.Diary);
        Assert.Equal(1, RunCounter.RunNumber);
        shell.GoOn();
        Assert.False(BatteryManager.IsRunning);
        Assert.Equal("Menu", MenuManager.Current);
        // With no battery running, both calls must do nothing, and the count of batteries stays at
        // zero.
        BatteryManager.AdvanceBatteryStage();
        BatteryManager.AbortBattery();
        Assert.Equal(0, RunCounter.BatteryNumber);
    }

    [Fact]
    public void Scripts_and_conditions_steer_a_battery_through_its_variables()
    {
        // The script turns 3 into 6 before the condition asks for 6. The comparison of "abc" with
        // "ABC" fails by case, so "Never" isn't shown.
        var shown = shell.Play(
            Script("global int score = 3; void Run() { score = score * 2; }"),
            When(Say("Never"), new StringComparisonStagePrecursor { ValueA = "abc", ValueB = "ABC" }),
            When(
                Say("Scripted"),
                new ScriptConditionalStagePrecursor { ScriptText = "extern int score; bool RunStage() { return score == 6; }" }),
            Report("score"));
        Assert.Equal(["Say: Scripted", "Report: score=6"], shown);
    }

    /// <summary>A question that wasn't asked has no answer, and an empty field stands for that, whether or not somebody has typed in it.</summary>
    [Theory]
    [InlineData(null)]
    [InlineData("")]
    public void A_variable_that_nobody_wrote_equals_an_empty_text(string? empty)
    {
        // The script would set "reason" to "none", but its battery is skipped. A declaration in a
        // stage that didn't run must not count as a value.
        TestShell.Store(new BatteryInfo("Skipped", "", [Script("global string reason = 'none'; void Run() { }")]));
        var shown = shell.Play(
            new ConditionalSubBatteryStageInfo { BatteryName = "Skipped", ScriptText = "bool RunBattery() { return false; }" },
            When(Say("Not asked"), new StringComparisonStagePrecursor { ValueAKey = "reason", ValueB = empty }),
            When(Say("Asked"), new StringComparisonStagePrecursor { ValueAKey = "reason", ValueB = empty, RunOnEquality = false }));
        Assert.Equal(["Say: Not asked"], shown);
    }

    [Fact]
    public void The_log_tells_what_became_of_each_stage_and_how_the_battery_ended()
    {
        // The script calls itself without end, so it fails at run time and leaves a "Failed"
        // record.
        TestShell.Store(new BatteryInfo("Inner", "", [Say("One"), Script("void Run() { Run(); }")]));
        shell.Play(
            Script("global int group = 2; void Run() { }"),
            When(Say("Never"), new StringComparisonStagePrecursor { ValueA = "abc", ValueB = "ABC" }),
            new SubBatteryStageInfo { BatteryName = "Inner" },
            new SubBatteryStageInfo { BatteryName = "Lost" },
            Loop("Inner", "extern int group; bool RunBattery() { return group == 1; }"));
        shell.Start(Say("Left"));
        BatteryManager.AbortBattery();
        shell.Host.Run(0.1);

        // Sorted by name, the log of the battery that was played through comes first and that of
        // the aborted one second.
        var logs = Directory.GetFiles(Path.Combine(Folders.Data, "Logs", "Converted", "Default"), "*_BatteryLog_*").Order()
            .Select(file => JsonNode.Parse(File.ReadAllText(file))!["data"]!.AsArray()).ToArray();
        // The script at place 1 ran without trouble and has no record. Places inside a sub-battery
        // are joined by a dot, so 3.2 is the second stage of the battery at place 3. The loop at 5
        // is skipped because group is 2, not 1.
        Assert.Equal(
            ["2 Skipped Instructions", "3.1 Stage Instructions", "3.2 Failed Script", "4 Failed SubBattery", "5 Skipped Conditional SubBattery", " End "],
            logs[0].Select(record => $"{record!["StagePlace"]} {record["StageType"]} {record["StageName"]}"));
        // The closing record also holds the variables as they were at the end.
        Assert.Equal((true, "2"), ((bool)logs[0][^1]!["IsFinished"]!, $"{logs[0][^1]!["ScriptContext"]!["group"]}"));
        // The stage that was on the screen is marked as interrupted, and the closing record keeps
        // its place.
        Assert.Equal(
            ["1 Stage true", "1 End "], logs[1].Select(record => $"{record!["StagePlace"]} {record["StageType"]} {record["IsInterrupted"]}"));
        Assert.False((bool)logs[1][^1]!["IsFinished"]!);
    }

    [Fact]
    public void What_a_script_notes_is_on_the_disk_while_the_next_stage_is_played()
    {
        // Without this, scripts wouldn't know "User".
        ScriptAdapters.Register();
        shell.Start(Script("void Run() { User.SetInt('level', 7); }"), Say("Play"));
        // The file is read while "Play" is still on the screen, so what a script notes survives
        // even if the battery is never finished.
        Assert.Contains("\"level\": 7", File.ReadAllText(Path.Combine(Folders.Data, "SaveData", "Default.json")));
    }

    [Fact]
    public void A_sub_battery_repeats_for_as_long_as_its_script_says()
    {
        TestShell.Store(new BatteryInfo("Round", "", [Script("extern int round; void Run() { round = round + 1; }"), Report("round")]));
        // The condition is asked before each round. It lets the battery in at 0, 1 and 2 and ends
        // the loop at 3. The plain sub-battery then adds one more round, which makes 4, and the
        // unknown one becomes a break that doesn't stop the rest.
        var shown = shell.Play(
            Script("global int round = 0; void Run() { }"),
            Loop("Round", "extern int round; int calls = 0; bool RunBattery() { calls = calls + 1; return round < 3 && calls < 10; }"),
            new SubBatteryStageInfo { BatteryName = "Round" },
            new SubBatteryStageInfo { BatteryName = "Lost" },
            Say("Done"));
        Assert.Equal(
            [
                "Report: round=1", "Report: round=2", "Report: round=3",
                "Report: round=4", "Break: Missing SubBattery: SubBattery (Lost)", "Say: Done",
            ],
            shown);
    }

    [Fact]
    public void A_loop_that_shows_nothing_leaves_the_screen_alive_and_ends_in_a_break()
    {
        TestShell.Store(new BatteryInfo("Silent", "", [Script("void Run() { }")]));
        // Start has to return although the loop never ends by itself; if all rounds ran at once,
        // the host would never get its turn.
        shell.Start(Loop("Silent", "bool RunBattery() { return true; }"), Say("After"));
        Assert.Empty(shell.Diary);
        // After a while without anything to show, one break tells about it, and the battery can go
        // on behind the loop.
        shell.Host.Run(20);
        Assert.Contains("without anything to show", Assert.Single(shell.Diary));
        shell.GoOn();
        Assert.Equal("Say: After", shell.Diary[^1]);
    }

    [Fact]
    public void Leaving_a_sub_battery_leaves_only_the_innermost()
    {
        TestShell.Store(
            new BatteryInfo("Inner", "", [Say("Inner 1"), Say("Inner 2")]),
            new BatteryInfo("Outer", "", [Loop("Inner", "bool RunBattery() { return true; }"), Say("Outer 2")]));
        shell.Start(new SubBatteryStageInfo { BatteryName = "Outer" }, Say("Last"));
        // Although the loop's script always asks for another round, leaving ends the loop as well.
        // "Outer" goes on with its next stage, and "Last" isn't reached.
        BatteryManager.AbortSubBattery();
        shell.Host.Run(0.1);
        Assert.Equal(["Say: Inner 1", "Say: Outer 2"], shell.Diary);
    }

    [Fact]
    public void Options_hold_for_sub_batteries_but_count_as_set_only_where_they_were()
    {
        TestShell.Store(new BatteryInfo("Inner", "", [new IncrementProgressStageInfo(), Say("Inside")]));
        shell.Start(
            new ConfigurationStageInfo { BatteryStageConfiguration = new ProgressConfigurationOptions { MaxProgress = 5 } },
            new IncrementProgressStageInfo { IncrementBy = 2 },
            new SubBatteryStageInfo { BatteryName = "Inner" });
        // Inside "Inner" the options of the outer battery can be read, but don't count as set
        // there. The inner increment is therefore refused with a problem, and progress stays at
        // the 2 from outside.
        Assert.False(BatteryManager.HasConfiguration<ProgressConfigurationOptions>());
        Assert.Equal(5, BatteryManager.GetConfiguration<ProgressConfigurationOptions>().MaxProgress);
        Assert.Equal(2, shell.Variables!.GetExistingValue<double>("progress"));
        Assert.Contains(shell.Host.Problems, problem => problem.Message.Contains("no progress configuration is present"));
        BatteryManager.AbortBattery();
        // After the abort, the options are back to their defaults and don't leak into the next
        // battery.
        Assert.Equal(0, BatteryManager.GetConfiguration<ProgressConfigurationOptions>().MaxProgress);
    }

    /// <summary>
    /// The first script never stops calling itself; the second writes to place 3 of an empty list.
    /// They end in different titles but the same kind of break, and the battery goes on after it.
    /// </summary>
    [Theory]
    [InlineData("void Run() { Run(); }", "Script Runtime Error")]
    [InlineData("void Run() { List<int> none = new List<int>(); none[3] = 1; }", "Script Runtime Exception")]
    public void A_failed_script_becomes_a_break(string script, string error)
    {
        shell.Start(Script(script), Say("After"));
        Assert.StartsWith($"Break: {error}: Battery stage \"Script\" failed with error: ", shell.Diary[0]);
        shell.GoOn();
        Assert.Equal("Say: After", shell.Diary[^1]);
    }

    [Fact]
    public void A_task_without_a_window_becomes_a_break()
    {
        // No window is registered for the survey here. The failure takes up one break, and the
        // next stage is still played.
        Assert.Equal("Say: After", shell.Play(new SurveyStageInfo(), Say("After"))[^1]);
        Assert.StartsWith("Break: Battery stage \"Likert\" failed", shell.Diary[0]);
    }

    [Fact]
    public void Kinds_that_this_version_lacks_keep_their_settings_and_say_so()
    {
        var document = JsonNode.Parse("""
            {"Type":"Custom","Name":"Sky","Description":"","Stages":[
              {"Type":"CloudWatching","Clouds":[1,{"Kind":"Cirrus"}],"StageLabel":"Clouds"},
              {"Type":"StarGazing","Stars":7,"Stage Precursor":{"Type":"Boolean Conditional","RunStage":false}},
              {"Type":"CloudWatching"},
              {"Type":"ConfigurationOptions","StageLabel":"Configuration Options",
                "BatteryStageType":{"Type":"StarOptions","Bright":true},"Stage Precursor":{"Type":"None"}}]}
            """)!.AsObject();
        var battery = new BatteryInfo(document, BatteryFolder.Custom);
        // What isn't understood must be kept to the last nested value, or saving a battery here
        // would destroy settings made elsewhere. The copy keeps the name "Sky" so that the whole
        // documents can be compared.
        Assert.True(JsonNode.DeepEquals(document, battery.Clone("Sky").Serialize()), battery.Serialize().ToJsonString());
        Assert.True(JsonNode.DeepEquals(document["Stages"], new BatteryInfo("Sky", "", battery.Stages).Serialize()["Stages"]));

        var shown = shell.Play([.. battery.Stages]);
        // A stage without a label is named by its type. The condition of "StarGazing" is obeyed
        // although its kind is unknown, and unknown options show nothing.
        Assert.Equal(
            ["Clouds: This task is not available in this version.", "CloudWatching: This task is not available in this version."],
            shown);
    }

    [Fact]
    public void A_new_stage_is_copied_from_any_battery()
    {
        TestShell.Store(new BatteryInfo("Old", "", [Say("One"), new BreakStageInfo()]));
        CloneBatteryStageInfo copy = new();
        Assert.Equal([CloneBatteryStageInfo.CurrentBatteryLabel, "Old"], CloneBatteryStageInfo.GetBatteriesList());

        copy.BatteryName = CloneBatteryStageInfo.CurrentBatteryLabel;
        // No battery is being edited here, so the current one has no stages to offer. The one
        // entry, at -1, can't be submitted.
        Assert.Equal([new ValueNamePair(-1, "Invalid")], copy.GetBatteryStagesList());
        Assert.NotNull(copy.FindFault());

        (copy.BatteryName, copy.BatteryStageIndex) = ("Old", 1);
        // Stages count from zero, so index 1 is the break.
        Assert.Equal([new(0, "Instructions"), new(1, "Break (1 minutes)")], copy.GetBatteryStagesList());
        Assert.IsType<BreakStageInfo>(copy.SubmitNewBatteryStage());
    }

    [Fact]
    public void A_study_protocol_goes_on_where_the_participant_left_it()
    {
        TestShell.Store(new BatteryInfo("Daily", "", [Say("One"), Say("Two")]));
        // The session needs its screens before it starts, as it shows its own messages there.
        ProtocolManager.Screens = new SessionScreens();
        ProtocolManager.Add("Study", JsonNode.Parse("""
            [{"Type":"Message","Message":"Welcome","TimeLimit":5,"AutoProgress":true,"PreventSkip":true},
             {"Type":"Battery","Battery":"Lost"},
             {"Type":"Battery","Battery":"Daily"}]
            """)!.AsArray());
        ProtocolManager.Assign("Study");
        GoOn();
        shell.GoOn();
        ReadOfMissing("Lost");
        // The missing battery is stored now, but contains another one that is missing. The session
        // has to look inside and name "Inner".
        TestShell.Store(new BatteryInfo("Lost", "", [new SubBatteryStageInfo { BatteryName = "Inner" }]));
        GoOn();
        ReadOfMissing("Inner");

        TestShell.Store(new BatteryInfo("Inner", "", [Say("Found")]));
        // The session resumes at "Lost", not at the welcome message. Going on from "Found" leads
        // into "Daily", which is then aborted at its first stage.
        GoOn();
        shell.GoOn();
        BatteryManager.AbortBattery();
        Assert.False(ProtocolManager.IsRunning);

        GoOn();
        shell.GoOn();
        shell.GoOn();
        // The aborted battery starts again from its first stage, which is why "Say: One" appears
        // twice and "Welcome" just once.
        Assert.Equal(["Break: Welcome", "Say: Found", "Say: One", "Say: One", "Say: Two"], shell.Diary);
        Assert.True(shell.Host.Shows("That is all for today."));
        shell.Start(Say("Alone"));
        BatteryManager.AbortBattery();
        // Elements count from one in the logs. "Study 3" appears for the aborted and the finished
        // run, the attempts with missing batteries left no log, and a battery outside the study
        // has empty headers.
        Assert.Equal(
            ["Study 1", "Study 2", "Study 3", "Study 3", " "],
            from file in Directory.GetFiles(Path.Combine(Folders.Data, "Logs", "Converted", "Default")).Order()
            let headers = JsonNode.Parse(File.ReadAllText(file))!["meta_data"]!["additional_headers"]!
            select $"{headers["Protocol"]} {headers["Element"]}");

        // Begins a session of the study, unlike shell.GoOn, which leaves the stage on the screen.
        void GoOn()
        {
            Assert.True(ProtocolManager.StartSession());
            shell.Host.Run(0.1);
        }

        void ReadOfMissing(string battery)
        {
            Assert.True(shell.Host.Shows($"The battery \"{battery}\" isn't on this device."));
            shell.Host.Run(1);
            shell.Host.Press("Ok");
        }
    }

    [Fact]
    public void Scripts_of_a_study_that_lead_in_a_circle_end_its_session()
    {
        ScriptAdapters.Register();
        ProtocolManager.Screens = new SessionScreens();
        // The script sets the place in the study back before the beginning, so the study comes to
        // the same script again and never to its end. The session must notice this and stop with a
        // message.
        ProtocolManager.Add("Study", JsonNode.Parse("""[{"Type":"Script","Script":"void Run() { User.SetInt('ElementNumber', -1); }"}]""")!.AsArray());
        ProtocolManager.Assign("Study");
        ProtocolManager.StartSession();
        shell.Host.Run(0.1);
        Assert.True(shell.Host.Shows("The scripts of this study lead in a circle."));
    }

    /// <summary>
    /// The diary shows these as "Say: " and the text.
    /// </summary>
    internal static InstructionsStageInfo Say(string text) => new("Say", text);

    internal static ScriptStageInfo Script(string text) => new() { ScriptText = text };

    /// <summary>
    /// Label and key are the same, so the diary reads "score=6" for the key "score".
    /// </summary>
    internal static ReportStageInfo Report(params string[] keys) =>
        new() { Elements = [.. keys.Select(key => new ReportStageElement { LabelText = key, Key = key })] };

    /// <summary>
    /// With LoopBattery set, the script is asked again after each round, not just once.
    /// </summary>
    internal static ConditionalSubBatteryStageInfo Loop(string battery, string script) =>
        new() { BatteryName = battery, ScriptText = script, LoopBattery = true };

    /// <summary>
    /// Sets the condition on the stage it is given and returns that same stage with its own type,
    /// so the call can stand inside a list of stages.
    /// </summary>
    internal static T When<T>(T stage, IStagePrecursor precursor) where T : GeneralBatteryStageInfo
    {
        stage.StagePrecursor = precursor;
        return stage;
    }
}
