using Quarl.Host;
using Quarl.Parameters;
using Quarl.Scripting;

namespace Brisel.Shell;

/// <summary>
/// What all runners have in common: they skip stages whose condition fails, nest for sub-batteries, and go on until a stage
/// needs the participant. A stage that fails becomes a break with the reason, and the battery goes on after it.
/// </summary>
public abstract class BaseBatteryStageRunner(GlobalRuntimeContext scriptContext, int before = 0) : IBatteryStageRunner
{
    /// <summary>After so many passes in which nothing was shown, a loop is taken for an endless one.</summary>
    internal const int MostSilentPasses = 1000;

    private readonly Dictionary<Type, IBatteryStageConfiguration> configurations = [];
    private BatteryStageInfo? currentStage;
    private int place = -before;
    private BaseBatteryStageRunner? subBattery;
    private Func<BaseBatteryStageRunner?>? nextPass;
    private int silentPasses;

    /// <summary>The variables that all scripts and settings of the battery share.</summary>
    public GlobalRuntimeContext ScriptContext => scriptContext;

    public BatteryStageInfo? CurrentStage => subBattery?.CurrentStage ?? currentStage;

    public string CurrentPlace =>
        currentStage is null ? "" : subBattery?.CurrentStage is null ? $"{Math.Max(0, place)}" : $"{place}.{subBattery.CurrentPlace}";

    /// <summary>The battery has been aborted, maybe while the runner waited for something.</summary>
    protected bool IsOver { get; private set; }

    public async Task<bool> RunNextStage()
    {
        while (!IsOver)
        {
            if (await RunNextSubBatteryStage() || ShowSoundLevelDialog()) return true;
            currentStage = await AdvanceToNextStage();
            place++;
            if (currentStage is null) Cleanup();
            else if (!IsOver && Attempt(currentStage, RunOrSkip)) return true;
        }
        return false;
    }

    /// <summary>Opens the panel that the stage's kind was registered with: see <see cref="StageKind.Of{TStage, TPanel}"/>.</summary>
    /// <returns>True, as <see cref="BatteryStageInfo.Run"/> does when there is something to wait for.</returns>
    public bool Show(BatteryStageInfo stage) => Show(stage, stage.GetSelectionSerializationName());

    /// <summary>Opens the window of a panel that plays stages of this class.</summary>
    public bool Show(BatteryStageInfo stage, string window, bool hideTransition = false) =>
        Show<StagePanel>(window, panel => BatteryManager.BeginStage(panel, stage, ScriptContext), hideTransition);

    /// <summary>Opens a window and hands its panel what it needs.</summary>
    public bool Show<TPanel>(string window, Action<TPanel> begin, bool hideTransition = false) where TPanel : ModePanel
    {
        var stage = currentStage?.DisplayName ?? window;
        BatteryManager.OpenWindow(window, begin, hideTransition, failure =>
        {
            Log.Error($"Battery stage \"{stage}\" failed.", failure);
            ShowErrorBreak($"Battery stage \"{stage}\" failed with exception: {failure.Message}.");
        });
        return true;
    }

    /// <summary>Tells what is wrong in a break. The battery goes on after it.</summary>
    public bool ShowErrorBreak(string text, int seconds = 30)
    {
        Log.Error($"Error break initiated with message: {text}");
        BatteryManager.NoteFailure(text);
        var stage = new BreakStageInfo
        {
            BreakText = text,
            TellsOfError = true,
            BreakDuration = seconds,
            AutomaticallyEndBreak = false,
            AllowSkipBreak = true,
        };
        BatteryManager.OpenWindow<StagePanel>(
            stage.GetSelectionSerializationName(), panel => panel.BeginTask(stage, ScriptContext), hideTransition: false, failure =>
            {
                Log.Error("Not even a break can be shown. The battery ends.", failure);
                BatteryManager.AbortBattery();
            });
        return true;
    }

    /// <summary>Runs the stages of another battery before the next stage of this one.</summary>
    /// <param name="again">Asked after every pass whether there shall be one more.</param>
    public void EnterSubBattery(BatteryInfo battery, Func<bool>? again = null)
    {
        subBattery = BeginPass();
        nextPass = again is null ? null : () => again() ? BeginPass() : null;

        BaseBatteryStageRunner BeginPass() => new StandardBatteryStageRunner(battery.Stages, ScriptContext);
    }

    public bool PopSubBattery()
    {
        if (subBattery is null) return false;
        if (!subBattery.PopSubBattery()) LeaveSubBattery();
        return true;
    }

    /// <summary>Puts options in force in place of those of the same type.</summary>
    public void ApplyConfiguration(IBatteryStageConfiguration configuration) => configurations[configuration.GetType()] = configuration;

    public bool HasConfiguration<T>() where T : class, IBatteryStageConfiguration =>
        subBattery?.HasConfiguration<T>() ?? configurations.ContainsKey(typeof(T));

    public T? GetConfiguration<T>() where T : class, IBatteryStageConfiguration =>
        subBattery?.GetConfiguration<T>() ?? configurations.GetValueOrDefault(typeof(T)) as T;

    public virtual void Cleanup()
    {
        IsOver = true;
        LeaveSubBattery();
    }

    /// <summary>The next stage of this runner's own battery; null at its end.</summary>
    protected abstract Task<BatteryStageInfo?> AdvanceToNextStage();

    private bool RunOrSkip(BatteryStageInfo stage)
    {
        if (stage.GetShouldRun(ScriptContext)) return stage.Run(this);
        LogManager.GetBatteryLog().WriteSkipped("Its condition wasn't met.");
        return false;
    }

    private bool ShowSoundLevelDialog() => SoundLevelDialog.ShouldShow && Show<SoundLevelDialog>("SoundLevel", _ =>
    {
        // Somebody may have turned the volume up while the window opened.
        if (!SoundLevelDialog.ShouldShow) BatteryManager.AdvanceBatteryStage();
    });

    private async Task<bool> RunNextSubBatteryStage()
    {
        while (subBattery is not null)
        {
            if (await subBattery.RunNextStage())
            {
                silentPasses = 0;
                return true;
            }
            subBattery = null;
            if (nextPass is null || IsOver) break;
            if (Attempt(currentStage!, BeginNextPass)) return true;
            // The screen stays alive while a loop has nothing to show.
            if (subBattery is not null) await Task.Yield();
        }
        silentPasses = 0;
        return false;
    }

    private bool BeginNextPass(BatteryStageInfo stage)
    {
        subBattery = nextPass!();
        if (subBattery is null || ++silentPasses < MostSilentPasses) return false;
        LeaveSubBattery();
        return ShowErrorBreak(
            $"Battery stage \"{stage.DisplayName}\" has repeated its battery {silentPasses} times without anything to show.");
    }

    private bool Attempt(BatteryStageInfo stage, Func<BatteryStageInfo, bool> run)
    {
        try
        {
            return run(stage);
        }
        catch (ScriptRuntimeException failure)
        {
            return ShowErrorBreak($"Script Runtime Error: Battery stage \"{stage.DisplayName}\" failed with error: {failure.Message}.");
        }
        catch (Exception failure)
        {
            Log.Error($"Battery stage \"{stage.DisplayName}\" failed.", failure);
            return ShowErrorBreak($"Script Runtime Error: Battery stage \"{stage.DisplayName}\" failed with exception: {failure.Message}.");
        }
    }

    private void LeaveSubBattery()
    {
        subBattery?.Cleanup();
        subBattery = null;
        nextPass = null;
    }
}
