using System.Text.Json;
using System.Text.Json.Nodes;
using Quarl.IO;
using Quarl.Web;

namespace Quarl.Data;

/// <summary>
/// What the platform is told about one play of a game. Every change is a line in a file as soon as it is made, and the file stays
/// until the platform has taken it.
/// </summary>
internal sealed class PlatformSession
{
    private const string Folder = "Corvane";
    private const string DefaultCondition = "default";
    private const string Participant = "participantTaskId";
    private const string SessionData = "sessionData";
    private const string ClientData = "clientData";
    private const string CustomData = "customData";
    private const string Measurements = "measurements";

    /// <summary>The keys of lines that don't add to an object of the record.</summary>
    private const string Measurement = "measurement", Trial = "trial";

    private static readonly Outbox Waiting = new(Folder, Build, SendAsync);

    private readonly Outbox.Entry entry;
    private string condition = "";

    public PlatformSession(PlatformAccount account, string gameName)
    {
        entry = Waiting.Begin(account.LoggingName);
        Secrets.Set(SecretOf(entry.Key), account.Token);
        entry.Add(new()
        {
            ["gameName"] = gameName,
            [Participant] = account.TaskId,
            [SessionData] = new JsonObject(),
            [ClientData] = new JsonObject(),
            [CustomData] = new JsonObject(),
            [Measurements] = new JsonArray(),
        });
        CheckCondition("");
    }

    /// <summary>Puts values of any kind into an object, over older ones of the same name.</summary>
    public static void Merge(JsonObject target, IEnumerable<KeyValuePair<string, object?>> values)
    {
        foreach (var (name, value) in values) target[name] = JsonSerializer.SerializeToNode(value, JsonText.Compact);
    }

    public void AddSessionData(IEnumerable<KeyValuePair<string, object?>> values) => Append(SessionData, ToJson(values));

    public void AddClientData(IEnumerable<KeyValuePair<string, object?>> values) => Append(ClientData, ToJson(values));

    public void AddCustomData(IEnumerable<KeyValuePair<string, object?>> values) => Append(CustomData, ToJson(values));

    public void AddTrial(IEnumerable<KeyValuePair<string, object?>> trial) => Append(Trial, ToJson(trial));

    /// <summary>Trials of another condition are another measurement.</summary>
    public void CheckCondition(string condition)
    {
        var name = condition.Length == 0 ? DefaultCondition : condition;
        if (name == this.condition) return;
        this.condition = name;
        Append(Measurement, name);
    }

    /// <summary>
    /// Sends all finished sessions on this device, each in the name of who played it. What the platform doesn't take now is offered
    /// again the next time, whoever plays then.
    /// </summary>
    /// <param name="ended">One that finishes now.</param>
    public static async Task SendFinishedAsync(PlatformSession? ended = null)
    {
        foreach (var key in await Waiting.SendAsync(ended?.entry)) Secrets.Set(SecretOf(key), "");
    }

    /// <summary>The token of who played is kept as long as the session is here.</summary>
    private static string SecretOf(string key) => $"{Folder} {key}";

    private static async Task<string> SendAsync(string key, JsonObject session)
    {
        // Who has signed in again may have got another token.
        var token = PlatformAccount.Current is { } current && current.TaskId == session[Participant].ToText()
            ? current.Token
            : Secrets.Get(SecretOf(key));
        if (token.Length == 0) return "Nobody knows whose it is.";
        var answer = await PlatformAccount.SendAsync(token, HttpMethod.Post, "/session/", session);
        if (answer.HasError) return $"The study platform refuses it: {answer.Error}";
        return answer.IsWebPage ? "A web page answers in place of the study platform." : "";
    }

    private static JsonObject Build(JsonObject first, JsonArray lines)
    {
        var session = first.DeepClone().AsObject();
        var measurements = session[Measurements]!.AsArray();
        foreach (var (key, value) in lines.SelectMany(line => line!.AsObject()))
        {
            var content = value!.DeepClone();
            if (key == Measurement) measurements.Add(new JsonObject { ["name"] = content, ["trials"] = new JsonArray() });
            else if (key == Trial) measurements[^1]!["trials"]!.AsArray().Add(content);
            else foreach (var (name, part) in content.AsObject()) session[key]![name] = part?.DeepClone();
        }

        return session;
    }

    private static JsonNode ToJson(IEnumerable<KeyValuePair<string, object?>> values)
    {
        var json = new JsonObject();
        Merge(json, values);
        return json;
    }

    private void Append(string key, JsonNode value) => entry.Add(new() { [key] = value });
}
