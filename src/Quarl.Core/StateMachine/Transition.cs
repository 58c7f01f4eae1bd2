/*
 * Ties a target state to the conditions that guard it. The machine connects the conditions to
 * itself through SetStateDataRetrievers, then asks ShouldTransition, and calls OnTransition on the
 * one it takes before it leaves the current state.
 */
namespace Quarl.StateMachine;

/// <summary>A way into a state, open while all its conditions hold.</summary>
public sealed class Transition<TBoolEnum, TTriggerEnum>
    where TBoolEnum : struct, Enum
    where TTriggerEnum : struct, Enum
{
    private readonly TransitionCondition<TBoolEnum, TTriggerEnum>[] transitionConditions;

    public Transition(State targetState, TransitionCondition<TBoolEnum, TTriggerEnum>[] transitionConditions)
    {
        TargetState = targetState ?? throw new ArgumentNullException(nameof(targetState), "Transition target state cannot be null.");
        if (transitionConditions is null)
        {
            throw new ArgumentNullException(nameof(transitionConditions), "Transition conditions cannot be null.");
        }
        // IndexOf gives -1 when no element is null, otherwise the first such index, which the
        // message names.
        var missing = Array.IndexOf(transitionConditions, null);
        if (missing >= 0)
        {
            throw new ArgumentNullException(
                nameof(transitionConditions), $"Transition conditions element {missing} is null and should not be.");
        }
        this.transitionConditions = transitionConditions;
    }

    public State TargetState { get; }

    public void SetStateDataRetrievers(ITransitionDataRetriever<TBoolEnum, TTriggerEnum> stateMachine)
    {
        if (stateMachine is null) throw new ArgumentNullException(nameof(stateMachine), "stateMachine argument cannot be null.");
        foreach (var condition in transitionConditions) condition.SetStateMachineFunctions(stateMachine);
    }

    public bool ShouldTransition()
    {
        foreach (var condition in transitionConditions)
        {
            if (!condition.ShouldTransition()) return false;
        }
        // Also reached without any conditions: such a transition is open whenever it is checked.
        return true;
    }

    public void OnTransition()
    {
        // Triggers are consumed here, before the exit and enter hooks run, so one that those hooks
        // activate again is kept for the next check.
        foreach (var condition in transitionConditions) condition.OnTransition();
    }
}
