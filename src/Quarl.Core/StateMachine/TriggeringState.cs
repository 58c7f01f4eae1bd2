namespace Quarl.StateMachine;

/// <summary>How a state activates triggers of its machine. They take effect when the hook that activated them returns.</summary>
public interface IStateTrigger<TTriggerEnum> where TTriggerEnum : struct, Enum
{
    void ActivateTrigger(TTriggerEnum key);

    bool GetTrigger(TTriggerEnum key);
}

/// <summary>A state that can activate triggers.</summary>
public abstract class TriggeringState<TTriggerEnum> : State where TTriggerEnum : struct, Enum
{
    private IStateTrigger<TTriggerEnum> stateTriggers = null!;

    protected TriggeringState() { }

    protected TriggeringState(string name) : base(name) { }

    public void SetStateMachineFunctions(IStateTrigger<TTriggerEnum> triggers) =>
        stateTriggers = triggers ?? throw new ArgumentNullException(nameof(triggers), "stateMachine cannot be null.");

    protected void ActivateTrigger(TTriggerEnum key) => stateTriggers.ActivateTrigger(key);

    /// <summary>Activates what a callback answered, if it answered anything.</summary>
    private protected void ActivateTrigger(TTriggerEnum? answer)
    {
        if (answer is { } key) ActivateTrigger(key);
    }
}

/// <summary>A state whose callbacks may answer with a trigger to activate.</summary>
public sealed class TriggeringLambdaState<TTriggerEnum>(
    string name, Func<TTriggerEnum?>? onStateEnter = null, Func<TTriggerEnum?>? onStateExit = null)
    : TriggeringState<TTriggerEnum>(name) where TTriggerEnum : struct, Enum
{
    protected override void OnStateEnter() => ActivateTrigger(onStateEnter?.Invoke());

    protected override void OnStateExit() => ActivateTrigger(onStateExit?.Invoke());
}

/// <inheritdoc cref="TriggeringLambdaState{TTriggerEnum}"/>
public sealed class TriggeringUpdatingLambdaState<TTriggerEnum>(
    string name, Func<TTriggerEnum?>? onStateEnter = null, Func<TTriggerEnum?>? onStateExit = null, Func<TTriggerEnum?>? update = null)
    : TriggeringState<TTriggerEnum>(name) where TTriggerEnum : struct, Enum
{
    protected override void OnStateEnter() => ActivateTrigger(onStateEnter?.Invoke());

    protected override void OnStateExit() => ActivateTrigger(onStateExit?.Invoke());

    public override void Update() => ActivateTrigger(update?.Invoke());
}
