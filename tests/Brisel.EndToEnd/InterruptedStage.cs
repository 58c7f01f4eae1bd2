using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Tasks.Paper;
using Brisel.Tasks.Psychoacoustic;
using Brisel.Tasks.Speech;
using Brisel.Testing;
using Quarl.Data;
using Quarl.Host;

namespace Brisel.EndToEnd;

/// <summary>Somebody who plays a stage for a while, lets it wait four times, and leaves before the end.</summary>
internal sealed class InterruptedStage : IDisposable
{
    private const double Frame = 0.05;

    /// <summary>In seconds.</summary>
    private const double Absence = 20;

    /// <summary>How often they answer until they leave, and for how many seconds they play at most, if the stage doesn't end before.</summary>
    private static readonly (int Answers, double Seconds)[] Visits = [(12, 3600), (6, 3600), (3, 3600), (1, 3600), (1, 15), (1, 3)];

    private readonly SweptKind kind;
    private readonly HeadlessHost host = SweptDevice.Open();
    private readonly List<(double From, double To)> absences = [];

    /// <summary>When they were asked whether to stop, and did.</summary>
    private readonly List<double> stops = [];
    private readonly List<string> untold = [];

    private Button? QuitButton => host.Scenes.GetAll<Button>().FirstOrDefault(button => button is { Running: true, TakesHastyPresses: true });

    public InterruptedStage(SweptKind kind)
    {
        this.kind = kind;
        host.Resize(1280, 800);
        PlayerData.GlobalData.IsLocked = false;
    }

    public void Dispose() => host.Dispose();

    public IEnumerable<string> FindFaults()
    {
        var stopped = Play(Stop);
        foreach (var fault in FindHeirlooms()) yield return fault;
        var closed = Play(CloseWindow);
        var lost = Describe(stopped).Except(Describe(closed)).ToArray();
        if (lost.Length > 0) yield return $"Closing the window loses {string.Join(", ", lost)}.";
        foreach (var fault in untold) yield return fault;
        // A game says in its own way that it has taken a trial back.
        var unmarked = stopped.Concat(closed).Where(entry => entry.Record["Interruptions"] is null && $"{entry.Record["Spoiled"]}" == "");
        foreach (var (log, record) in unmarked)
        {
            var untrue = TimesIn(record).Where(time => absences.Exists(absence => time.At > absence.From && time.At < absence.To)).ToArray();
            if (untrue.Length > 0) yield return $"Nobody was there at the {untrue[0].Name} of {record.ToJsonString()} in {log}.";
        }
    }

    /// <summary>One person stays until the battery's log tells of the stage, and the next one leaves at once. Neither was done.</summary>
    private IEnumerable<string> FindHeirlooms()
    {
        var stage = CreateStage();
        var (act, _) = SweptDevice.Begin(host, stage);
        var told = MeasureBatteryLogs();
        for (var end = host.Engine.Clock.Real + 3600; BatteryManager.IsRunning && MeasureBatteryLogs() == told && host.Engine.Clock.Real < end; host.StepFrame()) act();
        host.Run(0.5);
        if (QuitButton is not null && !Array.Exists(Leave(), TellsWhy)) yield return "Nothing tells that somebody left after the first record.";
        if (BatteryManager.IsRunning) BatteryManager.AbortBattery();

        SweptDevice.Begin(host, stage);
        host.Run(0.5);
        if (QuitButton is null) yield break;
        var left = Leave();
        if (!Array.Exists(left, TellsWhy)) yield return "Nothing tells that somebody left at once.";
        if (left.FirstOrDefault(record => (double)record["StartTime"]! == 0) is { } timeless) yield return $"Nobody knows when it began: {timeless.ToJsonString()}";
        foreach (var record in left.Where(record => $"{record["StageType"]}" == "Stage"))
        {
            if (TaskHost.OwnFields(record).Any(field => field.Key is not ("Interruptions" or "IsInterrupted" or "Material")))
                yield return $"Whoever left at once has results: {record.ToJsonString()}";
        }

        JsonObject[] Leave()
        {
            var before = FindLogs();
            Stop();
            return [.. FindLogs().Except(before).SelectMany(Read).Where(entry => entry.Log == "BatteryLog").Select(entry => entry.Record)];
        }
    }

    private static long MeasureBatteryLogs() =>
        Directory.GetFiles(Path.Combine(Folders.Data, "Logs"), "*_BatteryLog_*.jsons", SearchOption.AllDirectories).Sum(file => new FileInfo(file).Length);

    private static bool TellsWhy(JsonObject record) => $"{record["IsInterrupted"]}" == "true" || $"{record["StageType"]}" == "Failed";

    /// <summary>What a record is called, whatever else it says.</summary>
    private static HashSet<string> Describe(IEnumerable<(string Log, JsonObject Record)> records) =>
        [.. records.Select(entry => $"{entry.Log} {entry.Record["StageType"] ?? entry.Record["Event"] ?? entry.Record["EventType"]}")];

    private static IEnumerable<(string Name, double At)> TimesIn(JsonNode? node, string name = "") => node switch
    {
        JsonObject fields => fields.SelectMany(field => TimesIn(field.Value, field.Key)),
        JsonArray items => items.SelectMany(item => TimesIn(item, name)),
        JsonValue value when value.TryGetValue<double>(out var number) => [(name, number)],
        _ => [],
    };

    private static string[] FindLogs() => Directory.GetFiles(
        Directory.CreateDirectory(Path.Combine(Folders.Data, "Logs", "Converted")).FullName, "*", SearchOption.AllDirectories);

    private static IEnumerable<(string Log, JsonObject Record)> Read(string file) =>
        from record in JsonNode.Parse(File.ReadAllText(file))!["data"]!.AsArray().OfType<JsonObject>()
        select (Path.GetFileName(file).Split('_')[^7], record);

    /// <summary>Presses the button that leaves the stage, if it has one.</summary>
    /// <param name="seconds">How long they think about the question that follows.</param>
    private void AskToStop(double seconds)
    {
        // The last answer may have been given in the same moment.
        while (QuitButton is { } quit && !ModalDialog.IsShown) host.Press(quit.Node);
        host.Run(seconds);
    }

    private void Stop()
    {
        if (QuitButton is not null)
        {
            AskToStop(0);
            stops.Add(Time.EpochMilliseconds);
            host.Press(host.Shows("Yes, quit") ? "Yes, quit" : "Stop");
            host.Run(0.5);
        }
        // Few stages have no such button. This is what it does. Whoever has left a game on the islands is still there.
        if (BatteryManager.IsRunning) BatteryManager.AbortBattery();
        host.Run(0.5);
    }

    private void CloseWindow()
    {
        host.CloseWindow();
        BriselApp.End();
    }

    /// <returns>What is written down then. Nothing, if there is no way to leave in the middle.</returns>
    private (string Log, JsonObject Record)[] Play(Action leave)
    {
        foreach (var (answers, seconds) in Visits)
        {
            var before = FindLogs();
            var place = PlayAndVanish(answers, seconds);
            var isLeft = BatteryManager.IsRunning;
            if (isLeft) leave();
            else host.Run(0.5);
            string[] logs = [.. FindLogs().Except(before)];
            (string Log, JsonObject Record)[] records = [.. logs.SelectMany(Read)];
            if (place is not null)
            {
                LookFor(place, logs);
                CountWaits([.. records.Where(entry => entry.Log == "BatteryLog").Select(entry => entry.Record)]);
            }
            if (isLeft) return records;
        }
        return [];
    }

    /// <summary>Whoever has only the logs must find there what participants have seen, which log belongs to it, and what its header says.</summary>
    private void LookFor(string place, string[] logs)
    {
        foreach (var log in logs)
        {
            var document = JsonNode.Parse(File.ReadAllText(log))!;
            var (about, headers) = (document["meta_data"]!.AsObject(), document["meta_data"]!["additional_headers"]!.AsObject());
            var unexplained = about.Concat(headers).Select(header => header.Key).Where(name => !Codebook.Explains(name));
            untold.AddRange(unexplained.Select(name => $"docs/logs.md doesn't explain {name}, in the header of {Path.GetFileName(log)}."));
            JsonNode[] told = log.Contains("_BatteryLog_")
                ? [.. document["data"]!.AsArray().OfType<JsonNode>()]
                : [headers];
            // They may have left while they still read a warning.
            if ($"{told[^1]["StageType"]}" == "End" && $"{told[^1]["StagePlace"]}" is { Length: > 0 } last) place = last;
            if (!Array.Exists(told, record => $"{record["StagePlace"]}" == place && $"{record["StageType"]}" != "End"))
                untold.Add($"{Path.GetFileName(log)} doesn't tell of stage {place}.");
        }
    }

    /// <summary>The duration of a stage holds whatever time it waited, so its record must say how often it did.</summary>
    private void CountWaits(JsonObject[] records)
    {
        // The message that a stage has failed belongs to none.
        if (Array.Exists(records, record => $"{record["StageType"]}" == "Failed")) return;
        foreach (var (record, before) in records.Zip(records.Prepend(null)))
        {
            // Records with the same start tell of parts that follow each other.
            var (start, end) = ((double)record["StartTime"]!, (double)record["EndTime"]!);
            if (before is not null && (double)before["StartTime"]! == start) start = (double)before["EndTime"]!;
            var waits = absences.Count(absence => absence.From < end && absence.To > start);
            // It may also have ended in the moment in which somebody left. What a stage asks itself is no interruption.
            const double moment = 2000 * Frame;
            var mayTell = absences.Exists(absence => absence.From - moment < end && absence.To + moment > start)
                || stops.Exists(asked => asked >= start && asked <= end);
            var told = (int?)record["Interruptions"] ?? 0;
            if (told < waits || told > 0 && !mayTell) untold.Add($"This has waited {waits} times: {record.ToJsonString()}");
        }
    }

    /// <summary>Some kinds have nothing to do until somebody fills them.</summary>
    private BatteryStageInfo CreateStage()
    {
        var stage = kind.CreateStage();
        switch (stage)
        {
            case QuestionSingleStageInfo question:
                question.Answers.AddRange(new AnswerStageElement { AnswerTitle = "A" }, new AnswerStageElement { AnswerTitle = "B" });
                break;
            case QuestionMultiStageInfo questions:
                questions.QuestionsAndAnswers.AddRange(
                    new MultiQuestionStageElement(), new MultiQuestionStageElement(), new MultiAnswerStageElement(), new MultiAnswerStageElement());
                break;
            case ReadingSpeedStageInfo reading:
                reading.Story = string.Join(' ', Enumerable.Range(0, 100));
                break;
        }
        return stage;
    }

    /// <returns>The stage's place in the battery, if it was seen.</returns>
    private string? PlayAndVanish(int answers, double seconds)
    {
        Chance.Seed(1);
        var stage = CreateStage();
        SweptDevice.Provide(host, stage);
        var (act, countAnswers) = SweptDevice.Begin(host, stage);
        var acts = 0;
        var place = MenuManager.Current == "Title" ? null : stage is PodStageInfo ? "3" : "2";
        foreach (var (i, leave) in new[] { host.Minimise, host.StandStill, host.Sleep, AskToStop }.Index())
        {
            GoOnUntil((int)Math.Ceiling(answers * (i + 1) / 4.0));
            if (!BatteryManager.IsRunning) return place;
            var left = Time.EpochMilliseconds;
            leave(Absence);
            absences.Add((left + 1000 * Frame, Time.EpochMilliseconds - 1000 * Frame));
            while (ModalDialog.IsShown) host.PressKey(Key.Enter);
        }
        return place;

        void GoOnUntil(int enough)
        {
            var end = host.Engine.Clock.Real + seconds / 4;
            while (BatteryManager.IsRunning && CountDone() < enough && host.Engine.Clock.Real < end)
            {
                var isBusy = act();
                if (isBusy) acts++;
                host.FrameSeconds = isBusy ? Frame : Math.Min(seconds / 60, 1.1 * host.FrameSeconds);
                host.StepFrame();
            }
            host.FrameSeconds = Frame;
        }

        // Pages that are no task know no answers. There the first act is to look.
        int CountDone() => host.Scenes.GetAll<QuickPresses>(inactive: true).Any() ? countAnswers() : acts - 1;
    }
}
