/*
 * Times the state machine, the bag and the ring buffer by themselves. One instance of each lives
 * as long as the benchmark class and keeps its state between calls, so every benchmark has to
 * leave it fit for the next call. The second class draws bags of three sizes empty to show how the
 * time grows.
 */
using BenchmarkDotNet.Attributes;
using Quarl.DataStructures.Generic;
using Quarl.StateMachine;

namespace Brisel.Benchmarks;

/// <summary>What runs in every frame or for every sample: none of it may allocate.</summary>
[MemoryDiagnoser]
public class CoreHotPaths
{
    private enum Flag { Practice }

    private enum Trigger { Next, Back }

    private readonly StateMachine<Flag, Trigger> machine = new();
    /// <summary>
    /// Calls far outnumber the 1000 values, so the bag has to refill itself for drawing to go on.
    /// </summary>
    private readonly DepletableBag<int> bag = new(Enumerable.Range(0, 1000), autoRefill: true, new Random(1));
    private readonly RingBuffer<float> delay = new(4410);

    [GlobalSetup]
    public void SetUp()
    {
        var fixation = new UpdatingLambdaState("Fixation", update: () => { });
        var trial = new EmptyState("Trial");
        machine.AddEntryState(fixation);
        machine.AddState(trial);
        machine.AddTransition(fixation, trial, machine.CreateTriggerCondition(Trigger.Next));
        machine.AddTransition(trial, fixation, machine.CreateTriggerCondition(Trigger.Back));
        machine.Start();
        delay.ZeroOut();
    }

    [Benchmark]
    public void IdleUpdate() => machine.Update();

    [Benchmark]
    public void ThereAndBack()
    {
        machine.ActivateTriggerImmediate(Trigger.Next);
        // Leads back to the fixation state where the machine started, so the next call finds the
        // same transition open.
        machine.ActivateTriggerImmediate(Trigger.Back);
    }

    [Benchmark]
    public int Draw() => bag.PopNext();

    [Benchmark]
    public float Delay()
    {
        var delayed = delay.Tail;
        delay.Push(delayed + 1);
        return delayed;
    }
}

/// <summary>Drawing through a whole bag: the time for one value must not grow with the bag.</summary>
public class BagSizes
{
    private DepletableBag<int> bag = null!;

    [Params(1_000, 30_000, 1_000_000)]
    public int Size { get; set; }

    [GlobalSetup]
    public void SetUp() => bag = new(Enumerable.Range(0, Size), autoRefill: false, new Random(1));

    [Benchmark]
    public int DrawAll()
    {
        // The call before emptied the bag, and without automatic refilling it has to be filled
        // here, while the loop below relies on its running out.
        bag.Reset();
        var sum = 0;
        while (bag.TryPopNext(out var value)) sum += value;
        return sum;
    }
}
