using System.Security.Cryptography;
using System.Text;

namespace Quarl.Web;

/// <summary>Signs addresses by AWS Signature Version 4, in its form for query strings.</summary>
internal sealed record AWSSignature(string KeyId, string SecretKey, string Region, string Service)
{
    private const string Algorithm = "AWS4-HMAC-SHA256";

    /// <param name="scheme">The address's scheme; it isn't signed.</param>
    /// <param name="host">The host with its port.</param>
    /// <param name="path">The path, with a slash in front.</param>
    /// <param name="query">Further parameters in the order of their names, each with a "&amp;" in front.</param>
    /// <param name="now">The address is good for 300 seconds from then on.</param>
    public Uri Sign(string scheme, string host, string path, string query, DateTime now)
    {
        var time = now.ToString("yyyyMMdd'T'HHmmss'Z'");
        var scope = $"{now:yyyyMMdd}/{Region}/{Service}/aws4_request";
        var parameters = $"X-Amz-Algorithm={Algorithm}&X-Amz-Credential={KeyId}/{scope}&X-Amz-Date={time}"
            + $"&X-Amz-Expires=300&X-Amz-SignedHeaders=host{query}";
        var request = $"GET\n{path}\n{parameters.Replace("/", "%2F")}\nhost:{host}\n\nhost\n{Hash("")}";
        var signature = Convert.ToHexStringLower(Hmac(SigningKey(now), $"{Algorithm}\n{time}\n{scope}\n{Hash(request)}"));
        return new($"{scheme}://{host}{path}?{parameters}&X-Amz-Signature={signature}");
    }

    internal byte[] SigningKey(DateTime day) =>
        new[] { day.ToString("yyyyMMdd"), Region, Service, "aws4_request" }.Aggregate(Encoding.UTF8.GetBytes("AWS4" + SecretKey), Hmac);

    private static byte[] Hmac(byte[] key, string data) => HMACSHA256.HashData(key, Encoding.UTF8.GetBytes(data));

    private static string Hash(string text) => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(text)));
}
