/*
 * Builds small scenes in a HeadlessHost and checks the life of nodes and components: hook order,
 * loading, failures, fixed steps, placement and threads. A test fills its scene in a callback
 * given to Show or Register, moves time on with StepFrame, Run or a helper of the host, and then
 * looks at what came of it. The private components are probes: they write to a list that the test
 * passed in, count their calls, or throw on purpose. Time is simulated, so even ten minutes of
 * frames cost little.
 */
using System.Numerics;

namespace Quarl.Host.Tests;

public class SceneTests
{
    private sealed class Witness(List<string> diary) : Component
    {
        protected override void OnCreated() => Write("created");

        protected override void OnEnabled() => Write("enabled");

        protected override void OnStarted() => Write("started");

        protected override void OnFixedStep() => Write("fixed step");

        protected override void OnFrame() => Write("frame");

        protected override void OnLateFrame() => Write("late frame");

        protected override void OnDisabled() => Write("disabled");

        protected override void OnQuit() => Write("quit");

        protected override void OnDestroyed() => Write("destroyed");

        private void Write(string hook)
        {
            // Repeats in a row count once, so three frames leave one "frame". The expected lists
            // thus give the order of hooks, not how often each of them ran.
            if (diary.LastOrDefault() != hook) diary.Add(hook);
        }
    }

    private sealed class Troubled : Component
    {
        public int Frames { get; private set; }

        protected override void OnFrame()
        {
            Frames++;
            // Thrown after counting, so Frames tells how often the hook was called although it
            // failed each time.
            throw new InvalidOperationException("Trouble.");
        }
    }

    private sealed class Sleeper : Component
    {
        public int Standstills { get; private set; }

        protected override void OnStoodStill() => Standstills++;
    }

    /// <summary>A frame may take as long as it is meant to.</summary>
    [Theory]
    [InlineData(4, 0, 0)]
    [InlineData(6, 0, 1)]
    [InlineData(0, 6, 1)]
    [InlineData(0, 0, 0)]
    public void A_device_that_slept_or_stood_still_says_so(double asleep, double still, int told)
    {
        using var host = new HeadlessHost();
        Sleeper sleeper = null!;
        var pressed = 0;
        host.Show(root =>
        {
            sleeper = root.Add<Sleeper>();
            root.Button("Now", () => pressed++).ActsOnPress = true;
        });
        host.Run(0.5);
        var played = host.Engine.Clock.Played;
        // The limit lies between the cases: 4 seconds asleep go unmentioned, 6 are told once.
        if (asleep > 0) host.Sleep(asleep);
        // Somebody presses, because nothing happens.
        if (still > 0) host.PointerDown(host.Find("Now").WorldCorners()[0] + new Vector2(9), pointer: 0);
        if (still > 0) host.StandStill(still);
        // The time lost must not be made up for: at most 0.1 seconds may pass on the engine's
        // clock, even after 6 seconds of standing still.
        Assert.InRange(host.Engine.Clock.Played - played, 0, 0.1);
        // Ten frames of 60 seconds follow. They are as long as intended, so they must not raise
        // the count of standstills.
        host.FrameSeconds = 60;
        host.Run(600);
        host.FrameSeconds = 0.01;
        host.Run(1);
        // The press made before the standstill must not reach the button afterwards, hence 0 in
        // all cases.
        Assert.Equal((told, 0), (sleeper.Standstills, pressed));
    }

    [Fact]
    public void Hooks_run_in_their_order()
    {
        var diary = new List<string>();
        var host = new HeadlessHost();
        host.Show(root =>
        {
            var node = root.Add("Sleeper");
            node.Active = false;
            node.Add(new Witness(diary));
        });
        Assert.Empty(diary);

        // The node is still inactive, so the search has to include such nodes. Switching it on
        // runs the first two hooks at once, before any frame.
        host.Scenes.Find("Sleeper", inactive: true)!.Active = true;
        Assert.Equal(["created", "enabled"], diary);

        host.StepFrame();
        // Disposed by hand instead of by a using declaration, because the hooks of the end are
        // part of what is compared below.
        host.Dispose();
        Assert.Equal(["created", "enabled", "started", "fixed step", "frame", "late frame", "quit", "disabled", "destroyed"], diary);
    }

    [Fact]
    public void What_was_never_active_ends_too()
    {
        var diary = new List<string>();
        using var host = new HeadlessHost();
        host.Show(root =>
        {
            var sleeper = root.Add("Sleeper");
            sleeper.Active = false;
            sleeper.Add(new Witness(diary));
        });
        // Destroying the children while the host still runs keeps OnQuit out of this. A component
        // that was never created or enabled gets no OnDisabled, only OnDestroyed.
        host.Scenes.Active!.Root.DestroyChildren();
        Assert.Equal(["destroyed"], diary);
    }

    [Fact]
    public void A_load_replaces_or_adds_and_lasting_nodes_stay()
    {
        using var host = new HeadlessHost();
        host.Scenes.Register("First", root => root.Add("One"));
        host.Scenes.Register("Second", root => root.Add("Two"));
        host.Load("First");
        var one = host.Scenes.Find("One")!;
        // Lies in the lasting scene, which the Load further down must leave alone while it removes
        // "First" and its node.
        host.Scenes.Lasting.Root.Add("Kept");

        host.Scenes.LoadOnTop("Second");
        // LoadOnTop is only a request here; the step gives it a frame to happen in. The scene that
        // came last is then the active one.
        host.StepFrame();
        Assert.Equal(["First", "Second"], host.Scenes.Loaded.Select(scene => scene.Name));
        Assert.Equal("Second", host.Scenes.Active!.Name);

        host.Load("Second");
        Assert.Equal(["Second"], host.Scenes.Loaded.Select(scene => scene.Name));
        // The reference outlives its node, so Exists is how holders learn that it was destroyed.
        Assert.False(one.Exists);
        Assert.NotNull(host.Scenes.Find("Kept"));

        var before = host.Scenes.Active;
        host.Scenes.Reload(before);
        host.StepFrame();
        Assert.Equal("Second", host.Scenes.Active!.Name);
        // The name stays but the object is a new one, so references to a scene don't survive its
        // reload.
        Assert.NotSame(before, host.Scenes.Active);
        Assert.Throws<ArgumentException>(() => host.Load("Nowhere"));
    }

    [Fact]
    public void A_failing_hook_harms_only_itself()
    {
        using var host = new HeadlessHost();
        Troubled? troubled = null;
        var diary = new List<string>();
        host.Show(root =>
        {
            troubled = root.Add("Bad").Add<Troubled>();
            root.Add("Good").Add(new Witness(diary));
        });
        host.StepFrame();
        // Show and StepFrame together gave two frames. The second call proves that a component
        // isn't switched off after its hook has thrown.
        Assert.Equal(2, troubled!.Frames);
        Assert.Contains("late frame", diary);
        // The report names the path of the node, which is how the culprit is found.
        Assert.Contains("Shown/Bad", host.Problems[0].Message);
    }

    private sealed class Crooked : Component, IArranger
    {
        /// <summary>
        /// Runs during layout and not as a hook, so it tests whether failures are caught there as
        /// well.
        /// </summary>
        public void Arrange(Axis axis) => throw new InvalidOperationException("Trouble.");
    }

    [Fact]
    public void Whatever_fails_outside_of_hooks_leaves_the_loop_running()
    {
        using var host = new HeadlessHost();
        TextField? field = null;
        host.Show(root =>
        {
            field = root.Centered(600).Field("Name");
            root.Add("Crooked").Add<Crooked>();
        });
        static void Fail() => throw new InvalidOperationException("Trouble.");
        host.Engine.Input.KeyChanged += _ => Fail();
        host.Engine.Screen.Resized += Fail;
        field!.Changed += _ => Fail();
        // The tween's callback fails in the next frame, as does the layout.
        field.Animate(1, _ => Fail());

        host.StepFrame();
        host.Press("Name");
        host.Type("a");
        host.PressKey(Key.Right);
        host.Resize(1920, 1080);
        // The letter was taken although the handler of Changed threw.
        Assert.Equal("a", field.Text);
        // The layout, the tween, the typed letter, the key going down and up, the new size.
        Assert.Equal(6, host.Problems.Count);
    }

    [Fact]
    public void Fixed_steps_have_a_clock_of_their_own()
    {
        using var host = new HeadlessHost();
        var times = new List<double>();
        host.Show(root => root.Add(new Clock(times)));
        host.Run(0.5);
        Assert.Equal(0.002, times[0], 1e-9);
        // Pairs each time with the one after it, so all neighbours must lie one fixed step apart,
        // without drift or gaps.
        Assert.All(times.Zip(times.Skip(1)), pair => Assert.Equal(Time.FixedStep, pair.Second - pair.First, 1e-9));
        Assert.Equal(Time.Now, Time.FixedNow, 0.002);
    }

    private sealed class Clock(List<double> times) : Component
    {
        protected override void OnFixedStep() => times.Add(Time.FixedNow);
    }

    [Fact]
    public void A_node_keeps_its_place_on_the_screen_when_it_moves()
    {
        using var host = new HeadlessHost();
        Node? turned = null, node = null;
        host.Show(root =>
        {
            turned = root.Add("Turned").At(Align.LowerLeft, new(300, 200), new(400, 100));
            // Rotation and scale make the new parent's space differ in more than its origin, so
            // keeping the place takes more than shifting the position.
            turned.Rotation = 30;
            turned.Scale = new(2);
            node = root.Add("Node").At(Align.Center, new(50, 60), new(80, 40));
        });
        var before = node!.WorldCorners();
        node.MoveTo(turned, keepWorldPlace: true);
        foreach (var (then, now) in before.Zip(node.WorldCorners())) Assert.Equal(0, (then - now).Length(), 0.01f);
        // Without keepWorldPlace the local values stay as they are and are read in the root's
        // space, so the corners move.
        node.MoveTo(host.Scenes.Active!.Root);
        Assert.NotEqual(before[0], node.WorldCorners()[0]);
    }

    [Fact]
    public void Only_the_main_thread_changes_a_scene()
    {
        using var host = new HeadlessHost();
        Node scene = null!;
        host.Show(root => scene = root);

        // A node that belongs to no scene may be built on another thread.
        host.Await(Work.Run(() => new Node("Apart").Add("Child").Active = false));
        var change = Work.Run(() => scene.Add("Late"));
        // The failure happens on the worker and comes out where the work is awaited. The message
        // has to name Work.Run, so that the reader knows which code to look at.
        Assert.Contains("Work.Run", Assert.Throws<InvalidOperationException>(() => host.Await(change)).Message);
    }
}
