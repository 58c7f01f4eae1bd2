using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;
using Quarl.Host;
using Quarl.IO;
using Quarl.IO.Logging;
using Quarl.Utility;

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

    private readonly string path;

    /// <summary>What was added while the file couldn't be opened.</summary>
    private readonly StringBuilder unplaced = new();
    private LogFile? file;
    private string condition = "";

    public PlatformSession(PlatformAccount account, string gameName)
    {
        path = Path.Combine(
            LogDirectories.SafeCombine(DataManagement.PathForDataDirectory(Folder), account.LoggingName),
            Guid.NewGuid() + FileExtensions.JSONS);
        ReservedFiles.ReserveFile(path);
        Secrets.Set(KeyOf(path), account.Token);
        Append(new()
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
        if (ended is not null) await DiskWork.Run(ended.Finish);
        if (!DataManagement.DataDirectoryExists(Folder)) return;

        foreach (var path in DataManagement.GetDataFiles(Folder, "*.json*", SearchOption.AllDirectories).ToArray())
        {
            if (!ReservedFiles.ReserveFile(path)) continue;

            try
            {
                // Another call may have sent it since the files were listed.
                if (!File.Exists(path)) continue;
                var session = await DiskWork.Run(() => Read(path));
                // Who has signed in again may have got another token.
                var token = PlatformAccount.Current is { } current && current.TaskId == session[Participant].ToText()
                    ? current.Token
                    : Secrets.Get(KeyOf(path));
                if (token.Length == 0 || (await PlatformAccount.SendAsync(token, HttpMethod.Post, "/session/", session)).HasError) continue;
                File.Delete(path);
                Secrets.Set(KeyOf(path), "");
            }
            catch (Exception failure)
            {
                Log.Warning($"The session {path} stays here: {failure.Message}");
            }
            finally
            {
                ReservedFiles.UnReserveFile(path);
            }
        }
    }

    /// <summary>The token of who played is kept as long as the session is here.</summary>
    private static string KeyOf(string path) => $"{Folder} {Path.GetFileNameWithoutExtension(path)}";

    /// <summary>Makes one record of the lines. Earlier versions kept it as such.</summary>
    private static JsonObject Read(string path)
    {
        if (path.HasJsonExtension()) return JsonNode.Parse(File.ReadAllText(path))!.AsObject();

        var log = JsonLogger.ConvertJsonLinesFile(path);
        var session = log[QuarlToJson.RequiredFields.MetaData]!.DeepClone().AsObject();
        var measurements = session[Measurements]!.AsArray();
        foreach (var (key, value) in log[QuarlToJson.RequiredFields.Data]!.AsArray().SelectMany(line => line!.AsObject()))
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

    private void Append(string key, JsonNode value) => Append(new() { [key] = value });

    /// <summary>What the disk doesn't take now is written with the next line: the game has nothing to do with it.</summary>
    private void Append(JsonObject line)
    {
        unplaced.Append(line.ToJsonText()).Append('\n');
        try
        {
            file ??= new(path);
            var text = $"{unplaced}";
            unplaced.Clear();
            file.Append(text, buffered: false);
        }
        catch (Exception failure) when (FileReader.IsDiskFailure(failure))
        {
            Log.Error($"A session for the study platform waits for the disk to take it: {failure.Message}");
        }
    }

    /// <summary>Leaves the file to be sent.</summary>
    private void Finish()
    {
        try
        {
            file?.End();
            file?.Close();
            ReservedFiles.UnReserveFile(path);
        }
        catch (Exception failure) when (FileReader.IsDiskFailure(failure))
        {
            // The file goes on trying, and the next start sends what it has by then.
        }
    }
}
