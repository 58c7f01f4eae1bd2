/*
 * Simulated participants do the flanker, rule switch and countermanding tasks, once for each way
 * the practices can go, and their diaries must match trial logs, summaries and headers. Make pairs
 * a stage with a fitting participant, and Sections cuts the diary wherever a new page was read,
 * because each such stretch has a log of its own. A second test quits after every page in turn,
 * both in a battery of its own and from the hub.
 */
using Brisel.Shell;
using Brisel.Testing;
using static Brisel.Tasks.Sections.Tests.ChoiceParticipant;

namespace Brisel.Tasks.Sections.Tests;

/// <summary>Participants go through every branch of the tasks with two answers, and compare their diaries with the logs.</summary>
public sealed class EveryChoiceTaskTests : IDisposable
{
    /// <summary>
    /// Titles of the pages before a first practice. They are compared whole with the first text of
    /// a page, so a changed title would make its section count as an assessment.
    /// </summary>
    private static readonly string[] Practices =
        ["Your turn to practice!", "Color Practice", "Shapes Practice", "Mixed", "Your turn to practice."];

    /// <summary>
    /// The two titles have different apostrophes, and both have to stay as the pages show them.
    /// </summary>
    private static readonly string[] SecondPractices = ["Let’s try this again", "Let's try again!"];

    private readonly TaskHost task = new(
        StageKind.Of<RUDirHubTaskStageInfo, RUDirHubPanel>(),
        StageKind.Of<RUDirFlankerTaskStageInfo, RUDirFlankerPanel>(),
        StageKind.Of<RUDirRuleSwitchTaskStageInfo, RUDirRuleSwitchPanel>(),
        StageKind.Of<RUDirCountermandingTaskStageInfo, RUDirCountermandingPanel>());

    /// <summary>
    /// Fails errs in the first practice only, FailsTwice in the second one too, and NeverAnswers
    /// lets the time run out everywhere.
    /// </summary>
    public enum Course { Passes, Fails, FailsTwice, NeverAnswers }

    public static TheoryData<string> Tasks => ["RUDirFlanker", "RUDirRuleSwitch", "RUDirCountermanding"];

    public static MatrixTheoryData<string, Course> Courses => new(Tasks.Select(row => row.Data), Enum.GetValues<Course>());

    public void Dispose() => task.Dispose();

    [Theory]
    [MemberData(nameof(Courses))]
    public void The_logs_hold_what_the_participant_saw_and_did(string name, Course course)
    {
        var (stage, participant) = Make(name);
        // On a practice page only Passes is right. On a second practice page Fails is right as
        // well, and on other pages they all are; for NeverAnswers this has no effect, because 15.2
        // seconds is past the patience and nothing counts as pressed.
        participant.Think = page => new(
            IsRight: course == Course.Passes || !Practices.Contains(page) && (course == Course.Fails || !SecondPractices.Contains(page)),
            Seconds: course == Course.NeverAnswers ? Patience + 0.2 : 0.4);
        task.Play(participant.Play, stage);

        Assert.Equal(course != Course.Passes, participant.Pages.Exists(page => SecondPractices.Any(page.StartsWith)));
        var sections = Sections(participant);
        // Zip below would silently leave out surplus sections or logs, so their number is compared
        // first.
        Assert.Equal(sections.Length, TaskHost.Logs(name).Length);
        foreach (var (section, records) in sections.Zip(TaskHost.Logs(name)))
        {
            Assert.Equal("Start End", $"{records[0]!["Event"]} {records[^1]!["Event"]}");
            // Trial numbers start at 0 in each section. `IsCorrect` is cast because a JSON node
            // prints "true" where a bool prints "True"; the summaries further down are printed
            // uncast and so expect lower case.
            Assert.Equal(
                section.Select((trial, number) => $"{number} {trial.Seen} {trial.Pressed} {trial.IsRight} {(trial.Pressed is null ? -1 : 400)}"),
                records.Skip(1).SkipLast(1).Select(record =>
                    $"{record!["TrialNumber"]} {participant.ReadSeen(record)} {participant.ReadPressed(record)} {(bool)record["IsCorrect"]!} "
                    + $"{record["ReactionTime"]}"));
        }
        Assert.Equal(
            sections.Select(section => (
                section.Length, section.Count(trial => trial.IsRight), section.Count(trial => trial.Pressed is not null && !trial.IsRight),
                section.Count(trial => trial.Pressed is null))),
            TaskHost.Records("BatteryLog").Select(summary => (
                (int)summary!["TotalTrials"]!, (int)summary["TotalHits"]!, (int)summary["TotalMisses"]!, (int)summary["TotalNoResponse"]!)));
        Assert.Equal(
            sections.Select(section =>
                Practices.Contains(section[0].Page) ? "true Practice" : SecondPractices.Contains(section[0].Page) ? "true Second practice" : "false Assessment"),
            TaskHost.Records("BatteryLog").Select(summary => $"{summary!["IsPractice"]} {$"{summary["Section"]}".Split(": ")[^1]}"));
        Assert.Equal(
            TaskHost.Records("BatteryLog").Select(summary => $"{summary!["IsPractice"]} {summary["Section"]}"),
            TaskHost.AllHeaders(name).Select(headers => $"{headers["IsPractice"]} {headers["Section"]}"));
        Assert.Empty(task.Host.Problems);
    }

    [Theory]
    [MemberData(nameof(Tasks))]
    public void It_can_be_quit_in_every_section(string name)
    {
        // The loop has no bound of its own: once `pages` is more than the task can show, the
        // participant plays to the end, the battery stops and the loop breaks.
        for (var pages = 1; ; pages++)
        {
            var (stage, participant) = Make(name);
            task.Begin(stage);
            // Waiting until the page has gone makes sure that the task is quit within the section
            // and not on its page.
            participant.PlayUntil(() => participant.Pages.Count == pages && task.Host.Scenes.Find("Page") is null);
            if (!BatteryManager.IsRunning) break;
            Quit();
            Assert.False(BatteryManager.IsRunning);

            // The same again from the hub, where quitting must lead back to the menu and only
            // "Done" ends the battery. The participant is made anew, since the old one has already
            // read `pages` pages.
            task.Begin(new RUDirHubTaskStageInfo());
            task.Host.Press(((IIslandTask)stage).TaskTitle);
            task.Host.Run(0.5);
            (_, participant) = Make(name);
            participant.PlayUntil(() => participant.Pages.Count == pages && task.Host.Scenes.Find("Page") is null);
            Quit();
            Assert.Equal("RUDirHubTask", MenuManager.Current);
            task.Host.Press("Done");
            task.Host.Run(0.5);
            Assert.False(BatteryManager.IsRunning);
        }
        Assert.Empty(task.Host.Problems);
    }

    /// <summary>
    /// Page numbers 2, 2, 3 give one section of two trials and one of a single trial. A new list
    /// gets its trial at once, so no section is empty and callers may read its first element.
    /// </summary>
    private static Memory[][] Sections(ChoiceParticipant participant)
    {
        List<List<Memory>> sections = [];
        foreach (var trial in participant.Diary)
        {
            if (sections is [] || sections[^1][0].PageNumber != trial.PageNumber) sections.Add([]);
            sections[^1].Add(trial);
        }
        return [.. sections.Select(section => section.ToArray())];
    }

    /// <summary>
    /// Any name but the first two gets the countermanding task, so a new entry in `Tasks` needs an
    /// arm of its own.
    /// </summary>
    private (BatteryStageInfo Stage, ChoiceParticipant Participant) Make(string name) => name switch
    {
        "RUDirFlanker" => (new RUDirFlankerTaskStageInfo { AssessmentRoundsPerStim = 2 }, new RUDirFlankerParticipant(task.Host)),
        "RUDirRuleSwitch" => (
            new RUDirRuleSwitchTaskStageInfo { ColorAssessmentSets = 1, ShapeAssessmentSets = 2, MixedAssessmentSets = 2 },
            new RUDirRuleSwitchParticipant(task.Host)),
        _ => (
            new RUDirCountermandingTaskStageInfo { NumMixedRightTargetRounds = 3, NumMixedLeftNonTargetRounds = 2 },
            new RUDirCountermandingParticipant(task.Host)),
    };

    private void Quit()
    {
        task.Host.Run(0.3);
        task.Host.Press("Quit");
        task.Host.Run(0.2);
        task.Host.Press("Yes, quit");
        task.Host.Run(0.5);
    }
}
