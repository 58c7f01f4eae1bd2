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
/// Takes the logs of users whose configuration names it, in place of the default server. Each upload tells whose log it is, by the
/// name on it, and is answered by exactly one routing result.
/// </summary>
public interface ILogRouter
{
    string LogRouterID { get; }

    void UploadJsonLog(
        string loggingName,
        string organization,
        string study,
        string filename,
        string stringifiedQuarlLog,
        Action<LogRouterResult> routingResultCallback,
        Action<WebRequestResponseWithHandler> callback);

    void UploadBinaryLog(
        string loggingName,
        string organization,
        string study,
        string filename,
        string fileBase64,
        Action<LogRouterResult> routingResultCallback,
        Action<WebRequestResponseWithHandler> callback);
}
