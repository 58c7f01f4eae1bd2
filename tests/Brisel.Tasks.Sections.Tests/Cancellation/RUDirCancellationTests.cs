/*
 * Checks a task in which dogs and cats are searched for in rows, from its settings to what it
 * logs. Mostly a simulated participant plays whole stages and keeps a diary, with which the logs
 * are compared; where single taps or interruptions matter, a test presses the places itself.
 * Notices and Pace decide what the participant misses and how fast they tap, so they are set
 * before play begins. The logs of trials and actions begin and end with a record of their own,
 * which the tests cut off before they compare rows.
 */
using Brisel.Shell;
using Brisel.Tasks.Cognitive;
using Brisel.Testing;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Tasks.Sections.Tests;

public sealed class RUDirCancellationTests : IDisposable
{
    private readonly TaskHost task = new(StageKind.Of<RUDirCancellationTaskStageInfo, RUDirCancellationPanel>());
    private readonly RUDirCancellationParticipant participant;

    /// <summary>
    /// The participant acts on the host of the same task whose logs are read, so both see the same
    /// rows and the same clock.
    /// </summary>
    public RUDirCancellationTests() => participant = new(task.Host);

    public void Dispose() => task.Dispose();

    [Fact]
    public void The_logs_hold_what_somebody_saw_and_tapped_who_misses_every_fifth_pet()
    {
        // found counts on through the sections, so the pets 4, 9, 14 and so on are missed, counted
        // from 0. By default two imperfect rows repeat a practice, and PracticeErrorsForRemedial
        // raises that to 4 here.
        participant.Notices = (found, _) => found % 5 != 4;
        task.Play(
            participant.Play,
            new RUDirCancellationTaskStageInfo
            {
                SingleBlockLength = 20, MixedBlockLength = 60, PracticeErrorsForRemedial = 4,
                CancellationMissesKey = "missed", TotalHitAccuracyKey = "accuracy",
            });

        Assert.Equal(
            participant.Diary.Select(row => (string.Join(", ", row.Pets), string.Join(", ", row.ToFind), string.Join(", ", row.Tapped))),
            TaskHost.Logs("RUDirCancellationTrial").SelectMany(log => log.Skip(1).SkipLast(1))
                .Select(row => ($"{row!["StimSequence"]}", $"{row["TargetSequence"]}", $"{row["ResponseSequence"]}")));
        // The participant ends a row with "Next", which the log holds as an action with -1 for
        // both place and pet.
        Assert.Equal(
            participant.Diary.SelectMany(row => row.Tapped.Select(place => (place, row.Pets[place])).Append((-1, -1))),
            TaskHost.Logs("RUDirCancellationAction").SelectMany(log => log.Skip(1).SkipLast(1))
                .Select(action => ((int)action!["CharacterPosition"]!, (int)action["SelectedStim"]!)));

        var summaries = TaskHost.Records("BatteryLog");
        Assert.Equal(6, summaries.Count);
        var toFind = participant.Diary.Sum(row => row.ToFind.Count());
        // Whole division fits the count: of 23 pets the 5th, 10th, 15th and 20th are missed, which
        // is 4. This needs rows that aren't cut short, and even eight pets and the arrow take only
        // 9 × 0.4 = 3.6 s.
        Assert.Equal(toFind / 5, summaries.Sum(summary => (int)summary!["Misses"]!));
        Assert.Equal(0, summaries.Sum(summary => (int)summary!["FalseAlarms"]!));
        Assert.Equal(0.8, (double)summaries[^1]!["TotalHitAccuracy"]!, 0.02);
        Assert.Empty(task.Host.Problems);
    }

    /// <summary>Old batteries have 0 there, and begin.</summary>
    [Fact]
    public void Numbers_count_only_while_their_section_is_on()
    {
        RUDirCancellationTaskStageInfo stage = new() { SingleBlockAmount = 0, MixedBlockAmount = 0, NumOfSetsPerBlock = 0 };
        stage.BuildPartialPropertyGroup();
        // Each of the three zeros is a fault at first. Without dogs and cats one of them no longer
        // matters, and without the mixed section none does.
        Assert.Equal(3, stage.FindFaults().Count());
        (stage.EnableDogAssessment, stage.EnableCatAssessment) = (false, false);
        Assert.Equal(2, stage.FindFaults().Count());
        stage.EnableMixedAssessment = false;
        Assert.Empty(stage.FindFaults());
        stage.TaskOnly = true;
        // TaskOnly needs two of the numbers again, although the three assessments are still off.
        Assert.Equal(2, stage.FindFaults().Count());
    }

    [Fact]
    public void The_battery_gets_the_results_of_the_last_assessment()
    {
        // In the assessment of cats nothing is tapped, so its accuracy is 0 and can't be mistaken
        // for that of another section.
        participant.Notices = (_, page) => page != "Cats";
        task.Play(
            () =>
            {
                participant.Play();
                // The second stage gets a new participant, whose Notices skips nothing. That stage
                // names no keys, so the variables must still hold what the first one left.
                new RUDirCancellationParticipant(task.Host).Play();
            },
            new RUDirCancellationTaskStageInfo
            {
                EnableDogAssessment = false, EnableMixedPractice = false, EnableMixedAssessment = false, SingleBlockLength = 20,
                CancellationMissesKey = "missed", TotalHitAccuracyKey = "accuracy",
            },
            new RUDirCancellationTaskStageInfo { TaskOnly = true, SingleBlockLength = 5 });
        var summaries = TaskHost.Records("BatteryLog");
        var variables = summaries[^1]!["Parameters"]!;
        // The last summary but one belongs to the assessment of cats, the last section of the
        // first stage.
        Assert.Equal(("0", $"{summaries[^2]!["Misses"]}"), ($"{variables["accuracy"]}", $"{variables["missed"]}"));
    }

    /// <summary>The first row of all has a single dog to find.</summary>
    [Theory]
    [InlineData(1, 1)]
    [InlineData(2, 4)]
    [InlineData(3, 9)]
    public void Every_row_has_eight_pets(int rows, int toFind)
    {
        task.Play(participant.Play, new RUDirCancellationTaskStageInfo
        {
            PracticeBlockAmount = rows, EnableDogAssessment = false, EnableCatPractice = false, EnableCatAssessment = false,
            EnableMixedPractice = false, EnableMixedAssessment = false,
        });
        Assert.All(participant.Diary, row => Assert.Equal(8, row.Pets.Length));
        // The rows have 1, 3 and 5 pets to find, which add up to 1, 4 and 9.
        Assert.Equal(toFind, participant.Diary.Sum(row => row.ToFind.Count()));
    }

    [Theory]
    [InlineData(0, false)]
    [InlineData(1, false)]
    [InlineData(2, true)]
    public void Two_imperfect_rows_ask_for_a_second_practice(int errors, bool again)
    {
        // A row enters the diary before its first tap, so Count is already 1 in the first row.
        // With 2 errors, rows 1 and 2 are missed and the third is perfect.
        participant.Notices = (_, _) => participant.Diary.Count > errors;
        task.Play(participant.Play, new RUDirCancellationTaskStageInfo
        {
            EnableDogAssessment = false, EnableCatPractice = false, EnableCatAssessment = false, EnableMixedPractice = false,
            EnableMixedAssessment = false,
        });
        // A practice has three rows, and a second one makes six.
        Assert.Equal(again ? 6 : 3, participant.Diary.Count);
        Assert.Equal(again, participant.Pages.Exists(page => page.StartsWith("Let's try again.")));
    }

    /// <summary>Within 15 s there begin three rows of 6 s and their pauses. The last one goes on to its own end.</summary>
    [Fact]
    public void Time_ends_a_row_and_then_the_block()
    {
        // The first tap comes after 5 s and the second would come after 10 s, but a row lasts 6 s.
        // So each row has one hit and then times out.
        participant.Pace = 5;
        task.Play(participant.Play, new RUDirCancellationTaskStageInfo { TaskOnly = true, SingleBlockLength = 15 });
        Assert.Empty(participant.Pages);
        var rows = TaskHost.Records("RUDirCancellationTrial").Skip(1).SkipLast(1).ToArray();
        Assert.Equal(3, rows.Length);
        Assert.All(rows, row =>
        {
            Assert.Equal(("DogsAndCats", true, 1), ($"{row!["Stage"]}", (bool)row["TimedOut"]!, (int)row["Hits"]!));
            // At about 7 s for each row they begin near 0, 7 and 14 s, and a fourth would begin
            // after the 15 s of the block.
            Assert.Equal(7000, double.Parse($"{row["ProcessingTime"]}"), 40.0);
        });
        // The first and the last record have no Action, so their Event is taken instead.
        Assert.Equal(
            ["Start", "ButtonPress", "TimeOut", "ButtonPress", "TimeOut", "ButtonPress", "TimeOut", "End"],
            TaskHost.Records("RUDirCancellationAction").Select(action => $"{action!["Action"] ?? action["Event"]}"));
    }

    [Fact]
    public void Taps_count_from_left_to_right()
    {
        task.Begin(new RUDirCancellationTaskStageInfo { TaskOnly = true, SingleBlockLength = 1 });
        task.Host.RunUntil(() => task.Host.Scenes.Find("Room/Row") is not null);
        // The second tap on 2 and the one on 5, which lies left of 6, don't count.
        foreach (var place in new[] { 2, 2, 6, 5, 7 }) task.Host.PressAfter(0.2, $"Place {place}");
        task.Host.PressAfter(0.2, "Next");
        task.Host.RunUntil(() => !BatteryManager.IsRunning);
        Assert.Equal("2, 6, 7", $"{TaskHost.Records("RUDirCancellationTrial")[1]!["ResponseSequence"]}");
        // The places advance by 2, then 6 - 2 = 4, 7 - 6 = 1, and 1 more to the end of the row.
        // Ignored taps still take time: each further press takes about 280 ms, so 6 and 7 come 560
        // ms after the last tap that counted. Times are rounded to 20 ms.
        Assert.Equal(
            [(2, 200), (4, 560), (1, 560), (1, 280)],
            TaskHost.Records("RUDirCancellationAction").Skip(1).SkipLast(1).Select(action => (
                (int)action!["ItemsProcessedSinceLastAction"]!,
                (int)Math.Round((double)action["TimeSinceLastSelectionOrRowStart"]! / 20) * 20)));
    }

    /// <summary>
    /// The row that was interrupted isn't counted, and has taken no time. So there are as many as otherwise, and nobody has seen any before.
    /// </summary>
    [Fact]
    public void Whoever_is_asked_whether_to_stop_gets_another_row()
    {
        participant.Pace = 5;
        task.Begin(new RUDirCancellationTaskStageInfo { TaskOnly = true, SingleBlockLength = 15 });
        task.Host.RunUntil(() => task.Host.Scenes.Find("Room/Row") is not null);
        task.Host.PressAfter(5, "Place 7");
        // The targets are noted before quitting, while the row is certainly there.
        var seen = FindTargets();
        task.Host.Press("Quit");
        // A minute is far longer than the block of 15 s. Three full rows still follow, so the
        // clock of the block stands still meanwhile.
        task.Host.Run(60);
        task.Host.Press("No, go on");
        task.Host.RunUntil(() => task.Host.Scenes.Find("Room/Row") is not null);
        Assert.NotEqual(seen, FindTargets());
        participant.Play();
        var rows = TaskHost.Records("RUDirCancellationTrial").Skip(1).SkipLast(1).ToArray();
        Assert.Equal(3, rows.Length);
        Assert.All(rows, row => Assert.Equal((1, 0), ((int)row!["Hits"]!, (int)row["FalseAlarms"]!)));

        // True marks a place whose picture is one of the first two, which are those to find.
        // Assert.NotEqual compares the arrays place by place.
        bool[] FindTargets() =>
        [
            .. from picture in task.Host.Scenes.Find("Room/Row")!.GetAll<VectorImage>()
               where picture.Node.Name == "Picture"
               select LookAlikes.DogsAndCats.Take(2).Contains(picture.Picture),
        ];
    }
}
