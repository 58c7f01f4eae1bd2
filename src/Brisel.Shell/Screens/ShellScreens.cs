using Quarl.Host;

namespace Brisel.Shell;

/// <summary>The windows of the shell by the names under which they are opened.</summary>
public static class ShellScreens
{
    /// <param name="steps">What must be ready before the title screen can show.</param>
    /// <param name="tabs">The pages of the settings, in their order.</param>
    public static void Register(SceneManager scenes, IReadOnlyList<InitializationStep> steps, IReadOnlyList<SettingsTab> tabs)
    {
        Window("Splash", () => new SplashUI(steps));
        Window("Title", () => new TitleScreenUI());
        Window("Settings", () => new SettingsInnerPanel(tabs));
        Window("Files", () => new FilesPanel());
        Window("Break", () => new BreakPanelUI());
        Window("Instructions", () => new InstructionsPanelUI());
        Window("Input", () => new InputPanelUI());
        Window("Survey", () => new SurveyPanelUI());
        Window("Report", () => new ReportPanelUI());
        Window("AmbientNoise", () => new AmbientNoiseMonitorPanelUI());
        Window("SoundLevel", () => new SoundLevelDialog());

        void Window(string name, Func<ModePanel> create) => scenes.Register(name, root => root.Add(create()));
    }
}
