/*
 * Plays the serial addition task with a simulated participant and checks its logs against what
 * that participant noted. The constructor binds the participant to the host of the same task, so
 * both work on one screen. Each test starts the stage with Play or Begin, lets the participant
 * answer, and compares the Diary with the records afterwards. Dispose ends the task after each
 * test.
 */
using Brisel.Shell;
using Brisel.Testing;
using Quarl.Host;

namespace Brisel.Tasks.Sections.Tests;

public sealed class RUDirPasatTests : IDisposable
{
    private readonly TaskHost task = new(StageKind.Of<RUDirPasatTaskStageInfo, RUDirPasatPanel>());
    private readonly RUDirPasatParticipant participant;

    public RUDirPasatTests() => participant = new(task.Host);

    public void Dispose() => task.Dispose();

    [Fact]
    public void The_logs_hold_what_the_participant_saw_and_did()
    {
        // Arguments such as 3, 8 and 13 give false as the first value, for a wrong answer. 1 and
        // 12 take 30.2 s and run past the limit, and the others take a little over half a second,
        // 0.52 s for 2.
        participant.Think = number => new(number % 5 != 3, number is 1 or 12 ? 30.2 : 0.5 + number * 0.01);
        task.Play(participant.Play, new RUDirPasatTaskStageInfo { PracticeErrorsForRemedial = 2 });
        Assert.False(participant.SawBoth);
        var sections = participant.Diary.GroupBy(sum => sum.Page).ToArray();
        // The wrong and the late answers in the first practice reach PracticeErrorsForRemedial, so
        // a second practice of five comes before the 20 sums.
        Assert.Equal(
            [("Ok, now for some practice", 5), ("Let’s try this again", 5), ("Great, now you get to do the real thing!", 20)],
            sections.Select(section => (section.Key, section.Count())));
        foreach (var (section, records) in sections.Zip(TaskHost.Logs("RUDirPasat")))
        {
            // The second record belongs to the first number, which has no sum yet and so neither
            // an answer nor a reaction time. The comparison of sums starts after it.
            Assert.Equal(["Event", "TrialNumber", "CurrentCue", "PresentationTime"], records[1]!.AsObject().Select(value => value.Key));
            // A sum without a press is expected as response -1, timed out, and with its time cut
            // to the limit: 30.2 s becomes 30000 ms.
            Assert.Equal(
                section.Select((sum, i) => $"{i + 1} {sum.First} {sum.Second} {sum.Pressed ?? -1} {sum.IsRight} {sum.Pressed is null} "
                    + $"{Math.Min(30, sum.Seconds) * 1000:0}"),
                records.Skip(2).SkipLast(1).Select(record =>
                    $"{record!["TrialNumber"]} {record["PreviousNumber"]} {record["CurrentCue"]} {record["Response"]} "
                    + $"{(bool)record["CorrectlyAnswered"]!} {(bool)record["TimedOut"]!} {record["ReactionTime"]:0}"));
            Assert.Equal("6, 7, 8, 9, 10, 11, 12, 13, 14", $"{records[2]!["SetOfAnswerOptions"]}");
        }
        Assert.Equal(
            sections.Select(section => (section.Count(), section.Count(sum => sum.IsRight), section.Count(sum => sum.Pressed is null))),
            TaskHost.Records("BatteryLog").Select(summary => (
                (int)summary!["TotalTrials"]!, (int)summary["TotalHits"]!, (int)summary["TotalNoResponse"]!)));
        Assert.Empty(task.Host.Problems);
    }

    [Fact]
    public void Whoever_was_asked_whether_to_stop_gets_the_number_again()
    {
        // Five numbers make four sums, since the first has nothing before it to be added to.
        task.Begin(new RUDirPasatTaskStageInfo { TaskOnly = true, NumAssessmentTrials = 5 });
        participant.PlayUntil(() => participant.Diary.Count == 2);
        // Stops while a number is on its way, after two sums. The four sums at the end show that
        // the break cost none.
        task.Host.RunUntil(() => task.Host.Scenes.Find("Equation/Dropping")!.Get<Label>()!.Text != "");
        task.Host.Run(0.2);
        task.Host.Press("Quit");
        task.Host.PressAfter(5, "No, go on");
        participant.Play();
        Assert.Equal(4, participant.Diary.Count);
        Assert.Equal(
            participant.Diary.Select(sum => $"{sum.First} {sum.Second} {sum.Pressed}"),
            TaskHost.Records("RUDirPasat").Skip(2).SkipLast(1)
                .Select(record => $"{record!["PreviousNumber"]} {record["CurrentCue"]} {record["Response"]}"));
    }

    [Fact]
    public void The_task_alone_has_no_pages()
    {
        task.Play(participant.Play, new RUDirPasatTaskStageInfo { TaskOnly = true, NumAssessmentTrials = 4 });
        Assert.Empty(participant.Pages);
        Assert.Equal(3, participant.Diary.Count);
    }
}
