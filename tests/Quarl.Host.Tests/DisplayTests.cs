using Quarl.Host.Platform;

namespace Quarl.Host.Tests;

public class DisplayTests
{
    private sealed class Shower(IEnumerator<Wait?> steps) : Component
    {
        protected override void OnStarted() => Run(steps);
    }

    /// <summary>The real loop in front of a display that takes a picture at each refresh, if it is ready by then.</summary>
    [Theory]
    [InlineData(60)]
    [InlineData(75)]
    [InlineData(144)]
    public void What_is_shown_for_a_moment_is_seen_for_the_nearest_number_of_refreshes(int rate)
    {
        var time = new VirtualTime(new(2026, 1, 5, 9, 0, 0, TimeSpan.Zero));
        var random = new Random(1);
        using var platform = new MemoryPlatform(time) { RefreshRate = rate };
        platform.DrawingTime = () => 0.95 * random.NextDouble() / rate;
        using var engine = new Engine(platform, new() { Time = time, DataFolder = Path.GetTempPath() });
        engine.Display.EveryRefresh = true;

        double[] durations = [0.048, 0.128, 0.2, 0.45, 1 / 60.0];
        var shown = false;
        List<(bool Shown, double Time)> seen = [];
        List<double> onsets = [];
        platform.Shown += () =>
        {
            if (seen.Count == 0 || seen[^1].Shown != shown) seen.Add((shown, engine.Clock.Real));
        };
        IEnumerator<Wait?> Steps()
        {
            foreach (var duration in Enumerable.Repeat(durations, 20).SelectMany(each => each))
            {
                yield return Wait.Shown(0.1);
                shown = true;
                var onset = new Onset();
                yield return onset;
                onsets.Add(onset.Time);
                yield return onset.After(duration);
                shown = false;
            }
            yield return Wait.Shown(0.1);
            engine.Quit();
        }

        engine.Scenes.Register("Shower", root => root.Add(new Shower(Steps())));
        engine.Scenes.Load("Shower");
        engine.Run();

        var lasted = seen.Zip(seen.Skip(1)).Where(change => change.First.Shown).Select(change => change.Second.Time - change.First.Time);
        Assert.Equal(
            Enumerable.Repeat(durations, 20).SelectMany(each => each).Select(duration => (int)Math.Round(duration * rate)),
            lasted.Select(duration => (int)Math.Round(duration * rate)));
        Assert.All(seen.Where(change => change.Shown).Zip(onsets), onset => Assert.Equal(onset.First.Time, onset.Second, 1e-6));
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
        host.Run(0.4);
        Assert.False(ended);
        host.Run(0.1);
        Assert.True(ended);
    }
}
