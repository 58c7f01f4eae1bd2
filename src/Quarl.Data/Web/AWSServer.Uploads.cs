/*
 * Uploads a device's logs to the study's server, or to a log router where one is responsible for
 * them. The public methods start an asynchronous counterpart and pass its answer to a callback
 * through Deliver. PostFileToAWSAsync chooses by file extension and isException between JSON text,
 * which ends in PostToAWSAsync, and base64, which ends in PostBinaryToAWSAsync. Both let
 * RouteAsync decide between a router and UploadAsync, but exception logs go straight to the
 * server. A null that reaches the callers means that a router refused the log; a broken-off
 * request throws instead.
 */
using System.Text.Json.Nodes;
using Quarl.Host;
using Quarl.IO;
using Quarl.IO.Logging;
using Quarl.Web.Utility;

namespace Quarl.Web;

public static partial class AWSServer
{
    /// <summary>In bytes. Whoever answers an upload with more than that isn't the study's server.</summary>
    internal const int LargestUploadAnswer = 1 << 20;

    /// <summary>
    /// Put together at each use, because the endpoint is a setting and not a constant.
    /// </summary>
    private static string DeviceAppUploadURL => DeviceApplicationAPIEndpoint + "/UploadData";

    /// <summary>
    /// Sends a log file in the form that the server takes: trial logs as one JSON document, anything else as it is. Only an
    /// answered upload calls back; one that a router refused doesn't.
    /// </summary>
    public static void PostFileToAWS(
        string loggingName,
        string filePath,
        string organization,
        string study,
        string game,
        bool isException,
        Action<WebRequestResponseWithHandler>? callBack) =>
        PostFileToAWSAsync(loggingName, filePath, organization, study, game, isException).Deliver(IfAnswered(callBack));

    /// <summary>
    /// A file that can't be read, or a sending that throws, calls back too, with status 400, since
    /// those failures are turned into answers.
    /// </summary>
    public static void PostQuarlToJsonToAWS(
        string loggingName,
        string filePath,
        string organization,
        string study,
        string game,
        bool isException,
        Action<WebRequestResponseWithHandler>? callBack) =>
        PostQuarlToJsonToAWSAsync(loggingName, filePath, organization, study, game, isException).Deliver(IfAnswered(callBack));

    /// <summary>Sends a log's JSON text to the router that its owner's configuration names, else to the study's server.</summary>
    public static void PostToAWS(
        string fileName,
        string organization,
        string study,
        string game,
        string content,
        bool isException,
        Action<WebRequestResponseWithHandler>? callBack) =>
        PostToAWSAsync(fileName, organization, study, game, content, isException).Deliver(IfAnswered(callBack));

    /// <summary>
    /// The array may still be waiting for its encoding when this returns, so the caller mustn't
    /// change it until the answer is there.
    /// </summary>
    public static void PostBinaryToAWS(
        string loggingName,
        string fileName,
        string organization,
        string study,
        string game,
        byte[] data,
        Action<WebRequestResponseWithHandler>? callBack) =>
        PostBinaryToAWSAsync(loggingName, fileName, organization, study, game, () => data).Deliver(IfAnswered(callBack));

    /// <param name="abort">Breaks it off, which throws.</param>
    /// <returns>The answer, or null when a router refused the log.</returns>
    internal static async Task<WebRequestResponseWithHandler?> PostFileToAWSAsync(
        string loggingName, string filePath, string organization, string study, string game, bool isException, CancellationToken abort = default)
    {
        // This branch turns a file that can't be read into an answer of 400. In the branches
        // below, such a failure throws.
        if (ContainsQuarlExtension(filePath))
        {
            return await PostQuarlToJsonToAWSAsync(loggingName, filePath, organization, study, game, isException, abort);
        }

        var fileName = Path.GetFileName(filePath);
        if (ContainsJSONSExtension(filePath))
        {
            // The name follows the content, which leaves here as a single JSON document.
            fileName = Path.ChangeExtension(fileName, FileExtensions.JSON);
            var content = await DiskWork.Run(() => LogDocument.Keep(loggingName, filePath).ToJsonText());
            return await PostToAWSAsync(fileName, organization, study, game, content, isException, abort);
        }

        if (!isException)
        {
            // The read is handed on as a delegate, so that it runs in DiskWork together with the
            // encoding.
            return await PostBinaryToAWSAsync(loggingName, fileName, organization, study, game, () => File.ReadAllBytes(filePath), abort);
        }

        // The text goes through the parser before it is sent, so whatever that rejects throws here
        // and nothing is posted.
        var exceptions = await DiskWork.Run(() => StrictJson.Parse(File.ReadAllText(filePath)).ToJsonText());
        return await PostToAWSAsync(fileName, organization, study, game, exceptions, isException: true, abort);
    }

    /// <summary>A log that can't be converted is sent as it is, and kept where a person will look for it.</summary>
    internal static async Task<WebRequestResponseWithHandler?> PostQuarlToJsonToAWSAsync(
        string loggingName, string filePath, string organization, string study, string game, bool isException = false, CancellationToken abort = default)
    {
        string content;
        try
        {
            // Read before the conversion, so that the raw text is at hand if that fails. Without
            // it there is nothing to send, and the answer is 400 without a request.
            content = await DiskWork.Run(() => File.ReadAllText(filePath));
        }
        catch (Exception failure)
        {
            return Failed($"Error reading file: {filePath}. {failure.Message}.");
        }

        var fileName = Path.GetFileName(filePath);
        var converted = false;
        // Name and flag change only after the conversion has succeeded. If it throws, content
        // still holds the raw text, fileName its old extension, and converted stays false.
        try
        {
            content = await DiskWork.Run(() => LogDocument.Keep(loggingName, filePath).ToJsonText());
            fileName = fileName.Replace(FileExtensions.QUARL, FileExtensions.JSON);
            converted = true;
        }
        catch (Exception failure)
        {
            Log.Error($"File conversion failed: {filePath}. {failure.Message}.");
        }

        try
        {
            var answer = await PostToAWSAsync(fileName, organization, study, game, content, isException, abort);
            var errorPath = Path.Combine(LogDirectories.UserErrorLogDirectory(loggingName), fileName);
            // Only a log that went out raw is moved, to the user's error directory and under a
            // free name, so that it replaces no earlier one. After a router's refusal the answer
            // is null and the file stays where it is.
            if (answer is not null && !converted)
            {
                IO.Utility.SafeMove(filePath, FilePath.NextAvailableFilePath(errorPath), deleteOnDuplicate: false);
            }
            return answer;
        }
        catch (Exception failure) when (!abort.IsCancellationRequested)
        {
            // An abort passes the filter above and reaches the caller as an exception. Other
            // failures become a 400, which IsLogUploadSuccess doesn't count as delivered.
            return Failed($"Error sending file {filePath} with exception {failure.Message}.");
        }
    }

    internal static async Task<WebRequestResponseWithHandler?> PostToAWSAsync(
        string fileName, string organization, string study, string game, string content, bool isException = false, CancellationToken abort = default)
    {
        // Exception logs are never offered to a router, and their meta data isn't read.
        if (isException) return await PostDirectly();

        // The router is looked up by the organization and the log's own meta data, so this has to
        // come first. A log that names no owner goes to the router with an empty name.
        var metaData = await ReadMetaDataAsync(content);
        return await RouteAsync(
            fileName,
            () => FindJsonRouterAsync(organization, metaData, abort),
            (router, routed, answered) =>
                router.UploadJsonLog(OwnerIn(metaData) ?? "", organization, study, fileName, content, routed, answered),
            PostDirectly,
            abort);

        // Serves exception logs as well as the way back from routing. The body is made only when
        // this is called.
        Task<WebRequestResponseWithHandler?> PostDirectly() => UploadAsync(new()
        {
            ["organization"] = organization,
            ["study"] = study,
            ["game"] = game,
            ["file_name"] = fileName,
            ["content"] = content,
        }, abort);
    }

    internal static async Task<WebRequestResponseWithHandler?> PostBinaryToAWSAsync(
        string loggingName, string fileName, string organization, string study, string game, Func<byte[]> read, CancellationToken abort = default)
    {
        // Encoded before the routing, because router and server take the same text. Base64 makes 4
        // characters of 3 bytes, so a log of 30 MB becomes 40 million characters, held until the
        // upload is over.
        var content = await DiskWork.Run(() => Convert.ToBase64String(read()));
        // Unlike a JSON log, this one finds its router by loggingName alone. That result is there
        // at once, and Task.FromResult fits it to the asynchronous lookup that RouteAsync expects.
        return await RouteAsync(
            fileName,
            () => Task.FromResult(GetLogRoutingIDForBinaryLog(loggingName)),
            (router, routed, answered) =>
                router.UploadBinaryLog(loggingName, organization, study, fileName, content, routed, answered),
            () => UploadAsync(new()
            {
                ["organization"] = organization,
                ["study"] = study,
                ["game"] = game,
                ["file_name"] = fileName,
                ["binary"] = true,
                ["content"] = content,
            }, abort),
            abort);
    }

    /// <summary>
    /// A missing answer has to become an exception here: further up, null would pass for a router's
    /// refusal.
    /// </summary>
    private static async Task<WebRequestResponseWithHandler?> UploadAsync(JsonObject body, CancellationToken abort) =>
        await PostAsync(DeviceAppUploadURL, Header(), body, largestAnswer: LargestUploadAnswer, abort: abort)
            ?? throw new OperationCanceledException(abort);

    /// <summary>Makes the request on another thread: its text can be as long as a whole recording.</summary>
    private static Task<WebRequestResponseWithHandler?> PostAsync(
        string url,
        Dictionary<string, string> headers,
        JsonNode body,
        int timeoutInSeconds = 0,
        long largestAnswer = HttpExchange.LargestUsualAnswer,
        CancellationToken abort = default) => Task.Run(() => Rest.PostRequestAsync(
            url, headers, body.ToJsonText(), JsonContent, timeoutInSeconds, abortToken: abort, largestAnswer: largestAnswer));

    /// <summary>
    /// The status is made up on the device; no server sent it. It lets callers treat local failures
    /// like refused uploads.
    /// </summary>
    private static WebRequestResponseWithHandler Failed(string message)
    {
        Log.Error(message);
        return new(400, message, [], []);
    }

    /// <summary>
    /// Drops the null of a refused log, so that callbacks needn't test for it. A caller without a
    /// callback may pass null.
    /// </summary>
    private static Action<WebRequestResponseWithHandler?> IfAnswered(Action<WebRequestResponseWithHandler>? callBack) => answer =>
    {
        if (answer is not null) callBack?.Invoke(answer);
    };
}
