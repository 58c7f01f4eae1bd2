using System.Text.Json.Nodes;
using Quarl.Web;

namespace Quarl.Data;

/// <summary>Takes logs to the study platform. While their owner isn't signed in there, they wait on this device.</summary>
public sealed class CorvaneLogRouter : ILogRouter
{
    /// <summary>"No content": the log is neither delivered nor in error.</summary>
    private const int NothingSent = 204;

    public string LogRouterID => "Corvane";

    public void UploadJsonLog(
        string loggingName,
        string organization,
        string study,
        string filename,
        string stringifiedQuarlLog,
        Action<LogRouterResult> routingResultCallback,
        Action<WebRequestResponseWithHandler> callback) =>
        Upload(loggingName, organization, study, filename, stringifiedQuarlLog, isBinary: false, routingResultCallback, callback);

    public void UploadBinaryLog(
        string loggingName,
        string organization,
        string study,
        string filename,
        string fileBase64,
        Action<LogRouterResult> routingResultCallback,
        Action<WebRequestResponseWithHandler> callback) =>
        Upload(loggingName, organization, study, filename, fileBase64, isBinary: true, routingResultCallback, callback);

    private static void Upload(
        string loggingName,
        string organization,
        string study,
        string filename,
        string content,
        bool isBinary,
        Action<LogRouterResult> routed,
        Action<WebRequestResponseWithHandler> answered)
    {
        routed(LogRouterResult.Success);
        if (PlatformAccount.Current is not { } participant || participant.LoggingName != loggingName)
        {
            answered(new(NothingSent, "", TransportResult.Success));
            return;
        }

        participant.SendAsync(HttpMethod.Post, "/log/", new JsonObject
        {
            ["organization"] = organization,
            ["study"] = study,
            ["file_name"] = filename,
            ["binary"] = isBinary,
            ["content"] = content,
        }).Deliver(answered);
    }
}
