using Quarl.Scripting;

namespace Brisel.Shell;

/// <summary>Messages from scripts, to the log or to whoever sits in front of the screen.</summary>
[ScriptingAccess]
public sealed class DebugAdapter
{
    public static void Log(string logString) => Quarl.Host.Log.Info(logString);

    public static void LogWarning(string logString) => Quarl.Host.Log.Warning(logString);

    public static void LogError(string logString) => Quarl.Host.Log.Error(logString);

    /// <summary>Shows a message. The script goes on without waiting for its answer.</summary>
    public static void PopUp(string title, string body) => ModalDialog.ShowSimpleModal(ModalDialog.Mode.Accept, title, body);
}
