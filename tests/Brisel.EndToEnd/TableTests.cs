using Brisel.Shell;
using Brisel.Tasks.Sections;
using Quarl.Data;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.EndToEnd;

/// <summary>People play a study in which much comes twice, and some don't get to its end. Its table has everybody, and all that they did.</summary>
public sealed class TableTests
{
    [Fact]
    public void Each_run_has_a_row_and_no_two_results_share_a_column()
    {
        using var host = SweptDevice.Open();
        BatterySerialization.AddBattery(new BatteryInfo("Pause", "", [new SurveyStageInfo { StageLabel = "Effort" }]), replace: true);
        foreach (var name in new[] { "7", "8", "9" }) Users.Create(name);

        Play("7");
        Play("8", answers: 30);
        Leave();
        Play("7");
        BatteryManager.TestBattery(Study());
        Leave();
        Play("9", answers: 200);

        // The power fails, and the computer is started again.
        var copy = Directory.CreateTempSubdirectory("brisel-table").FullName;
        try
        {
            FirstStudyTests.Copy("Logs", copy);
            using (var again = new HeadlessHost(dataFolder: copy))
            {
                BriselApp.Begin(again.Engine);
                again.Run(1);
            }
            var table = ResultsTable.Make(copy, "Study", out var said);
            Assert.Contains("Test runs that were left out: 1.", said);
            Assert.Equal(
                ["7 True ", "8 False 2 Arrows", "7 True ", "9 False 4 Rules Shape: Assessment"],
                table.Select(row => $"{row["participant"]} {row["finished"]} {row["stopped at"]}"));
            Assert.All(table.SkipLast(1), row => Assert.Equal("somebody", row["participant (variable)"]));
            Assert.Equal(
                [
                    "2 Arrows Assessment: TotalTrials 64||64|64", "3 Arrows Assessment: TotalTrials 64||64|64",
                    "4 Rules Color: Assessment: TotalTrials 20||20|20", "4 Rules Shape: Assessment: TotalTrials 20||20|20",
                    "4 Rules Mixed: Assessment: TotalTrials 64||64|",
                ],
                Describe(": TotalTrials"));
            Assert.Equal(["5.1 Effort", "5.1 Effort (2)", "6.1 Effort"], Describe(": Response").Select(column => column.Split(':')[0]));

            IEnumerable<string> Describe(string result) =>
                table[0].Keys.Where(name => name.EndsWith(result)).Select(name => $"{name} {string.Join('|', table.Select(row => row[name]))}");
        }
        finally
        {
            Directory.Delete(copy, recursive: true);
        }

        void Play(string name, int answers = int.MaxValue)
        {
            PlayerData.LogIn(name);
            var hasty = new HastyParticipant(host);
            BatteryManager.RunBattery(Study());
            while (BatteryManager.IsRunning && hasty.Answers < answers)
            {
                hasty.Act();
                host.StepFrame();
            }
            host.Run(0.1);
        }

        void Leave()
        {
            host.Run(1);
            BatteryManager.AbortBattery();
            host.Run(1);
        }
    }

    private static BatteryInfo Study()
    {
        BatteryStageInfo[] stages =
        [
            new ScriptStageInfo { ScriptText = "global string participant = \"somebody\"; void Run() { }" },
            new RUDirFlankerTaskStageInfo { StageLabel = "Arrows" },
            new RUDirFlankerTaskStageInfo { StageLabel = "Arrows" },
            new RUDirRuleSwitchTaskStageInfo { StageLabel = "Rules" },
            new ConditionalSubBatteryStageInfo
            {
                StageLabel = "Twice",
                BatteryName = "Pause",
                LoopBattery = true,
                ScriptText = "int passes = 0; bool RunBattery() { passes = passes + 1; return passes <= 2; }",
            },
            new SubBatteryStageInfo { BatteryName = "Pause" },
        ];
        foreach (var stage in stages) stage.BuildPartialPropertyGroup();
        return new("Study", "", stages);
    }
}
