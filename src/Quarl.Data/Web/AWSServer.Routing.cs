/*
 * Decides where a log goes: to a router that the app has registered, or directly to the server.
 * The router's ID comes from the profile of the log's owner or, for a JSON log whose owner isn't
 * found, from the condition file that the log names; an empty ID means that there is no router.
 * RouteAsync finds the ID, looks it up among the registered routers, offers the log and acts on
 * the router's verdict. Routers must therefore be added before logs that need them are sent.
 */
using System.Text.Json.Nodes;
using System.Text.RegularExpressions;
using Quarl.Data;
using Quarl.Host;
using Quarl.IO;
using Quarl.IO.Logging;
using Quarl.Web.Utility;

namespace Quarl.Web;

public static partial class AWSServer
{
    /// <summary>
    /// A router can be offered a log six times: once, then after waits of 1, 2, 4, 8 and 16
    /// seconds.
    /// </summary>
    private const int RouterRetries = 5;
    /// <summary>
    /// Keyed by LogRouterID, with a separate dictionary for each host.
    /// </summary>
    private static readonly PerHost<Dictionary<string, ILogRouter>> LogRouters = new(() => []);

    /// <summary>
    /// Allows 3 to 63 characters, with a lowercase letter or digit at both ends and no two dots in
    /// a row: "my-study.1" passes, "ab" and "a..b" don't. As slashes, colons and the like are
    /// excluded, the name can't change the structure of the URL it is put into. \z, unlike $, also
    /// refuses a line break at the end.
    /// </summary>
    [GeneratedRegex(@"^[a-z0-9](?!.*\.\.)[a-z0-9.-]{1,61}[a-z0-9]\z")]
    private static partial Regex BucketName { get; }

    /// <summary>
    /// The first router with an ID stays; a second one is dropped with a warning.
    /// </summary>
    public static void AddLogRouter<T>() where T : ILogRouter, new()
    {
        var router = new T();
        if (!LogRouters.Value.TryAdd(router.LogRouterID, router))
        {
            Log.Warning($"A log router with ID {router.LogRouterID} has already been added and cannot be added again.");
        }
    }

    /// <summary>
    /// Creates a router just to read its ID, so a type must give the same ID for every instance.
    /// </summary>
    public static void RemoveLogRouter<T>() where T : ILogRouter, new()
    {
        var id = new T().LogRouterID;
        if (!LogRouters.Value.Remove(id)) Log.Warning($"Unable to find log router with ID {id} to remove.");
    }

    public static void ClearLogRouters() => LogRouters.Value = [];

    /// <summary>Finds the router of a JSON log by its owner's profile, else by the condition file that the log names.</summary>
    public static void GetLogRoutingIDForJsonLog(string organization, string logJson, Action<string> callback)
    {
        FindAsync().Deliver(callback);

        async Task<string> FindAsync() => await FindJsonRouterAsync(organization, await ReadMetaDataAsync(logJson));
    }

    /// <summary>Finds the router of a recording or picture by its owner's profile.</summary>
    public static string GetLogRoutingIDForBinaryLog(string loggingName) =>
        Users.FindByLoggingName(loggingName) is { } owner ? RouterOf(owner) : "";

    /// <summary>
    /// Gives null when the text is no JSON object or its metadata is none; the search then ends
    /// with an empty ID.
    /// </summary>
    private static Task<JsonObject?> ReadMetaDataAsync(string logJson) =>
        Work.Run(() => Parse(logJson)?[QuarlToJson.RequiredFields.MetaData] as JsonObject);

    private static string? OwnerIn(JsonObject? metaData) => metaData?[LoggingKeys.UserName].ToText();

    private static async Task<string> FindJsonRouterAsync(string organization, JsonObject? metaData, CancellationToken abort = default)
    {
        // A known owner settles the matter: if the profile names no router, the result is empty
        // and the condition file isn't consulted.
        if (OwnerIn(metaData) is { } name && Users.FindByLoggingName(name) is { } owner) return RouterOf(owner);

        var conditionFile = (metaData?[LoggingKeys.AdditionalHeaders] as JsonObject)?["ConditionFileName"].ToText();
        return string.IsNullOrEmpty(conditionFile) ? "" : await FindRouterOfConditionAsync(organization, conditionFile, abort);
    }

    /// <summary>
    /// The bucket and the file are named by a log's text, so the request carries no key, and leads nowhere but to a bucket
    /// of the configured store.
    /// </summary>
    private static async Task<string> FindRouterOfConditionAsync(string organization, string conditionFile, CancellationToken abort)
    {
        if (!HasFileStore || !BucketName.IsMatch(organization)) return "";

        // Encodes the path piece by piece, so that the slashes between folders survive.
        var url = $"{FileStore.Replace("{0}", organization)}/{string.Join('/', conditionFile.Split('/').Select(StringExtensions.Encode))}";
        var answer = await Rest.GetRequestAsync(url, headers: null, abortToken: abort);
        // Must come before the status is judged. Otherwise an aborted request would pass for a
        // missing file, and the log would be sent directly.
        abort.ThrowIfCancellationRequested();
        // A null answer lands here as well.
        if (answer?.StatusCode != 200)
        {
            Log.Error("Error occurred while retrieving condition file from S3. Uploading to Quarl server instead. "
                + $"Status Code = {answer?.StatusCode}\nError = {answer?.Error}");
            return "";
        }

        Log.Info("Successfully received condition file from S3");
        return RouterIn(Parse(answer.DownloadAsString)?["LogRouting"]);
    }

    private static string RouterOf(UserData owner) => RouterIn(owner.GetJsonValue("LogRouting", null));

    /// <summary>
    /// Anything but an object with a LogRouterID counts as no router.
    /// </summary>
    private static string RouterIn(JsonNode? logRouting) => (logRouting as JsonObject)?["LogRouterID"].ToText() ?? "";

    private static JsonObject? Parse(string json) => FileReader.SafeReadJsonString(json) as JsonObject;

    /// <summary>Offers a log to its router, if it has one. A router that asks for patience is asked again a few times.</summary>
    private static async Task<WebRequestResponseWithHandler?> RouteAsync(
        string fileName,
        Func<Task<string>> findRouter,
        Action<ILogRouter, Action<LogRouterResult>, Action<WebRequestResponseWithHandler>> offer,
        Func<Task<WebRequestResponseWithHandler?>> postDirectly,
        CancellationToken abort)
    {
        // Each round looks for the router anew, so a change of the profile or of the registered
        // routers takes effect between tries.
        for (var retry = 0; ; retry++)
        {
            var id = await findRouter();
            if (id.Length == 0) return await postDirectly();
            if (!LogRouters.Value.TryGetValue(id, out var router))
            {
                throw new InvalidOperationException(
                    $"Log router '{id}' not found for log '{fileName}'. This means the router has not been attached using the "
                    + "AWSServer.AddLogRouter but the user who owns the log has a custom log routing configuration and is "
                    + $"expecting a log router with ID '{id}' to have been added.");
            }

            // Both are made anew each round, so a late call from an earlier offer can't settle
            // this one. TrySetResult lets the first call count and ignores repeats.
            var routed = new TaskCompletionSource<LogRouterResult>();
            var answered = new TaskCompletionSource<WebRequestResponseWithHandler>();
            offer(router, result => routed.TrySetResult(result), answer => answered.TrySetResult(answer));
            switch (await routed.Task.WaitAsync(abort))
            {
                case LogRouterResult.Success:
                    // Success promises an answer through the second callback; until it comes, only
                    // an abort ends the wait.
                    return await answered.Task.WaitAsync(abort);
                case LogRouterResult.SendToQuarl:
                    return await postDirectly();
                // Once the retries are used up, the condition fails and Retry falls to the default
                // case, which gives null.
                case LogRouterResult.Retry when retry < RouterRetries:
                    Log.Warning($"Log router {id} returned retry. Retrying...");
                    await Task.Delay(TimeSpan.FromSeconds(1 << retry), Time.Clock.Provider, abort);
                    continue;
                default:
                    Log.Error($"Log router {id} failed to route.");
                    return null;
            }
        }
    }
}
