/*
 * Lets tests run batteries without real screens: it offers the stage kinds, registers a panel for
 * four of them and opens a menu on a headless host. A panel writes a line to the diary as its
 * stage begins and then waits, so a battery moves on when GoOn is called. Play does that to the
 * end, while Start leaves the presses to the test. After each step the host runs for a tenth of a
 * second, which lets the next stage come up.
 */
using Quarl.Data;
using Quarl.Host;
using Quarl.Parameters;
using Quarl.Scripting;

namespace Brisel.Shell.Tests;

/// <summary>A shell whose panels only write down what they are asked to show, and wait.</summary>
public sealed class TestShell : IDisposable
{
    /// <summary>
    /// The kinds are shared by all shells, so they are offered once, before the first shell is
    /// made.
    /// </summary>
    static TestShell() => StageKinds.Offer(
        StageKind.Of<SubBatteryStageInfo>(), StageKind.Of<ConditionalSubBatteryStageInfo>(), StageKind.Of<InstructionsStageInfo>(),
        StageKind.Of<SurveyStageInfo>(), StageKind.Of<InputStageInfo>(), StageKind.Of<ScriptStageInfo>(), StageKind.Of<BreakStageInfo>(),
        StageKind.Of<ReportStageInfo>(), StageKind.Of<ConfigurationStageInfo>(), StageKind.Of<IncrementProgressStageInfo>(),
        StageKind.Of<LocalAssessmentStageInfo>(), StageKind.Of<SharedAssessmentStageInfo>(), StageKind.Of<VisualizationStageInfo>());

    public TestShell()
    {
        Host = new();
        Administrator.Unlock();
        Host.Scenes.Register("Menu", root => root.Add(new Menu()));
        Register<InstructionsStageInfo>(stage => $"{stage.HeaderText}: {stage.InstructionsText}");
        Register<BreakStageInfo>(stage => $"Break: {stage.BreakText}");
        Register<ReportStageInfo>(stage =>
            "Report: " + string.Join(", ", stage.Elements.Select(element => $"{element.Key}={Variables?.GetRawValue(element.Key)}")));
        Register<InputStageInfo>(stage =>
            $"{stage.HeaderText}: " + string.Join(", ", stage.Elements.Select(element => $"{element.ValueType.Name} {element.Key}")));
        MenuManager.Show("Menu");
        Host.Run(0.1);
    }

    public HeadlessHost Host { get; }

    /// <summary>What has been shown since the last look.</summary>
    public List<string> Diary { get; } = [];

    /// <summary>
    /// Null until a panel has begun, then the variables of the latest stage that had one.
    /// </summary>
    public GlobalRuntimeContext? Variables { get; private set; }

    public void Dispose() => Host.Dispose();

    /// <summary>Plays a battery to its end and tells what it showed.</summary>
    public List<string> Play(params BatteryStageInfo[] stages)
    {
        Start(stages);
        // The limit of 100 presses ends a battery that would go round forever, and an open dialog
        // stops the loop so that the test can look at it.
        for (var press = 0; press < 100 && BatteryManager.IsRunning && !ModalDialog.IsShown; press++) GoOn();
        return Diary;
    }

    public void Start(params BatteryStageInfo[] stages)
    {
        BatteryManager.RunBattery(new BatteryInfo("Tried", "", stages));
        Host.Run(0.1);
    }

    public void GoOn()
    {
        BatteryManager.AdvanceBatteryStage();
        Host.Run(0.1);
    }

    /// <summary>Puts batteries where stages find them.</summary>
    public static void Store(params BatteryInfo[] batteries)
    {
        foreach (var battery in batteries) BatterySerialization.AddBattery(battery, replace: true);
    }

    private void Register<TStage>(Func<TStage, string> describe) where TStage : BatteryStageInfo =>
        Host.Scenes.Register(typeof(TStage).GetSelectionSerializationName(), root => root.Add(new Panel<TStage>((stage, variables) =>
        {
            // Set before the stage is described, because the report's line reads its values from
            // here.
            Variables = variables;
            Diary.Add(describe(stage));
        })));

    private sealed class Menu : ModePanel;

    private sealed class Panel<TStage>(Action<TStage, GlobalRuntimeContext> begin) : StagePanel<TStage> where TStage : BatteryStageInfo
    {
        public override void BeginTask(TStage stageInfo, GlobalRuntimeContext scriptContext) => begin(stageInfo, scriptContext);
    }
}
