/*
 * Tests components that act on a scene object over several frames, in a headless host stepped by
 * hand at 0.1 s a frame. Most tests start runs on the channel of the node "Thing" and compare the
 * calls list with the expected sequence. Diary and the callbacks in Activate write that list, so
 * it shows the order of steps and endings. Other tests look at the node itself, at clicks and at
 * start-up work done in the background.
 */
using System.Numerics;
using Quarl.Host;
using Quarl.Utility.Kiln;

namespace Quarl.Core.Tests;

public sealed class ChannelTests : IDisposable
{
    private readonly List<string> calls = [];
    private readonly HeadlessHost host = TestHost.Start(root => root.Add("Thing").Add<LerpGameObjectChannel>());

    private LerpGameObjectChannel Channel => host.Find("Thing").Get<LerpGameObjectChannel>()!;

    public void Dispose() => host.Dispose();

    private sealed class Diary(string name, List<string> calls) : ILerpAction<Node>
    {
        public void Initialize(Node target) => calls.Add($"{name} begins");

        /// <summary>
        /// Gets the elapsed share of the duration, rounded to two decimals so that sums of frame
        /// times compare cleanly.
        /// </summary>
        public void CallAction(float t) => calls.Add($"{name} {t:0.##}");
    }

    /// <summary>
    /// The ending is noted before the given callback runs, so a run started from that callback is
    /// listed after it.
    /// </summary>
    private void Activate(string name, float duration, Action? finished = null, Action? interrupted = null) => Channel.Activate(
        duration, new Diary(name, calls), null,
        _ =>
        {
            calls.Add($"{name} finished");
            finished?.Invoke();
        },
        _ =>
        {
            calls.Add($"{name} interrupted");
            interrupted?.Invoke();
        });

    [Fact]
    public void A_run_goes_from_0_to_1_and_the_next_may_begin_at_its_end()
    {
        // Frames of 0.1 s in a run of 0.25 s give steps of 0.4. The last step isn't cut to 1 but
        // arrives as 1.2.
        Activate("fade", 0.25f, finished: () => Activate("hold", 0.1f));
        host.StepFrames(6);

        Assert.Equal(["fade begins", "fade 0", "fade 0.4", "fade 0.8", "fade 1.2", "fade finished",
            "hold begins", "hold 0", "hold 1", "hold finished"], calls);
    }

    [Theory]
    [InlineData(false), InlineData(true)]
    public void A_new_run_takes_over_the_one_step_under_way(bool killed)
    {
        Activate("old", 1);
        host.StepFrame();
        if (killed) Channel.Kill();
        // The old run is interrupted without a step at 0.2. The new one waits for that, so its
        // first step is already 0.1 / 0.2 = 0.5 and it has no step at 0. A Kill beforehand makes
        // no difference.
        Activate("new", 0.2f);
        host.StepFrames(5);

        Assert.Equal(["old begins", "old 0", "old 0.1", "old interrupted", "new begins", "new 0.5", "new 1", "new finished"], calls);
    }

    [Fact]
    public void A_run_is_killed_in_the_next_frame_or_at_once()
    {
        Activate("first", 1);
        Channel.Kill();
        // Kill by itself calls nothing: the step at 0.1 and the interruption come with the
        // following frames.
        Assert.Equal(["first begins", "first 0"], calls);
        host.StepFrames(2);
        Activate("second", 1);
        Channel.HardKill();
        // Killing twice must not report a second interruption.
        Channel.HardKill();
        host.StepFrames(2);

        Assert.Equal(["first begins", "first 0", "first 0.1", "first interrupted",
            "second begins", "second 0", "second 0.1", "second interrupted"], calls);
    }

    [Fact]
    public void A_channel_works_again_after_its_object_was_hidden()
    {
        Activate("hidden", 1);
        host.Find("Thing").Active = false;
        host.StepFrame();
        // A hidden node is found only when inactive ones are asked for.
        host.Scenes.Find("Thing", inactive: true)!.Active = true;
        Activate("shown", 0.1f);
        host.StepFrames(2);

        Assert.Equal(["hidden begins", "hidden 0", "hidden interrupted", "shown begins", "shown 0", "shown 1", "shown finished"], calls);
    }

    [Fact]
    public void An_image_fades_to_the_complement_of_its_opacity()
    {
        // Opacity goes from 0.25 to 1 - 0.25 = 0.75, so it is 0.5 after one of two frames. The
        // colour itself stays, and further frames change nothing.
        var image = host.Find("Thing").Add(new Box { Tint = new Color(0.2f, 0.4f, 0.6f, 0.25f) });
        image.Node.Add<LerpImageChannel>().Activate(0.2f, new FadeImageAlpha());
        host.StepFrame();
        Assert.Equal(new Color(0.2f, 0.4f, 0.6f, 0.5f), image.Tint);
        host.StepFrames(3);
        Assert.Equal(new Color(0.2f, 0.4f, 0.6f, 0.75f), image.Tint);
    }

    [Fact]
    public void An_object_moves_at_a_constant_speed()
    {
        var node = host.Find("Thing");
        var start = node.LocalPosition;
        // Five frames make 0.5 s, and 0.5 * (10, -20) = (5, -10). The vector is thus a speed per
        // second, independent of the duration of 10.
        Channel.Activate(10, null, new ContinuousTranslation(new Vector2(10, -20)));
        host.StepFrames(5);
        Assert.Equal(start + new Vector2(5, -10), node.LocalPosition);
    }

    [Fact]
    public void A_click_reaches_the_callback_of_the_moment()
    {
        var node = host.Find("Thing");
        node.Add<Box>();
        var channel = node.Add<ClickObjectChannel>();
        // Pressed before, during and after the time a callback is set; just the middle press may
        // be noted.
        host.Press(node);
        channel.Activate(target => calls.Add(target.Name));
        host.Press(node);
        channel.StripCallback();
        host.Press(node);
        Assert.Equal(["Thing"], calls);
    }

    [Fact]
    public void An_object_can_move_to_its_place_and_hide_when_it_is_created()
    {
        var node = host.Find("Thing").Add("Template").At(Align.UpperLeft, new Vector2(50), new Vector2(10));
        // The component acts as soon as it is added, with no frame in between, so its option has
        // to be set beforehand.
        node.Add(new MoveToZeroZeroOnAwake { disableOnAwake = true });
        Assert.Equal((Vector2.Zero, Vector2.Zero, false), (node.OffsetMin, node.OffsetMax, node.Active));
    }

    private sealed class Unpacking(bool needed, Func<bool> work, List<string> calls) : AsyncInitTask
    {
        protected override bool PrepareRun() => needed;

        protected override Task<bool> ExecuteTask() => Task.Run(work);

        /// <summary>
        /// Also notes Running, which is still true while this is called.
        /// </summary>
        protected override void FinishedRunning(bool runSuccessful) => calls.Add($"finished {runSuccessful}, {Running}");
    }

    [Fact]
    public void Start_up_work_ends_on_the_main_thread()
    {
        var node = host.Find("Thing");
        node.Add(new Unpacking(false, () => true, calls));
        node.Add(new Unpacking(true, () => throw new IOException("Full."), calls));
        node.Add(new Unpacking(true, () => true, calls));
        // The failing and the succeeding task may end in either order, so both are waited for. The
        // unneeded one leaves no entry, and the failing one appears among the problems instead of
        // in calls.
        host.Await(() => calls.Count > 0 && host.Problems.Count > 0);

        Assert.Equal(["finished True, True"], calls);
        Assert.IsType<IOException>(Assert.Single(host.Problems).Exception);
    }
}
