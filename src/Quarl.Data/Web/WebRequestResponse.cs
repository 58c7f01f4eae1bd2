using System.Text.Json.Nodes;
using Quarl.Host;

namespace Quarl.Web;

/// <summary>What became of a request. Errors of servers and lines are answers too.</summary>
public class WebRequestResponse
{
    /// <summary>The HTTP status, or 0 when no answer came.</summary>
    public readonly long StatusCode;
    public readonly string Error;

    /// <summary>What the server said about a status that calls for an explanation.</summary>
    public readonly string DetailedErrorMessage;
    public readonly TransportResult Result;

    internal WebRequestResponse(HttpAnswer answer)
        : this(answer.StatusCode, answer.Error, answer.Result, answer.StatusCode is 200 or 204 ? "" : answer.Text)
    {
        Text = answer.Text;
    }

    private protected WebRequestResponse(long statusCode, string error, TransportResult result, string detailedErrorMessage)
    {
        StatusCode = statusCode;
        Error = error;
        Result = result;
        DetailedErrorMessage = detailedErrorMessage;
    }

    /// <summary>What the server said, whatever the status. Empty where that went into a file.</summary>
    public string Text { get; } = "";

    public bool HasError => Error.Length > 0 || DetailedErrorMessage.Length > 0;
}

/// <summary>The answer to a request, with what was sent and what came back. Here every status from 200 to 204 speaks for itself.</summary>
public class WebRequestResponseWithHandler : WebRequestResponse
{
    public readonly byte[] DownloadBytes;
    public readonly byte[] UploadBytes;

    /// <summary>An exchange that failed before it began, or is told in another's name.</summary>
    public WebRequestResponseWithHandler(long statusCode, string error, byte[] downloadBytes, byte[] uploadBytes)
        : base(statusCode, error, TransportResult.ConnectionError, "")
    {
        DownloadBytes = downloadBytes;
        UploadBytes = uploadBytes;
    }

    public WebRequestResponseWithHandler(long statusCode, string error, TransportResult result)
        : base(statusCode, error, result, "")
    {
        DownloadBytes = [];
        UploadBytes = [];
    }

    internal WebRequestResponseWithHandler(HttpAnswer answer)
        : base(answer.StatusCode, answer.Error, answer.Result, answer.StatusCode is >= 200 and <= 204 ? "" : answer.Text)
    {
        DownloadBytes = answer.Body;
        UploadBytes = answer.Sent;
        FoundNoServer = answer.FoundNoServer;
    }

    /// <inheritdoc cref="HttpAnswer.FoundNoServer"/>
    internal bool FoundNoServer { get; }

    public string DownloadAsString => HttpAnswer.Decode(DownloadBytes);

    /// <summary>
    /// Whether some page has answered, and no server of a study. Networks that ask people to sign in show theirs to every request, and
    /// say that all is well.
    /// </summary>
    public bool IsWebPage => DownloadAsString.AsSpan().TrimStart() is ['<', ..];

    /// <summary>The answer's JSON; text that is none throws.</summary>
    public JsonNode? DownloadAsJsonValue => StrictJson.Parse(DownloadAsString);

    public string UploadAsString => HttpAnswer.Decode(UploadBytes);

    public JsonNode? UploadAsJsonValue => StrictJson.Parse(UploadAsString);
}
