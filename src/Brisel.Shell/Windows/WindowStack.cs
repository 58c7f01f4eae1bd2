using Quarl.Host;

namespace Brisel.Shell;

/// <summary>The shown window and those that wait below it. Changes take place one after another.</summary>
internal sealed class WindowStack(Engine engine)
{
    private const double FadeSeconds = 0.2;
    private readonly Stack<Scene> kept = new();
    private Task lastChange = Task.CompletedTask;
    private Scene? shown;

    public string? Current { get; private set; }

    public Task Show(string window, Action<ModePanel>? handOver, bool hideTransition)
    {
        Current = window;
        return Enqueue(async () =>
        {
            var scene = await engine.Scenes.LoadOnTop(window);
            Switch(scene);
            if (!hideTransition) FadeIn(scene);
            if (handOver is not null && Panel(scene) is { } panel) Guard(() => handOver(panel), panel, "began");
        });
    }

    public void Push() => Enqueue(() =>
    {
        if (shown is not null) kept.Push(shown);
        return Task.CompletedTask;
    });

    public void Pop() => Enqueue(() =>
    {
        if (kept.TryPeek(out var scene))
        {
            // The kept window may still be the shown one. Then it only gets the focus again.
            kept.Pop();
            scene.Root.Active = true;
            Current = scene.Name;
            Switch(scene);
        }
        return Task.CompletedTask;
    });

    private Task Enqueue(Func<Task> change)
    {
        async Task AfterThe(Task last)
        {
            // Whoever asked for the last change hears when it fails. This one takes place all the same.
            await last.ContinueWith(_ => { }, TaskScheduler.FromCurrentSynchronizationContext());
            await change();
        }

        return lastChange = lastChange.IsCompleted ? change() : AfterThe(lastChange);
    }

    private void Switch(Scene scene)
    {
        var left = shown;
        shown = scene;
        if (left is { Loaded: true } && Panel(left) is { } leftPanel) Guard(leftPanel.FocusLost, leftPanel, "was left");
        if (left is { Loaded: true } && left != scene)
        {
            if (kept.Contains(left)) left.Root.Active = false;
            else engine.Scenes.Unload(left);
        }
        if (Panel(scene) is { } panel) Guard(panel.FocusAcquired, panel, "came to the front");
        else Log.Error($"The window \"{scene.Name}\" has no panel.");
    }

    /// <summary>The window appears gently, and a press that was meant for the window before reaches nothing.</summary>
    private static void FadeIn(Scene scene)
    {
        var group = scene.Root.Need<Group>();
        group.Opacity = 0;
        group.Touchable = false;
        group.Fade(1, FadeSeconds).With(Ease.QuadOut).Then(() => group.Touchable = true);
    }

    private static ModePanel? Panel(Scene scene) => scene.Root.GetAll<ModePanel>(inactive: true).FirstOrDefault();

    private static void Guard(Action call, ModePanel panel, string occasion)
    {
        try
        {
            call();
        }
        catch (Exception exception)
        {
            Log.Error($"{panel} failed when it {occasion}.", exception);
        }
    }
}
