using Quarl.Host;
using Quarl.Scripting;

namespace Brisel.Shell;

/// <summary>Starts batteries, moves them on and ends them. Panels and tasks talk to the battery that runs only through this.</summary>
public static class BatteryManager
{
    private sealed class Run
    {
        public IBatteryStageRunner? Runner { get; set; }

        /// <summary>The next stage is being looked for, or its window is on its way.</summary>
        public bool Busy => Advancing || WindowsToOpen > 0;

        public bool Advancing { get; set; }

        public int WindowsToOpen { get; set; }
    }

    private static readonly PerHost<Run> Current = new(() => new());

    public static bool IsRunning => Current.Value.Runner is not null;

    /// <summary>Checks a battery and runs it. When it can't run, a dialog says why.</summary>
    public static async Task RunBattery(BatteryInfo battery) => await Start(context => new StandardBatteryStageRunner(battery.Stages, context));

    /// <summary>Goes on with the next stage. Panels call it when their participant is done.</summary>
    public static async void AdvanceBatteryStage()
    {
        var run = Current.Value;
        // A second press on a button must not skip the stage that the first one called for.
        if (run.Runner is not { } runner || run.Busy) return;
        if (!await NextBatteryPhase() && run.Runner == runner) AbortBattery();
    }

    /// <summary>Ends the battery and shows the window from which it was started.</summary>
    public static void AbortBattery()
    {
        if (Current.Value.Runner is not { } runner) return;
        Current.Value.Runner = null;
        runner.Cleanup();
        MenuManager.PopWindowState();
    }

    /// <summary>Leaves the innermost sub-battery, however much of it is left, and goes on after it.</summary>
    public static void AbortSubBattery()
    {
        if (Current.Value.Busy) return;
        Current.Value.Runner?.PopSubBattery();
        AdvanceBatteryStage();
    }

    /// <summary>The options of this type that are in force, or their defaults.</summary>
    public static T GetConfiguration<T>() where T : class, IBatteryStageConfiguration, new() =>
        Current.Value.Runner?.GetConfiguration<T>() ?? new T();

    /// <summary>Whether the innermost running battery itself has set options of this type.</summary>
    public static bool HasConfiguration<T>() where T : class, IBatteryStageConfiguration =>
        Current.Value.Runner?.HasConfiguration<T>() ?? false;

    /// <param name="failed">Told when the window can't be shown or its panel fails to begin.</param>
    internal static async void OpenWindow<TPanel>(string window, Action<TPanel> begin, bool hideTransition, Action<Exception> failed)
        where TPanel : ModePanel
    {
        var run = Current.Value;
        var opening = true;
        run.WindowsToOpen++;
        try
        {
            Exception? failure = null;
            await MenuManager.Show<TPanel>(window, panel =>
            {
                // From here on the panel may be done at any time.
                Opened();
                try
                {
                    begin(panel);
                }
                catch (Exception exception)
                {
                    failure = exception;
                }
            }, hideTransition);
            if (failure is not null) failed(failure);
        }
        catch (Exception failure)
        {
            failed(failure);
        }
        finally
        {
            Opened();
        }

        void Opened()
        {
            if (opening) run.WindowsToOpen--;
            opening = false;
        }
    }

    private static async Task Start(Func<GlobalRuntimeContext, IBatteryStageRunner> createRunner)
    {
        MenuManager.PushCurrentWindowState();
        Current.Value.Runner = createRunner(new());
        await NextBatteryPhase();
    }

    private static async Task<bool> NextBatteryPhase()
    {
        var run = Current.Value;
        run.Advancing = true;
        try
        {
            return await run.Runner!.RunNextStage();
        }
        finally
        {
            run.Advancing = false;
        }
    }
}
