using Brisel.Stimuli;
using Quarl.Data;
using Quarl.Host;
using Quarl.Parameters;
using Quarl.Reports;
using Quarl.Scripting;
using Quarl.Utility;

namespace Brisel.Shell;

/// <summary>Starts batteries, moves them on and ends them. Panels and tasks talk to the battery that runs only through this.</summary>
public static class BatteryManager
{
    private sealed class Slot
    {
        public BatteryRun? Run { get; set; }

        public ReportElement? Report { get; set; }
    }

    private static readonly PerHost<Slot> Current = new(() => new());

    public static bool IsRunning => Current.Value.Run is not null;

    /// <summary>Whether the window fills its display while a battery runs.</summary>
    public static bool PlaysInFullScreen => StandardSettings.FullScreen.IsOn;

    /// <summary>When the running battery began.</summary>
    internal static Moment? StartTime => Current.Value.Run?.StartTime;

    internal static BatteryStageInfo? CurrentStage => Current.Value.Run is { } run ? run.InBetween ?? run.Runner.CurrentStage : null;

    /// <summary>The current stage's name, as it was typed in the editor.</summary>
    internal static string CurrentName => CurrentStage?.TypedName ?? "";

    /// <summary>Where the current stage stands in the battery: see <see cref="IBatteryStageRunner.CurrentPlace"/>.</summary>
    internal static string CurrentPlace => Current.Value.Run?.Runner.CurrentPlace ?? "";

    /// <summary>The latest stage that participants have seen.</summary>
    internal static StageVisit? Visit => Current.Value.Run?.Visit;

    /// <summary>What the battery that was started last has to say about its participant.</summary>
    public static ReportElement? CurrentReport => Current.Value.Report;

    /// <summary>Checks a battery and runs it. When it can't run, a dialog says why.</summary>
    /// <param name="ended">Hears at the end what became of it.</param>
    /// <param name="atLowVolume">Whether it may begin at less than the full volume, since it measures nothing by ear.</param>
    public static void RunBattery(BatteryInfo battery, Action<BatteryEnd>? ended = null, bool atLowVolume = false) =>
        RunBattery(battery, ended, isTestRun: false, isPart: false, atLowVolume);

    /// <summary>Tries a battery out at the desk. Nothing of it counts for the current user: see <see cref="PlayerData.BeginTestRun"/>.</summary>
    /// <inheritdoc cref="BatteryCheck.PreprocessAndVerifyBattery"/>
    public static void TestBattery(BatteryInfo battery, bool isPart = false) =>
        RunBattery(battery, null, isTestRun: true, isPart, atLowVolume: false);

    private static void RunBattery(BatteryInfo battery, Action<BatteryEnd>? ended, bool isTestRun, bool isPart, bool atLowVolume)
    {
        if (IsRunning) return;
        if (BatteryCheck.PreprocessAndVerifyBattery(battery, out var before, isPart, atLowVolume))
        {
            Start(
                battery.Name, context => new StandardBatteryStageRunner([.. before, .. battery.Stages], context, before.Count), ended, isTestRun);
        }
        else
        {
            ended?.Invoke(BatteryEnd.Left);
        }
    }

    /// <summary>Runs stages that come from elsewhere than a battery, as from a server.</summary>
    /// <param name="ended">Hears at the end what became of them.</param>
    public static void RunBattery(Func<GlobalRuntimeContext, IBatteryStageRunner> createRunner, Action<BatteryEnd>? ended = null)
    {
        if (!IsRunning) Start("Custom", createRunner, ended);
    }

    /// <summary>Shows a message of a study between its batteries.</summary>
    /// <param name="seconds">How long the message stays.</param>
    public static void RunBreak(string message, double seconds, bool autoProgress, bool preventSkip, Action<BatteryEnd>? ended = null)
    {
        var stage = new BreakStageInfo
        {
            BreakDuration = int.CreateSaturating(seconds),
            BreakText = message,
            AutomaticallyEndBreak = autoProgress,
            AllowSkipBreak = !preventSkip,
        };
        RunBattery(new BatteryInfo("Temp Break Battery", stage), ended);
    }

    /// <summary>Tries out some stages of a battery.</summary>
    public static void RunTestBatteryStage(IEnumerable<BatteryStageInfo> stages) =>
        TestBattery(new BatteryInfo("Test Battery", "", stages), isPart: true);

    /// <summary>Tries out an assessment from its editor.</summary>
    public static void RunTestAssessment(AssessmentInfo assessment) =>
        TestBattery(new BatteryInfo("Assessment Test Battery", new LocalAssessmentStageInfo(assessment.Clone())));

    /// <summary>Shows the sounds of an assessment from its editor.</summary>
    public static void VisualizeAssessment(AssessmentInfo assessment) =>
        TestBattery(new BatteryInfo("Visualization Test Battery", new VisualizationStageInfo(assessment)));

    /// <summary>
    /// Plays a stage in between, for the one that runs. Its window waits meanwhile, and comes back when the other stage is done,
    /// when somebody quits it, and when it can't be shown.
    /// </summary>
    public static void PlayInBetween(BatteryStageInfo stage, GlobalRuntimeContext scriptContext)
    {
        if (Current.Value.Run is not { IsBusy: false, InBetween: null } run) return;
        run.InBetween = stage;
        MenuManager.PushCurrentWindowState();
        run.OpenWindow<StagePanel>(
            stage.GetSelectionSerializationName(), panel => BeginStage(panel, stage, scriptContext), hideTransition: false, failure =>
            {
                Log.Error($"\"{stage.DisplayName}\" can't be played.", failure);
                Fault.Show("This task can't be started", failure.Message, "You can choose another one.", () => ComeBack(run));
            });
    }

    /// <summary>Goes on with the next stage. Panels call it when their participant is done.</summary>
    public static async void AdvanceBatteryStage()
    {
        Visit?.End();
        if (Current.Value.Run is { InBetween: not null } waiting)
        {
            ComeBack(waiting);
            return;
        }
        // A second press on a button must not skip the stage that the first one called for.
        if (Current.Value.Run is { IsBusy: false } run && !await Advance(run)) End(run, completed: true);
    }

    /// <summary>Goes on with the next stage, though this one isn't done.</summary>
    public static void SkipStage()
    {
        Visit?.Leave();
        AdvanceBatteryStage();
    }

    /// <summary>Goes on after a stage that failed, when the participant has read that it wasn't their fault.</summary>
    /// <param name="advice">What the administrator reads: the reason, and maybe what to do about it.</param>
    public static void SkipFailedStage(string reason, string advice)
    {
        NoteFailure(reason);
        Fault.Show(
            "This task has stopped", advice,
            Current.Value.Run?.InBetween is null ? "The next part follows." : "You can choose another one.", AdvanceBatteryStage);
    }

    /// <inheritdoc cref="SkipFailedStage(string, string)"/>
    public static void SkipFailedStage(Exception failure) => SkipFailedStage(failure.Message, failure.Message);

    /// <summary>Leaves the battery and shows the window from which it was started. A stage in between is left alone.</summary>
    public static void AbortBattery()
    {
        if (Current.Value.Run is { InBetween: not null } waiting) ComeBack(waiting);
        else End(Current.Value.Run, completed: false);
    }

    /// <summary>Leaves the battery after a failure that leaves nothing to go on with. The log says which.</summary>
    public static void AbortFailedBattery(string reason)
    {
        NoteFailure(reason);
        AbortBattery();
    }

    /// <summary>Leaves the battery, also from a stage in between.</summary>
    internal static void EndBattery()
    {
        if (Current.Value.Run is { InBetween: not null } waiting) ComeBack(waiting);
        End(Current.Value.Run, completed: false);
    }

    /// <summary>Leaves the innermost sub-battery, however much of it is left, and goes on after it.</summary>
    public static void AbortSubBattery()
    {
        if (Current.Value.Run is not { IsBusy: false } run) return;
        // The results of the stage that is shown stand in the log at its own place, and not at that of the battery around it.
        run.Visit?.Leave();
        run.Runner.PopSubBattery();
        AdvanceBatteryStage();
    }

    /// <summary>The options of this type that are in force, or their defaults.</summary>
    public static T GetConfiguration<T>() where T : class, IBatteryStageConfiguration, new() =>
        Current.Value.Run?.Runner.GetConfiguration<T>() ?? new T();

    /// <summary>Whether the innermost running battery itself has set options of this type.</summary>
    public static bool HasConfiguration<T>() where T : class, IBatteryStageConfiguration =>
        Current.Value.Run?.Runner.HasConfiguration<T>() ?? false;

    /// <summary>Lets a panel begin a stage, of which the battery's log shall tell.</summary>
    internal static void BeginStage(StagePanel panel, BatteryStageInfo stage, GlobalRuntimeContext scriptContext)
    {
        var run = Current.Value.Run!;
        run.Visit = new(panel, run.Interruptions);
        panel.Watch(run.Visit);
        try
        {
            panel.BeginTask(stage, scriptContext);
        }
        catch
        {
            // Nobody has seen it.
            run.Visit = null;
            throw;
        }
    }

    /// <summary>Opens the window of the battery's next stage.</summary>
    /// <param name="failed">Told when the window can't be shown or its panel fails to begin.</param>
    internal static void OpenWindow<TPanel>(string window, Action<TPanel> begin, bool hideTransition, Action<Exception> failed)
        where TPanel : ModePanel => Current.Value.Run?.OpenWindow(window, begin, hideTransition, failed);

    /// <summary>Writes down that a stage has failed. The battery lacks a part then, unless participants can choose such a stage again.</summary>
    internal static void NoteFailure(string reason)
    {
        Visit?.Leave(isFailure: true);
        LogManager.GetBatteryLog().WriteFailed(reason);
        if (Current.Value.Run is { InBetween: null } run) run.LacksPart = true;
    }

    /// <summary>Ends the stage in between, and shows the window again that has waited.</summary>
    private static void ComeBack(BatteryRun run)
    {
        if (run.IsBusy) return;
        run.Visit?.Leave();
        run.InBetween = null;
        MenuManager.PopWindowState();
    }

    /// <summary>Goes on with the next stage. Where even that fails, the battery ends, rather than stand still for ever.</summary>
    private static async Task<bool> Advance(BatteryRun run)
    {
        try
        {
            return await run.Advance();
        }
        catch (Exception failure)
        {
            Log.Error("A battery can't go on.", failure);
            NoteFailure(failure.Message);
            End(run, completed: false);
            Fault.Show("This battery has stopped", failure.Message, "What you have done so far is saved.");
            return true;
        }
    }

    private static async void Start(
        string name, Func<GlobalRuntimeContext, IBatteryStageRunner> createRunner, Action<BatteryEnd>? ended, bool isTestRun = false)
    {
        if (!DiskNotice.HasRoom())
        {
            ModalDialog.ShowSimpleModal(ModalDialog.Mode.Accept, "Nothing can begin now", DiskNotice.Explain(hasRoom: false), _ => ended?.Invoke(BatteryEnd.Left));
            return;
        }
        LogManager.WatchDisk();
        Headphones.Remember();
        if (isTestRun) PlayerData.BeginTestRun();
        else PlayerData.TakePart();
        MenuManager.PushCurrentWindowState();
        Engine.Current.FullScreen = PlaysInFullScreen;
        Current.Value.Report = new(isTestRun ? PlayerData.LoggingName : PlayerData.UserName, name, Time.Provider.GetLocalNow().DateTime);
        LogManager.ClearBatteryLogs();
        RunCounter.BeginBattery();
        var scriptContext = new GlobalRuntimeContext();
        var run = Current.Value.Run = new(createRunner(scriptContext), scriptContext, ended);
        LogManager.GetBatteryLog().Open();
        Engine.Current.Ending += EndWithApp;
        if (!await Advance(run) && Current.Value.Run == run)
        {
            ModalDialog.ShowSimpleModal(
                ModalDialog.Mode.Accept, "Invalid Battery", "You cannot run a Battery with no rendered stages.",
                _ => End(run, completed: true));
        }
    }

    private static void End(BatteryRun? run, bool completed)
    {
        if (run is null || Current.Value.Run != run) return;
        Finish(run, completed);
        LogManager.ClearBatteryLogs();
        PlayerData.EndTestRun();
        Engine.Current.FullScreen = false;
        MenuManager.PopWindowState();
        run.Ended?.Invoke(!completed ? BatteryEnd.Left : run.LacksPart ? BatteryEnd.PartMissing : BatteryEnd.Complete);
    }

    /// <summary>Nothing follows any more that could be shown.</summary>
    private static void EndWithApp() => Finish(Current.Value.Run!, completed: false);

    private static void Finish(BatteryRun run, bool completed)
    {
        run.LeaveStages();
        LogManager.GetBatteryLog().WriteEnd(completed, run.StartTime, run.ScriptContext);
        Engine.Current.Ending -= EndWithApp;
        Current.Value.Run = null;
        run.End();
    }
}
