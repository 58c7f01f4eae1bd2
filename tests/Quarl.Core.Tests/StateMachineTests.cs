/*
 * Checks the order in which the state machine runs its hooks, consumes triggers and handles
 * resets. The helpers build states that write each hook to a shared list of calls, and Expect
 * compares that list and empties it. A test adds states and transitions first, then starts the
 * machine and drives it with Update, triggers or booleans. xUnit makes a new instance for each
 * test, so machine and list start empty.
 */
using Quarl.StateMachine;

namespace Quarl.Core.Tests;

public class StateMachineTests
{
    private enum Flag { Practice }

    private enum Trigger { Next, Back, Done }

    private readonly StateMachine<Flag, Trigger> machine = new();
    private readonly List<string> calls = [];

    /// <summary>A state that writes down its hooks and does what it is told in them.</summary>
    private UpdatingLambdaState State(string name, Action? onEnter = null, Action? onExit = null, Action? update = null)
    {
        // Writes the hook down before running its action, so whatever the action sets off appears
        // after it in the list.
        Action Note(string hook, Action? action) => () =>
        {
            calls.Add($"{hook} {name}");
            action?.Invoke();
        };
        return new UpdatingLambdaState(name, Note("enter", onEnter), Note("exit", onExit), Note("update", update));
    }

    private UpdatingLambdaState Add(UpdatingLambdaState state)
    {
        machine.AddState(state);
        return state;
    }

    private UpdatingLambdaState AddEntry(UpdatingLambdaState state)
    {
        machine.AddEntryState(state);
        return state;
    }

    private void Expect(params string[] expected)
    {
        Assert.Equal(expected, calls);
        // Emptied so that the next call sees just what happened since this one.
        calls.Clear();
    }

    [Fact]
    public void A_trigger_from_outside_acts_at_once_and_one_from_a_hook_right_after_it()
    {
        var first = AddEntry(State("a", update: () => machine.ActivateTriggerImmediate(Trigger.Next)));
        var second = Add(State("b"));
        machine.AddTransition(first, second, machine.CreateTriggerCondition(Trigger.Next));
        machine.AddTransition(second, first, machine.CreateTriggerCondition(Trigger.Back));
        machine.AddTransition(second, second, machine.CreateTriggerCondition(Trigger.Done));

        // Before Start an update does nothing, not even enter the entry state.
        machine.Update();
        Expect();
        machine.Start();
        machine.Update();
        // The trigger is set inside the update hook of a. The hook finishes first, then the change
        // to b follows within the same Update.
        Expect("enter a", "update a", "exit a", "enter b");
        machine.ActivateTriggerImmediate(Trigger.Done);
        // A transition from a state to itself leaves and enters it like any other.
        Expect("exit b", "enter b");
        machine.ActivateTriggerDeferred(Trigger.Back);
        Expect();
        machine.Update();
        // The deferred trigger is handled before the update hook: b changes to a, then a is
        // updated, and its hook sends the machine on to b again.
        Expect("exit b", "enter a", "update a", "exit a", "enter b");
    }

    [Fact]
    public void A_trigger_waits_for_the_first_state_that_has_a_use_for_it()
    {
        var first = AddEntry(State("a"));
        var second = Add(State("b"));
        var third = Add(State("c"));
        machine.AddTransition(first, second, machine.CreateTriggerCondition(Trigger.Next));
        machine.AddTransition(second, third, machine.CreateTriggerCondition(Trigger.Done));

        machine.Start();
        // State a has no transition for Done, so the trigger stays set. When Next leads to b, the
        // waiting Done carries the machine on to c in the same call.
        machine.ActivateTriggerImmediate(Trigger.Done);
        Assert.Same(first, machine.CurrentState);
        machine.ActivateTriggerImmediate(Trigger.Next);
        Assert.Same(third, machine.CurrentState);
        Assert.False(machine.GetTrigger(Trigger.Done));
    }

    [Fact]
    public void Any_state_transitions_go_first_and_a_disjunction_consumes_one_trigger()
    {
        var first = AddEntry(State("a"));
        var second = Add(State("b"));
        var third = Add(State("c"));
        machine.AddTransition(first, second, machine.CreateTriggerCondition(Trigger.Next));
        // Applies in c itself as well. One trigger satisfies the disjunction and is used up, and
        // the other then satisfies it again, so c is entered twice. Going by way of b would show
        // "enter b" in the calls.
        machine.AddAnyStateTransition(third, machine.CreateOrConjunction(
            machine.CreateTriggerCondition(Trigger.Next), machine.CreateTriggerCondition(Trigger.Back)));

        machine.Start();
        machine.ActivateTriggerDeferred(Trigger.Back);
        machine.ActivateTriggerImmediate(Trigger.Next);
        // Both triggers hold, one after the other.
        Expect("enter a", "exit a", "enter c", "exit c", "enter c");
    }

    [Fact]
    public void Booleans_begin_anew_with_each_start()
    {
        var first = AddEntry(State("a"));
        var second = Add(State("b"));
        machine.AddBool(Flag.Practice, false);
        machine.AddTransition(first, second, machine.CreateBoolCondition(Flag.Practice, true));

        machine.Start();
        machine.SetBoolImmediate(Flag.Practice, true);
        Assert.Same(second, machine.CurrentState);
        machine.Reset();
        Assert.Null(machine.CurrentState);
        // A reset takes the booleans away until the next start, which brings back the value given
        // to AddBool. Had true survived, the machine would go straight on to b instead of staying
        // in a.
        Assert.Throws<KeyNotFoundException>(() => machine.GetBool(Flag.Practice));
        machine.Start();
        Assert.Same(first, machine.CurrentState);
    }

    [Theory]
    [InlineData("enter", false, "enter a", "exit a", "enter b", "exit b")]
    [InlineData("enter", true, "enter a", "exit a", "enter b", "exit b", "enter a")]
    [InlineData("exit", false, "enter a", "exit a", "enter b", "exit b")]
    [InlineData("exit", true, "enter a", "exit a", "enter b", "exit b", "enter a")]
    [InlineData("update", false, "enter a", "exit a", "enter b", "update b", "exit b")]
    [InlineData("update", true, "enter a", "exit a", "enter b", "update b", "exit b", "enter a")]
    public void A_reset_from_a_hook_ends_the_chain_and_leaves_each_state_once(string hook, bool restart, params string[] expected)
    {
        // Gives a reset to the one hook the case names and nothing to the others.
        Action? ResetIn(string name) => hook == name ? () => machine.Reset(restart) : null;
        var first = AddEntry(State("a"));
        var second = Add(State("b", ResetIn("enter"), ResetIn("exit"), ResetIn("update")));
        machine.AddTransition(first, second, machine.CreateTriggerCondition(Trigger.Next));
        machine.AddTransition(second, Add(State("c")), machine.CreateTriggerCondition(Trigger.Done));

        machine.Start();
        machine.ActivateTriggerImmediate(Trigger.Next);
        if (hook == "update") machine.Update();
        // In the "exit" cases this starts the change to c, and the reset inside the exit hook must
        // cancel it, so c is never entered. In the other cases the reset has already happened, and
        // Done finds the machine stopped or in a, which has no transition for it.
        machine.ActivateTriggerImmediate(Trigger.Done);

        // "exit b" stands once in each case, even where the reset comes from the exit hook itself.
        Expect(expected);
        Assert.Same(restart ? first : null, machine.CurrentState);
    }

    [Fact]
    public void Start_after_reset_in_a_hook_begins_again()
    {
        var first = AddEntry(State("a"));
        // Both calls are made while the machine is still inside the enter hook. The state is left
        // first and the entry state entered after it, the same order as with Reset(true).
        var end = Add(State("end", () =>
        {
            machine.Reset();
            machine.Start();
        }));
        machine.AddTransition(first, end, machine.CreateTriggerCondition(Trigger.Next));

        machine.Start();
        machine.ActivateTriggerImmediate(Trigger.Next);
        Expect("enter a", "exit a", "enter end", "exit end", "enter a");
    }

    [Fact]
    public void A_failing_hook_does_not_lock_the_machine()
    {
        AddEntry(State("a", update: () => throw new FormatException()));
        machine.Start();
        // The exception reaches the caller of Update. The reset after it must still work and run
        // the exit hook of a.
        Assert.Throws<FormatException>(machine.Update);
        machine.Reset();
        Expect("enter a", "update a", "exit a");
    }

    private sealed class Coordinator : CoordinatingState<Flag, Trigger>
    {
        /// <summary>
        /// Turns the flag over on entry, so the false given to AddBool becomes true.
        /// </summary>
        protected override void OnStateEnter() => SetBool(Flag.Practice, !GetBool(Flag.Practice));

        public override void Update() => ActivateTrigger(Trigger.Next);
    }

    [Fact]
    public void States_can_steer_their_machine()
    {
        var coordinator = new Coordinator();
        // Sends Back when it is entered and Done when it is left.
        var asking = new TriggeringLambdaState<Trigger>("asking", () => Trigger.Back, () => Trigger.Done);
        machine.AddEntryState(coordinator);
        machine.AddState(asking);
        var last = Add(State("last"));
        machine.AddBool(Flag.Practice, false);
        // Both conditions must hold. Entering the coordinator makes the flag true, but Next is not
        // set until its update, so the machine stays there after Start.
        machine.AddTransition(coordinator, asking,
            machine.CreateBoolCondition(Flag.Practice, true), machine.CreateTriggerCondition(Trigger.Next));
        machine.AddTransition(asking, last, machine.CreateTriggerCondition(Trigger.Back));

        machine.Start();
        Assert.Same(coordinator, machine.CurrentState);
        machine.Update();
        Assert.Same(last, machine.CurrentState);
        // Passing through the asking state set Done on the way out, and no transition uses it, so
        // it is still set.
        Assert.True(machine.GetTrigger(Trigger.Done));
    }

    [Fact]
    public void Wrong_set_ups_are_refused()
    {
        // Has to run before an entry state is added, as the machine could start after that.
        var missingEntry = Assert.Throws<InvalidOperationException>(machine.Start);
        Assert.Equal("State machine must have an entry state defined to start.", missingEntry.Message);
        var first = AddEntry(State("a"));
        var second = Assert.Throws<ArgumentException>(() => machine.AddEntryState(State("b")));
        Assert.StartsWith("b cannot be made the entry state because a was already defined as the entry state.", second.Message);
        Assert.Throws<ArgumentException>(() => machine.AddState(first));
        // State c was never added to the machine, so it cannot be the source of a transition.
        Assert.Throws<KeyNotFoundException>(() => machine.AddTransition(State("c"), first));
        Assert.Throws<ArgumentNullException>("transitionConditions", () => machine.AddTransition(first, first, [null!]));
    }
}
