using System.Text.Json;
using System.Text.Json.Nodes;
using Quarl.Host;
using Quarl.IO;
using Quarl.Utility;

namespace Quarl.Data;

/// <summary>
/// What the platform is told about one play of a game. It is in a file after every change, and the file stays until the
/// platform has taken it.
/// </summary>
internal sealed class PlatformSession
{
    private const string Folder = "Corvane";
    private const string DefaultCondition = "default";

    private readonly string path;
    private readonly JsonObject sessionData = [];
    private readonly JsonObject clientData = [];
    private readonly JsonObject customData = [];
    private readonly JsonArray measurements = [];
    private readonly JsonObject record;
    private string condition = "";

    public PlatformSession(PlatformAccount account, string gameName)
    {
        path = Path.Combine(FolderOf(account), $"{Guid.NewGuid()}.json");
        record = new()
        {
            ["gameName"] = gameName,
            ["participantTaskId"] = account.TaskId,
            ["sessionData"] = sessionData,
            ["clientData"] = clientData,
            ["customData"] = customData,
            ["measurements"] = measurements,
        };
        ReservedFiles.ReserveFile(path);
        StartMeasurement(DefaultCondition);
    }

    /// <summary>Puts values of any kind into an object, over older ones of the same name.</summary>
    public static void Merge(JsonObject target, IEnumerable<KeyValuePair<string, object?>> values)
    {
        foreach (var (name, value) in values) target[name] = JsonSerializer.SerializeToNode(value, JsonText.Compact);
    }

    public void AddSessionData(IEnumerable<KeyValuePair<string, object?>> values) => Change(() => Merge(sessionData, values));

    public void AddClientData(IEnumerable<KeyValuePair<string, object?>> values) => Change(() => Merge(clientData, values));

    public void AddCustomData(IEnumerable<KeyValuePair<string, object?>> values) => Change(() => Merge(customData, values));

    public void AddTrial(IEnumerable<KeyValuePair<string, object?>> trial) => Change(() =>
    {
        var values = new JsonObject();
        Merge(values, trial);
        measurements[^1]!["trials"]!.AsArray().Add(values);
    });

    /// <summary>Trials of another condition are another measurement.</summary>
    public void CheckCondition(string condition)
    {
        var name = condition.Length == 0 ? DefaultCondition : condition;
        if (name != this.condition) StartMeasurement(name);
    }

    /// <summary>Leaves the file to be sent.</summary>
    public void Finish() => ReservedFiles.UnReserveFile(path);

    /// <summary>Sends a participant's finished sessions. What the platform doesn't take now is sent the next time.</summary>
    public static async Task SendFinishedAsync(PlatformAccount account)
    {
        foreach (var path in DataManagement.Files(FolderOf(account), "*.json").ToArray())
        {
            if (!ReservedFiles.ReserveFile(path)) continue;

            try
            {
                JsonObject session = [];
                // Another call may have sent it since the files were listed.
                if (FileReader.ReadJsonFile(path, json => session = json, fileNotFoundCallback: () => { })
                    && session["participantTaskId"].ToText() == account.TaskId
                    && !(await account.SendAsync(HttpMethod.Post, "/session/", session)).HasError)
                {
                    File.Delete(path);
                }
            }
            catch (IOException failure)
            {
                Log.Warning($"A session may reach the study platform twice: {failure.Message}");
            }
            finally
            {
                ReservedFiles.UnReserveFile(path);
            }
        }
    }

    private static string FolderOf(PlatformAccount account) =>
        LogDirectories.SafeCombine(DataManagement.PathForDataDirectory(Folder), account.LoggingName);

    private void StartMeasurement(string name) => Change(() =>
    {
        condition = name;
        measurements.Add(new JsonObject { ["name"] = name, ["trials"] = new JsonArray() });
    });

    private void Change(Action change)
    {
        change();
        FileWriter.WriteJson(path, () => record);
    }
}
