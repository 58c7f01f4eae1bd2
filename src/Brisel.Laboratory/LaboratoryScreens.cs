/*
 * Pairs each window name with a callback that makes a new panel and adds it to the root it is
 * handed, so that panels are made when the callback runs and two runs never share one.
 */
using Brisel.Shell;
using Quarl.Host;

namespace Brisel.Laboratory;

/// <summary>The windows that only researchers open, by the names under which they are opened.</summary>
public static class LaboratoryScreens
{
    public static void Register(SceneManager scenes)
    {
        Window("Manage", () => new ManagePanelUI());
        Window("Battery", () => new BatteryCustomizationUI());
        Window("Assessments", () => new AssessmentSettingsUI());
        Window("Visualization", () => new VisualizationPanel());
        Window(ViewPodCalibrationPanel.Window, () => new ViewPodCalibrationPanel());
        Window(PodStateVisualizer.Window, () => new PodStateVisualizer());

        void Window(string name, Func<ModePanel> create) => scenes.Register(name, root => root.Add(create()));
    }
}
