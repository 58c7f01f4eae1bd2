using Brisel.Stimuli;
using Quarl.Data;
using Quarl.Scripting;
using Quarl.Utility;

namespace Brisel.Shell;

/// <summary>One battery from its start to its end.</summary>
internal sealed class BatteryRun(IBatteryStageRunner runner, GlobalRuntimeContext scriptContext, Action<BatteryEnd>? ended)
{
    /// <summary>Of the runner's stage, and of one in between.</summary>
    private readonly StageVisit?[] visits = new StageVisit?[2];
    private bool advancing;
    private bool opening;
    private bool over;

    public IBatteryStageRunner Runner => runner;

    public GlobalRuntimeContext ScriptContext => scriptContext;

    public Moment StartTime { get; } = Epoch.Time;

    /// <summary>Hears what became of the battery.</summary>
    public Action<BatteryEnd>? Ended => ended;

    /// <summary>A stage that is played in between, while the runner's own waits.</summary>
    public BatteryStageInfo? InBetween { get; set; }

    /// <summary>The latest stage that participants have seen.</summary>
    public StageVisit? Visit
    {
        get => visits[InBetween is null ? 0 : 1];
        set => visits[InBetween is null ? 0 : 1] = value;
    }

    /// <summary>When something has interrupted it, or let it wait.</summary>
    public List<Moment> Interruptions { get; } = [];

    /// <summary>Whether a stage has failed.</summary>
    public bool LacksPart { get; set; }

    /// <summary>The next stage is being looked for, or its window is on its way.</summary>
    public bool IsBusy => advancing || opening;

    /// <returns>Whether there is something to wait for. If not, the battery has ended.</returns>
    public async Task<bool> Advance()
    {
        advancing = true;
        try
        {
            RunCounter.RunNumber++;
            Save();
            var isWaiting = await runner.RunNextStage();
            // Scripts may have stored values on the way to the stage. They are saved before the participant takes their time.
            Save();
            return isWaiting;
        }
        finally
        {
            advancing = false;
        }
    }

    /// <summary>Whatever is still in front of the participant ends here, and what waits behind it.</summary>
    public void LeaveStages()
    {
        Visit?.Leave();
        InBetween = null;
        Visit?.Leave();
    }

    public void End()
    {
        over = true;
        runner.Cleanup();
        Save();
    }

    public async void OpenWindow<TPanel>(string window, Action<TPanel> begin, bool hideTransition, Action<Exception> failed)
        where TPanel : ModePanel
    {
        // Whatever a stage plays keeps to the settings that it began with, on whichever thread it is made.
        OutputSettings.Refresh();
        opening = true;
        Exception? failure = null;
        try
        {
            await MenuManager.Show<TPanel>(window, Begin, hideTransition);
            if (opening) failure = new InvalidOperationException($"The window \"{window}\" has no {typeof(TPanel).Name} that could begin");
        }
        catch (Exception exception)
        {
            failure = exception;
        }
        if (failure is null || over) return;
        opening = false;
        failed(failure);

        void Begin(TPanel panel)
        {
            // The panel may call for the next stage as soon as it has begun, so the window no longer counts as opening.
            opening = false;
            if (over) return;
            try
            {
                begin(panel);
            }
            catch (Exception exception)
            {
                failure = exception;
            }
        }
    }

    private static void Save()
    {
        BatteryManager.CurrentReport?.SaveIfNecessary();
        PlayerData.Save();
    }
}
