/*
 * Checks routines, awaited tasks and tweens that run on a component, frame by frame. The
 * constructor shows a bare component to own them; a test starts something on it, steps the host,
 * and compares what the diary or a list of values holds. Frames last 0.1 s unless a test changes
 * that, so the frame in which something happens can be counted. Failures don't reach the test as
 * exceptions but are gathered in the host's problems.
 */
namespace Quarl.Host.Tests;

public sealed class RoutineTests : IDisposable
{
    /// <summary>
    /// Empty, because a routine only needs some component to belong to.
    /// </summary>
    private sealed class Runner : Component;

    private readonly HeadlessHost host = new() { FrameSeconds = 0.1 };
    private readonly Runner runner;
    private readonly List<string> diary = [];

    public RoutineTests() => runner = host.Show(root => root.Add<Runner>()).Root.Get<Runner>()!;

    public void Dispose() => host.Dispose();

    [Fact]
    public void The_first_part_runs_at_once_and_the_rest_once_a_frame()
    {
        IEnumerator<Wait?> Steps()
        {
            diary.Add("one");
            yield return null;
            diary.Add("two");
            // Frames of 0.1 s: after two of them 0.2 s have passed, which is too little, and the
            // third reaches 0.3 s.
            yield return Wait.Seconds(0.28);
            diary.Add("three");
        }

        runner.Run(Steps());
        Assert.Equal(["one"], diary);
        host.StepFrame();
        Assert.Equal(["one", "two"], diary);
        host.StepFrame();
        host.StepFrame();
        Assert.Equal(2, diary.Count);
        host.StepFrame();
        Assert.Equal(["one", "two", "three"], diary);
    }

    [Fact]
    public void A_routine_waits_for_others_and_gets_their_value_or_failure()
    {
        IEnumerator<Wait?> Value()
        {
            yield return null;
            // Ends the routine with a value, which the one who waits reads from Result.
            yield return Wait.Return(42);
        }

        IEnumerator<Wait?> Failure()
        {
            yield return null;
            throw new InvalidOperationException("Trouble.");
        }

        IEnumerator<Wait?> Outer()
        {
            var value = runner.Run(Value());
            yield return value;
            diary.Add($"{value.Result}");
            // The failure passes to the waiting routine and ends it there, so the next line isn't
            // reached and outer.Failure holds the exception.
            yield return runner.Run(Failure());
            diary.Add("never");
        }

        var outer = runner.Run(Outer());
        host.Run(1);
        Assert.Equal(["42"], diary);
        Assert.Equal("Trouble.", outer.Failure?.Message);
        // Two routines have failed, but of one cause, which is told once.
        Assert.Single(host.Problems);
    }

    [Fact]
    public void Who_waits_for_another_goes_on_in_the_frame_in_which_that_ends()
    {
        IEnumerator<Wait?> Inner(Wait wait)
        {
            yield return wait;
            // Notes the frame in which the inner routine ends; the outer one then notes the frame
            // in which it goes on.
            diary.Add($"{Time.Frame}");
        }

        IEnumerator<Wait?> Outer()
        {
            foreach (var wait in new[] { Wait.NextFrame, Wait.Seconds(0.3), Wait.EndOfFrame })
            {
                yield return runner.Run(Inner(wait));
                diary.Add($"{Time.Frame}");
            }
        }

        runner.Run(Outer());
        host.Run(1);
        Assert.Equal(6, diary.Count);
        // Three waits give three pairs, and a difference within one would mean that a frame was
        // lost between the routines.
        Assert.All(diary.Chunk(2), frames => Assert.Equal(frames[0], frames[1]));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(0.5)]
    public void A_failure_is_told_once_by_whoever_waits_for_it(double seconds)
    {
        IEnumerator<Wait?> Failure()
        {
            // With 0 nothing is waited for, and the failure comes while Run is still starting the
            // routine, before anybody can wait for it. It must still be told only once.
            if (seconds > 0) yield return Wait.Seconds(seconds);
            throw new InvalidOperationException("Trouble.");
        }

        IEnumerator<Wait?> Outer()
        {
            yield return null;
            yield return runner.Run(Failure());
        }

        runner.Run(Outer());
        host.Run(2);
        Assert.Single(host.Problems);
    }

    [Fact]
    public void Routines_stop_with_their_component_and_clean_up()
    {
        IEnumerator<Wait?> Steps()
        {
            try
            {
                while (true) yield return null;
            }
            finally
            {
                diary.Add("cleaned up");
            }
        }

        var routine = runner.Run(Steps());
        host.StepFrame();
        // Stops the routine and runs its finally block at once, without another frame.
        runner.Node.Active = false;
        Assert.True(routine.Stopped);
        Assert.Equal(["cleaned up"], diary);
    }

    [Fact]
    public void Steps_that_end_their_own_routine_clean_up_with_all_they_had()
    {
        Routine? routine = null;
        IEnumerator<Wait?> Use(string name, Wait? then)
        {
            using var used = new MemoryStream();
            try
            {
                // The inner routine waits a frame here. Run starts the steps at once, so without
                // that wait Stop would be called before the variable is set.
                yield return then;
                // The steps are in the middle of running and can't be cleaned up yet: they go on
                // to their next yield or end, hence the entry that follows.
                routine!.Stop();
                diary.Add($"{name} goes on");
            }
            finally
            {
                // Throws if the stream is already closed, and so proves that the finally block
                // runs before the using lets go of it.
                used.WriteByte(1);
                diary.Add($"{name} cleaned up");
            }
        }

        routine = runner.Run(Use("outer", Wait.For(Use("inner", null))));
        host.Run(0.1);
        Assert.Empty(host.Problems);
        // The inner routine cleans up before the outer one that waits for it, and the outer never
        // gets past its yield.
        Assert.Equal(["inner goes on", "inner cleaned up", "outer cleaned up"], diary);
    }

    [Fact]
    public void A_routine_that_fails_to_clean_up_stops_nobody_else()
    {
        static IEnumerator<Wait?> Steps()
        {
            try
            {
                yield return Wait.Seconds(1);
            }
            finally
            {
                // Thrown while the node is being destroyed. It must end neither the removal of the
                // other node nor the clean-up of its routine.
                throw new InvalidOperationException("Trouble.");
            }
        }

        var (first, second) = (runner.Node.Add("First"), runner.Node.Add("Second"));
        foreach (var node in new[] { first, second }) node.Add<Runner>().Run(Steps());
        runner.Node.DestroyChildren();
        Assert.Empty(runner.Node.Children);
        Assert.False(second.Get<Runner>()!.Exists);
        // One for each routine, so the second was cleaned up although the first had failed.
        Assert.Equal(2, host.Problems.Count);
    }

    [Fact]
    public void Waits_know_tasks_conditions_fixed_steps_and_the_end_of_the_frame()
    {
        var task = new TaskCompletionSource();
        var open = false;

        IEnumerator<Wait?> Steps()
        {
            // A task can be yielded directly, and the routine goes on in a frame after it has
            // ended.
            yield return task.Task;
            diary.Add("task");
            yield return Wait.Until(() => open);
            diary.Add("condition");
            yield return Wait.FixedStep;
            diary.Add("fixed step");
            yield return Wait.EndOfFrame;
            diary.Add("end of frame");
        }

        runner.Run(Steps());
        host.StepFrame();
        Assert.Empty(diary);
        task.SetResult();
        host.StepFrame();
        Assert.Equal(["task"], diary);
        open = true;
        host.StepFrame();
        // Two frames are enough for the condition, the fixed step and the end of the frame
        // together.
        host.StepFrame();
        Assert.Equal(["task", "condition", "fixed step", "end of frame"], diary);
    }

    [Fact]
    public void What_follows_an_await_runs_on_the_main_thread()
    {
        async Task Work()
        {
            var thread = Environment.CurrentManagedThreadId;
            // The work itself must be on another thread, or coming back would prove nothing.
            await Task.Run(() => Assert.NotEqual(thread, Environment.CurrentManagedThreadId));
            Assert.Equal(thread, Environment.CurrentManagedThreadId);
            var before = Time.Real;
            // Waits by the virtual clock, so five minutes pass as some 300 frames of one second.
            // The range below leaves room for two of them.
            await Task.Delay(TimeSpan.FromMinutes(5), Time.Provider);
            Assert.InRange(Time.Real - before, 300, 302);
        }

        host.FrameSeconds = 1;
        host.Await(Work());
    }

    [Fact]
    public void Tweens_ease_repeat_and_turn_round()
    {
        var values = new List<double>();
        var tween = runner.Animate(0.4, values.Add).With(Ease.Linear);
        (tween.Repeats, tween.BackAndForth) = (2, true);
        host.Run(1);
        Assert.Equal([0.25, 0.5, 0.75, 1, 0.75, 0.5, 0.25, 0], values.Take(8), (a, b) => Math.Abs(a - b) < 1e-6);
        Assert.True(tween.Ended);

        values.Clear();
        tween = runner.Animate(1, values.Add).With(Ease.Linear);
        host.Run(0.5);
        // Half way, it turns and needs only the 0.5 s it has used to get back to 0. That makes 5
        // and 5 values, or one more by rounding, and none in the rest of the second.
        tween.Reverse();
        host.Run(1);
        Assert.Equal(0, values[^1], 1e-6);
        Assert.InRange(values.Count, 10, 11);
    }

    [Fact]
    public void A_time_scale_of_0_freezes_what_counts_in_scaled_time()
    {
        Time.Scale = 0;
        var moved = 0.0;
        // The share stays 0 although the host runs for twice the length of the tween.
        runner.Animate(1, share => moved = share);
        host.Run(2);
        Assert.Equal(0, moved);
    }

    [Fact]
    public void Every_ease_leads_from_start_to_end()
    {
        foreach (var ease in Enum.GetValues<Ease>())
        {
            Assert.Equal(0, ease.At(0), 1e-9);
            Assert.Equal(1, ease.At(1), 1e-9);
            // An ease may overshoot on its way, but only by half; the two ends must be exact.
            Assert.InRange(ease.At(0.5), -0.5, 1.5);
        }
    }
}
