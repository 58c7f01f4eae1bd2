/*
 * Starts and ends the app around the engine's main loop: Program calls Begin, then runs the
 * engine, then calls End. Begin registers the screens, hands them the steps of the start and shows
 * the splash, behind which those steps run. Their order matters: kinds are registered and the
 * supplied batteries and assessments installed before DeserializeAll reads them, so a new device
 * has them at its first start. The folder fields build on SampleBatteries, which must therefore
 * stay above the others, since static fields are filled from top to bottom.
 */
using Brisel.Laboratory;
using Brisel.Shell;
using Brisel.Stimuli;
using Brisel.Tasks.Paper;
using Brisel.Tasks.Vision;
using Halvard.Tovra;
using Quarl.Audio;
using Quarl.Audio.Audiometry;
using Quarl.Data;
using Quarl.Host;
using Quarl.IO.Logging;
using Quarl.Localization;

namespace Brisel;

/// <summary>Puts the app together: its screens, what batteries can hold, and what scripts can reach.</summary>
public static class BriselApp
{
    /// <summary>Something to play on a new device.</summary>
    private static readonly string SampleBatteries = Path.Combine(AppContext.BaseDirectory, "Batteries");

    /// <summary>What the batteries above run inside themselves.</summary>
    private static readonly string BatteryParts = Path.Combine(SampleBatteries, "Parts");

    /// <summary>Batteries for researchers to copy and change. Participants don't see them.</summary>
    private static readonly string Examples = Path.Combine(SampleBatteries, "Examples");

    /// <summary>The commonest hearing tests, for the same.</summary>
    private static readonly string SampleAssessments = Path.Combine(SampleBatteries, "Assessments");

    /// <summary>
    /// Each tab holds a function that makes its panel, so no panel is built along with this table.
    /// Only the headphone calibration uses the argument, to pass on what should happen when a run
    /// is finished. General, Participants and About are the tabs without IsProtected.
    /// </summary>
    private static readonly SettingsTab[] SettingsTabs =
    [
        new(SettingFrameMode.General, "General", _ => new GeneralSettings()),
        new(SettingFrameMode.UserSelect, "Participants", _ => new UserSettings()),
        new(SettingFrameMode.Verification, "Sound verification", _ => new SoundVerificationPanel()) { IsProtected = true },
        new(SettingFrameMode.Calibration, "Headphone calibration", settings => new CalibrationPanel { RunFinished = settings.CalibrationRunFinished })
        {
            // Belongs to the tab; the braces on the line above belong to the panel.
            IsProtected = true,
        },
        new(SettingFrameMode.PodCalibration, "Meter calibration", _ => new PodCalibrationPanel()) { IsProtected = true },
        new(SettingFrameMode.PL_VisualCalibration, "Display calibration", _ => new VisualCalibrationPanel()) { IsProtected = true },
        new(SettingFrameMode.Uploads, "Uploads", _ => new UploadSettings()) { IsProtected = true },
        new(SettingFrameMode.Modules, "Modules", _ => new ModulesUI()) { IsProtected = true },
        new(SettingFrameMode.Games, "Games", _ => new AdminMainScreenCtrl()) { IsProtected = true },
        new(SettingFrameMode.About, "About", _ => new AboutSettings()),
    ];

    /// <summary>What happens behind the splash, in this order.</summary>
    private static readonly InitializationStep[] Steps =
    [
        new("LocalizationSystem.InitializeAllFiles()", () => LocalizationSystem.InitializeAllFiles(GlobalConfig.LanguageOfTasks)),
        new("SettingsStore.Initialize()", SettingsStore.Initialize),
        new("BatteryContents.Register()", BatteryContents.Register),
        new("ScriptAdapters.Register()", ScriptAdapters.Register),
        new("ModuleLibrary.Initialize()", () => ModuleLibrary.Initialize(OwnContent.Material)),
        new("BatterySerialization.InstallStandardBatteries()", () => BatterySerialization.InstallStandardBatteries(SampleBatteries)),
        new("BatterySerialization.InstallBatteryParts()", () => BatterySerialization.InstallStandardBatteries(BatteryParts, hidden: true)),
        new("BatterySerialization.InstallExamples()", () => BatterySerialization.InstallStandardBatteries(Examples, hidden: true)),
        new("AssessmentSerialization.InstallStandardAssessments()", () => AssessmentSerialization.InstallStandardAssessments(SampleAssessments)),
        new("AssessmentSerialization.DeserializeAll()", AssessmentSerialization.DeserializeAll),
        new("BatterySerialization.DeserializeAll()", BatterySerialization.DeserializeAll),
        new("ProtocolManager.FindDamaged()", ProtocolManager.FindDamaged),
        new("Calibration.Initialize()", Calibration.Initialize),
        new("RETSPLManager.DeserializeAll()", RETSPLManager.DeserializeAll),
        new("AudiometricCalibration.Initialize()", AudiometricCalibration.Initialize),
        new("VisualCalibration.Initialize()", VisualCalibration.Initialize),
        new("CorvaneIntegration.Initialize()", CorvaneIntegration.Initialize),
        new("SyncBuffer.Initialize()", SyncBuffer.Initialize),
        new("LogManager.SendWaitingLogs()", LogManager.SendWaitingLogs),
    ];

    /// <summary>Shows the first screen on an engine that has none yet.</summary>
    /// <param name="arguments">With which the program was started. One may be a link that says who comes.</param>
    public static void Begin(Engine engine, params IReadOnlyList<string> arguments)
    {
        // Comes first, so that it already holds while the rest is put together.
        LogManager.KeepExceptions();
        ProtocolManager.Screens = new SessionScreens();
        engine.MayClose = WindowClosing.Allow;
        // The step for the link is added here because the static table can't know the arguments.
        // It goes last, as it suggests a participant and a language, and so needs the settings and
        // the localization to be ready. Without arguments it does nothing.
        InitializationStep[] steps = [.. Steps, new("QueryReader.Follow()", () => QueryReader.Follow(arguments))];
        // TrailMakingReplay.Register is an argument of this call, so it runs first and adds to the
        // scenes before the shell's own screens do.
        ShellScreens.Register(engine.Scenes, steps, SettingsTabs, [GamesPanel.Activity], TrailMakingReplay.Register(engine.Scenes));
        LaboratoryScreens.Register(engine.Scenes);
        // The function makes a new panel when it is called, not at registration. The same goes for
        // the games below.
        engine.Scenes.Register(LuminanceCalibrationUI.Window, root => root.Add(new LuminanceCalibrationUI()));
        engine.Scenes.Register(GamesPanel.Window, root => root.Add(new GamesPanel()));
        // Must follow the registrations, because the splash is itself one of the screens. Nothing
        // is drawn until the caller runs the engine.
        MenuManager.Show<SplashUI>("Splash", hideTransition: true);
    }

    /// <summary>Keeps what is still open when the app ends.</summary>
    public static void End()
    {
        // Reached only after an ordinary run. When the data folder couldn't be claimed, Program
        // returns without calling this, so nothing is saved then.
        OpenLogs.CloseAll();
        PlayerData.Save();
    }
}
