/*
 * Checks the helpers that run work over several frames, choose the frame rate and tell the time.
 * Each test gets a host of its own, whose clock moves only when a frame is stepped, 0.1 seconds at
 * a time by default, so the expected times are exact without waiting. Callbacks write into the
 * shared list of calls, and the order and content of that list are what most tests compare.
 */
using Quarl.Host;
using Quarl.Utility;
using static Quarl.Utility.FramerateManager;

namespace Quarl.Core.Tests;

public sealed class TimeTests : IDisposable
{
    private readonly HeadlessHost host = TestHost.Start();
    private readonly List<string> calls = [];

    public void Dispose() => host.Dispose();

    [Fact]
    public void A_function_runs_in_a_later_frame_and_not_after_its_scene()
    {
        CoroutineUtility.RunFunctionAfterTime(0, () => calls.Add("soon"));
        CoroutineUtility.RunFunctionAfterTime(0.25f, () => calls.Add("later"));
        Assert.Empty(calls);
        host.StepFrame();
        Assert.Equal(["soon"], calls);
        // The delay of 0.25 seconds falls between two frames, so the function runs in the third
        // one, at 0.3.
        host.StepFrames(2);
        Assert.Equal(["soon", "later"], calls);

        CoroutineUtility.RunFunctionAfterTime(0, () => calls.Add("too late"));
        // Showing a scene drops what still waits in the one before it. That includes the function
        // asked for while the new scene is being built, but not the one asked for after Show has
        // returned.
        host.Show(_ => CoroutineUtility.RunFunctionAfterTime(0.1f, () => calls.Add("old scene")));
        CoroutineUtility.RunFunctionAfterTime(0, () => calls.Add("new scene"));
        host.StepFrames(3);
        Assert.Equal(["soon", "later", "new scene"], calls);
    }

    [Fact]
    public void Countdowns_tell_every_frame()
    {
        host.FrameSeconds = 0.3;
        void Tick(float seconds) => calls.Add($"{seconds:0.0}");
        CoroutineUtility.Mono.Run(CoroutineUtility.TimedCoroutineBackwardsTime(1, Tick, () => calls.Add("down")));
        host.StepFrames(5);
        CoroutineUtility.Mono.Run(CoroutineUtility.TimedCoroutineForwardTime(1, Tick, () => calls.Add("up")));
        host.StepFrames(5);

        // Four frames of 0.3 are needed to pass 1 second. The last tick is not clamped, so it
        // tells -0.2 or 1.2 before the closing call.
        Assert.Equal(["0.7", "0.4", "0.1", "-0.2", "down", "0.3", "0.6", "0.9", "1.2", "up"], calls);
    }

    [Theory]
    [InlineData(true, "b 0.2", "a 0.3", "all 0.3")]
    [InlineData(false, "a 0.4", "b 0.6", "all 0.6")]
    public void Groups_of_steps_take_their_own_time(bool together, params string[] expected)
    {
        // Waits end on whole frames. Together, 0.19 takes two frames and 0.29 takes three. One
        // after another, the first ends at 0.4 and the second two frames later, at 0.6.
        var start = Time.Now;
        Action Note(string name) => () => calls.Add($"{name} {Time.Now - start:0.0}");
        IEnumerator<Wait?>[] steps =
            [CoroutineUtility.TimedCoroutine(0.29f, Note("a")), CoroutineUtility.TimedCoroutine(0.19f, Note("b"))];
        CoroutineUtility.Mono.Run(CoroutineUtility.RunRoutines(steps, together, Note("all")));
        host.StepFrames(10);

        Assert.Equal(expected, calls);
    }

    [Fact]
    public void The_fastest_pace_that_is_asked_for_holds()
    {
        var manager = Instance;
        Assert.Equal(30, host.Engine.TargetFrameRate);
        // With no request the rate is 30, which is no lower limit: a lone idle request brings it
        // down to 15.
        var idle = manager.RequestRunSpeed(ApplicationRunSpeed.Idle);
        Assert.Equal(15, host.Engine.TargetFrameRate);
        var adjuster = host.Scenes.Active!.Root.Add<FramerateAdjuster>();
        Assert.Equal(60, host.Engine.TargetFrameRate);
        adjuster.Destroy();
        Assert.Equal(15, host.Engine.TargetFrameRate);
        manager.ReleaseAllRunSpeedRequests();
        // A token that was already released with all others is accepted silently, while a number
        // never handed out is reported as a problem.
        manager.ReleaseRunSpeed(idle);
        Assert.Equal(30, host.Engine.TargetFrameRate);
        Assert.Empty(host.Problems);
        manager.ReleaseRunSpeed(int.MaxValue);
        Assert.Single(host.Problems);
    }

    [Fact]
    public void Old_tokens_leave_a_new_manager_alone()
    {
        var old = Instance.RequestRunSpeed(ApplicationRunSpeed.Realtime);
        host.Scenes.Active!.Root.Add<FramerateManager>();
        // Both managers have now given out a token for the same speed. Releasing the first one
        // must not cancel this request, or the rate would leave 60.
        Instance.RequestRunSpeed(ApplicationRunSpeed.Realtime);
        Instance.ReleaseRunSpeed(old);

        Assert.Equal(60, host.Engine.TargetFrameRate);
        Assert.Empty(host.Problems);
    }

    [Fact]
    public void Time_stamps_count_milliseconds_since_1970()
    {
        var before = Epoch.Time;
        host.StepFrames(3);
        Assert.Equal(300, Epoch.Time - before, 0.01);
        Assert.Equal(Time.EpochMilliseconds, Epoch.Time, 1.0);
    }
}
