using Quarl.Data;
using Quarl.Host;
using Quarl.IO.Logging;

namespace Brisel.Shell;

public static partial class LogManager
{
    /// <summary>How much of the host's log goes into the exception log; each level includes those before it.</summary>
    private enum Detail { None, Exceptions, Asserts, Errors, Warnings, Logs, All }

    /// <summary>Which of the app's own messages are kept for support.</summary>
    public static readonly Setting LogLevel =
        Setting.Choice("LogLevel", "Messages Kept for Support", Enum.GetNames<Detail>()).Protected with
        {
            Default = (int)Detail.Errors,
            Section = "Records",
            Explanation = "Written to the exception logs.",
        };

    /// <summary>Keeping a message may itself have something to say, which must not come back here.</summary>
    [ThreadStatic]
    private static bool handling;

    static LogManager() => Log.Written += HandleLog;

    /// <summary>From now on keeps what goes wrong in the current user's exception log.</summary>
    public static void KeepExceptions()
    {
        SettingsStore.Declare(LogLevel);
        Current.Value.KeepsExceptions = true;
    }

    private static void HandleLog(LogEntry entry)
    {
        if (handling || !Current.Value.KeepsExceptions) return;
        handling = true;
        try
        {
            var (detail, type) = entry switch
            {
                { Level: Quarl.Host.LogLevel.Error, Exception: not null } => (Detail.Exceptions, LogType.Exception),
                { Level: Quarl.Host.LogLevel.Error } => (Detail.Errors, LogType.Error),
                { Level: Quarl.Host.LogLevel.Warning } => (Detail.Warnings, LogType.Warning),
                _ => (Detail.Logs, LogType.Log),
            };
            if ((Detail)LogLevel.ReadNumber() < detail) return;

            var logger = FindExceptionLogger();
            if (entry.Exception is { } exception) logger.PushException(exception, entry.Message);
            else logger.PushException(entry.Message, "", type);
        }
        catch (Exception)
        {
            // Often the message itself is about the disk, or another thread is changing a setting. The writer must go on, so this failure ends here.
        }
        finally
        {
            handling = false;
        }
    }

    /// <summary>Two threads that both began one would write over each other's.</summary>
    private static ExceptionLogger FindExceptionLogger()
    {
        var state = Current.Value;
        lock (state)
        {
            return state.Exceptions is { ShouldCreateNewLogger: false } current
                ? current
                : state.Exceptions = new(ApplicationData.Name, ApplicationData.Version, PlayerData.LoggingName);
        }
    }
}
