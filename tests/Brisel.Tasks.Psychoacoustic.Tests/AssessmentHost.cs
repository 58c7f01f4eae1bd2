using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Stimuli;
using Quarl.Data;
using Quarl.Host;
using Quarl.IO;
using Quarl.Utility;

namespace Brisel.Tasks.Psychoacoustic.Tests;

/// <summary>Plays one assessment in a battery of its own, and reads what it wrote down.</summary>
public sealed class AssessmentHost : IDisposable
{
    static AssessmentHost()
    {
        StageKinds.Offer(StageKind.Of<LocalAssessmentStageInfo>(), StageKind.Of<ConfigurationStageInfo>());
        StageKinds.OfferConfigurations(typeof(YesNoTaskEngine.ConfigurationOptions));
    }

    public AssessmentHost(int width = 1280, int height = 800)
    {
        Host = new(width, height);
        ShellScreens.Register(Host.Scenes, [], []);
        Host.Scenes.Register($"{TaskType.YesNo}", root => root.Add(new YesNoTaskEngine()));
        PlayerData.GlobalData.IsLocked = false;
        MenuManager.Show("Title");
        Host.Run(0.5);
    }

    public HeadlessHost Host { get; }

    public void Dispose() => Host.Dispose();

    public void Begin(AssessmentInfo assessment)
    {
        BatteryManager.RunTestAssessment(assessment);
        Host.Run(0.1);
    }

    /// <summary>The records of a log by its name, once the battery is over.</summary>
    public static JsonArray Records(string log)
    {
        DiskWork.Finish();
        var files = Directory.GetFiles(Path.Combine(Folders.Data, "Logs", "Converted", "Default"), $"*_{log}_*");
        return JsonNode.Parse(File.ReadAllText(Assert.Single(files)))!["data"]!.AsArray();
    }
}
