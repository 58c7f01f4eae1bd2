namespace Quarl.StateMachine;

/// <summary>
/// Moves between states when triggers and booleans say so. A trigger stays active until a transition consumes it, so
/// one that the current state has no use for acts in the first later state that has.
/// </summary>
/// <remarks>
/// While the machine calls a state, changes only wait: they take effect as soon as that call returns.
/// Any-state transitions go before the state's own, and within each list the earliest added goes first.
/// </remarks>
public sealed class StateMachine<TBoolEnum, TTriggerEnum>(bool verbose = false)
    : IStateDataBool<TBoolEnum>, IStateTrigger<TTriggerEnum>, ITransitionDataRetriever<TBoolEnum, TTriggerEnum>
    where TBoolEnum : struct, Enum
    where TTriggerEnum : struct, Enum
{
    private readonly Dictionary<State, List<Transition<TBoolEnum, TTriggerEnum>>> stateTransitions =
        new(ReferenceEqualityComparer.Instance);
    private readonly List<Transition<TBoolEnum, TTriggerEnum>> anyStateTransitions = [];
    private readonly StateData<TBoolEnum, TTriggerEnum> stateData = new();
    private State? entryState;
    private bool dirtyTransitionState;
    private bool blockTransitions;

    /// <summary>What a state's own hook has asked for: true to begin again, false to stop.</summary>
    private bool? requestedReset;

    /// <summary>The state in which the machine is; none before the start and after a reset.</summary>
    public State? CurrentState { get; private set; }

    public void AddState(State state)
    {
        if (state is CoordinatingState<TBoolEnum, TTriggerEnum> coordinating) coordinating.SetStateMachineFunctions(this, this);
        else if (state is TriggeringState<TTriggerEnum> triggering) triggering.SetStateMachineFunctions(this);
        state.SetVerbose(verbose);
        stateTransitions.Add(state, []);
    }

    /// <summary>Adds the state in which the machine starts. There is one.</summary>
    public void AddEntryState(State entryState)
    {
        if (this.entryState is not null)
        {
            throw new ArgumentException(
                $"{entryState.Name} cannot be made the entry state because {this.entryState.Name} was already defined as the entry state.",
                nameof(entryState));
        }
        AddState(entryState);
        this.entryState = entryState;
    }

    /// <summary>Adds a way from one state to another, or back to itself, which leaves it and enters it again.</summary>
    public void AddTransition(State fromState, State targetState, params TransitionCondition<TBoolEnum, TTriggerEnum>[] conditions)
    {
        if (fromState is null) throw new ArgumentNullException(nameof(fromState), "Cannot add a transition that has an empty state");
        var transition = new Transition<TBoolEnum, TTriggerEnum>(targetState, conditions);
        stateTransitions[fromState].Add(transition);
        transition.SetStateDataRetrievers(this);
    }

    public void AddAnyStateTransition(State targetState, params TransitionCondition<TBoolEnum, TTriggerEnum>[] conditions)
    {
        var transition = new Transition<TBoolEnum, TTriggerEnum>(targetState, conditions);
        transition.SetStateDataRetrievers(this);
        anyStateTransitions.Add(transition);
    }

    /// <summary>Registers a boolean. It has its value from the next start on.</summary>
    public void AddBool(TBoolEnum key, bool initialValue) => stateData.AddBoolean(key, initialValue);

    public TransitionCondition<TBoolEnum, TTriggerEnum> CreateTriggerCondition(TTriggerEnum key) =>
        new TriggerCondition<TBoolEnum, TTriggerEnum>(key);

    public TransitionCondition<TBoolEnum, TTriggerEnum> CreateBoolCondition(TBoolEnum key, bool value) =>
        new BoolCondition<TBoolEnum, TTriggerEnum>(key, value);

    public TransitionCondition<TBoolEnum, TTriggerEnum> CreateOrConjunction(
        params TransitionCondition<TBoolEnum, TTriggerEnum>[] conditions) => new OrConjunction<TBoolEnum, TTriggerEnum>(conditions);

    /// <summary>Enters the entry state and follows every transition that already holds.</summary>
    public void Start()
    {
        if (entryState is null) throw new InvalidOperationException("State machine must have an entry state defined to start.");
        if (blockTransitions && requestedReset is not null)
        {
            requestedReset = true;
            return;
        }
        requestedReset = null;
        dirtyTransitionState = false;
        stateData.Initialize();
        CurrentState = entryState;
        CallCurrentState(static state => state.OnEnter());
        ExecuteTransitions();
    }

    /// <summary>Call it once per frame.</summary>
    public void Update()
    {
        if (CurrentState is null) return;
        ExecutePendingTransitions();
        if (CurrentState is null) return;
        CallCurrentState(static state => state.Update());
        ExecutePendingTransitions();
    }

    /// <summary>
    /// Leaves the current state and forgets all triggers and booleans; states and transitions stay. From within a hook
    /// of a state, this happens when the hook returns.
    /// </summary>
    public void Reset(bool restartStateMachine = false)
    {
        if (blockTransitions)
        {
            requestedReset = restartStateMachine;
            return;
        }
        requestedReset = null;
        if (CurrentState is not null) CallCurrentState(static state => state.OnExit());
        CurrentState = null;
        dirtyTransitionState = false;
        stateData.Clear();
        var restart = restartStateMachine || requestedReset == true;
        requestedReset = null;
        if (restart) Start();
    }

    /// <summary>Activates a trigger and follows the transitions that now hold.</summary>
    public void ActivateTriggerImmediate(TTriggerEnum key)
    {
        ActivateTriggerDeferred(key);
        ExecuteTransitionsUnlessBlocked();
    }

    /// <summary>Activates a trigger for the next update.</summary>
    public void ActivateTriggerDeferred(TTriggerEnum key)
    {
        stateData.ActivateTrigger(key);
        dirtyTransitionState = true;
    }

    /// <summary>Sets a boolean and follows the transitions that now hold.</summary>
    public void SetBoolImmediate(TBoolEnum key, bool value)
    {
        SetBoolDeferred(key, value);
        ExecuteTransitionsUnlessBlocked();
    }

    /// <summary>Sets a boolean for the next update.</summary>
    public void SetBoolDeferred(TBoolEnum key, bool value)
    {
        stateData.SetBoolean(key, value);
        dirtyTransitionState = true;
    }

    public bool GetBool(TBoolEnum key) => stateData.GetBoolean(key);

    public bool GetTrigger(TTriggerEnum key) => stateData.GetTrigger(key);

    void IStateDataBool<TBoolEnum>.SetBool(TBoolEnum key, bool value) => SetBoolDeferred(key, value);

    void IStateTrigger<TTriggerEnum>.ActivateTrigger(TTriggerEnum key) => ActivateTriggerDeferred(key);

    void ITransitionDataRetriever<TBoolEnum, TTriggerEnum>.ConsumeTrigger(TTriggerEnum key) => stateData.DeActivateTrigger(key);

    private void CallCurrentState(Action<State> hook)
    {
        blockTransitions = true;
        try
        {
            hook(CurrentState!);
        }
        finally
        {
            blockTransitions = false;
        }
    }

    private void ExecuteTransitionsUnlessBlocked()
    {
        if (!blockTransitions && CurrentState is not null) ExecuteTransitions();
    }

    private void ExecutePendingTransitions()
    {
        if (dirtyTransitionState || requestedReset is not null) ExecuteTransitions();
    }

    /// <summary>Follows transitions until none holds or a hook asks for a reset.</summary>
    private void ExecuteTransitions()
    {
        blockTransitions = true;
        try
        {
            while (requestedReset is null && CheckTransitions() is { } transition)
            {
                transition.OnTransition();
                CurrentState!.OnExit();
                // After a request to reset nothing more is entered, and the reset finds no state to leave again.
                CurrentState = requestedReset is null ? transition.TargetState : null;
                CurrentState?.OnEnter();
            }
        }
        finally
        {
            blockTransitions = false;
        }
        if (requestedReset is { } restart) Reset(restart);
    }

    private Transition<TBoolEnum, TTriggerEnum>? CheckTransitions()
    {
        dirtyTransitionState = false;
        return FirstThatHolds(anyStateTransitions) ?? FirstThatHolds(stateTransitions[CurrentState!]);
    }

    private static Transition<TBoolEnum, TTriggerEnum>? FirstThatHolds(List<Transition<TBoolEnum, TTriggerEnum>> transitions)
    {
        foreach (var transition in transitions)
        {
            if (transition.ShouldTransition()) return transition;
        }
        return null;
    }
}
