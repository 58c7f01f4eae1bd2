/*
 * Checks how target patterns are drawn, how a row is scored, how a row takes taps while it is
 * asked, and how the countdown displays its time. The first two are plain calculations; the other
 * two are built inside host.Show and driven by simulated presses and time. The test class is
 * created anew for each case, so no case sees another's host.
 */
using Quarl.Host;

namespace Brisel.Tasks.Cognitive.Tests;

/// <summary>What both cancellation tasks are made of.</summary>
public sealed class CancellationTests : IDisposable
{
    private readonly HeadlessHost host = new(1280, 800);

    public void Dispose() => host.Dispose();

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    [InlineData(10)]
    [InlineData(30)]
    public void Rows_have_four_targets_on_average_and_never_three_side_by_side(int rows)
    {
        // Collects how many rows had five targets, over all 200 sets.
        HashSet<int> longRows = [];
        for (var set = 0; set < 200; set++)
        {
            var patterns = TargetPatterns.ForRows(rows);
            Assert.Equal(rows, patterns.Count);
            // The separator between rows keeps a run that crosses from one row into the next from
            // counting.
            Assert.DoesNotContain("True True True", string.Join(" | ", patterns.Select(pattern => string.Join(' ', pattern))));
            var targets = patterns.ConvertAll(pattern => pattern.Count(isTarget => isTarget));
            Assert.Equal(rows == 1 ? 3 : 4 * rows, targets.Sum());
            longRows.Add(targets.Count(number => number == 5));
        }
        // Every possible number has to turn up. With 10 rows that is 1 to 5: five rows of five use
        // 25 of the 40 targets and leave three each for the others.
        Assert.Equal(rows < 2 ? [0] : Enumerable.Range(1, rows / 2), longRows.Order());
    }

    [Fact]
    public void The_score_tells_what_was_found_missed_and_mistaken()
    {
        // Targets are at 1, 4 and 6. The mistaken row has three hits in four taps, 0.75; the idle
        // one has no taps and must give 0, not a division by zero.
        bool[] targets = [false, true, false, false, true, false, true, false];
        var perfect = CancellationScore.OfRow(targets, [1, 4, 6]);
        var mistaken = CancellationScore.OfRow(targets, [1, 2, 4, 6]);
        var idle = CancellationScore.OfRow(targets, []);
        Assert.Equal((1, 0.75, 0), (perfect.HitAccuracy, mistaken.HitAccuracy, idle.HitAccuracy));

        var all = perfect + mistaken + idle;
        Assert.Equal(new(Hits: 6, Misses: 3, FalseAlarms: 1, CorrectRejections: 14, Rows: 3, PerfectRows: 1), all);
        // Concentration is 6 hits less 1 false alarm; the total is 6 hits and 14 correct
        // rejections.
        Assert.Equal((5, 20), (all.ConcentrationPerformance, all.TotalPerformance));
    }

    [Fact]
    public void A_row_tells_what_is_pressed_until_it_ends_or_its_time_is_up()
    {
        CancellationRow row = null!;
        List<string> told = [];
        Component? runner = null;
        host.Show(root =>
        {
            runner = root.Add<Group>();
            row = new(root, LookAlikes.DogsAndCats);
            row.Tapped += place => told.Add($"{place} after {row.Age} ms");
            row.NextPressed += row.End;
        });
        // Nothing is being asked yet, so this tap must not be told; neither must Place 2 after
        // Next has ended the row.
        host.Press("Place 1");
        var asking = runner!.Run(Ask(6));
        host.Run(0.1);
        host.PressAfter(0.5, "Place 3");
        host.PressAfter(0.5, "Next");
        Assert.True(asking.Ended);
        Assert.False(row.TimedOut);
        host.Press("Place 2");
        Assert.Single(told);
        Assert.StartsWith("3 after ", told[0]);

        // The same row is asked again, now without a press: it is still open at 1.9 seconds and
        // has timed out by 2.1.
        asking = runner.Run(Ask(2));
        host.Run(1.9);
        Assert.False(asking.Ended);
        host.Run(0.2);
        Assert.True(asking.Ended && row.TimedOut);

        IEnumerator<Wait?> Ask(double seconds)
        {
            yield return row.Ask(seconds);
        }
    }

    [Fact]
    public void The_countdown_shows_whole_seconds()
    {
        Countdown countdown = null!;
        host.Show(root => countdown = new(root));
        // Parts of a second are dropped, so one frame after the start it shows 69 seconds, and the
        // last half second reads 00:00 while still running.
        countdown.Start(70);
        host.StepFrame();
        Assert.True(host.Shows("01:09"));
        host.Run(69.5);
        Assert.True(host.Shows("00:00") && countdown.IsRunning);
        host.Run(0.6);
        Assert.False(countdown.IsRunning);
        Assert.Empty(host.Texts());
    }
}
