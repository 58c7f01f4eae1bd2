/*
 * Plays the cancellation task with a simulated participant and checks that pages, messages, logs
 * and scores agree with what that participant saw and tapped. A test begins a stage through the
 * TaskHost and lets the D2Participant play to the end or up to a chosen moment. It then compares
 * the Diary and Pages with the screen or with the logged records. Think and IsPatient steer the
 * participant, so they are set before play starts. Logs are read only after the battery has
 * stopped.
 */
using Brisel.Shell;
using Brisel.Testing;
using Quarl.Data;
using Quarl.Host;
using static Brisel.Tasks.Cognitive.D2Panel;

namespace Brisel.Tasks.Cognitive.Tests;

public sealed class D2Tests : IDisposable
{
    private const string Dogs = "Dogs Practice, Dogs Game, ";
    private const string Monkeys = "Monkeys Practice, Monkeys Game, ";
    private const string Both = "Dogs and Monkeys Practice, Dogs and Monkeys Game, ";

    private readonly TaskHost task = new(StageKind.Of<CancellationTaskStageInfo, D2Panel>(), StageKind.Of<ReportStageInfo>());
    private readonly D2Participant participant;

    /// <summary>
    /// xUnit builds a new instance for each test case, so host, diary and seed start afresh. The
    /// fixed seed makes the rows repeat from run to run, which matters to tests that index into the
    /// targets of a row.
    /// </summary>
    public D2Tests()
    {
        participant = new(task.Host);
        Chance.Seed(1);
    }

    public void Dispose() => task.Dispose();

    /// <summary>Somebody who misses some, mistakes some, and now and then lets the time run out.</summary>
    [Theory]
    [InlineData(StimSet.Letters, true, 1, false, "CANCELLATION, Letters Practice, Letters Assessment, ")]
    [InlineData(StimSet.Letters, false, 2, true, "Letters Practice, Letters Assessment, ")]
    [InlineData(StimSet.DogsAndMonkeys, true, 2, false, $"CANCELLATION, {Dogs}{Monkeys}{Both}CANCELLATION, Dogs Game, {Monkeys}{Both}")]
    [InlineData(StimSet.DogsAndMonkeys, true, 1, true, $"CANCELLATION, Dogs Practice, {Dogs}{Monkeys}{Both}")]
    [InlineData(StimSet.DogsAndMonkeys, false, 1, true, "Dogs Practice, ")]
    [InlineData(StimSet.MonkeysOnly, true, 1, true, $"CANCELLATION, Monkeys Practice, {Monkeys}")]
    [InlineData(StimSet.MonkeysOnly, false, 2, false, "Monkeys Practice, CANCELLATION, ")]
    public void The_logs_and_the_battery_know_what_the_participant_saw_and_did(
        StimSet set, bool explains, int blocks, bool failsPractice, string pages)
    {
        // Two spoilt rows are enough to fail a practice, which is why the expected pages then name
        // the first practice twice. The second variable counts the rows outside practice.
        var (mistakes, number) = (failsPractice ? 2 : 0, 0);
        // In practice every place is tapped while mistakes remain. Afterwards five kinds of answer
        // take turns: nothing, a fixed list with a step back and a repeat, all targets but the
        // first, and twice all targets. Of the taps 1, 6, 3, 6 only 1 and 6 leave marks, since 3
        // lies left of 6 and the second 6 is a repeat. The slice needs a row with at least one
        // target.
        participant.Think = (isPractice, signs) => isPractice
            ? mistakes-- > 0 ? [.. Enumerable.Range(0, signs.Length)] : D2Participant.FindTargets(signs)
            : (++number % 5) switch
            {
                1 => [],
                2 => [1, 6, 3, 6],
                3 => D2Participant.FindTargets(signs)[1..],
                _ => D2Participant.FindTargets(signs),
            };
        // The participant asks this after Think has counted the row, so number already stands for
        // the present one. Rows 4, 8, 12 and so on are left standing until their time is up.
        participant.IsPatient = _ => number % 4 == 0;
        var report = new ReportStageInfo();
        report.Elements.Add(new() { LabelText = "Found", Key = "found" });
        task.Begin(
            new CancellationTaskStageInfo
            {
                StimSet = set, EnableInstructions = explains, SingleBlockLength = 20, MixedBlockLength = 40,
                SingleBlockAmount = blocks, MixedBlockAmount = blocks, CancellationHitsKey = "found",
            },
            report);
        participant.Play();
        Assert.Equal(pages + "Congratulations!", string.Join(", ", participant.Pages.Select(page => page.Split(" | ")[0])));

        // The report has to be read before Continue is pressed, because that press leaves its
        // page. The battery's own log is read further down, once nothing runs any more.
        task.Host.Run(0.5);
        var reported = task.Host.Texts().ToArray();
        task.Host.Press("Continue");
        task.Host.RunUntil(() => !BatteryManager.IsRunning);

        // Dogs and monkeys alone aren't scored where they also come together. Nor is a row that the next block cuts off.
        var lastRow = participant.Diary[^1];
        // The digits 0, 2, 3, 4 belong to one kind of animal and 1, 5, 6, 7 to the other, so a row
        // counts as mixed if it has a digit from each group: 02314567 does, 02340234 doesn't. A
        // row during which the time ran out is kept only if it is the last of the whole diary.
        var scored = participant.Diary.FindAll(row =>
            !row.IsPractice && (set != StimSet.DogsAndMonkeys || (row.Signs.Any("0234".Contains) && row.Signs.Any("1567".Contains)))
            && (!row.TimeWasUp || row == lastRow));
        // The first and last records frame the log and stand for no row. Targets and marks are
        // strings of 0 and 1 with one character for each place, so a shifted or missing mark shows
        // up here.
        Assert.Equal(
            scored.Select(row => $"{row.Signs} {row.Targets} {row.Marks}"),
            TaskHost.Records("CancellationLog").Skip(1).SkipLast(1).Select(record =>
                $"{record!["stimSequence"]} {record["targetSequence"]} {record["responses"]}"));
        // Unlike the log of rows, this one covers the whole diary, with practice and unscored rows
        // too.
        Assert.Equal(
            participant.Diary.SelectMany(Describe),
            TaskHost.Records("CancellationLogAction").Skip(1).SkipLast(1).Select(record =>
                $"{record!["action"]} {record["characterPosition"]} {record["itemsProcessedSinceLastAction"]}"));

        // Pairs the two strings place by place: target and mark make a hit, a target without a
        // mark a miss, and a mark without a target a false alarm.
        int Count(char target, char mark) => scored.Sum(row => row.Targets.Zip(row.Marks).Count(place => place == (target, mark)));
        var (hits, misses, falseAlarms) = (Count('1', '1'), Count('1', '0'), Count('0', '1'));
        var summary = TaskHost.Records("BatteryLog")[0]!;
        // With eight places in a row, total performance is the number of places judged rightly: 10
        // rows with 5 misses and 2 false alarms give 80 - 5 - 2 = 73. Concentration performance
        // takes the false alarms from the hits alone.
        Assert.Equal(
            $"{set} {hits} {misses} {falseAlarms} {hits - falseAlarms} {8 * scored.Count - misses - falseAlarms} "
            + $"{scored.Count(row => row.Marks == row.Targets)}",
            string.Join(' ', new[] { "StimSet", "Hits", "Misses", "FalseAlarms", "ConcentrationPerformance", "TotalPerformance", "TotalPerfectRows" }
                .Select(field => summary[field])));
        // False alarms are part of the divisor, so tapping everything doesn't bring full accuracy:
        // 40 hits, 5 misses and 5 false alarms make 0.8.
        Assert.Equal((double)hits / (hits + misses + falseAlarms), summary["TotalHitAccuracy"]!.GetValue<double>(), 1e-9);
        // One text of the report must equal the number of hits. It gets there through the key
        // "found", which the task's settings and the report's element share.
        Assert.Contains($"{hits}", reported);
        Assert.Empty(task.Host.Problems);
    }

    /// <summary>
    /// The order of the presses matters, as each message depends on the marks made before it. An
    /// early Next and a skipped target are both refused, then the first target is accepted and
    /// clears the message, and a second tap on it is refused as well.
    /// </summary>
    [Fact]
    public void Practice_says_what_is_wrong_and_a_second_block_brings_its_pages_back()
    {
        task.Begin(new CancellationTaskStageInfo { StimSet = StimSet.MonkeysOnly, PracticeBlockAmount = 2 });
        participant.PlayUntil(() => participant.Diary.Count == 1);
        task.Host.Run(1.5);
        var targets = D2Participant.FindTargets(D2Participant.ReadRow(task.Host.Find("Room").Find("Row")!));
        AssertSaid("Next", "Select all of your monkeys before you continue!");
        AssertSaid($"Place {targets[1]}", "You missed a monkey. Select each of your monkeys in order because you cannot go back.");
        AssertSaid($"Place {targets[0]}", "");
        AssertSaid($"Place {targets[0]}", "Your selections are permanent. You cannot change your mind.");
        participant.PlayUntil(() => participant.Pages.Count == 5);
        Assert.Equal(
            ["CANCELLATION", "Monkeys Practice", "CANCELLATION", "Monkeys Practice", "Monkeys Game"],
            participant.Pages.Select(page => page.Split(" | ")[0]));

        void AssertSaid(string press, string message)
        {
            // A frame has to pass after the press before the label is read.
            task.Host.Press(press);
            task.Host.StepFrame();
            Assert.Equal(message, task.Host.Find("Room").Find("Message")!.Get<Label>()!.Text);
        }
    }

    /// <summary>Three rows each, also after many mistakes and where dogs aren't practised.</summary>
    [Theory]
    [InlineData(0, false, 2)]
    [InlineData(1, true, 4)]
    public void Each_page_that_promises_practice_is_followed_by_it(int amount, bool fails, int pages)
    {
        // Two spoilt rows make the first practice come twice, so three practices become four pages
        // and 4 * 3 = 12 rows. With an amount of 0 there are still two pages and six rows.
        var mistakes = fails ? 2 : 0;
        participant.Think = (isPractice, signs) =>
            isPractice && mistakes-- > 0 ? [.. Enumerable.Range(0, signs.Length)] : D2Participant.FindTargets(signs);
        task.Begin(new CancellationTaskStageInfo { PracticeBlockAmount = amount, SingleBlockLength = 5, MixedBlockLength = 5 });
        participant.Play();
        Assert.Equal(pages, participant.Pages.Count(page => page.Contains("Practice |")));
        Assert.Equal(3 * pages, participant.Diary.Count(row => row.IsPractice));
    }

    /// <summary>
    /// Half a second after Begin Practice the film must still be showing. Only the next press of
    /// the arrow removes it and brings the row.
    /// </summary>
    [Fact]
    public void The_film_can_be_cut_short_by_its_arrow_but_not_by_the_button()
    {
        task.Begin(new CancellationTaskStageInfo());
        Press("Next");
        Press("Begin Practice");
        Assert.True(task.Host.Shows("Tap all of your dogs"));
        Press("Next");
        Assert.False(task.Host.Shows("Tap all of your dogs"));
        Assert.NotNull(task.Host.Find("Room").Find("Row"));

        void Press(string button)
        {
            task.Host.Press(button);
            task.Host.Run(0.5);
        }
    }

    [Fact]
    public void Whoever_was_asked_whether_to_stop_gets_a_new_row()
    {
        Administrator.Unlock();
        // Every assessed row is waited out, so each should last the full 8 seconds of TimePerRow.
        participant.IsPatient = _ => true;
        task.Begin(new CancellationTaskStageInfo { StimSet = StimSet.Letters, MixedBlockLength = 20, TimePerRow = 8 });
        // Stops at the first assessed row before the participant has acted on it. The diary
        // therefore never holds the interrupted row, only the new one that replaces it.
        participant.PlayUntil(() => participant.Pages.Count == 3 && task.Host.Find("Room").Find("Row") is not null);
        task.Host.Press("Place 0");
        task.Host.Run(5);
        task.Host.Press("Quit");
        task.Host.PressAfter(60, "No, go on");
        participant.Play();
        task.Host.RunUntil(() => !BatteryManager.IsRunning);

        // No time of the block is lost: there come 8, 1, 8, 1 and again 8, beyond its end.
        var rows = TaskHost.Records("CancellationLog").Skip(1).SkipLast(1).ToArray();
        // The three logged rows match the last three of the diary, so the row that was broken off
        // has no record of its own. Neither its 5 seconds nor the 60 in the dialog enter the 8000
        // ms, and only the row after the question carries an interruption.
        Assert.Equal(participant.Diary.TakeLast(3).Select(row => row.Signs), rows.Select(row => $"{row!["stimSequence"]}"));
        Assert.All(rows, row => Assert.Equal(8000, row!["processingTime"]!.GetValue<double>()));
        Assert.Equal(["1", "", ""], rows.Select(row => $"{row!["Interruptions"]}"));
        Assert.Contains(TaskHost.Records("CancellationLogAction"), record => record!["Interruptions"] is not null);
    }

    [Fact]
    public void The_examiner_finds_the_score_that_participants_dont_see()
    {
        // With ShowScore off, the closing page keeps the score back until the same spot has been
        // pressed: once for the count of perfect rows, and four times more for the detailed
        // figures.
        task.Begin(new CancellationTaskStageInfo { StimSet = StimSet.MonkeysOnly, MixedBlockLength = 5, ShowScore = false });
        participant.PlayUntil(() => task.Host.Shows("Congratulations, you are finished"));
        task.Host.Run(4);
        Press(1);
        Assert.True(task.Host.Shows("rows perfect out of"));
        Press(4);
        Assert.True(task.Host.Shows("Concentration Performance"));

        void Press(int times)
        {
            for (var i = 0; i < times; i++) task.Host.PressAt(new(50, 50));
        }
    }

    /// <summary>
    /// Gives the lines that the action log should hold for one row. The taps 1, 6, 3, 6 on a row
    /// that wasn't waited out become "1 1 1", "1 6 5", "-1 3 -1" and "8 -1 -1".
    /// </summary>
    private static IEnumerable<string> Describe(D2Participant.Memory row)
    {
        // Distances run from the last place that took a mark, and from 0 for the first, so a
        // refused tap doesn't move the starting point.
        var last = 0;
        foreach (var (i, place) in row.Tapped.Index())
        {
            // A place that was tapped before gets no second line, whether or not the first tap
            // left a mark.
            if (row.Tapped[..i].Contains(place)) continue;
            var isMarked = row.Marked.Contains(place);
            yield return isMarked ? $"1 {place} {place - last}" : $"-1 {place} -1";
            if (isMarked) last = place;
        }
        yield return row.Waited ? "9 -1 -1" : "8 -1 -1";
    }
}
