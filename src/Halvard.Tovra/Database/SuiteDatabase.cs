using System.Text;
using System.Text.Json.Nodes;
using Quarl.Data;
using Quarl.Host;
using Quarl.IO;
using Quarl.Web.Utility;

namespace Halvard.Tovra;

/// <summary>
/// A study's database for the games, where it has one: a store of JSON that is read and changed over HTTP. Without an address nothing
/// is sent there, nor asked.
/// </summary>
public static class SuiteDatabase
{
    public const int TimeoutInSeconds = 30;
    private const string NotSet = "No database is set.";

    private static readonly Setting Address = Setting.Address("GamesDatabase", "Database for the Games")
        .Explained("Keeps what people do in the games, and how far they have come. Without one, that stays on this device.");

    /// <summary>Studies that share a database, or a new beginning in an old one, have a place each.</summary>
    private static readonly Setting Place = Setting.Text("GamesDatabaseVersion", "Database for the Games: Version", "standard__brisel01").Protected
        .Explained("The study's own place in the database. Its devices share it.")
        with { Check = CheckVersion };

    private static readonly Setting Key =
        Setting.Secret("GamesDatabaseKey", "Database for the Games: Key").Explained("Like a password: the database answers only those who have it.");

    public static IReadOnlyList<Setting> Settings { get; } = [.. Setting.In("Study and servers", Address, Place, Key)];

    public static bool IsSet
    {
        get
        {
            // A game also runs where nobody has opened the settings.
            SettingsStore.Declare(Settings);
            return ServerAddress.Get(Address) != "";
        }
    }

    /// <summary>The place of the study that this device takes part in now.</summary>
    public static string Version => Place.ReadText();

    /// <summary>
    /// What somebody's records are filed under. As on the device, names that differ only in their case are the same one. Other signs than
    /// letters, digits and underscores become numbers: they could lead to another's record, or to none.
    /// </summary>
    public static string KeyOf(string name)
    {
        var key = new StringBuilder();
        foreach (var part in Encoding.UTF8.GetBytes(name.ToLowerInvariant()))
        {
            if (char.IsAsciiLetterOrDigit((char)part) || part == '_') key.Append((char)part);
            else key.Append($"-{part:x2}");
        }

        return $"{key}";
    }

    /// <param name="path">Below the study's own place, as "participants/mia": names only by their <see cref="KeyOf"/>.</param>
    /// <param name="version">The place of another study than the present one.</param>
    /// <returns>Why the database hasn't answered, empty when it has; the record is null where there is none.</returns>
    public static async Task<(string Problem, JsonObject? Record)> ReadAsync(
        string path, int timeoutInSeconds = TimeoutInSeconds, string? version = null)
    {
        if (!IsSet) return (NotSet, null);

        // Only requests with headers stay with the host that they were meant for.
        var headers = new Dictionary<string, string> { ["Accept"] = "application/json" };
        var answer = await Rest.GetRequestAsync(UrlOf(path, version), headers, timeoutInSeconds: timeoutInSeconds);
        if (answer!.Error.Length > 0) return (Explain(answer.StatusCode, answer.Error), null);
        return Parse(answer.DownloadAsString);
    }

    /// <summary>Puts members into a record. Those that aren't named stay.</summary>
    /// <inheritdoc cref="ReadAsync"/>
    /// <returns>Why the database hasn't taken them; empty when it has.</returns>
    public static async Task<string> UpdateAsync(string path, JsonObject members, string? version = null)
    {
        if (!IsSet) return NotSet;
        var body = await Work.Run(() => members.ToJsonText());
        var answer = await Rest.PatchRequestAsync(UrlOf(path, version), null, body, "application/json", TimeoutInSeconds);
        if (answer.Error.Length > 0) return Explain(answer.StatusCode, answer.Error);
        // The login page of a hotel's network says that all is well, too.
        return answer.Text.Trim().Length == 0 ? "" : Parse(answer.Text).Problem;
    }

    private static (string Problem, JsonObject? Record) Parse(string answer) =>
        answer.Trim() == "null" ? ("", null)
        : FileReader.SafeReadJsonString(answer) is JsonObject record && !record.ContainsKey("error") ? ("", record)
        : ("The database's address answers, but not as a database.", null);

    private static string Explain(long status, string error) => status switch
    {
        401 or 403 => $"The database refuses them with status {status}. Is its key right?",
        >= 300 => $"The database refuses them with status {status}.",
        _ => $"The database can't be reached: {error}",
    };

    /// <summary>The key goes where this kind of database looks for it. So no address is ever shown or written down.</summary>
    private static string UrlOf(string path, string? version)
    {
        var key = Key.ReadText();
        return $"{ServerAddress.Get(Address)}/versions/{(version ?? Version).Encode()}/{path}.json{(key.Length > 0 ? $"?auth={key.Encode()}" : "")}";
    }

    private static string CheckVersion(string version) =>
        version.Length > 0 && version.All(sign => char.IsAsciiLetterOrDigit(sign) || sign is '_' or '-')
            ? ""
            : "A version is made of letters, digits, \"_\" and \"-\".";
}
