/*
 * Plays whole Corsi stages with a simulated participant and compares the logs and pages with what
 * that participant noted. The task host runs the stage; the participant watches, taps and adds
 * each answer to its Diary, and TaskHost.Records then reads the logs by name. Tests steer the
 * participant through Remembers, Sorts, Sends and Taps, which have to be set before play starts.
 * Tests that stop early use PlayUntil and abort the battery before they read its logs.
 */
using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Testing;
using Quarl.Host;

namespace Brisel.Tasks.Cognitive.Tests;

public sealed class CorsiBlocksTests : IDisposable
{
    private readonly TaskHost task = new(StageKind.Of<CorsiBlocksStageInfo, NeoCorsiBlocksPanel>());
    private readonly CorsiBlocksParticipant participant;

    public CorsiBlocksTests() => participant = new(task.Host);

    public void Dispose() => task.Dispose();

    [Theory]
    [InlineData(CorsiStimulusType.Blocks)]
    [InlineData(CorsiStimulusType.Gophers)]
    public void The_logs_hold_what_the_participant_saw_and_did(CorsiStimulusType stimulus)
    {
        task.Play(participant.Play, new CorsiBlocksStageInfo { CorsiStimulusType = stimulus });
        Assert.Equal(
            ["Simple Corsi Practice", "Simple Corsi Assessment", "Reverse Simple Corsi Practice", "Reverse Simple Corsi Assessment"],
            participant.Diary.Select(trial => trial.Page).Distinct());
        // Practice answers are in the diary but not in the logs, so they have to be left out
        // before the two are compared.
        var done = participant.Diary.Where(trial => trial.Page.EndsWith("Assessment")).ToArray();
        var records = TaskHost.Records("SimpleCorsiTrial");
        // The diary holds the sequence as it was shown, while the log holds it as it should be
        // tapped, so backward trials are turned round first.
        Assert.Equal(
            done.Select(trial => (trial.Page.StartsWith("Reverse") ? "ReverseSequence " : "ForwardSequence ")
                + $"{Name(trial.Page.StartsWith("Reverse") ? trial.Sequence.Reverse() : trial.Sequence)} {Name(trial.Taps)} {trial.IsRight}"),
            records.Select(record =>
                $"{record!["stage"]} {record["target_sequence"]} {record["response_sequence"]} {(bool)record["perfect_answer"]!}"));
        // Two and three are practised, then the lengths go up to six, back to four, and up to six once more.
        Assert.Equal([2, 3, 4, 5, 6, 6, 4, 5, 6, 6], done[..10].Select(trial => trial.Sequence.Length));

        var actions = TaskHost.Records("SimpleCorsiAction");
        // Each tap is logged as action 1 with the place counted from 0, and each trial closes with
        // one action 9 and button -1. Taps on 3 and 0 give "1 3", "1 0", "9 -1".
        Assert.Equal(
            done.SelectMany(trial => trial.Taps.Select(place => $"1 {place}").Append("9 -1")),
            actions.Select(action => $"{action!["action"]} {action["button_pressed"]}"));
        Assert.All(actions, action => Assert.InRange((double)action!["dwell_time"]!, 10, 50));
        Assert.Empty(task.Host.Problems);
    }

    [Fact]
    public void Two_kinds_of_animals_are_told_apart_in_two_steps()
    {
        task.Play(
            participant.Play,
            new CorsiBlocksStageInfo
            {
                CorsiTask = CorsiTask.SequencingCorsi, EnableTutorial = false, CorsiMode = CorsiMode.Basic, ShowScore = true,
            });
        Assert.Single(task.Host.Problems);
        var records = TaskHost.Records("SequencingCorsiTrial");
        // Each trial is answered in two steps and so fills two diary entries, but one record. The
        // places marked M are asked for first, those marked D second, and the logged response
        // joins both.
        Assert.Equal(participant.Diary.Chunk(2).Select(steps => steps[0].IsRight), records.Select(record => (bool)record!["perfect_answer"]!));
        Assert.Equal(
            participant.Diary.Chunk(2).Select(steps => Name([.. steps[0].Taps, .. steps[1].Taps])),
            records.Select(record => $"{record!["response_sequence"]}"));
        Assert.Equal(
            participant.Diary.Chunk(2).Select(steps => $"{Name(steps[0].Sequence)} {Name(steps[1].Sequence)}"),
            records.Select(record => $"{PlacesOf('M', record!)} {PlacesOf('D', record!)}"));
        Assert.Contains("Accuracy: 60.0%\n\nSpan Level: 5", participant.Pages[^1]);
    }

    [Theory]
    [InlineData(5, 4, 5)]
    [InlineData(4, 5, 5)]
    [InlineData(1, 1, 0)]
    public void The_last_page_shows_the_larger_span_and_not_the_last_length(int forward, int backward, int shown)
    {
        // Four lengths are played forward and then four backward, so the first four answers use
        // the forward limit. The list ends with 3 so that showing the last length instead of the
        // span would be noticed. If nothing was right, the span is 0.
        participant.Remembers = length => length <= (participant.Diary.Count < 4 ? forward : backward);
        task.Play(
            participant.Play,
            new CorsiBlocksStageInfo { ShowScore = true, EnableTutorial = false, Algorithm = new CorsiBlocksCustomTrialLength { CustomLengthTrials = "2,4,5,3" } });
        Assert.Contains($"Span Level: {shown} |", participant.Pages[^1]);
    }

    /// <summary>The animals take turns, so a place that comes twice can show both.</summary>
    [Theory]
    [InlineData(CorsiMode.Basic)]
    [InlineData(CorsiMode.BasicBackwards)]
    public void A_place_belongs_to_each_animal_that_it_has_shown(CorsiMode mode)
    {
        // Place 1 opens and closes the sequence "1231". As the animals alternate, it shows one of
        // them first and the other last, and must count as right for both.
        task.Play(
            participant.Play,
            new CorsiBlocksStageInfo
            {
                CorsiTask = CorsiTask.SequencingCorsi, CorsiStimulusType = CorsiStimulusType.DogsAndMonkeys, EnableTutorial = false, CorsiMode = mode,
                Sequence = new CorsiBlocksCustomSequences { CustomSequencesString = "1231" },
                Algorithm = new CorsiBlocksCustomTrialLength { CustomLengthTrials = "4,4,4" },
            });
        Assert.All(TaskHost.Records("SequencingCorsiTrial"), record =>
        {
            Assert.True((bool)record!["perfect_answer"]!, $"{record}");
            Assert.Contains($"{record["target_animals"]}", new[] { "DMDM", "MDMD" });
        });
    }

    [Fact]
    public void Each_place_is_followed_by_an_animal_to_be_sorted()
    {
        // Animal 1 gets no food and animal 2 the wrong one. The lengths 2, 5 and 3 make ten
        // animals: the first trial has animals 0 and 1, one hit and one without response; the
        // second starts with the miss and has four hits; the third has three hits.
        participant.Sorts = number => number == 1 ? null : number != 2;
        task.Play(
            participant.Play,
            new CorsiBlocksStageInfo
            {
                CorsiTask = CorsiTask.ComplexCorsi, EnableTutorial = false, CorsiMode = CorsiMode.BasicBackwards,
                Algorithm = new CorsiBlocksCustomTrialLength { CustomLengthTrials = "2, 5, 3" },
            });
        Assert.Equal(10, participant.Sorted);
        Assert.Equal(
            ["1 0 1", "4 1 0", "3 0 0"],
            TaskHost.Records("ComplexCorsiTrial").Select(record => $"{record!["distractor_hits"]} {record["distractor_misses"]} {record["distractor_no_response"]}"));
        Assert.Equal([2, 5, 3], participant.Diary.Select(trial => trial.Sequence.Length));
    }

    /// <summary>What was tapped before the time was up is judged.</summary>
    [Fact]
    public void An_answer_that_is_not_sent_counts_ten_seconds_after_its_last_tap()
    {
        participant.Sends = false;
        participant.Remembers = length => length < 4;
        task.Play(
            participant.Play,
            new CorsiBlocksStageInfo
            {
                EnableTutorial = false, CorsiMode = CorsiMode.Basic, Algorithm = new CorsiBlocksCustomTrialLength { CustomLengthTrials = "3,4" },
            });
        var records = TaskHost.Records("SimpleCorsiTrial");
        Assert.Equal([true, false], records.Select(record => (bool)record!["perfect_answer"]!));
        var actions = TaskHost.Records("SimpleCorsiAction");
        // Three taps take indexes 0 to 2 and the time-out 3; four taps take 4 to 7 and the
        // time-out 8. The forgotten sequence of four is still tapped to its full length, just
        // wrongly.
        Assert.Equal([3, 8], actions.Index().Where(action => (bool)action.Item!["time_out"]!).Select(action => action.Index));
        Assert.Equal(10000, (double)actions[3]!["response_time"]! - (double)actions[2]!["response_time"]!, 20.0);
    }

    [Fact]
    public void A_double_click_clears_once()
    {
        task.Begin(new CorsiBlocksStageInfo { EnableTutorial = false, CorsiMode = CorsiMode.Basic });
        // The board may not exist yet or may still be showing the sequence; both count as not
        // ready.
        participant.PlayUntil(() => task.Host.Scenes.Find("Places/Board/Place 0")?.Get<Button>() is { Usable: true });
        task.Host.Press("Place 0");
        task.Host.Press("Clear");
        // By now the first press has emptied the answer, so this second one a tenth of a second
        // later has nothing to clear and must not be counted.
        task.Host.PressAfter(0.1, "Clear");
        participant.PlayUntil(() => participant.Diary.Count == 1);
        BatteryManager.AbortBattery();
        task.Host.Run(0.5);
        Assert.Equal(1, (int)TaskHost.Records("SimpleCorsiTrial").Single()!["clear_count"]!);
    }

    /// <param name="errors">How many practice answers go wrong.</param>
    [Theory]
    [InlineData(0, 4)]
    [InlineData(1, 6)]
    [InlineData(9, 6)]
    public void One_practice_is_repeated_if_it_went_wrong(int errors, int practised)
    {
        // Answers are wrong until the counter is used up. One error adds a single round of two to
        // the four practice trials, and nine errors add no more than that, so there is one repeat
        // at most.
        participant.Remembers = _ => errors-- <= 0;
        task.Play(participant.Play, new CorsiBlocksStageInfo { Algorithm = new CorsiBlocksCustomTrialLength { CustomLengthTrials = "2" } });
        Assert.Equal(practised, participant.Diary.Count(trial => trial.Page.EndsWith("Practice")));
    }

    [Theory]
    [InlineData(5, "span | 5 | hits | 8 | misses | 2 | none | 0")]
    [InlineData(0, "span | -1 | hits | 0 | misses | 8 | none | 8")]
    public void The_battery_gets_the_results(int span, string results)
    {
        // A span of 0 stands for somebody who neither taps nor sends. Each trial without a
        // response then counts as a miss as well, 8 and 8, and the span is reported as -1.
        participant.Remembers = length => length <= span;
        participant.Sends = span > 0;
        participant.Taps = span > 0;
        var report = new ReportStageInfo();
        // Label and key are the same word, so the report's texts read as pairs of name and value.
        foreach (var key in new[] { "span", "hits", "misses", "none" }) report.Elements.Add(new() { LabelText = key, Key = key });
        // The host was set up with the Corsi stage kind alone, so the report's kind has to be
        // registered before the battery begins.
        task.Register(StageKind.Of<ReportStageInfo>());
        task.Begin(
            new CorsiBlocksStageInfo
            {
                EnableTutorial = false, CorsiMode = CorsiMode.Basic, Algorithm = new CorsiBlocksStandardAlgorithm(),
                LongestForwardSequenceLengthKey = "span", TotalHitsKey = "hits", TotalMissesKey = "misses", TotalNoResponseKey = "none",
            },
            report);
        participant.Play();
        task.Host.Run(0.5);
        Assert.Contains(results, string.Join(" | ", task.Host.Texts()));
    }

    /// <summary>Whoever leaves the last page had done everything.</summary>
    [Theory]
    [InlineData(4, "5 4 true")]
    [InlineData(10, "5 6 ")]
    public void Whoever_leaves_has_the_results_so_far(int answers, string results)
    {
        task.Begin(new CorsiBlocksStageInfo { EnableTutorial = false, CorsiMode = CorsiMode.Basic });
        participant.PlayUntil(() => participant.Diary.Count == answers);
        // Gives the page after the last answer time to appear. After ten answers that is the last
        // page, which has no Quit.
        task.Host.Run(2);
        Assert.Equal(answers < 10, task.Host.Shows("Quit"));
        BatteryManager.AbortBattery();
        task.Host.Run(0.5);
        var record = TaskHost.Records("BatteryLog").Single()!;
        // A missing IsInterrupted prints as nothing, which is why the finished case ends in a
        // blank.
        Assert.Equal(results, $"{record["LongestForwardSequenceLength"]} {record["TotalHits"]} {record["IsInterrupted"]}");
    }

    /// <summary>
    /// Pairs the two logged strings character by character: "1231" with "DMDM" gives "13" for D and
    /// "21" for M.
    /// </summary>
    private static string PlacesOf(char animal, JsonNode record) =>
        string.Concat($"{record["target_sequence"]}".Zip($"{record["target_animals"]}").Where(place => place.Second == animal).Select(place => place.First));

    /// <summary>
    /// Turns places counted from 0 into the characters used in the logs: 0 becomes 1 and 9 becomes
    /// A. Places above 11 would throw.
    /// </summary>
    private static string Name(IEnumerable<int> places) => string.Concat(places.Select(place => "123456789ABC"[place]));
}
