using Quarl.Host;
using Quarl.Parameters;
using Quarl.Utility.FileBrowser;
using static Brisel.Shell.StageKind;

namespace Brisel.Shell;

/// <summary>The windows of the shell by the names under which they are opened.</summary>
public static class ShellScreens
{
    /// <param name="steps">What must be ready before the title screen can show.</param>
    /// <param name="tabs">The pages of the settings, in their order.</param>
    /// <param name="activities">What the first screen offers besides studies and batteries.</param>
    /// <param name="fileActions">What the page of all files offers besides their text.</param>
    public static void Register(
        SceneManager scenes, IReadOnlyList<InitializationStep> steps, IReadOnlyList<SettingsTab> tabs,
        IReadOnlyList<Activity> activities, params IReadOnlyList<FileAction> fileActions)
    {
        Window("Splash", () => new SplashUI(steps));
        Window("Title", () => new TitleScreenUI(activities));
        Window("Settings", () => new SettingsInnerPanel(tabs));
        Window("Files", () => new FilesPanel(fileActions));
        Window("SoundLevel", () => new SoundLevelDialog());
        StageKinds.RegisterWindows(
            scenes,
            Of<DownloadStageInfo, DownloadPanel>(),
            Of<BreakStageInfo, BreakPanel>(),
            Of<InstructionsStageInfo, InstructionsPanel>(),
            Of<InputStageInfo, InputPanel>(),
            Of<SurveyStageInfo, SurveyPanel>(),
            Of<ReportStageInfo, ReportPanel>(),
            Of<AmbientNoiseStageInfo, AmbientNoiseMonitorPanel>());
        ScriptFailures.Show = (header, message) => Fault.Show(header, message, "The task goes on, but its results may be worth nothing.");

        void Window(string name, Func<ModePanel> create) => scenes.Register(name, root => root.Add(create()));
    }
}
