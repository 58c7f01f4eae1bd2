using Brisel.Shell;
using Halvard.Tovra;
using Quarl.Data;
using Quarl.Host;
using Quarl.Localization;

namespace Brisel;

/// <summary>
/// Reads the link with which a study sends somebody here: <c>…?auth=pid&amp;pid=NAME&amp;lang=es</c>. It fills in their name,
/// speaks their language to them alone, and opens nothing.
/// </summary>
internal static class QueryReader
{
    /// <summary>Does what the first valid link among the program's arguments says. Any other does nothing.</summary>
    public static void Follow(IEnumerable<string> arguments)
    {
        foreach (var values in arguments.Select(Read).OfType<Dictionary<string, string>>())
        {
            if (!ValidLoginParameters(values) || !UserSelection.Suggest(values["pid"])) continue;
            var language = GameLanguage.Find(values["lang"]);
            GameLanguage.Suggest(values["pid"], language);
            LocalizationSystem.PersonalLanguage = () => PlayerData.UserName.Equals(values["pid"], StringComparison.OrdinalIgnoreCase) ? language?.InTasks : null;
            return;
        }
    }

    /// <summary>The names and values behind the question mark, as they stand there; null where they aren't of that form.</summary>
    private static Dictionary<string, string>? Read(string link)
    {
        var start = link.IndexOf('?');
        if (start < 0) return null;
        Dictionary<string, string> values = [];
        foreach (var piece in link[(start + 1)..].Split('&'))
        {
            if (piece.Split('=') is not [var name, var value] || !values.TryAdd(name, value)) return null;
        }
        return values;
    }

    private static bool ValidLoginParameters(Dictionary<string, string> values)
    {
        var problem = !new[] { "auth", "pid", "lang" }.All(values.ContainsKey) ? "Querys for login not found"
            : values["auth"] != "pid" ? "Auth is not PID"
            : "";
        if (problem != "") Log.Info(problem);
        return problem == "";
    }
}
