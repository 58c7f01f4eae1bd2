/*
 * Decides whether a transition may be taken, from the triggers and booleans of a machine.
 * SetStateMachineFunctions must come first, since conditions read through the StateMachine
 * property. ShouldTransition only looks, and may be asked many times; OnTransition follows once
 * the transition is chosen and uses up the triggers it relied on.
 */
namespace Quarl.StateMachine;

/// <summary>What conditions see of their machine.</summary>
public interface ITransitionDataRetriever<TBoolEnum, TTriggerEnum>
    where TBoolEnum : struct, Enum
    where TTriggerEnum : struct, Enum
{
    bool GetBool(TBoolEnum key);

    bool GetTrigger(TTriggerEnum key);

    void ConsumeTrigger(TTriggerEnum key);
}

/// <summary>What must hold before a transition is taken. A condition belongs to one machine.</summary>
public abstract class TransitionCondition<TBoolEnum, TTriggerEnum>
    where TBoolEnum : struct, Enum
    where TTriggerEnum : struct, Enum
{
    protected ITransitionDataRetriever<TBoolEnum, TTriggerEnum> StateMachine { get; private set; } = null!;

    /// <summary>Called when a transition with this condition is taken.</summary>
    public abstract void OnTransition();

    public abstract bool ShouldTransition();

    protected abstract void StateMachineFunctionsSet();

    public void SetStateMachineFunctions(ITransitionDataRetriever<TBoolEnum, TTriggerEnum> stateMachine)
    {
        StateMachine = stateMachine;
        // Comes after the assignment because OrConjunction passes the StateMachine property on to
        // its members from here.
        StateMachineFunctionsSet();
    }
}

public sealed class TriggerCondition<TBoolEnum, TTriggerEnum>(TTriggerEnum key) : TransitionCondition<TBoolEnum, TTriggerEnum>
    where TBoolEnum : struct, Enum
    where TTriggerEnum : struct, Enum
{
    public override void OnTransition() => StateMachine.ConsumeTrigger(key);

    /// <summary>
    /// Leaves the trigger active, so it isn't lost when another condition of the same transition
    /// fails.
    /// </summary>
    public override bool ShouldTransition() => StateMachine.GetTrigger(key);

    protected override void StateMachineFunctionsSet() { }
}

public sealed class BoolCondition<TBoolEnum, TTriggerEnum>(TBoolEnum key, bool val) : TransitionCondition<TBoolEnum, TTriggerEnum>
    where TBoolEnum : struct, Enum
    where TTriggerEnum : struct, Enum
{
    /// <summary>
    /// A boolean isn't used up: it keeps its value and can open further transitions until somebody
    /// sets it.
    /// </summary>
    public override void OnTransition() { }

    public override bool ShouldTransition() => StateMachine.GetBool(key) == val;

    protected override void StateMachineFunctionsSet() { }
}

/// <summary>Holds when any of its members holds, or when it has none. Only the first member that holds is consumed.</summary>
public sealed class OrConjunction<TBoolEnum, TTriggerEnum> : TransitionCondition<TBoolEnum, TTriggerEnum>
    where TBoolEnum : struct, Enum
    where TTriggerEnum : struct, Enum
{
    private readonly TransitionCondition<TBoolEnum, TTriggerEnum>[] conditions;

    public OrConjunction(TransitionCondition<TBoolEnum, TTriggerEnum>[] conditions)
    {
        if (conditions is null) throw new ArgumentNullException(nameof(conditions), "OrConjunction conditions cannot be null.");
        var missing = Array.IndexOf(conditions, null);
        if (missing >= 0)
        {
            throw new ArgumentNullException(nameof(conditions), $"OrConjunction conditions element {missing} is null and should not be.");
        }
        this.conditions = conditions;
    }

    /// <summary>
    /// Searches again instead of remembering the earlier answer. With triggers A and B both active
    /// and listed in that order, A is consumed and B stays active. Nothing is found when the list
    /// is empty, or when an earlier condition of the same transition has just consumed the only
    /// trigger that held.
    /// </summary>
    public override void OnTransition() => FirstThatHolds()?.OnTransition();

    public override bool ShouldTransition() => conditions.Length == 0 || FirstThatHolds() is not null;

    protected override void StateMachineFunctionsSet()
    {
        // Members are never connected by the transition itself, which knows only this condition;
        // nested conjunctions pass the machine further down in the same way.
        foreach (var condition in conditions) condition.SetStateMachineFunctions(StateMachine);
    }

    /// <summary>
    /// The order of the members decides which trigger is consumed when several hold.
    /// </summary>
    private TransitionCondition<TBoolEnum, TTriggerEnum>? FirstThatHolds()
    {
        foreach (var condition in conditions)
        {
            if (condition.ShouldTransition()) return condition;
        }
        return null;
    }
}
