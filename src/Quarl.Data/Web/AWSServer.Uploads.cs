using System.Text.Json.Nodes;
using Quarl.Host;
using Quarl.IO;
using Quarl.IO.Logging;
using Quarl.Web.Utility;

namespace Quarl.Web;

public static partial class AWSServer
{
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

    public static void PostBinaryToAWS(
        string fileName, string organization, string study, string game, byte[] data, Action<WebRequestResponseWithHandler>? callBack) =>
        PostBinaryToAWSAsync(fileName, organization, study, game, data).Deliver(IfAnswered(callBack));

    /// <returns>The answer, or null when a router refused the log.</returns>
    internal static async Task<WebRequestResponseWithHandler?> PostFileToAWSAsync(
        string loggingName, string filePath, string organization, string study, string game, bool isException)
    {
        if (ContainsQuarlExtension(filePath))
        {
            return await PostQuarlToJsonToAWSAsync(loggingName, filePath, organization, study, game, isException);
        }

        var fileName = Path.GetFileName(filePath);
        if (ContainsJSONSExtension(filePath))
        {
            fileName = Path.ChangeExtension(fileName, FileExtensions.JSON);
            var converted = Path.Combine(LogDirectories.UserConvertedDirectory(loggingName), fileName);
            var content = await Task.Run(() =>
            {
                var document = JsonLogger.ConvertJsonLinesFile(filePath);
                // A full disk is a reason more to send the log.
                if (!File.Exists(converted))
                {
                    FileWriter.WriteJson(converted, () => document, pretty: true, overrideExceptionHandling: (_, _) => { });
                }
                return document.ToJsonText();
            });
            return await PostToAWSAsync(fileName, organization, study, game, content, isException);
        }

        if (!isException)
        {
            return await PostBinaryToAWSAsync(fileName, organization, study, game, await File.ReadAllBytesAsync(filePath), loggingName);
        }

        var exceptions = JsonNode.Parse(await File.ReadAllTextAsync(filePath)).ToJsonText();
        return await PostToAWSAsync(fileName, organization, study, game, exceptions, isException: true);
    }

    /// <summary>A log that can't be converted is sent as it is, and kept where a person will look for it.</summary>
    internal static async Task<WebRequestResponseWithHandler?> PostQuarlToJsonToAWSAsync(
        string loggingName, string filePath, string organization, string study, string game, bool isException = false)
    {
        string content;
        try
        {
            content = await File.ReadAllTextAsync(filePath);
        }
        catch (Exception failure)
        {
            return Failed($"Error reading file: {filePath}. {failure.Message}.");
        }

        var fileName = Path.GetFileName(filePath);
        var converted = false;
        try
        {
            content = QuarlToJson.ConvertQuarlToJson(filePath, content, '\n').ToJsonText();
            fileName = fileName.Replace(FileExtensions.QUARL, FileExtensions.JSON);
            converted = true;
        }
        catch (Exception failure)
        {
            Log.Error($"File conversion failed: {filePath}. {failure.Message}.");
        }

        try
        {
            var answer = await PostToAWSAsync(fileName, organization, study, game, content, isException);
            var errorPath = Path.Combine(LogDirectories.UserErrorLogDirectory(loggingName), fileName);
            if (answer is not null && !converted)
            {
                IO.Utility.SafeMove(filePath, FilePath.NextAvailableFilePath(errorPath), deleteOnDuplicate: false);
            }
            return answer;
        }
        catch (Exception failure)
        {
            return Failed($"Error sending file {filePath} with exception {failure.Message}.");
        }
    }

    internal static async Task<WebRequestResponseWithHandler?> PostToAWSAsync(
        string fileName, string organization, string study, string game, string content, bool isException = false)
    {
        return isException
            ? await PostDirectly()
            : await RouteAsync(
                fileName,
                () => FindJsonRouterAsync(fileName, organization, content),
                (router, routed, answered) => router.UploadJsonLog(organization, study, fileName, content, routed, answered),
                PostDirectly);

        Task<WebRequestResponseWithHandler?> PostDirectly() => PostAsync(DeviceAppUploadURL, Header(), new JsonObject
        {
            ["organization"] = organization,
            ["study"] = study,
            ["game"] = game,
            ["file_name"] = fileName,
            ["content"] = content,
        });
    }

    private static Task<WebRequestResponseWithHandler?> PostBinaryToAWSAsync(
        string fileName, string organization, string study, string game, byte[] data, string? loggingName = null)
    {
        var content = Convert.ToBase64String(data);
        return RouteAsync(
            fileName,
            () => Task.FromResult(FindBinaryRouter(fileName, loggingName)),
            (router, routed, answered) => router.UploadBinaryLog(organization, study, fileName, content, routed, answered),
            () => PostAsync(DeviceAppUploadURL, Header(), new JsonObject
            {
                ["organization"] = organization,
                ["study"] = study,
                ["game"] = game,
                ["file_name"] = fileName,
                ["binary"] = true,
                ["content"] = content,
            }));
    }

    private static Task<WebRequestResponseWithHandler?> PostAsync(
        string url, Dictionary<string, string> headers, JsonNode body, int timeoutInSeconds = 0) =>
        Rest.PostRequestAsync(url, headers, body.ToJsonText(), JsonContent, timeoutInSeconds);

    private static WebRequestResponseWithHandler Failed(string message)
    {
        Log.Error(message);
        return new(400, message, [], []);
    }

    private static Action<WebRequestResponseWithHandler?> IfAnswered(Action<WebRequestResponseWithHandler>? callBack) => answer =>
    {
        if (answer is not null) callBack?.Invoke(answer);
    };
}
