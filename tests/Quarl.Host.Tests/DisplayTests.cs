/*
 * Runs a coroutine on a component in a headless host to check that Wait.Shown counts only time in
 * which the clock runs.
 */
namespace Quarl.Host.Tests;

public class DisplayTests
{
    /// <summary>Puts something on the screen for a while.</summary>
    internal sealed class Shower(IEnumerator<Wait?> steps) : Component
    {
        protected override void OnStarted() => Run(steps);
    }

    [Fact]
    public void A_stopped_clock_takes_its_time_from_what_is_shown()
    {
        using var host = new HeadlessHost();
        var ended = false;
        IEnumerator<Wait?> Steps()
        {
            yield return Wait.Shown(1);
            ended = true;
        }

        host.Show(root => root.Add(new Shower(Steps())));
        host.Run(0.5);
        host.Engine.Clock.Stopped = true;
        host.Run(10);
        host.Engine.Clock.Stopped = false;
        // Shown so far is 0.5 + 0.4 = 0.9 of the second; the 10 seconds under the stopped clock
        // must add nothing.
        host.Run(0.4);
        Assert.False(ended);
        host.Run(0.1);
        Assert.True(ended);
    }
}
