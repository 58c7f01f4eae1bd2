using Brisel.Shell;
using Quarl.Data;
using Quarl.Host;
using Quarl.IO.Logging;

namespace Brisel;

/// <summary>Puts the app together: its screens, what batteries can hold, and what scripts can reach.</summary>
public static class BriselApp
{
    private static readonly SettingsTab[] SettingsTabs =
    [
        new(SettingFrameMode.General, "General", () => new GeneralSettings()),
        new(SettingFrameMode.UserSelect, "Participants", () => new UserSettings()),
        new(SettingFrameMode.About, "About", () => new AboutSettings()),
    ];

    /// <summary>What happens behind the splash, in this order.</summary>
    private static readonly InitializationStep[] Steps =
    [
        new("Registration of battery contents", BatteryContents.Register),
        new("Registration of script adapters", ScriptAdapters.Register),
    ];

    /// <summary>Shows the first screen on an engine that has none yet.</summary>
    public static void Begin(Engine engine)
    {
        LogManager.KeepExceptions();
        ProtocolManager.Screens = new SessionScreens();
        ShellScreens.Register(engine.Scenes, Steps, SettingsTabs);
        MenuManager.Show("Splash");
    }

    /// <summary>Keeps what is still open when the app ends.</summary>
    public static void End()
    {
        OpenLogs.CloseAll();
        PlayerData.Save();
    }
}
