using System.Text.Json.Nodes;
using Brisel.Shell;
using Quarl.Host;
using Quarl.IO;

namespace Brisel.Tasks.Cognitive.Tests;

/// <summary>Plays one task in a battery of its own, and reads what it wrote down.</summary>
public sealed class TaskHost : IDisposable
{
    private static readonly StageKind[] Tasks = [StageKind.Of<FlankerStageInfo, FlankerEngine>()];

    static TaskHost()
    {
        StageKinds.Offer([StageKind.Of<ConfigurationStageInfo>(), .. Tasks]);
        StageKinds.OfferConfigurations(typeof(FlankerEngine.ConfigurationOptions));
    }

    public TaskHost(int width = 1280, int height = 800)
    {
        Host = new(width, height);
        ShellScreens.Register(Host.Scenes, [], []);
        StageKinds.RegisterWindows(Host.Scenes, Tasks);
        MenuManager.Show("Title");
        Host.Run(0.5);
    }

    public HeadlessHost Host { get; }

    public void Dispose() => Host.Dispose();

    public void Begin(params BatteryStageInfo[] stages)
    {
        BatteryManager.RunBattery(new BatteryInfo("Tried", "", stages));
        Host.Run(0.5);
    }

    /// <summary>Plays stages to their end, by whoever knows how.</summary>
    public void Play(Action participant, params BatteryStageInfo[] stages)
    {
        Begin(stages);
        participant();
        Host.RunUntil(() => !BatteryManager.IsRunning);
    }

    /// <summary>The records of a log by its name, once the battery is over.</summary>
    public static JsonArray Records(string log)
    {
        DiskWork.Finish();
        var files = Directory.GetFiles(Path.Combine(Folders.Data, "Logs", "Converted", "Default"), $"*_{log}_*");
        return JsonNode.Parse(File.ReadAllText(Assert.Single(files)))!["data"]!.AsArray();
    }
}
