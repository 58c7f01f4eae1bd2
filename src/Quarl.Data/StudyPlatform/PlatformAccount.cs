using System.Runtime.CompilerServices;
using System.Text.Json.Nodes;
using Quarl.Host;
using Quarl.IO;
using Quarl.Web;

namespace Quarl.Data;

/// <summary>A participant who has signed in to the study platform on this device, and the road to it.</summary>
/// <param name="token">What the platform knows the participant by; null on the way to signing in.</param>
internal sealed class PlatformAccount(string? token)
{
    private static readonly PerHost<StrongBox<PlatformAccount?>> SignedIn = new(() => new());

    /// <summary>Who is signed in now, if anybody.</summary>
    public static PlatformAccount? Current
    {
        get => SignedIn.Value.Value;
        set => SignedIn.Value.Value = value;
    }

    /// <summary>The platform's address, empty when this device has none.</summary>
    public static string Address => BaseSettingsMenu.GetSettingText(ServerSettings.CorvaneEndpoint.Name).TrimEnd('/');

    public PlatformSession? Session { get; set; }

    public Demographics Demographics => field ??= new(this);

    public async Task<WebRequestResponseWithHandler> SendAsync(HttpMethod method, string path, JsonObject body)
    {
        var headers = new Dictionary<string, string>();
        if (token is not null)
            headers["Authorization"] = $"Bearer {token}";
        var exchange = new HttpExchange(method, Address + path, headers)
        {
            Body = body.ToJsonText(),
            ContentType = "application/json",
            TimeoutInSeconds = 60,
        };
        return new(await exchange.SendAsync());
    }
}
