/*
 * Plays whole batteries with simulated participants and checks the table that ResultsTable.Make
 * builds from their logs: rows, column names, values and the problems it names. Begin logs a
 * participant in and starts a battery, Answer presses until a limit or an end is reached, and
 * Leave or BreakDown cuts a run short. The logs are then copied out of the host's data into the
 * folder copy, and Make is given only that folder. So a test has to copy after the last run it
 * wants to see, by itself or through BreakDown.
 */
using System.Globalization;
using Brisel.Shell;
using Brisel.Stimuli.Synthesized;
using Brisel.Tasks.Cognitive;
using Brisel.Tasks.Paper;
using Brisel.Tasks.Sections;
using Brisel.Testing;
using Halvard.Tovra.Rir;
using Halvard.Tovra.Tests;
using Quarl.Data;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.EndToEnd;

/// <summary>People play studies in which much comes twice, and some don't get to the end. The table has everybody, and all that they did.</summary>
public sealed class TableTests : IDisposable
{
    private readonly HeadlessHost host = SweptDevice.Open();
    /// <summary>
    /// Lies apart from the host's own data, so a test can damage logs or add files here without
    /// touching those the host works with.
    /// </summary>
    private readonly string copy = Directory.CreateTempSubdirectory("brisel-table").FullName;

    public void Dispose()
    {
        host.Dispose();
        Directory.Delete(copy, recursive: true);
    }

    /// <summary>
    /// Five runs stay in the table: 7, 8, 9, 7 again and 10, in the order in which they were
    /// played. Each expected string has one column's values in that order, parted by bars, so
    /// 20|20||20|20 says that the third run, by 9, has no such result.
    /// </summary>
    [Fact]
    public void Each_run_has_a_row_and_each_result_its_column_in_whichever_order_it_came()
    {
        // Study names Pause only by its BatteryName, so it has to be registered before the first
        // run.
        BatterySerialization.AddBattery(new BatteryInfo("Pause", "", [new SurveyStageInfo { StageLabel = "Effort" }]), replace: true);
        Play("7", Study);
        Play("8", Study);
        // 30 answers are enough for the 20 trials of Color but not for those of Shape, so 9 has a
        // value in the first column and none in the next.
        Play("9", Study, answers: 30);
        Leave();
        Play("7", Study);
        BatteryManager.TestBattery(Build(Study));
        Leave();
        // With 200 answers 10 gets through Rules and the first Arrows and stops in the practice of
        // the second. That is stage 4, since the script is stage 1.
        Play("10", Study, answers: 200);
        // 10 doesn't go through Leave: the log is copied while the battery still runs, which is
        // how a sudden end leaves it.
        BreakDown();

        var table = ResultsTable.Make(copy, "Study", "Study.csv", out var said);
        Assert.Contains("Test runs that were left out: 1.", said);
        Assert.Equal(
            ["7 True ", "8 True ", "9 False 2 Rules", "7 True ", "10 False 4 Arrows Practice"],
            table.Select(row => $"{row["participant"]} {row["finished"]} {row["stopped at"]}"));
        // The script's variable has the name of the table's own column, so it stands under another
        // one. The last row, of the run that was cut off, isn't checked for it.
        Assert.All(table.SkipLast(1), row => Assert.Equal("somebody", row["participant (variable)"]));
        Assert.Equal(
            [
                "Rules Color: Assessment: TotalTrials 20|20|20|20|20", "Rules Shape: Assessment: TotalTrials 20|20||20|20",
                "Rules Mixed: Assessment: TotalTrials 64|64||64|64", "Arrows Assessment: TotalTrials 64|64||64|64",
                "Arrows Assessment (2): TotalTrials 64|64||64|",
            ],
            Describe(": TotalTrials"));
        // The loop in Study gives two passes of Pause and the plain sub-battery a third, so one
        // survey has three columns.
        Assert.Equal(["Effort", "Effort (2)", "Effort (3)"], Describe(": Response").Select(column => column.Split(':')[0]));
        // Nobody who presses at random remembers a sequence.
        Assert.Equal(["span ||||"], Describe("span"));

        // Takes the names from the first row and looks them up in each row, which throws if one
        // lacks them. A missing result must therefore be an empty cell, not a missing key.
        IEnumerable<string> Describe(string result) =>
            table[0].Keys.Where(name => name.EndsWith(result)).Select(name => $"{name} {string.Join('|', table.Select(row => row[name]))}");
    }

    [Fact]
    public void What_was_left_and_what_is_damaged_is_named_and_takes_nothing_else_along()
    {
        // With 0 answers Play only starts the battery and runs the host for a moment, since
        // Answer's loop ends at once.
        Play("7", Islands, answers: 0);
        foreach (var answers in new[] { int.MaxValue, 10, int.MaxValue })
        {
            host.Run(4);
            host.Press("Flanker");
            host.Run(2);
            Answer(answers, () => host.Shows("Where would you like to go?"));
            // This ends only the game: the next turn presses Flanker in the hub again. It was the
            // second game, hence Practice (2) among the problems.
            if (answers == 10) Leave();
        }
        host.Run(4);
        BatteryManager.SkipStage();
        host.Run(1);
        Answer(70, () => false);
        Leave();

        // No frame runs between this line and RunBattery, so the start in the log is expected to
        // be this time, to the second.
        var began = Time.UtcNow;
        Play("8", Islands, answers: 0);
        // The second line has no line break at its end, like one whose writing was cut off. Both
        // count, which makes unreadable_lines 2.
        BreakDown(log => File.AppendAllText(log, "unreadable\nunfinished"));
        var folder = Path.Combine(copy, "Logs", "Converted", "7");
        foreach (var name in new[] { "._7_BatteryLog_.json", "7_BatteryLog_.json" }) File.WriteAllText(Path.Combine(folder, name), "");
        // Older versions didn't say when a battery began, and none of its records can be read.
        File.WriteAllText(
            Path.Combine(folder, "7_001_BatteryLog_.json"),
            """{ "meta_data": { "user_name": "7", "device_id": "", "additional_headers": { "Battery": "Games: 1/2" } }, "data": [] }""");

        Assert.EndsWith("These batteries have some:\nGames: 1/2\n", ResultsTable.Ask(copy, "Games"));
        var table = ResultsTable.Make(copy, "Games: 1/2", "Games_ 1_2.csv", out var said);
        // The messages are sorted, so the test doesn't depend on the order in which the files are
        // found.
        Assert.Equal(
            ["This file can't be read: Logs/Converted/7/7_001_BatteryLog_.json", "This file can't be read: Logs/Converted/7/7_BatteryLog_.json"],
            said.Split('\n').Take(2).Order(StringComparer.Ordinal));
        Assert.Equal(
            [
                "7 2 nBack Task: 1 RUDir Flanker Task Practice (2): IsInterrupted; 1 RUDir Hub Task: IsInterrupted; 2 nBack Task: IsInterrupted",
                "8 : unreadable_lines: 2",
            ],
            table.Select(row => $"{row["participant"]} {row["stopped at"]}: {row["problems"]}"));
        Assert.Equal($"{began:yyyy-MM-dd HH:mm:ss}", table[1]["began"]);
        // The game that was broken off keeps its number though it has no trials to show: the third
        // one stands under (3), not (2).
        Assert.Equal(
            ["RUDir Flanker Task Assessment: TotalTrials", "RUDir Flanker Task Assessment (3): TotalTrials", "nBack Task 1: Trials"],
            table[0].Keys.Where(name => name.EndsWith("Trials") && table[0][name] != ""));
    }

    /// <summary>A game before and after a training. Whoever fails its practice gets another one, which is no time of its own.</summary>
    [Fact]
    public void The_second_time_of_a_game_stands_under_2_however_often_the_practice_came()
    {
        // The numbers are the sections a player fails. Without a failure, 0 and 2 are the
        // practices and 1 and 3 the games. A failed practice adds a section, so after a failure at
        // 0 the practice of the second game is 3.
        foreach (var (name, failed) in new (string, int[])[] { ("neither", []), ("first", [0]), ("second", [2]), ("both", [0, 3]) })
        {
            Begin(name, Twice);
            var player = Playing(failed);
            for (; BatteryManager.IsRunning; host.StepFrame()) player.Play();
        }
        Begin("left", Twice);
        var leaving = Playing(0, 3);
        // Sections 0 to 3 are a failed practice, a passed one, the first game and another failed
        // practice. The run is left at section 4, the repeated practice of the second game, so the
        // problem is named under RIR Task (2).
        for (; leaving.Section < 4; host.StepFrame()) leaving.PlayUntil(() => leaving.Section == 4);
        Leave();
        FirstStudyTests.Copy("Logs", copy);

        var table = ResultsTable.Make(copy, "Twice", "Twice.csv", out _);
        Assert.Equal(["RIR Task: Score", "RIR Task (2): Score"], table[0].Keys.Where(name => name.EndsWith("Score")));
        Assert.All(table.SkipLast(1), row => Assert.True(row["RIR Task: Score"] != "" && row["RIR Task (2): Score"] != ""));
        Assert.Equal("2 RIR Task (2): IsInterrupted", table[^1]["problems"]);

        static BatteryInfo Twice() => new("Twice", "", [.. Enumerable.Range(0, 2).Select(_ => new UFOStageInfo { NumberOfTrials = 5, TargetFrequency = 0.8 })]);

        // The whole of rises || failed.Contains(section) is the condition of the ?:. In a section
        // to be failed the player answers even if nothing rises, elsewhere only if something does;
        // null is no answer.
        RirPlayer Playing(params int[] failed) =>
            new(host, byTouch: true) { Think = (section, rises) => rises || failed.Contains(section) ? 0.4 : null };
    }

    /// <summary>Somebody hears 500 Hz from 10 dB on, 1000 Hz from 20 dB and 4000 Hz from 80 dB. With the script of the page, they can be told apart.</summary>
    [Fact]
    public void Conditions_in_a_random_order_have_columns_of_their_own()
    {
        var test = AssessmentSerialization.GetSharedAssessment("Softest tone")!.Clone();
        // The frequency comes from the global that the loop's script sets before each pass. The
        // threshold has the same key in all passes, so it takes the page's script, which is the
        // second stage, to keep them apart.
        test.GetAll<FixedFrequency>().Single().ValueKey = "frequency";
        ((ControlledDoubleParameterTemplate)test.Templates.Single()).ThresholdKey = "threshold";
        BatterySerialization.AddBattery(
            new BatteryInfo("Tone", "", [new LocalAssessmentStageInfo(test), new ScriptStageInfo { ScriptText = FirstStudyTests.GetCode("logs-to-table.md")[1] }]), replace: true);
        Begin("7", () => new("Tones", "",
        [
            new ConditionalSubBatteryStageInfo
            {
                // PopNext takes a frequency out of the bag, so each comes once. When the bag is
                // empty RunBattery returns false, and the loop ends after three passes.
                BatteryName = "Tone",
                LoopBattery = true,
                ScriptText = """
                    global double frequency = 0;
                    DepletableBag<double> left = new DepletableBag<double>() { 500, 1000, 4000 };
                    bool RunBattery()
                    {
                        if (left.Count == 0) { return false; }
                        frequency = left.PopNext();
                        return true;
                    }
                    """,
            },
        ]));
        // Dividing by 50 gives each frequency a threshold of its own: 500 gives 10, 1000 gives 20
        // and 4000 gives 80. A mix-up of passes would show in the row.
        new Listener(host) { Headphones = Listener.UsualHeadphones, Threshold = frequency => frequency / 50 }.Play(() => !BatteryManager.IsRunning);
        host.Run(1);
        FirstStudyTests.Copy("Logs", copy);
        var row = Assert.Single(ResultsTable.Make(copy, "Tones", "Tones.csv", out _));
        Assert.Equal(["10", "20", "80"], new[] { "threshold500", "threshold1000", "threshold4000" }.Select(name => row[name]));
    }

    /// <summary>The logs have some of these names for other things.</summary>
    [Fact]
    public void A_form_gives_each_variable_a_column_whatever_it_is_called()
    {
        string[] names = ["Duration", "Section", "Thresholds", "NotMeasured", "Values", "StageType", "ScriptContext", "AdditionalData", "N", "participant"];
        Begin("7", () =>
        {
            InputStageInfo form = new("You", "");
            foreach (var name in names) form.AddElement(new($"{name}?", typeof(string), name));
            form.AddElement(new("Age?", typeof(int), "Age"));
            // Age is a global with the value 0 before the form asks for it. Nothing is typed
            // there, and the table must then have an empty cell, not 0.
            return new("Form", "", [new ScriptStageInfo { ScriptText = "global int Age = 0; void Run() { }" }, form]);
        });
        host.Run(1);
        foreach (var name in names)
        {
            host.Type($"my {name}");
            host.PressKey(Key.Enter);
        }
        host.Press("Continue");
        host.RunUntil(() => !BatteryManager.IsRunning);
        FirstStudyTests.Copy("Logs", copy);

        var row = Assert.Single(ResultsTable.Make(copy, "Form", "Form.csv", out _));
        Assert.Equal(
            names.Select(name => $"Input: Values {name} my {name}"),
            row.Where(cell => cell.Key.StartsWith("Input: Values")).Select(cell => $"{cell.Key} {cell.Value}"));
        Assert.Equal(("my Thresholds", "my participant", ""), (row["Thresholds"], row["participant (variable)"], row["Age"]));
    }

    /// <summary>The logs have some of these names for other things. Two questions have one name, one has none, and one has its number.</summary>
    [Fact]
    public void Each_question_has_its_short_name_or_its_number_in_the_columns()
    {
        string[] names = ["Duration", "Thresholds", "study", "coffee", "coffee", "", "6", "participant"];
        // A name that is there twice, is empty or looks like a place gives way to the question's
        // place, counted from 1. So coffee becomes 4 and 5, the empty name 6, and the name 6,
        // which stands at place 7, becomes 7.
        string[] columns = ["Duration", "Thresholds", "study", "4", "5", "6", "7", "participant"];
        Begin("7", () => new("Questions", "",
        [
            new QuestionMultiStageInfo
            {
                StageLabel = "Habits",
                GridLayout = false,
                QuestionsAndAnswers =
                [
                    .. names.Select((name, place) => new MultiQuestionStageElement { QuestionTitle = name, QuestionText = $"Question {place}" }),
                    .. names.Select((_, place) => new MultiAnswerStageElement { AnswerText = $"Answer {place}" }),
                ],
            },
        ]));
        for (var place = 0; place < names.Length; place++)
        {
            host.Run(1);
            host.Press($"Answer {place}");
            host.Press("Continue");
        }
        host.RunUntil(() => !BatteryManager.IsRunning);
        FirstStudyTests.Copy("Logs", copy);

        var row = Assert.Single(ResultsTable.Make(copy, "Questions", "Questions.csv", out _));
        Assert.Equal(
            columns.Select((column, place) => $"Habits: Answers {column} AnswerText Answer {place}"),
            row.Where(cell => cell.Key.EndsWith("AnswerText")).Select(cell => $"{cell.Key} {cell.Value}"));
    }

    /// <summary>Where spreadsheets write 0,5, points stand between thousands, and 512.345 is 512345.</summary>
    [Fact]
    public void Spreadsheets_that_write_commas_read_the_numbers_of_the_logs()
    {
        Play("1.5", () => new("Numbers", "",
            [new ScriptStageInfo { ScriptText = "global double exact = 512.345; global double tiny = 0.00000125; void Run() { }" }, new FlankerStageInfo()]));
        FirstStudyTests.Copy("Logs", copy);
        var usual = Assert.Single(ResultsTable.Make(copy, "Numbers", "Numbers.csv", out _));
        // Some programs read no number that has quotes around it.
        Assert.Contains(",512.345,", File.ReadAllText(Path.Combine(copy, "Numbers.csv")));
        // Writes the same file again, so the text above has to be read before this call.
        var german = Assert.Single(ResultsTable.Make(copy, "Numbers", "Numbers.csv", out _, decimalComma: true));
        Assert.Equal("1.5", german["participant"]);
        Assert.Equal(("512.345", "1.25E-06"), (usual["exact"], usual["tiny"]));
        NumberFormatInfo commas = new() { NumberDecimalSeparator = ",", NumberGroupSeparator = "." };
        // Skip(1) leaves out the participant. The name 1.5 is the same text in both tables, but
        // the rules with commas would read it as 15.
        Assert.Equal(usual.Skip(1).Select(cell => Read(cell, NumberFormatInfo.InvariantInfo)), german.Skip(1).Select(cell => Read(cell, commas)));

        static (string, object) Read(KeyValuePair<string, string> cell, NumberFormatInfo rules) =>
            (cell.Key, double.TryParse(cell.Value, NumberStyles.Float | NumberStyles.AllowThousands, rules, out var number) ? number : cell.Value);
    }

    /// <summary>
    /// Only the user 8 makes isEven true, so one of the two Rules stages runs each time: before
    /// Arrows for the others, after it for 8. The results of both orders have to meet in the same
    /// columns.
    /// </summary>
    private static BatteryInfo Study()
    {
        return new("Study", "",
        [
            new ScriptStageInfo
            {
                ScriptText = "global string participant = \"somebody\"; global bool isEven = false; void Run() { isEven = User.GetUserName() == \"8\"; }",
            },
            new RUDirRuleSwitchTaskStageInfo { StageLabel = "Rules", StagePrecursor = If("!isEven") },
            new RUDirFlankerTaskStageInfo { StageLabel = "Arrows" },
            new RUDirFlankerTaskStageInfo { StageLabel = "Arrows" },
            new RUDirRuleSwitchTaskStageInfo { StageLabel = "Rules", StagePrecursor = If("isEven") },
            new CorsiBlocksStageInfo { LongestForwardSequenceLengthKey = "span" },
            new ConditionalSubBatteryStageInfo
            {
                StageLabel = "Twice",
                BatteryName = "Pause",
                LoopBattery = true,
                ScriptText = "int passes = 0; bool RunBattery() { passes = passes + 1; return passes <= 2; }",
            },
            new SubBatteryStageInfo { BatteryName = "Pause" },
        ]);

        // extern refers to the global that the script stage declares, so that stage has to stay
        // ahead of those with a condition.
        static ScriptConditionalStagePrecursor If(string condition) =>
            new() { ScriptText = $"extern bool isEven; bool RunStage() {{ return {condition}; }}" };
    }

    private static BatteryInfo Islands() => new("Games: 1/2", "", [new RUDirHubTaskStageInfo(), new NBackStageInfo()]);

    /// <summary>
    /// Calls create for each run, so two runs of Study don't share the stages made here.
    /// </summary>
    private static BatteryInfo Build(Func<BatteryInfo> create)
    {
        var battery = create();
        foreach (var stage in battery.Stages) stage.BuildPartialPropertyGroup();
        return battery;
    }

    /// <summary>
    /// A participant may play again, as 7 does, so a name that exists is only logged in. No frame
    /// runs here; that is left to the caller.
    /// </summary>
    private void Begin(string name, Func<BatteryInfo> create)
    {
        if (!Users.Names.Contains(name)) Users.Create(name);
        PlayerData.LogIn(name);
        BatteryManager.RunBattery(Build(create));
    }

    /// <summary>
    /// A limit ends the answers but not the battery, which goes on running until Leave or
    /// BreakDown.
    /// </summary>
    private void Play(string name, Func<BatteryInfo> create, int answers = int.MaxValue)
    {
        Begin(name, create);
        Answer(answers, () => !BatteryManager.IsRunning);
        host.Run(0.1);
    }

    /// <summary>
    /// The participant is new in each call, so the limit holds for this call and not for the whole
    /// battery. int.MaxValue is no limit in practice.
    /// </summary>
    private void Answer(int answers, Func<bool> isOver)
    {
        var hasty = new HastyParticipant(host);
        while (!isOver() && hasty.Answers < answers)
        {
            hasty.Act();
            host.StepFrame();
        }
    }

    private void Leave()
    {
        host.Run(1);
        BatteryManager.AbortBattery();
        host.Run(1);
    }

    /// <summary>The power fails, and the computer is started again.</summary>
    /// <param name="damage">Damages the log of the battery that was running.</param>
    private void BreakDown(Action<string>? damage = null)
    {
        // The damage is done after copying and before the second host starts, so that start meets
        // the damaged log while the first host's own stays whole. The file written last is taken
        // for the log of the running battery.
        FirstStudyTests.Copy("Logs", copy);
        damage?.Invoke(Directory.GetFiles(Path.Combine(copy, "Logs", "Permanent"), "*_BatteryLog_*", SearchOption.AllDirectories).MaxBy(File.GetLastWriteTimeUtc)!);
        using var again = new HeadlessHost(dataFolder: copy);
        BriselApp.Begin(again.Engine);
        again.Run(1);
    }
}
