using System.Collections.Concurrent;
using System.Reflection;

namespace Quarl.Host;

/// <summary>
/// A piece of behaviour on a <see cref="Node"/>. The hooks run on the main thread in this order: created (once, at the
/// first activation), enabled, started (before the first frame), then the steps and frames, disabled and destroyed. What
/// was never active is only destroyed.
/// An exception in a hook is logged with the node's path and ends that hook only.
/// </summary>
public abstract class Component
{
    private static readonly ConcurrentDictionary<Type, RepeatedHooks> HooksOf = new();

    private List<Routine>? routines;

    /// <summary>The node that carries this component; set before any hook runs and kept after the end.</summary>
    public Node Node { get; internal set; } = null!;

    /// <summary>False once the component or its node has been destroyed.</summary>
    public bool Exists => Node is not null && !Destroyed;

    /// <summary>Whether the component takes part while its node is active.</summary>
    public bool Enabled
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            if (Node is { ActiveInTree: true }) SetRunning(value);
            Invalidate();
        }
    } = true;

    /// <summary>Enabled, on an active node of a loaded scene.</summary>
    public bool Running { get; private set; }

    internal bool Destroyed { get; private set; }

    internal bool Created { get; private set; }

    internal bool Started { get; private set; }

    /// <summary>In which of the engine's lists the component stands.</summary>
    internal RepeatedHooks Listed { get; set; }

    protected Engine Engine => Node.Engine ?? throw new InvalidOperationException($"{this} is not part of a loaded scene.");

    protected virtual void OnCreated() { }

    protected virtual void OnEnabled() { }

    protected virtual void OnStarted() { }

    protected virtual void OnFixedStep() { }

    protected virtual void OnFrame() { }

    protected virtual void OnLateFrame() { }

    protected virtual void OnDisabled() { }

    protected virtual void OnFocusChanged(bool focused) { }

    /// <summary>The device has slept, or the app has stood still, for some seconds or more.</summary>
    protected virtual void OnStoodStill() { }

    protected virtual void OnQuit() { }

    protected virtual void OnDestroyed() { }

    /// <summary>
    /// Runs steps that may wait in between. The first part runs at once, the rest as the host's frames go by, until the
    /// end, <see cref="Routine.Stop"/>, or the end of this component's activity.
    /// </summary>
    public Routine Run(IEnumerator<Wait?> steps)
    {
        if (Node is not { ActiveInTree: true }) throw new InvalidOperationException($"{this} is not active, so it can't run steps.");
        var routine = new Routine(steps, this);
        (routines ??= []).Add(routine);
        Engine.Routines.Start(routine);
        return routine;
    }

    public void StopRoutines()
    {
        if (routines is null) return;
        foreach (var routine in routines.ToArray()) routine.Stop();
    }

    internal void Forget(Routine routine) => routines?.Remove(routine);

    public void Destroy()
    {
        if (Destroyed) return;
        Node.Remove(this);
        End();
    }

    public override string ToString() => $"{GetType().Name} on {Node?.Path ?? "nothing"}";

    /// <summary>Tells the host that the picture or the layout may have changed.</summary>
    protected void Invalidate() => Node?.Engine?.Invalidate();

    /// <summary>Sets a field behind a property and asks for a new picture if that changed anything.</summary>
    protected bool Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return false;
        field = value;
        Invalidate();
        return true;
    }

    internal void Create()
    {
        if (Created || Destroyed) return;
        Created = true;
        Call(Hook.Created);
    }

    internal void SetRunning(bool running)
    {
        if (Running == running || Destroyed && running) return;
        Running = running;
        if (running)
        {
            Node.Engine!.Register(this);
            Call(Hook.Enabled);
        }
        else
        {
            Call(Hook.Disabled);
        }
    }

    internal void Start()
    {
        if (Started || !Running) return;
        Started = true;
        Call(Hook.Started);
    }

    internal void End()
    {
        if (Destroyed) return;
        SetRunning(false);
        StopRoutines();
        Destroyed = true;
        Call(Hook.Destroyed);
        Invalidate();
    }

    /// <summary>Runs one hook; what it throws is logged and goes no further.</summary>
    internal void Call(Hook hook, bool state = false)
    {
        try
        {
            switch (hook)
            {
                case Hook.Created: OnCreated(); break;
                case Hook.Enabled: OnEnabled(); break;
                case Hook.Started: OnStarted(); break;
                case Hook.FixedStep: OnFixedStep(); break;
                case Hook.Frame: OnFrame(); break;
                case Hook.LateFrame: OnLateFrame(); break;
                case Hook.Disabled: OnDisabled(); break;
                case Hook.FocusChanged: OnFocusChanged(state); break;
                case Hook.StoodStill: OnStoodStill(); break;
                case Hook.Quit: OnQuit(); break;
                case Hook.Destroyed: OnDestroyed(); break;
                default: throw new ArgumentOutOfRangeException(nameof(hook), hook, null);
            }
        }
        catch (Exception exception)
        {
            Log.Error($"The hook {hook} of {this} failed and was broken off.", exception);
        }
    }

    /// <summary>Which of the repeated hooks the component's class overrides.</summary>
    internal RepeatedHooks Wanted => HooksOf.GetOrAdd(GetType(), static type =>
    {
        bool Overrides(string hook) =>
            type.GetMethod(hook, BindingFlags.Instance | BindingFlags.NonPublic)!.DeclaringType != typeof(Component);
        return (Overrides(nameof(OnFrame)) ? RepeatedHooks.Frame : 0)
            | (Overrides(nameof(OnLateFrame)) ? RepeatedHooks.LateFrame : 0)
            | (Overrides(nameof(OnFixedStep)) ? RepeatedHooks.FixedStep : 0);
    });
}

internal enum Hook { Created, Enabled, Started, FixedStep, Frame, LateFrame, Disabled, FocusChanged, StoodStill, Quit, Destroyed }

/// <summary>The hooks that repeat, each with a list of the components that want it.</summary>
[Flags]
internal enum RepeatedHooks { None = 0, Frame = 1, LateFrame = 2, FixedStep = 4 }
