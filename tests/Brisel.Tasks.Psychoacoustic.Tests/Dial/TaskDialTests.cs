/*
 * Tests the dial by itself, without a task around it. The constructor builds one in a headless
 * host, and each test sets it up through Initialize with the number of steps, the first step and
 * the part of a turn that one step takes. Buttons and dragging then move it, and GetCurrentStep
 * tells where it stands.
 */
using System.Numerics;
using Quarl.Host;

namespace Brisel.Tasks.Psychoacoustic.Tests;

public sealed class TaskDialTests : IDisposable
{
    private readonly HeadlessHost host = new();
    private readonly TaskDial dial;

    public TaskDialTests()
    {
        // Filled inside the callback, which has to run before Show returns, since the field is set
        // right after it.
        TaskDial? shown = null;
        host.Show(root =>
        {
            var node = root.Add("Dial");
            node.Size = new(800);
            shown = node.Add<TaskDial>();
        });
        dial = shown!;
    }

    public void Dispose() => host.Dispose();

    /// <summary>A quarter of a turn for each of five steps.</summary>
    [Theory]
    [InlineData(false, "0 1 2 3 4 4 4 4 4 4")]
    [InlineData(true, "0 1 2 3 4 3 2 1 0 1")]
    public void Each_tap_is_one_step_up_to_the_end_or_back_again(bool maskBounds, string steps)
    {
        dial.Initialize(maskBounds, 5, 0, 0.25);
        // The step is read before the tap, so the first number is the starting step. With five
        // steps the dial stays at 4, or with masked bounds turns back there and again at 0.
        Assert.Equal(steps, string.Join(' ', Enumerable.Range(0, 10).Select(_ =>
        {
            var step = dial.GetCurrentStep();
            Tap(DialButton.Right);
            return step;
        })));
    }

    /// <summary>A thousand angles that can't be told exactly.</summary>
    [Fact]
    public void No_step_is_lost_to_a_rounding_error()
    {
        // The angle of a step is a product that a double can't always hold exactly. If it came out
        // a trifle too small and were cut off, the dial would report the step below.
        foreach (var rotations in new[] { 0.05, 0.1 / 3, 0.000125 })
        {
            for (var step = 0; step < 1000; step++)
            {
                dial.Initialize(maskBounds: false, 1000, step, rotations);
                Assert.Equal(step, dial.GetCurrentStep());
            }
        }
    }

    [Fact]
    public void Who_holds_a_button_turns_on_and_who_holds_both_stops()
    {
        dial.Initialize(maskBounds: false, 1000, 500, 0.01);
        dial.HoldButton(DialButton.Left, true);
        host.Run(3);
        dial.HoldButton(DialButton.Right, true);
        // A step is 0.01 of a turn, or 3.6 degrees. Speeding up covers 2 s * 55 = 110 degrees and
        // the last second 100, so the dial goes down by about 58 steps, from 500 to about 442.
        var stopped = dial.GetCurrentStep();
        // From 10 to 100 degrees a second in two seconds, and one more second: 210 degrees.
        Assert.Equal(500 - 210 / 3.6, stopped, 1.5);
        host.Run(1);
        // No frame passes between the two releases, so the right button is never held alone long
        // enough to turn the dial.
        dial.HoldButton(DialButton.Left, false);
        dial.HoldButton(DialButton.Right, false);
        Assert.Equal(stopped, dial.GetCurrentStep());
    }

    [Fact]
    public void The_knob_follows_the_finger()
    {
        dial.Initialize(maskBounds: false, 8, 3, 0.125);
        var knob = dial.Node.Find("Knob")!;
        var (centre, from) = (dial.Node.WorldPosition, knob.WorldPosition - dial.Node.WorldPosition);
        // A little more than a quarter of a turn, clockwise.
        host.Drag(knob.WorldPosition, centre + Vector2.Transform(from, Matrix3x2.CreateRotation(-1.6f)));
        // 1.6 radians are about 92 degrees, and a step is 45, so the knob moves two steps on from
        // 3.
        Assert.Equal(5, dial.GetCurrentStep());
    }

    private void Tap(DialButton button)
    {
        // The frame between pressing and letting go is what lets the dial notice the tap.
        dial.HoldButton(button, true);
        host.StepFrame();
        dial.HoldButton(button, false);
    }
}
