using System.Runtime.CompilerServices;
using System.Text.Json.Nodes;
using Quarl.Host;
using Quarl.IO;
using Quarl.Web;

namespace Quarl.Data;

/// <summary>A participant who has signed in to the study platform on this device, and the road to it.</summary>
/// <param name="token">What the platform knows the participant by.</param>
/// <param name="taskId">The task that the platform gave the participant.</param>
internal sealed class PlatformAccount(string token, string taskId)
{
    private static readonly PerHost<StrongBox<PlatformAccount?>> SignedIn = new(() => new());

    /// <summary>Who is signed in now, if anybody.</summary>
    public static PlatformAccount? Current
    {
        get => SignedIn.Value.Value;
        set => SignedIn.Value.Value = value;
    }

    /// <summary>The platform's address, empty when this device has none.</summary>
    public static string Address => ServerAddress.Get(ServerSettings.CorvaneEndpoint);

    /// <summary>The user of this device who signed in. Another's data must not go out in this account's name.</summary>
    public string LoggingName { get; } = PlayerData.LoggingName;

    public string Token { get; } = token;

    public string TaskId { get; } = taskId;

    public PlatformSession? Session { get; set; }

    public Demographics Demographics => field ??= new(this);

    public Task<WebRequestResponseWithHandler> SendAsync(HttpMethod method, string path, JsonObject body) =>
        SendAsync(Token, method, path, body);

    /// <summary>Makes the request on another thread: it can hold a whole recording.</summary>
    /// <param name="token">Empty on the way to signing in.</param>
    public static Task<WebRequestResponseWithHandler> SendAsync(string token, HttpMethod method, string path, JsonObject body)
    {
        var url = Address + path;
        return Task.Run(async () =>
        {
            var headers = new Dictionary<string, string>();
            if (token.Length > 0) headers["Authorization"] = $"Bearer {token}";
            var exchange = new HttpExchange(method, url, headers)
            {
                Body = body.ToJsonText(),
                ContentType = "application/json",
                TimeoutInSeconds = 60,
                LargestAnswer = AWSServer.LargestUploadAnswer,
            };
            return new WebRequestResponseWithHandler(await exchange.SendAsync());
        });
    }
}
