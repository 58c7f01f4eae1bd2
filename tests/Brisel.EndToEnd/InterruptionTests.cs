/*
 * Breaks into running stages on a headless host and checks what the logs keep of them. Two tests
 * run over the kinds in SweptKind.Wanted through Sweep, which collects the faults and fails once
 * with the whole list; the others follow single kinds through one course of events. PlayUntil
 * drives a stage frame by frame with the delegate that SweptDevice.Begin returns, while log
 * monitors or the files under Logs tell what was recorded. Battery, player and logs are reached
 * through static members, so a host or device is opened before they are touched.
 */
using System.Collections.Concurrent;
using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Tasks.Cognitive.Tests;
using Brisel.Tasks.Paper;
using Brisel.Tasks.Sections.Tests;
using Halvard.Tovra.Rir;
using Halvard.Tovra.RizUruReze;
using Quarl.Data;
using Quarl.Host;
using Quarl.IO.Logging;

namespace Brisel.EndToEnd;

/// <summary>
/// Interrupts each kind of stage in the middle. What was done must be kept, whoever ends the stage, nothing may count that nobody
/// could see, and the next person must get none of it.
/// </summary>
public sealed class InterruptionTests
{
    [Fact]
    public void Each_stage_keeps_what_was_done_and_times_no_absence() => Sweep(kind =>
    {
        // The stage is played through once for each way of leaving, by its button and by closing
        // the window, and the records of both are compared.
        using var stage = new InterruptedStage(kind);
        // FindFaults yields as it plays, so its results must be collected here, before the host is
        // disposed of.
        return [.. stage.FindFaults()];
    });

    /// <summary>Whoever leaves out what was interrupted loses that, and nothing else.</summary>
    [Fact]
    public void The_trial_that_was_interrupted_has_a_mark_in_each_log_and_no_other_has() => Sweep(kind =>
    {
        using var host = SweptDevice.Open();
        host.Resize(1280, 800);
        PlayerData.GlobalData.IsLocked = false;
        // Both runs share a host. The first interrupts before any answer is needed, the second
        // after three, and the first has ended its battery before the second begins.
        return [.. FindWrongMarks(host, kind, answersBefore: 0), .. FindWrongMarks(host, kind, answersBefore: 3)];
    });

    /// <summary>A trial that builds on the one before must bring along what was to be kept in mind.</summary>
    [Theory]
    [InlineData("PasatPlus")]
    [InlineData("RUDirPasat")]
    public void Whoever_forgets_all_numbers_in_a_break_still_adds_them_up(string name)
    {
        using var host = SweptDevice.Open();
        host.Resize(1280, 800);
        PlayerData.GlobalData.IsLocked = false;
        SumsParticipant participant = name == "PasatPlus" ? new PasatPlusParticipant(host) : new RUDirPasatParticipant(host);
        participant.Think = _ => new(true, 0.5);
        BatteryManager.RunBattery(new BatteryInfo("Tried", SweptKind.All.Single(kind => kind.Name == $"{name}Task").CreateStage()));
        host.Run(1);
        // Twelve sums, with a break in each. The diary must grow by one before the next break, so
        // no sum is interrupted twice by this loop.
        for (var sums = 0; sums < 12; sums++)
        {
            // A usable key 8 shows that a sum can be entered at this moment, so the break falls
            // into a trial and not between two.
            participant.PlayUntil(() => host.Scenes.Find("Numbers/8")?.Get<Button>() is { Usable: true });
            host.Press("Quit");
            host.Run(5);
            // This must come between leaving and going on: what was heard before the break is
            // gone, and only numbers presented afterwards can lead to the right sum.
            participant.Forget();
            host.Press("No, go on");
            participant.PlayUntil(() => participant.Diary.Count > sums);
        }
        // The summaries are compared below, so the task has to be played to its end first.
        participant.Play();
        var log = Directory.GetFiles(Path.Combine(Folders.Data, "Logs"), "*_BatteryLog_*.json", SearchOption.AllDirectories).Single();
        var summaries = JsonNode.Parse(File.ReadAllText(log))!["data"]!.AsArray().Where(record => record!["TotalTrials"] is not null);
        // The tasks name the count of right answers differently, TotalHits or Correct. It must
        // equal the number of trials, so a single wrong sum fails the test.
        Assert.All(summaries, summary => Assert.Equal((int)summary!["TotalTrials"]!, (int)(summary["TotalHits"] ?? summary["Correct"])!));
    }

    /// <summary>From the third time on, the same trial goes on.</summary>
    [Theory]
    [InlineData("KB Task", "PresentationTime", "ResponseTime", "ReactionTime")]
    [InlineData("PasatPlusTask", "presentation_time", "response_time", "reaction_time")]
    [InlineData("RUDirNumberLineTask", "PresentationTime", "ResponseTime", "ReactionTime")]
    public void Reaction_times_leave_out_when_a_slow_device_stood_still(string kind, string presented, string answered, string reaction)
    {
        // In seconds, while the logs count in milliseconds, hence the factor 1000 below.
        const double standstill = 6;
        using var host = SweptDevice.Open();
        host.Resize(1280, 800);
        var stage = SweptKind.All.Single(candidate => candidate.Name == kind).CreateStage();
        SweptDevice.Provide(host, stage);
        JsonObject? answer = null;
        // Keeps the latest record that has a reaction time; records without one leave the variable
        // as it was.
        var monitor = LogManager.RegisterLogMonitor((_, record) => answer = record[reaction] is null ? answer : record);
        var (act, _) = SweptDevice.Begin(host, stage);
        // Before the first trial, something may be shown.
        PlayUntil(host, act, () => answer is not null);
        // A standstill that brings up a dialog is answered with Enter and tried again in a later
        // trial. The loop ends at the first standstill without a dialog, and that trial is the one
        // measured.
        for (var isAsked = true; isAsked;)
        {
            PlayUntil(host, act, () => host.Scenes.GetAll<Touchable>().Any(CanAnswer) && host.Scenes.Find("Comment") is null);
            host.StandStill(standstill);
            isAsked = ModalDialog.IsShown;
            if (isAsked) host.PressKey(Key.Enter);
        }
        // Forgets the answers to earlier trials, so the next record with a reaction time belongs
        // to the trial that stood still.
        answer = null;
        PlayUntil(host, act, () => answer is not null);
        LogManager.UnregisterLogMonitor(monitor);
        // Say somebody needs 800 ms besides the 6 seconds. Then 800 is logged as the reaction and
        // lies below 6000, while answer minus presentation gives 6800 and lies between 6000 and
        // 24000. The time stamps keep the standstill, the reaction leaves it out.
        Assert.InRange((double)answer![reaction]!, 1, 1000 * standstill);
        Assert.InRange((double)answer[answered]! - (double)answer[presented]!, 1000 * standstill, 4000 * standstill);
    }

    /// <summary>
    /// For "crash" nothing more is done after the answer, so only what has reached the file by then
    /// counts. The other two ways end the battery properly and must add an End record.
    /// </summary>
    [Theory]
    [InlineData("crash", "Questionnaire")]
    [InlineData("system", "Questionnaire End")]
    [InlineData("password", "Questionnaire End")]
    public void Answers_survive_on_a_locked_device(string way, string records)
    {
        using var device = Lock();
        Begin(device, new QuestionMultiStageInfo
        {
            GridLayout = false,
            QuestionsAndAnswers =
            [
                new MultiQuestionStageElement { QuestionText = "Do you drink tea?" },
                new MultiQuestionStageElement { QuestionText = "Do you take walks?" },
                new MultiAnswerStageElement { AnswerText = "Never" }, new MultiAnswerStageElement { AnswerText = "Daily" },
            ],
        });
        // Only the first question gets an answer, so the second must be logged as n/a.
        device.Press("Daily", "Continue");
        if (way == "system")
        {
            device.Host.Terminate();
            // Terminate has to make the engine quit; the test then calls End itself, which closes
            // the logs with the battery.
            Assert.True(device.Host.Engine.Quitting);
            BriselApp.End();
        }
        if (way == "password")
        {
            device.Host.CloseWindow();
            device.Host.Type("secret");
            device.Press("Confirm");
        }

        var log = Assert.Single(Directory.GetFiles(Path.Combine(Folders.Data, "Logs"), "*_BatteryLog_*.jsons", SearchOption.AllDirectories));
        // The file holds one record per line and is converted here, because after a crash there is
        // no finished JSON document to read.
        JsonNode[] written = [.. JsonLogger.ConvertJsonLinesFile(log)["data"]!.AsArray().OfType<JsonNode>()];
        Assert.Equal(records, string.Join(' ', written.Select(record => $"{record["StageType"]}")));
        var answers = written[0]["Answers"]!.AsArray().Select(answer => $"{answer!["AnswerText"]}");
        // The mark is put in front of the answers, so one comparison covers both: interrupted,
        // first question Daily, second without an answer.
        Assert.Equal(["true", "Daily", "n/a"], answers.Prepend($"{written[0]["IsInterrupted"]}"));
    }

    /// <summary>The dialog comes back after each answer, and the headphones may be broken for good.</summary>
    [Fact]
    public void The_password_ends_a_task_whose_headphones_are_gone()
    {
        using var device = Lock();
        Begin(device, SweptKind.All.Single(kind => kind.Name == "YesNoTask").CreateStage());
        device.Press("Continue");
        // Stays false until the end, so the message returns however often it is confirmed.
        device.Host.HasHeadphones = false;
        device.Host.Run(1);
        device.Press("Ok");
        Assert.True(device.Host.Shows("Nothing can be heard any more"));
        device.Host.CloseWindow();
        device.Host.CloseWindow();
        device.Press("Ok", "Cancel", "Ok");
        Assert.True(device.Host.Shows("Nothing can be heard any more"));
        device.Host.CloseWindow();
        // The message is still open when the window is closed, so Ok is pressed before the
        // password is typed.
        device.Press("Ok");
        device.Host.Type("secret");
        device.Press("Confirm");
        Assert.False(BatteryManager.IsRunning || ModalDialog.IsShown);
    }

    /// <summary>
    /// Runs a check on each wanted kind in parallel. A fault doesn't stop the sweep, so one failure
    /// names the faults of all kinds.
    /// </summary>
    private static void Sweep(Func<SweptKind, string[]> findFaults)
    {
        ConcurrentBag<string> faults = [];
        // Without buffering, a worker takes one kind at a time, so a slow kind doesn't hold back
        // others that were handed out with it.
        Parallel.ForEach(Partitioner.Create(SweptKind.Wanted.ToArray(), EnumerablePartitionerOptions.NoBuffering), kind =>
        {
            foreach (var fault in findFaults(kind)) faults.Add($"{kind.Name}: {fault}");
        });
        // The bag has no order of its own; sorting makes the message the same in each run.
        Assert.True(faults.IsEmpty, string.Join('\n', faults.Order()));
    }

    /// <summary>Interrupts a stage once, while there is something to answer.</summary>
    private static List<string> FindWrongMarks(HeadlessHost host, SweptKind kind, int answersBefore)
    {
        const int answersAfter = 8;
        List<string> faults = [];
        // The logs that can still tell of the trial. After a page there are others.
        HashSet<string>? told = null;
        // True from the break until a page with a Continue button shows up. Only then is a mark
        // expected.
        var isNext = false;
        var (left, back) = (0L, 0L);
        var stage = kind.CreateStage();
        SweptDevice.Provide(host, stage);
        var monitor = LogManager.RegisterLogMonitor((log, record) =>
        {
            // Add returns true only for the first record of a log, so exactly that one is due and
            // later ones must be unmarked. Start events neither need a mark nor use up the log's
            // turn. As long as isNext is false, told isn't touched and may be null.
            var isDue = isNext && $"{record["Event"]}" != "Start" && told!.Add(log);
            if (isDue != record["Interruptions"] is not null) faults.Add($"{(isDue ? "No mark" : "A mark")} in {log}: {record.ToJsonString()}");
            // A response strictly between leaving and coming back can't be real. With left at 1000
            // and back at 21000, a response at 5000 is a fault.
            if ((record["ResponseTime"] ?? record["response_time"]) is JsonValue value && value.TryGetValue<double>(out var time) && time > left && time < back)
                faults.Add($"Nobody was there to answer in {log}: {record.ToJsonString()}");
        });
        var (act, countAnswers) = SweptDevice.Begin(host, stage);
        PlayUntil(host, act, () => countAnswers() >= answersBefore && host.Scenes.Find("Comment") is null && host.Scenes.GetAll<Touchable>().Any(CanAnswer));
        // Their buttons can be pressed between the trials, too.
        if (stage is UFOStageInfo or RizUruRezeStageInfo) host.RunUntil(() => (host.Scenes.Find("Symbol") ?? host.Scenes.Find("Stimulus")) is not null);
        // A stage without such a button isn't interrupted, and then the monitor only checks that
        // nothing before this has a mark.
        if (host.Scenes.GetAll<Button>().FirstOrDefault(button => button is { Running: true, TakesHastyPresses: true }) is { } quit)
        {
            (told, isNext) = ([], true);
            host.Press(quit.Node);
            // Read after the press, so an answer that falls together with it isn't taken for one
            // given during the absence.
            left = Time.EpochMilliseconds;
            host.Run(20);
            back = Time.EpochMilliseconds;
            while (ModalDialog.IsShown) host.PressKey(Key.Enter);
            var enough = countAnswers() + answersAfter;
            PlayUntil(host, act, () =>
            {
                // Once a page was seen this stays false, even when the page has gone.
                isNext &= host.Scenes.Find("Page/Bottom/Continue") is null;
                return countAnswers() >= enough;
            });
        }
        // Done before the abort, so the records of the abort aren't judged, and before the next
        // run on this host registers its own monitor.
        LogManager.UnregisterLogMonitor(monitor);
        if (BatteryManager.IsRunning) BatteryManager.AbortBattery();
        host.Run(1);
        return faults;
    }

    /// <summary>
    /// Gives up without a word after 200 seconds on the host's clock or when the battery ends, so
    /// callers have to check what they waited for.
    /// </summary>
    private static void PlayUntil(HeadlessHost host, Func<bool> act, Func<bool> isEnough)
    {
        for (var end = host.Engine.Clock.Real + 200; BatteryManager.IsRunning && !isEnough() && host.Engine.Clock.Real < end; host.StepFrame()) act();
    }

    /// <summary>
    /// A touchable that is no Control counts as usable. It must also lie below a QuickPresses,
    /// which leaves out buttons elsewhere on the screen.
    /// </summary>
    private static bool CanAnswer(Touchable thing) =>
        thing is { Running: true } and not Control { Usable: false } && thing.Node.GetAbove<QuickPresses>() is not null;

    /// <summary>
    /// The device comes first, because the administrator's settings are made on it. The caller
    /// disposes of it.
    /// </summary>
    private static NewDevice Lock()
    {
        var device = new NewDevice(1280, 800);
        Administrator.LogIn();
        Administrator.SetPassword("secret");
        Administrator.Lock();
        return device;
    }

    private static void Begin(NewDevice device, BatteryStageInfo stage)
    {
        BatteryManager.RunBattery(new BatteryInfo("Tried", stage));
        device.Host.Run(1);
    }
}
