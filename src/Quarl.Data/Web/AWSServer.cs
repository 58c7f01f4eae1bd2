using Quarl.Data;
using Quarl.IO;

namespace Quarl.Web;

/// <summary>
/// The client of the study's servers. Its addresses and its key are settings; without them every request is answered at
/// once by "No server address is set.", and nothing is sent.
/// </summary>
public static partial class AWSServer
{
    private const string JsonContent = "application/json";

    public static string DeviceApplicationAPIEndpoint => ServerAddress.Get(ServerSettings.DeviceApplicationAPIEndpoint);

    public static string EC2APIEndpoint => ServerAddress.Get(ServerSettings.EC2APIEndpoint);

    private static string APIKey => ServerSettings.APIKey.ReadText();

    /// <summary>The headers for the upload and configuration server, and for no other.</summary>
    public static Dictionary<string, string> Header() => new()
    {
        ["x-api-key"] = APIKey,
        ["Content-Type"] = "application/x-www-form-urlencoded",
    };

    /// <summary>The headers for the battery server.</summary>
    public static Dictionary<string, string> EC2Headers() => new()
    {
        ["x-quarl-kiln-api-key"] = APIKey,
        ["Content-Type"] = JsonContent,
    };

    public static bool IsLogUploadSuccess(long statusCode) => statusCode is 200 or 201;

    public static bool ContainsQuarlExtension(string path) => Path.GetExtension(path) == FileExtensions.QUARL;

    public static bool ContainsJSONSExtension(string path) => Path.GetExtension(path) == FileExtensions.JSONS;

    public static bool ContainsJSONExtension(string path) => Path.GetExtension(path) == FileExtensions.JSON;
}
