/*
 * Talks to the server about studies: configurations, accepted API versions, e-mails, granted
 * resources, standard batteries and stored files. Configuration, code and e-mail requests show
 * their progress on a StatusPanel and hand the caller the raw text and status. Downloads go
 * through Read instead, which separates readable content from failures. Batteries and directory
 * files come as zip archives, which ReadArchive unpacks in memory. The version check judges its
 * answer itself.
 */
using System.IO.Compression;
using System.Text.Json;
using System.Text.Json.Nodes;
using Quarl.Core;
using Quarl.Host;
using Quarl.IO;
using Quarl.Localization;
using Quarl.Utility;
using Quarl.Web.Utility;

namespace Quarl.Web;

/// <summary>A study's configuration as the server tells it.</summary>
public readonly record struct ConfigurationResponse(string Response, int StatusCode);

/// <summary>A file of a storage folder.</summary>
public sealed record S3FileResponse(string Filename, byte[] Bytes);

public static partial class AWSServer
{
    /// <summary>The version of the server's API that this app speaks.</summary>
    private const int ServerVersion = 0;

    /// <summary>Asks for the study condition behind a server code. Whatever the answer is, the caller judges it.</summary>
    public static void GetConfiguration(string code, string game, StatusPanel? statusPanel, Action<string, int>? callback) =>
        GetConfigurationAsync(code, game, statusPanel).Deliver(answer => callback?.Invoke(answer.Response, answer.StatusCode));

    /// <summary>
    /// Doesn't look at the status: an error's text is returned in the same way as a configuration,
    /// so callers must check StatusCode before they use Response.
    /// </summary>
    public static async Task<ConfigurationResponse> GetConfigurationAsync(string code, string game, StatusPanel? statusPanel)
    {
        TellRequest(statusPanel);
        var query = new Dictionary<string, IConvertible> { ["serverCode"] = code, ["game"] = game };
        var answer = await Rest.GetRequestAsync(DeviceApplicationAPIEndpoint + "/StudyCondition", Header(), queryParams: query);
        TellAnswer(statusPanel);
        return new(answer!.DownloadAsString, (int)answer.StatusCode);
    }

    /// <summary>Asks for the configuration that a code stands for.</summary>
    public static void GetCodeConfig(string code, string game, StatusPanel statusPanel, Action<string, int>? callback)
    {
        TellRequest(statusPanel);
        // The server's arguments sit one level deeper here than in the other posts, inside a
        // "body" object.
        Post("/GetCode", new() { ["body"] = new JsonObject { ["game"] = game, ["code"] = code } }, statusPanel, callback);
    }

    /// <summary>
    /// Asks which versions of its API the server still speaks. The callback learns whether there was a usable answer, and
    /// whether the app may go on: without a server it may.
    /// </summary>
    public static void UsingAcceptedServerVersion(StatusPanel statusPanel, Action<bool, bool>? callback)
    {
        // Without a callback nobody would learn the result, so neither the request nor the panel's
        // texts are started.
        if (callback is null) return;

        statusPanel.Title = Text("Quarl_RequestingAPI_Header", "Requesting API Versions");
        statusPanel.Status = Text("Quarl_RequestingAPI_Body", "Requesting server version...");
        var key = new Dictionary<string, string> { ["x-api-key"] = APIKey };
        Rest.GetRequest(DeviceApplicationAPIEndpoint + "/GetVersions", key, answer =>
        {
            TellAnswer(statusPanel);
            // Needs both a 200 and a "data" array. Text that is no JSON object gives null and
            // falls through to the failures below.
            if (answer.StatusCode == 200 && Parse(answer.DownloadAsString)?["data"] is JsonArray versions)
            {
                // The kind is checked first, so entries that aren't numbers are passed over. With
                // ServerVersion 0, [0, 1] is accepted, while [1, "0"] and an empty list give
                // (true, false): a usable answer, but the app may not go on.
                callback(true, versions.Any(
                    version => version?.GetValueKind() == JsonValueKind.Number && version.ToNumber() == ServerVersion));
                return;
            }

            // Reached only when the answer had no "data" array, since a readable one has returned
            // above.
            if (answer.StatusCode == 200)
            {
                statusPanel.Title = "ERROR";
                statusPanel.Status = "Cannot parse server response. Critcal error. Contact admin as soon as possible.";
            }
            else if (answer.StatusCode == 299)
            {
                statusPanel.Status = "Invalid version url. Update application.";
            }

            // An unreadable 200 and a 299 give (false, false) and stop the app. Every other
            // status, such as 0 or 500, gives (false, true), so that a server out of reach doesn't
            // lock anybody out.
            callback(false, answer.StatusCode is not (200 or 299));
        });
    }

    /// <summary>
    /// Needs at least one destination, because the first is shown on the panel before anything is
    /// sent.
    /// </summary>
    public static void SendEmail(
        string[] destinationEmails,
        string[] ccEmails,
        string[] bccEmails,
        string subject,
        string plainText,
        string htmlText,
        StatusPanel statusPanel,
        Action<string, int>? callback)
    {
        // Switches the panel on; the other requests only change its texts.
        statusPanel.Node.Active = true;
        statusPanel.Title = "Sending Email";
        statusPanel.Status = "Sending Email to " + destinationEmails[0];
        Post("/SendEmail", new()
        {
            ["destinationEmails"] = JsonUtility.ToJsonArray(destinationEmails),
            ["ccEmails"] = JsonUtility.ToJsonArray(ccEmails),
            ["bccEmails"] = JsonUtility.ToJsonArray(bccEmails),
            ["emailSubject"] = subject,
            ["plainText"] = plainText,
            ["htmlText"] = htmlText,
        }, statusPanel, callback);
    }

    /// <summary>Fetches files that a server code grants, as (name, content).</summary>
    public static void GetResources(
        string game,
        string resourceType,
        IEnumerable<string> resourceList,
        string serverCode,
        Action<IEnumerable<(string, JsonObject)>> successCallback,
        Action<long, string>? errorCallback) => PostAsync(DeviceApplicationAPIEndpoint + "/GetResource", Header(), new JsonObject
        {
            ["game"] = game,
            ["resource"] = resourceType,
            ["serverCode"] = serverCode,
            ["resList"] = JsonUtility.ToJsonArray(resourceList),
        }).Deliver(answer => Read(
            answer!,
            () => answer!.DownloadAsJsonValue!.AsArray()
                .Select(file => ((string)file!["filename"]!, file["contents"]!.AsObject())).ToArray(),
            successCallback,
            errorCallback));

    /// <summary>
    /// Even a single battery comes as an archive, so the callback gets a list of (file name,
    /// content) pairs. A content is null where the file holds no JSON object.
    /// </summary>
    public static void GetStandardBattery(
        string batteryName, Action<List<(string, JsonObject?)>> successCallback, Action<long, string> errorCallback) =>
        Rest.GetRequest(
            $"{EC2APIEndpoint}/Battery/Blessed/{batteryName.Encode()}",
            EC2Headers(),
            answer => Read(answer, () => ReadBatteries(answer.DownloadBytes), successCallback, errorCallback),
            timeoutInSeconds: 30);

    /// <summary>
    /// Asks for several batteries in one post, with the names as a bare JSON array, and reads the
    /// answer as GetStandardBattery does.
    /// </summary>
    public static void GetStandardBatteries(
        IEnumerable<string> batteryNames, Action<List<(string, JsonObject?)>> successCallback, Action<long, string>? errorCallback) =>
        PostAsync(EC2APIEndpoint + "/Battery/Blessed/Multiple", EC2Headers(), JsonUtility.ToJsonArray(batteryNames), timeoutInSeconds: 30)
            .Deliver(answer => Read(answer!, () => ReadBatteries(answer!.DownloadBytes), successCallback, errorCallback));

    /// <summary>Fetches all files under a prefix of the store. A failure gives no list but its status and text.</summary>
    public static void GetAllFilesInS3Directory(string directoryPrefix, Action<List<S3FileResponse>?, long, string> callback) =>
        ListDirectory(
            "GetAllFilesInDirectory",
            directoryPrefix,
            answer => ReadArchive(answer.DownloadBytes, (entry, bytes) => new S3FileResponse(entry.Name, bytes)),
            callback);

    /// <summary>
    /// Gets the names alone, as a JSON array rather than an archive. An entry that is no text
    /// throws in the cast and makes the whole answer a failure.
    /// </summary>
    public static void GetAllFilenamesInS3Directory(string directoryPrefix, Action<List<string>?, long, string> callback) =>
        ListDirectory(
            "GetAllFilenamesInDirectory",
            directoryPrefix,
            answer => answer.DownloadAsJsonValue!.AsArray().Select(name => (string)name!).ToList(),
            callback);

    /// <summary>
    /// Joins Read's two outcomes into one callback: the list with an empty error text, or null with
    /// the status and the reason. A null list is the sign of failure, since an unreadable answer
    /// still has status 200. The timeout is 120 seconds, as a whole folder may have to be packed
    /// and sent.
    /// </summary>
    private static void ListDirectory<T>(
        string operation, string prefix, Func<WebRequestResponseWithHandler, List<T>> read, Action<List<T>?, long, string> callback) =>
        Rest.GetRequest(
            $"{DeviceApplicationAPIEndpoint}/{operation}?directory={prefix.Encode()}",
            Header(),
            answer => Read(answer, () => read(answer), files =>
            {
                Log.Info("Successfully received files from S3 directory");
                callback(files, answer.StatusCode, "");
            }, (status, error) => callback(null, status, error)),
            timeoutInSeconds: 120);

    /// <summary>
    /// Sends the request whether or not there is a callback. Without one, the answer is dropped and
    /// the panel keeps its last text.
    /// </summary>
    private static void Post(string operation, JsonObject body, StatusPanel statusPanel, Action<string, int>? callback) =>
        PostAsync(DeviceApplicationAPIEndpoint + operation, Header(), body).Deliver(answer =>
        {
            if (callback is null) return;
            TellAnswer(statusPanel);
            callback(answer!.DownloadAsString, (int)answer.StatusCode);
        });

    /// <summary>Hands over what an answer holds. One that can't be read counts as a failure of the server.</summary>
    private static void Read<T>(
        WebRequestResponseWithHandler answer, Func<T> read, Action<T> successCallback, Action<long, string>? errorCallback)
    {
        // Only 200 counts as success here; even 204 goes to the error callback.
        if (answer.StatusCode != 200)
        {
            errorCallback?.Invoke(answer.StatusCode, answer.Error);
            return;
        }

        T content;
        try
        {
            // The content has to be complete when this returns. A lazy sequence would be parsed
            // later, in the caller's hands, where its exceptions would no longer be caught; that
            // is why the readers end in ToArray, ToList or a finished list.
            content = read();
        }
        catch (Exception failure)
        {
            Log.Error($"A server's answer could not be read: {failure.Message}");
            // Passes on the 200, so the text is what tells this case from an error status.
            errorCallback?.Invoke(answer.StatusCode, $"The server's answer could not be read: {failure.Message}");
            return;
        }

        // Stays outside the try, so that an exception in the caller's own code isn't reported as
        // an unreadable answer, with both callbacks called for one request.
        successCallback(content);
    }

    /// <summary>
    /// A file that holds no JSON object stays in the list with null, so one of them doesn't cost
    /// the caller the others. Name leaves out the folders within the archive.
    /// </summary>
    private static List<(string, JsonObject?)> ReadBatteries(byte[] archive) => ReadArchive(
        archive, (entry, bytes) => (entry.Name, FileReader.SafeReadJsonString(HttpAnswer.Decode(bytes)) as JsonObject));

    /// <summary>
    /// Bytes that are no zip archive throw here, which Read turns into a failure.
    /// </summary>
    private static List<T> ReadArchive<T>(byte[] archive, Func<ZipArchiveEntry, byte[], T> read)
    {
        using var zip = new ZipArchive(new MemoryStream(archive), ZipArchiveMode.Read);
        // The spread fills the list before the archive is disposed. Returned as a query, it would
        // open entries of a closed archive.
        return [.. zip.Entries.Select(entry =>
        {
            using var content = entry.Open();
            // An entry is unpacked as a stream, so it is copied whole to give the reader a plain
            // array that outlives the archive.
            var bytes = new MemoryStream();
            content.CopyTo(bytes);
            return read(entry, bytes.ToArray());
        })];
    }

    /// <summary>
    /// Does nothing without a panel, so callers can ask without showing anything.
    /// </summary>
    private static void TellRequest(StatusPanel? statusPanel)
    {
        if (statusPanel is null) return;
        statusPanel.Title = Text("Quarl_RequestingConfiguration_Header", "Requesting Configuration");
        statusPanel.Status = Text("Quarl_RequestingConfiguration_Body", " Requesting code configuration...");
    }

    private static void TellAnswer(StatusPanel? statusPanel)
    {
        if (statusPanel is not null) statusPanel.Status = Text("Quarl_DownloadingResponse", "Downloading server response...");
    }

    /// <summary>
    /// Falls back to the English text only when the lookup gives null; an empty translation is
    /// shown as it is.
    /// </summary>
    private static string Text(string key, string english) => LocalizationSystem.GetLocalizedValue(key) ?? english;
}
