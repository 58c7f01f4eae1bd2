/*
 * Plays poses, sequences and a spinning component on a headless host whose frames last 0.1 s, and
 * checks position, scale and angle after known spans of time. The constructor shows a scene with
 * one Actor, whose node the acts move; xUnit creates the class anew for a test, so no state is
 * carried from one to the next. An act becomes a routine through Play and actor.Run, and goes on
 * while the host steps frames.
 */
using System.Numerics;

namespace Quarl.Host.Tests;

public sealed class SequenceTests : IDisposable
{
    private sealed class Actor : Component;

    private readonly HeadlessHost host = new() { FrameSeconds = 0.1 };
    private readonly Actor actor;

    public SequenceTests() => actor = host.Show(root => root.Add<Actor>()).Root.Get<Actor>()!;

    private Node Node => actor.Node;

    public void Dispose() => host.Dispose();

    [Fact]
    public void A_pose_takes_the_pace_of_who_refers_to_it_else_its_own_else_its_groups_else_none()
    {
        Change turn = seconds => actor.Turn(90, seconds);
        var group = new Sequence("poses", new Pose("own", turn) { Pace = new(0.4) }, new Pose("group's", turn)) { Pace = new(0.6) };

        Assert.Equal(0.2, Time(new Reference(group, "own") { Pace = new(0.2) }));
        Assert.Equal(0.8, Time(new Sequence("", new Reference(group, "own")) { AtOnce = true, Pace = new(0.8) }));
        Assert.Equal(0.4, Time(new Reference(group, "own")));
        Assert.Equal(0.6, Time(new Reference(group, "group's")));
        Assert.Equal(0, Time(new Pose("", turn)));
        Assert.InRange(Time(new Pose("", turn) { Pace = new(0.2, Delay: 0.3) }), 0.4, 0.5);

        // Counts frames until the turn has reached 90 degrees and returns seconds: two frames give
        // 0.2. The calls share one node, hence the reset to 0. Without a pace the turn is complete
        // before the first frame, which gives 0.
        double Time(Act act)
        {
            Node.Rotation = 0;
            var routine = actor.Run(act.Play(actor));
            var frames = 0;
            for (; Node.Rotation < 90; frames++) host.StepFrame();
            host.Run(0.3);
            Assert.True(routine.Ended);
            return frames / 10.0;
        }
    }

    [Fact]
    public void A_sequence_plays_its_steps_in_order_and_waits_at_an_event()
    {
        var goesOn = false;
        var sequence = new Sequence(
            "intro",
            new Step("in", seconds => actor.Move(new(10, 0), seconds), seconds => actor.Grow(new(2, 2), seconds)) { InTurn = true },
            new Event("read", () => Wait.Until(() => goesOn)),
            new Sequence("empty"),
            new Step("out", seconds => actor.Move(Vector2.Zero, seconds)));

        var playing = actor.Run(sequence.Play(actor));
        host.Run(0.4);
        Assert.Equal((10, false), (Node.Position.X, Node.Scale.X >= 2));
        host.Run(5);
        Assert.Equal((10, 2, false), (Node.Position.X, Node.Scale.X, playing.Ended));
        goesOn = true;
        host.Run(1);
        Assert.Equal((0, true), (Node.Position.X, playing.Ended));

        var together = actor.Run(new Sequence("together", new Event("heard", () => Wait.Until(() => false)), new Step("short")) { AtOnce = true }.Play(actor));
        host.Run(0.5);
        Assert.True(together.Ended);

        // The event would let the sequence pass now, as goesOn is still true. That X stays at 10
        // shows that only the named step was played.
        actor.Run(sequence.Play(actor, "in"));
        host.Run(1);
        Assert.Equal(10, Node.Position.X);
        Assert.True(actor.Run(sequence.Play(actor, "nowhere")).Ended);
        Assert.Contains("nowhere", Assert.Single(host.Problems).Message);
    }

    [Fact]
    public void Something_that_turns_keeps_its_angle_when_it_stops_and_begins_anew()
    {
        var rotation = Node.Add(new ContinuousRotation { Factor = 0.5 });
        host.Run(1);
        Assert.InRange(Node.Rotation, 44, 56);
        rotation.StopSpin();
        var angle = Node.Rotation;
        host.Run(1);
        Assert.Equal(angle, Node.Rotation);
        rotation.StartSpin();
        // At about 50 degrees per second, one frame gives about 5. Going on from the old angle
        // would give about 55.
        host.StepFrame();
        Assert.InRange(Node.Rotation, 4, 6);
    }
}
