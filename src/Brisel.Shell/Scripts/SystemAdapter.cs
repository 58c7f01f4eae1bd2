/*
 * Formats the host's local time, read anew at each access.
 */
using Quarl.Scripting;

namespace Brisel.Shell;

/// <summary>The local date and time for scripts.</summary>
[ScriptingAccess]
public sealed class SystemAdapter
{
    public static string Date => GetDate("MM-dd-yyyy");

    public static string Time => GetDate("HH:mm:ss");

    public static string DateTime => GetDate("MM-dd-yy HH:mm:ss");

    /// <summary>
    /// Without a culture given, the current one decides what ":" becomes.
    /// </summary>
    public static string GetDate(string format) => Quarl.Host.Time.Provider.GetLocalNow().ToString(format);
}
