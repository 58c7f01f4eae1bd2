/*
 * Defines what a machine enters, updates and leaves. The public OnEnter and OnExit log if told to
 * and then call the protected hooks, which subclasses fill in; the lambda states run delegates
 * there instead. The machine sets the verbosity when a state is added.
 */
using Quarl.Host;

namespace Quarl.StateMachine;

/// <summary>One state of a <see cref="StateMachine{TBoolEnum, TTriggerEnum}"/>.</summary>
public abstract class State
{
    private bool verbose;

    /// <summary>
    /// Reads a virtual property during construction, so an override of DefaultName runs before the
    /// body of the derived constructor and can't rely on what that body sets.
    /// </summary>
    protected State() => Name = DefaultName;

    protected State(string name) => Name = name;

    public string Name { get; }

    protected virtual string DefaultName => "State";

    protected abstract void OnStateEnter();

    protected virtual void OnStateExit() { }

    /// <summary>Runs once in each update of the machine while the state is current.</summary>
    public virtual void Update() { }

    public void OnEnter()
    {
        // Logged before the hook runs, so the entry shows even when the hook throws.
        if (verbose) Log.Info($"{Name} entered.");
        OnStateEnter();
    }

    public void OnExit()
    {
        if (verbose) Log.Info($"{Name} left.");
        OnStateExit();
    }

    public void SetVerbose(bool isVerbose) => verbose = isVerbose;
}

public sealed class EmptyState : State
{
    public EmptyState() { }

    public EmptyState(string name) : base(name) { }

    protected override void OnStateEnter() { }
}

public sealed class LambdaState(string name, Action? onStateEnter = null, Action? onStateExit = null) : State(name)
{
    protected override void OnStateEnter() => onStateEnter?.Invoke();

    protected override void OnStateExit() => onStateExit?.Invoke();
}

public sealed class UpdatingLambdaState(string name, Action? onStateEnter = null, Action? onStateExit = null, Action? update = null)
    : State(name)
{
    protected override void OnStateEnter() => onStateEnter?.Invoke();

    protected override void OnStateExit() => onStateExit?.Invoke();

    public override void Update() => update?.Invoke();
}
