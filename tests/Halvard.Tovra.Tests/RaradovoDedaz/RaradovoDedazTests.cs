/*
 * Checks the game in which one hand taps for pictures while the other traces figures. Most tests
 * let a RaradovoDedazPlayer play a short stage and compare the stored logs with what the player
 * remembers of its own taps and figures. The last two need no player: they try the order of the
 * pictures and the marker on the line directly. How far beside the line the player traces is set
 * by Beside, so the errors in the logs can be predicted.
 */
using System.Globalization;
using System.Numerics;
using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Testing;
using Halvard.Tovra.RaradovoDedaz;

namespace Halvard.Tovra.Tests;

public sealed class RaradovoDedazTests : IDisposable
{
    private readonly TaskHost task = new(StageKind.Of<RaradovoDedazStageInfo, RaradovoDedazGame>());

    public void Dispose() => task.Dispose();

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_logs_hold_what_both_hands_did(bool byTouch)
    {
        // The player keeps 0.05 beside the line, and this distance must come back in the samples
        // and errors below.
        var player = new RaradovoDedazPlayer(task.Host, byTouch) { Beside = 0.05f };
        task.Play(player.Play, new RaradovoDedazStageInfo { TapTrialCount = 8, TntTrialCount = 12, TraceTrialCount = 4 });

        var cues = TaskHost.Logs("TovraRaradovoDedaz");
        // One log is from the practice and one from the game itself, each with the full number of
        // trials.
        Assert.Equal(2, cues.Length);
        // The diary holds each picture with the player's own decision, in the order shown, so a
        // lost, doubled or wrongly credited press makes the two lists differ.
        Assert.Equal(
            player.Diary.Select(memory => $"{memory}"),
            cues.SelectMany(log => log).Select(record => $"{(record!["cueShown"]!.GetValue<string>(), record["buttonPressed"]!.GetValue<bool>())}"));
        // CountBy keeps the order in which the conditions first appear, so this also checks that
        // tapping alone comes before both together.
        Assert.All(cues, log => Assert.Equal(
            ["Tap Only 8", "Tap & Trace 12"], log.CountBy(record => $"{record!["Condition"]}").Select(part => $"{part.Key} {part.Value}")));

        var traces = TaskHost.Logs("TovraRaradovoDedazTrace").SelectMany(log => log).ToArray();
        // Only pictures are pressed for, whatever the other hand completes meanwhile.
        Assert.All(cues.SelectMany(log => log).Concat(traces), record =>
            Assert.Equal((bool?)record!["buttonPressed"] ?? false, (double)record["NativeTouch"]! > 0));
        Assert.Equal(player.Figures, traces.Select(record => $"{record!["figure"]}"));
        // Four figures in practice and four in the game.
        Assert.Equal(8, traces.Count(record => $"{record!["Condition"]}" == "Trace Only"));
        // Except at corners, where the marker is a little ahead or behind.
        var samples = traces.SelectMany(record => record!["samples"]!.AsArray());
        // Samples without any distance traced come from before the start and are left out. Sorted,
        // the tenth and ninetieth parts in a hundred stand for all but the outliers at corners,
        // which gather at both ends.
        var distances = samples.Where(sample => (float)sample!["distanceTraced"]! > 0).Select(DistanceFromMarker).Order().ToArray();
        Assert.Equal(0.05, distances[distances.Length / 10], 0.001);
        Assert.Equal(0.05, distances[distances.Length * 9 / 10], 0.001);
        Assert.All(traces, record => Assert.Equal(0.05, (double)record!["meanAbsError"]!, 0.015));
        Assert.Empty(task.Host.Problems);

        static double DistanceFromMarker(JsonNode? sample) =>
            Vector2.Distance(Parse($"{sample!["userPoint"]}"), Parse($"{sample["expectedPoint"]}"));

        static Vector2 Parse(string point)
        {
            // The points are stored as "(x, y)" with a decimal point, whatever the language of the
            // machine.
            var parts = point.Trim('(', ')').Split(", ").Select(part => float.Parse(part, CultureInfo.InvariantCulture)).ToArray();
            return new(parts[0], parts[1]);
        }
    }

    /// <summary>Wherever the mouse was when a figure came, and whichever figures came.</summary>
    [Fact]
    public void To_tap_costs_nothing_where_it_makes_nobody_trace_worse()
    {
        var player = new RaradovoDedazPlayer(task.Host, byTouch: false) { Beside = 0.03f };
        // Many figures are traced in both conditions, so that the averages don't hang on which
        // ones came.
        task.Play(player.Play, new RaradovoDedazStageInfo { TapTrialCount = 0, TntTrialCount = 30, TraceTrialCount = 8, EnablePractice = false });
        var errors = TaskHost.Records("TovraRaradovoDedazTrace").ToLookup(record => $"{record!["Condition"]}", record => (double)record!["meanAbsError"]!);
        // The player traces equally well with and without tapping, so a difference above 0.004
        // would come from the measurement.
        Assert.Equal(errors["Trace Only"].Average(), errors["Tap & Trace"].Average(), 0.004);
    }

    [Theory]
    [InlineData(0, 4, 0, 1)]
    [InlineData(4, 0, 0, 3)]
    public void Practice_counts_the_taps_that_there_were_to_give(int taps, int traces, int both, int practices)
    {
        // This player never taps. Where there are no pictures to tap for, one practice is enough;
        // with four tap trials it is repeated until there were three.
        var player = new RaradovoDedazPlayer(task.Host, byTouch: true) { Think = _ => null };
        task.Play(player.Play, new RaradovoDedazStageInfo { TapTrialCount = taps, TraceTrialCount = traces, TntTrialCount = both });
        // Each practice leaves a record, and the game itself one more.
        Assert.Equal(practices + 1, TaskHost.Records("BatteryLog").Count);
    }

    [Fact]
    public void Whoever_doesnt_trace_is_shown_it_again_and_goes_on()
    {
        var player = new RaradovoDedazPlayer(task.Host, byTouch: false) { Beside = null };
        task.Play(player.Play, new RaradovoDedazStageInfo { TapTrialCount = 0, TntTrialCount = 0, TraceTrialCount = 2 });
        // Once in the tutorial and once after the practice without a trace. A third practice page
        // would mean that the player is held up.
        Assert.Equal(2, player.Pages.Count(page => page.Contains("moves the mouse along the line")));
    }

    /// <summary>A figure goes on after a break, while the pictures begin anew.</summary>
    [Fact]
    public void The_figure_that_was_interrupted_has_a_mark()
    {
        var player = new RaradovoDedazPlayer(task.Host, byTouch: false);
        task.Begin(new RaradovoDedazStageInfo { TapTrialCount = 0, TntTrialCount = 12, TraceTrialCount = 0, EnablePractice = false });
        // Stops when one figure is complete and the next has been begun but not finished, so that
        // the break falls into the middle of it.
        player.PlayUntil(() => player.Figures.Count > 0 && task.Host.Scenes.GetAll<TracingBoard>().Single() is { Tracing.IsComplete: false, Points.Count: > 0 });
        // Completed figures have the records before it, so their number is the index of the
        // interrupted one: with one complete, it is record 1.
        var figure = player.Figures.Count;
        task.Host.Press("Quit");
        task.Host.Run(5);
        task.Host.Press("Go on");
        // They take their time, and a few pictures come meanwhile.
        var pictures = player.Diary.Count;
        // The figure is left alone while the pictures go on, and it must still be the same one
        // when tracing resumes.
        player.Beside = null;
        player.PlayUntil(() => player.Diary.Count > pictures + 2);
        player.Beside = 0;
        player.Play();
        var marked = TaskHost.Records("TovraRaradovoDedazTrace").Index().Where(traced => traced.Item!["Interruptions"] is not null);
        // Exactly one record has the mark, so neither the figure before nor the one after is
        // touched by the break.
        Assert.Equal(figure, Assert.Single(marked).Index);
    }

    /// <summary>Eight seconds for each figure. In practice there is no end to it.</summary>
    [Fact]
    public void The_game_doesnt_wait_for_ever_for_figures()
    {
        var player = new RaradovoDedazPlayer(task.Host, byTouch: false) { Beside = null };
        task.Play(player.Play, new RaradovoDedazStageInfo { TapTrialCount = 0, TntTrialCount = 0, TraceTrialCount = 2, EnablePractice = false });
        // Two figures of eight seconds make 16000 ms, and the three seconds of tolerance cover
        // what comes around them.
        Assert.Equal(16000, TaskHost.Records("BatteryLog").Single()!["Duration"]!.GetValue<double>(), 3000.0);
    }

    [Theory]
    [InlineData(0.25, false)]
    [InlineData(0.4, true)]
    [InlineData(0.5, true)]
    public void Every_number_of_trials_has_an_order_or_is_refused_by_name(double targets, bool fits)
    {
        foreach (var count in TrialCounts.Tried)
        {
            var settings = new RaradovoDedazStageInfo { TapTrialCount = count, TntTrialCount = count, PercentageOfTargetCues = targets };
            if (settings.FindFault() is { } fault)
            {
                Assert.Contains("Percentage of target cues", fault.Message);
                // A share that fits may be refused only for counts up to 10, where there is too
                // little room to arrange the pictures.
                Assert.False(fits && count > 10);
                continue;
            }
            // One seed may lead to no order, so up to 1000 are tried. First throws if none
            // succeeds, which fails the test for a count that was not refused.
            var order = Enumerable.Range(0, 1000).Select(seed => CueOrder.Find(count, settings, new(seed))).First(found => found is not null)!;
            // The share is rounded up: 0.4 of 12 trials is 4.8, so 5 are targets.
            Assert.Equal((int)MathF.Ceiling((float)targets * count), order.Count(kind => kind == CueKind.Target));
        }
        Assert.Equal(!fits, new RaradovoDedazStageInfo { PercentageOfTargetCues = targets }.FindFault() is not null);
    }

    /// <summary>One segment to the right, then one upwards.</summary>
    [Fact]
    public void The_marker_follows_but_never_goes_back()
    {
        var tracing = new Tracing(new("corner", new Vector2[] { new(0, 0), new(1, 0), new(1, 1) }), byTouch: true);
        // The finger runs 0.1 above the line, and the marker stays on the line beside it, at 0.5
        // in the end.
        for (var x = 0f; x <= 0.5f; x += 0.1f) tracing.Extend(new(x, 0.1f));
        Assert.Equal(0.5f, tracing.Marker.X, 1e-5);
        tracing.Extend(new(0.4f, 0));
        // Neither the step back to 0.4 nor the leap to 0.9 moves the marker: a point too far ahead
        // doesn't count, so nobody can cut a figure short.
        tracing.Extend(new(0.9f, 0));
        Assert.Equal(0.5f, tracing.Distance, 1e-5);
        // Near a sharp corner, it counts as reached.
        foreach (var x in new[] { 0.65f, 0.8f, 0.91f }) tracing.Extend(new(x, 0));
        // From 0.91 the marker goes right to the corner at 1, and from there the second segment
        // counts.
        Assert.Equal(new(1, 0), tracing.Marker);
        // Extend returns true only when the whole figure is complete, and at 0.9 of the last
        // segment it isn't.
        for (var y = 0.1f; y < 1; y += 0.1f) Assert.False(tracing.Extend(new(1, y)));
        Assert.True(tracing.Extend(new(1, 1.01f)));
        // Both segments have length 1, and the 0.01 beyond the end adds nothing.
        Assert.Equal(2, tracing.Distance, 1e-5);
    }
}
