/*
 * Guards the per-frame and per-sample calls of the state machine, bag and ring buffer against heap
 * allocations. All are set up before measuring, and Run then counts the bytes of 100 rounds.
 */
using Quarl.DataStructures.Generic;
using Quarl.StateMachine;

namespace Quarl.Core.Tests;

public class HotPathTests
{
    private enum Name { Only }

    [Fact]
    public void What_runs_for_every_frame_or_sample_allocates_nothing()
    {
        var machine = new StateMachine<Name, Name>();
        var state = new EmptyState();
        machine.AddEntryState(state);
        machine.AddTransition(state, state, machine.CreateTriggerCondition(Name.Only));
        machine.Start();
        var bag = new DepletableBag<int>([1, 2, 3], autoRefill: true);
        var delay = new RingBuffer<float>(3);
        delay.ZeroOut();

        long Run()
        {
            // This counter covers the current thread alone, so allocations by tests on other
            // threads stay out of it.
            var before = GC.GetAllocatedBytesForCurrentThread();
            for (var i = 0; i < 100; i++)
            {
                machine.Update();
                // The transition leads back to the same state, so each round makes a complete
                // change of state.
                machine.ActivateTriggerImmediate(Name.Only);
                bag.PopNext();
                delay.Push(delay.Tail);
            }
            return GC.GetAllocatedBytesForCurrentThread() - before;
        }

        // The first pass makes what stays, and a garbage collection for the sake of another test adds a little.
        Assert.Equal(0, Enumerable.Range(0, 4).Min(_ => Run()));
    }
}
