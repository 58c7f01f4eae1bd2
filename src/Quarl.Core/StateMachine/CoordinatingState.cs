/*
 * Gives a state access to its machine's triggers and booleans. The machine passes itself to
 * SetStateMachineFunctions when the state is added, and the protected helpers forward to it from
 * then on.
 */
namespace Quarl.StateMachine;

/// <summary>How a state reads and sets the booleans of its machine.</summary>
public interface IStateDataBool<TBoolEnum> where TBoolEnum : struct, Enum
{
    bool GetBool(TBoolEnum key);

    void SetBool(TBoolEnum key, bool value);
}

/// <summary>A state that can activate triggers, and read and set booleans.</summary>
public abstract class CoordinatingState<TBoolEnum, TTriggerEnum> : State
    where TBoolEnum : struct, Enum
    where TTriggerEnum : struct, Enum
{
    /// <summary>
    /// Both stay null until the state is added to a machine, so a constructor can't use the helpers
    /// below.
    /// </summary>
    private IStateTrigger<TTriggerEnum> stateTriggers = null!;
    private IStateDataBool<TBoolEnum> stateBooleans = null!;

    protected CoordinatingState() { }

    protected CoordinatingState(string name) : base(name) { }

    public void SetStateMachineFunctions(IStateDataBool<TBoolEnum> booleans, IStateTrigger<TTriggerEnum> triggers)
    {
        stateTriggers = triggers ?? throw new ArgumentNullException(nameof(triggers), "stateMachine cannot be null.");
        stateBooleans = booleans ?? throw new ArgumentNullException(nameof(booleans), "stateMachine cannot be null.");
    }

    protected void ActivateTrigger(TTriggerEnum key) => stateTriggers.ActivateTrigger(key);

    /// <summary>
    /// Reaches the machine's deferred setter: several changes made in one hook are judged together,
    /// after the hook has returned.
    /// </summary>
    protected void SetBool(TBoolEnum key, bool val) => stateBooleans.SetBool(key, val);

    protected bool GetBool(TBoolEnum key) => stateBooleans.GetBool(key);
}
