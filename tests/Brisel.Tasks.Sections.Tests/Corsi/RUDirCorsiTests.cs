/*
 * A simulated participant does the Corsi task, with and without questions between the places, and
 * the tests compare what was seen and pressed with the trial, action and question logs and the
 * battery's summary. Most tests set up a stage with a fixed algorithm, let the participant play it
 * to the end or up to some point, then step in by quitting, aborting or waiting. Others press the
 * places themselves to control each tap. The records of a log are read without the first and last
 * one, which only mark start and end.
 */
using Brisel.Shell;
using Brisel.Testing;

namespace Brisel.Tasks.Sections.Tests;

public sealed class RUDirCorsiTests : IDisposable
{
    private readonly TaskHost task = new(
        StageKind.Of<RUDirCorsiTaskStageInfo, RUDirCorsiPanel>(),
        StageKind.Of<RUDirCorsiDistractorTaskStageInfo, RUDirCorsiDistractorPanel>());

    private readonly RUDirCorsiParticipant participant;

    /// <summary>
    /// Set here because a field initializer can't use `task`, another field of the instance.
    /// </summary>
    public RUDirCorsiTests() => participant = new(task.Host);

    public void Dispose() => task.Dispose();

    [Theory]
    [InlineData(false, "Simple")]
    [InlineData(true, "Complex")]
    public void The_logs_hold_what_the_participant_saw_and_did(bool isComplex, string name)
    {
        task.Play(participant.Play, new RUDirCorsiTaskStageInfo { IsComplex = isComplex });
        // Groups keep the order in which their pages first came up, so practice is first and the
        // game second, like the logs.
        var sections = participant.Diary.GroupBy(trial => trial.Page).ToArray();
        Assert.Equal(["Your turn to practice!", "Let’s start the game."], sections.Select(section => section.Key));
        foreach (var (section, records) in sections.Zip(TaskHost.Logs($"RUDir{name}CorsiTrial")))
        {
            Assert.Equal("Start End", $"{records[0]!["Event"]} {records[^1]!["Event"]}");
            Assert.Equal(
                section.Select((trial, number) => $"{number} {Name(trial.Sequence)} {Name(trial.Taps)} {trial.IsRight} True"),
                records.Skip(1).SkipLast(1).Select(record =>
                    $"{record!["Trial"]} {record["TargetSequence"]} {record["ResponseSequence"]} {(bool)record["PerfectAnswer"]!} "
                    + $"{(bool)record["ResponseSubmitTrue"]!}"));
            Assert.All(
                records.Skip(1).SkipLast(1),
                record => Assert.True((double)record!["ResponseStartTime"]! < (double)record["ResponseSubmitTime"]!));
        }
        var actions = TaskHost.Logs($"RUDir{name}CorsiAction")[1].Skip(1).SkipLast(1).ToArray();
        // Each tap is logged as action 1 with its place, and sending the answer as action 9 with
        // -1. The task is called "SimpleCorsi" here even when it is the complex one.
        Assert.Equal(
            sections[1].SelectMany(trial => trial.Taps.Select(place => $"SimpleCorsi 1 {place}").Append("SimpleCorsi 9 -1")),
            actions.Select(action => $"{action!["Task"]} {action["Action"]} {action["ButtonPressed"]}"));
        Assert.Equal(actions.Length, actions.DistinctBy(action => (double)action!["ResponseTime"]!).Count());

        var summary = TaskHost.Records("BatteryLog")[^1]!;
        Assert.Equal(
            $"{name}Corsi SmallGopher 5 -1 {sections[1].Count(trial => trial.IsRight)} 4 0",
            $"{summary["CorsiTask"]} {summary["StimulusType"]} {summary["LongestForwardSequenceLength"]} {summary["LongestReverseSequenceLength"]} "
            + $"{summary["TotalHits"]} {summary["TotalMisses"]} {summary["TotalNoResponse"]}");
        Assert.Equal(isComplex, summary["DistractorHits"] is not null);
        // In the complex task one question follows each place of a sequence, in practice as well
        // as in the game.
        Assert.Equal(isComplex ? participant.Diary.Sum(trial => trial.Sequence.Length) : 0, participant.Signals.Count);
        if (isComplex)
        {
            // `Signals` holds the questions of practice and game together, so the last summary
            // must count both.
            Assert.Equal(participant.Signals.Count(signal => signal.IsRight), (int)summary["DistractorHits"]!);
            Assert.Equal(participant.Signals.Count(signal => !signal.IsRight), (int)summary["DistractorMisses"]!);
            // There is a single log for the questions, but trial numbers start at 0 again in each
            // section. A sequence of two places at the start gives "0 0" and "0 1".
            Assert.Equal(
                participant.Diary.GroupBy(trial => trial.Page)
                    .SelectMany(section => section.SelectMany((trial, number) => trial.Sequence.Select((_, turn) => $"{number} {turn}"))),
                TaskHost.Records("RUDirComplexCorsiDistractionTrial").Skip(1).SkipLast(1)
                    .Select(record => $"{record!["Trial"]} {record["StimNumber"]}"));
        }
        Assert.Empty(task.Host.Problems);
    }

    [Theory]
    [InlineData(0, 2)]
    [InlineData(1, 4)]
    [InlineData(9, 4)]
    public void Whoever_errs_practises_once_more(int errors, int practised)
    {
        // Counts down with each call, so the first `errors` answers are wrong. One error brings
        // the 2 practice trials back once; with 9 the second round goes wrong too, and still the
        // game follows.
        participant.Remembers = _ => errors-- <= 0;
        task.Play(participant.Play, new RUDirCorsiTaskStageInfo { EnableTutorial = false, Algorithm = new CorsiFixedAlgorithm { Trials = "2" } });
        // The algorithm "2" is one trial with two places, which adds 1 to the practice.
        Assert.Equal(practised + 1, participant.Diary.Count);
    }

    [Fact]
    public void A_late_answer_is_wrong()
    {
        // The places are tapped correctly but never sent. The log keeps the right sequence, and
        // yet the trial isn't perfect, has no start time and counts as no response.
        participant.Sends = false;
        task.Play(participant.Play, new RUDirCorsiTaskStageInfo { TaskOnly = true, Algorithm = new CorsiFixedAlgorithm { Trials = "3" } });
        Assert.Empty(participant.Pages);
        var record = TaskHost.Records("RUDirSimpleCorsiTrial")[1]!;
        Assert.Equal(record["TargetSequence"]!.ToString(), record["ResponseSequence"]!.ToString());
        Assert.Equal("-1 False False", $"{record["ResponseStartTime"]} {(bool)record["ResponseSubmitTrue"]!} {(bool)record["PerfectAnswer"]!}");
        var summary = TaskHost.Records("BatteryLog").Single()!;
        Assert.Equal("0 1", $"{summary["LongestForwardSequenceLength"]} {summary["TotalNoResponse"]}");
    }

    /// <summary>What they have seen of the interrupted sequence counts no more, and neither do its questions.</summary>
    [Fact]
    public void Whoever_was_asked_whether_to_stop_gets_another_sequence()
    {
        task.Begin(new RUDirCorsiTaskStageInfo { TaskOnly = true, IsComplex = true, Algorithm = new CorsiFixedAlgorithm { Trials = "3,4" } });
        participant.PlayUntil(() => participant.Signals.Count == 2);
        task.Host.Press("Quit");
        task.Host.PressAfter(5, "No, go on");
        task.Host.RunUntil(() => !ModalDialog.IsShown);
        task.Host.Run(0.05);
        // The participant still remembers the places of the interrupted sequence, which would be
        // mixed up with those of the new one.
        participant.Forget();
        participant.Play();
        // The interrupted sequence is replaced by one of the same length, not skipped.
        Assert.Equal([3, 4], participant.Diary.Select(trial => trial.Sequence.Length));
        Assert.Equal([true, true], TaskHost.Records("RUDirComplexCorsiTrial").Skip(1).SkipLast(1).Select(record => (bool)record!["PerfectAnswer"]!));
        // 3 + 4 questions, less nothing for the 2 answered before the break, which are not in the
        // log. The 2 taken off are the start and end records.
        Assert.Equal(7, TaskHost.Records("RUDirComplexCorsiDistractionTrial").Count - 2);
    }

    [Fact]
    public void A_break_takes_nothing_from_the_time_of_the_task()
    {
        // One right answer leads to the next level, so three sequences of 2, 3 and 4 places reach
        // the maximum. The break of 700 seconds is longer than the 600 allowed; if it counted, the
        // task would stop before 4.
        task.Begin(new RUDirCorsiTaskStageInfo
        {
            TaskOnly = true, Algorithm = new CorsiStandardAlgorithm
            {
                StartingDifficulty = 2, MaximumDifficulty = 4, TrialsPerLevel = 1, MinimumCorrectToAdvance = 1,
                TimeConstraint = new AlgorithmMaxTimeConstraint { MaximumTime = 600 },
            },
        });
        participant.PlayUntil(() => participant.Diary.Count == 1);
        task.Host.Press("Quit");
        task.Host.PressAfter(700, "No, go on");
        participant.Play();
        Assert.Equal(4, (int)TaskHost.Records("BatteryLog").Single()!["LongestForwardSequenceLength"]!);
    }

    [Fact]
    public void Whoever_leaves_in_a_sequence_leaves_its_questions()
    {
        task.Begin(new RUDirCorsiTaskStageInfo { TaskOnly = true, IsComplex = true, Algorithm = new CorsiFixedAlgorithm { Trials = "4" } });
        participant.PlayUntil(() => participant.Signals.Count == 2);
        BatteryManager.AbortBattery();
        task.Host.Run(0.5);
        var summary = TaskHost.Records("BatteryLog").Single()!;
        // Unlike a sequence that is replaced after a break, one cut off by leaving keeps its
        // answered questions, in the summary and in the log.
        Assert.Equal(2, (int)summary["DistractorHits"]! + (int)summary["DistractorMisses"]!);
        Assert.Equal(2, TaskHost.Records("RUDirComplexCorsiDistractionTrial").Count(record => $"{record!["Event"]}" == "Trial"));
    }

    [Fact]
    public void Who_corrects_themselves_is_not_wrong_and_a_place_may_come_twice()
    {
        task.Begin(new RUDirCorsiTaskStageInfo
        {
            TaskOnly = true, Algorithm = new CorsiFixedAlgorithm { Trials = "3" }, Sequence = new CustomSequences { CustomSequencesString = "4A4" },
        });
        task.Host.RunUntil(() => task.Host.Shows("Repeat"));
        // Places count from 0 and are written from 1, so "Place 3" is 4 and "Place 9" is A. "Place
        // 7" is a mistake that "Clear" takes back; only the taps after it make up the answer,
        // while the action log keeps them all, with 0 for the clearing.
        foreach (var press in new[] { "Place 3", "Place 7", "Clear", "Place 3", "Place 9", "Place 3", "Done" })
        {
            task.Host.Run(0.4);
            task.Host.Press(press);
        }
        task.Host.RunUntil(() => !BatteryManager.IsRunning);
        var record = TaskHost.Records("RUDirSimpleCorsiTrial")[1]!;
        Assert.Equal("4A4 True 1", $"{record["ResponseSequence"]} {(bool)record["PerfectAnswer"]!} {record["ClearCount"]}");
        Assert.Equal([1, 1, 0, 1, 1, 1, 9], TaskHost.Records("RUDirSimpleCorsiAction").Skip(1).SkipLast(1).Select(action => (int)action!["Action"]!));
    }

    [Theory]
    [InlineData("4A", 0.1)]
    [InlineData("44AA", 0.7)]
    public void A_double_click_is_one_tap_and_two_slow_taps_are_two(string sequence, double seconds)
    {
        task.Begin(new RUDirCorsiTaskStageInfo
        {
            TaskOnly = true, Algorithm = new CorsiFixedAlgorithm { Trials = $"{sequence.Length}" },
            Sequence = new CustomSequences { CustomSequencesString = sequence },
        });
        task.Host.RunUntil(() => task.Host.Shows("Repeat"));
        foreach (var place in new[] { "Place 3", "Place 9" })
        {
            var corners = task.Host.Find(place).WorldCorners();
            // Each place is pressed twice, `seconds` apart, and the full second afterwards keeps
            // it apart from the next place. At 0.1 seconds the pair is one tap, giving "4A"; at
            // 0.7 it is two, giving "44AA".
            foreach (var pause in new[] { seconds, 1 })
            {
                task.Host.PressAt((corners[0] + corners[2]) / 2);
                task.Host.Run(pause);
            }
        }
        task.Host.Press("Done");
        task.Host.RunUntil(() => !BatteryManager.IsRunning);
        Assert.Equal(sequence, $"{TaskHost.Records("RUDirSimpleCorsiTrial")[1]!["ResponseSequence"]}");
    }

    [Fact]
    public void The_questions_alone_come_to_an_end()
    {
        RUDirCorsiParticipant answering = new(task.Host, "RUDirCorsiDistractorTask");
        // Just under the 5 seconds allowed, so slow answers must still count.
        answering.SignalTime = 4.5;
        task.Play(answering.Play, new RUDirCorsiDistractorTaskStageInfo { ResponseTime = 5 });
        var records = TaskHost.Records("RUDirComplexCorsiDistractionTrial").Skip(1).SkipLast(1).ToArray();
        Assert.Equal(24, records.Length);
        Assert.Equal(
            answering.Signals.Select(signal => $"{signal.IsAlien} {signal.IsRight}"),
            records.Select(record => $"{(bool)record!["IsAlien"]!} {(bool)record["CorrectlyAnswered"]!}"));
        // The participant gets every fourth question wrong, so the percentages are 1/1, 2/2, 3/3,
        // 3/4, 4/5 and 5/6, the last without its decimals.
        Assert.Equal([100, 100, 100, 75, 80, 83], records[..6].Select(record => (int)record!["AccuracyAfterAnswer"]!));
        // Each block of six has as many aliens as others, so the balance holds throughout and not
        // just over all 24.
        Assert.All(records.Chunk(6), six => Assert.Equal(3, six.Count(record => (bool)record!["IsAlien"]!)));
    }

    /// <summary>
    /// Writes places as the logs do: 0 becomes "1", 9 becomes "A" and 11 becomes "C". A place
    /// outside 0 to 11 throws.
    /// </summary>
    private static string Name(IEnumerable<int> places) => string.Concat(places.Select(place => "123456789ABC"[place]));
}
