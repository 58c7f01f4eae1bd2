using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Stimuli;
using Quarl.Data;
using Quarl.Host;

namespace Brisel.Testing;

/// <summary>Plays tasks in a battery of their own, and reads what they wrote down.</summary>
public sealed class TaskHost : IDisposable
{
    static TaskHost()
    {
        StageKinds.Offer(
            StageKind.Of<ConfigurationStageInfo>(), StageKind.Of<LocalAssessmentStageInfo>(), StageKind.Of<InstructionsStageInfo>());
    }

    public TaskHost(params IEnumerable<StageKind> tasks) : this(1280, 800) => Register(tasks);

    public TaskHost(int width, int height)
    {
        Host = new(width, height);
        BothWays.Watch(Host);
        ShellScreens.Register(Host.Scenes, [], [], []);
        PlayerData.GlobalData.IsLocked = false;
        MenuManager.Show("Title");
        Host.Run(0.5);
    }

    public HeadlessHost Host { get; }

    public void Dispose() => Host.Dispose();

    /// <summary>Makes tasks known as the program does, by the same line.</summary>
    public TaskHost Register(params IEnumerable<StageKind> tasks)
    {
        StageKinds.Offer(tasks);
        StageKinds.OfferConfigurations(tasks.Select(task => task.Texts).OfType<Type>());
        StageKinds.RegisterWindows(Host.Scenes, tasks);
        return this;
    }

    /// <inheritdoc cref="Register(IEnumerable{StageKind})"/>
    public TaskHost Register(params IEnumerable<HearingTask> tasks)
    {
        StageKinds.Offer(tasks);
        StageKinds.OfferConfigurations(tasks.Select(task => task.Texts).OfType<Type>());
        StageKinds.RegisterWindows(Host.Scenes, tasks);
        return this;
    }

    public void Begin(params BatteryStageInfo[] stages)
    {
        BatteryManager.RunBattery(new BatteryInfo("Tried", "", stages));
        Host.Run(0.5);
    }

    public void Begin(AssessmentInfo assessment)
    {
        BatteryManager.RunTestAssessment(assessment);
        Host.Run(0.3);
    }

    /// <summary>Plays stages to their end, by whoever knows how.</summary>
    public void Play(Action participant, params BatteryStageInfo[] stages)
    {
        Begin(stages);
        participant();
        Host.RunUntil(() => !BatteryManager.IsRunning);
    }

    /// <summary>The records of a log by its name, once the battery is over.</summary>
    public static JsonArray Records(string log) => Logs(log) is [var only]
        ? only
        : throw new InvalidOperationException($"There are {Logs(log).Length} logs called {log}.");

    /// <summary>The records of all logs of a name, the first log first. A battery's last word about itself is left out.</summary>
    public static JsonArray[] Logs(string name) => [.. Read(name).Select(WithoutEnd).Where(records => records.Count > 0)];

    /// <summary>What the only log of a name says about itself.</summary>
    public static JsonNode Headers(string log) => AllHeaders(log).Single();

    /// <summary>What each log of a name says about itself, the first log first.</summary>
    public static IEnumerable<JsonNode> AllHeaders(string log) => Read(log).Select(document => document["meta_data"]!["additional_headers"]!);

    /// <summary>What the record of a stage has beyond the fields with which every record of a battery's log begins.</summary>
    public static IEnumerable<KeyValuePair<string, JsonNode?>> OwnFields(JsonNode record) =>
        record.AsObject().SkipWhile(field => field.Key != "EndSystemVolume").Skip(1);

    /// <summary>A log's records without those that a battery's log has besides the stages'.</summary>
    public static JsonArray WithoutEnd(JsonNode log)
    {
        var records = log["data"]!.AsArray();
        if (records is [.., var last] && last!["StageType"]?.GetValue<string>() == "End") records.Remove(last);
        return records;
    }

    private static IEnumerable<JsonNode> Read(string log) =>
        from file in Directory.GetFiles(Path.Combine(Folders.Data, "Logs", "Converted", "Default"), $"*_{log}_*")
        orderby file
        select StrictJson.Parse(File.ReadAllText(file))!;
}
