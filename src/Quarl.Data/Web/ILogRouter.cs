namespace Quarl.Web;

public enum LogRouterResult
{
    /// <summary>The router takes the log and tells the outcome of its upload itself.</summary>
    Success,
    Fail,

    /// <summary>The log belongs on the default server after all.</summary>
    SendToQuarl,
    Retry,
}

/// <summary>
/// Takes the logs of users whose configuration names it, in place of the default server. Each upload is answered by
/// exactly one routing result.
/// </summary>
public interface ILogRouter
{
    string LogRouterID { get; }

    void UploadJsonLog(
        string organization,
        string study,
        string filename,
        string stringifiedQuarlLog,
        Action<LogRouterResult> routingResultCallback,
        Action<WebRequestResponseWithHandler> callback);

    void UploadBinaryLog(
        string organization,
        string study,
        string filename,
        string fileBase64,
        Action<LogRouterResult> routingResultCallback,
        Action<WebRequestResponseWithHandler> callback);
}
