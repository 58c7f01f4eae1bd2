using System.Text.Json.Nodes;
using Brisel.Testing;
using Quarl.Host;

namespace Brisel.Shell.Tests;

/// <summary>The shell with its real screens.</summary>
public abstract class ScreensHost : IDisposable
{
    protected readonly HeadlessHost host = new();

    static ScreensHost()
    {
        StageKinds.Offer(
            StageKind.Of<InstructionsStageInfo>(), StageKind.Of<SurveyStageInfo>(), StageKind.Of<InputStageInfo>(),
            StageKind.Of<ScriptStageInfo>(), StageKind.Of<BreakStageInfo>(), StageKind.Of<ReportStageInfo>(),
            StageKind.Of<ConfigurationStageInfo>(), StageKind.Of<IncrementProgressStageInfo>(), StageKind.Of<AmbientNoiseStageInfo>(),
            StageKind.Of<SubBatteryStageInfo>());
        StageKinds.OfferConfigurations(typeof(SoundLevelDialog.SoundConfigurationOptions));
    }

    protected ScreensHost()
    {
        BothWays.Watch(host);
        ShellScreens.Register(host.Scenes, Steps, Tabs, []);
        MenuManager.Show("Splash");
        host.Run(0.5);
    }

    protected virtual InitializationStep[] Steps => [];

    /// <summary>The pages of the settings.</summary>
    protected virtual SettingsTab[] Tabs =>
    [
        new(SettingFrameMode.UserSelect, "Participants", _ => new UserSettings()),
        new(SettingFrameMode.Modules, "Modules", _ => new ModulesUI()) { IsProtected = true },
        new(SettingFrameMode.About, "About", _ => new AboutSettings()),
    ];

    public void Dispose()
    {
        host.Dispose();
        GC.SuppressFinalize(this);
    }

    /// <summary>Runs stages as they stand, and waits for the first screen.</summary>
    protected void Play(params BatteryStageInfo[] stages)
    {
        BatteryManager.RunBattery(new BatteryInfo("Tried", "", stages));
        host.Run(0.5);
    }

    /// <summary>Presses one after the other. What lies further down is scrolled to.</summary>
    protected void Press(params string[] texts)
    {
        foreach (var text in texts)
        {
            var node = host.Find(text);
            node.GetAbove<ScrollView>()?.Show(node);
            host.StepFrame();
            host.Press(text);
            host.Run(0.5);
        }
    }

    /// <summary>What a report shows beside a label.</summary>
    protected string ValueOf(string label) => host.Find(label).Parent!.GetAll<Label>().Last().Text;

    /// <summary>The records of the battery that has just ended.</summary>
    protected static JsonArray BatteryLog()
    {
        var files = Directory.GetFiles(Path.Combine(Folders.Data, "Logs", "Converted"), "*_BatteryLog_*", SearchOption.AllDirectories);
        return JsonNode.Parse(File.ReadAllText(files.Order().Last()))!["data"]!.AsArray();
    }
}
