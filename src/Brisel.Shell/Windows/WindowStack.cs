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

    public ModePanel? ShownPanel => shown is { Loaded: true } ? Panel(shown) : null;

    public IEnumerable<UnsavedWork> Unsaved
    {
        get
        {
            // Windows may change while somebody thinks about an answer.
            Scene[] open = [.. kept.Prepend(shown).OfType<Scene>().Distinct()];
            return open.Where(scene => scene.Loaded).SelectMany(scene => Panel(scene)?.Unsaved ?? []);
        }
    }

    public Task Show(string window, Action<ModePanel>? handOver, bool hideTransition)
    {
        Current = window;
        // The second half of a double-click must not open it again.
        var left = shown?.Root.Need<Group>();
        left?.Touchable = false;
        return Enqueue(async () =>
        {
            Scene scene;
            try
            {
                scene = await engine.Scenes.LoadOnTop(window);
            }
            catch
            {
                left?.Touchable = true;
                throw;
            }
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
            // It also goes where it ends with the next frame: until then it would show through the new window.
            left.Root.Active = false;
            if (kept.Contains(left)) Restore(left);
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

    /// <summary>A window comes back whole, also when it was left while it still appeared.</summary>
    private static void Restore(Scene scene)
    {
        var group = scene.Root.Need<Group>();
        (group.Opacity, group.Touchable) = (1, true);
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
