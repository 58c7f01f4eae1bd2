using System.Text;

namespace Quarl.Web;

/// <summary>A finished exchange, whatever its outcome.</summary>
internal sealed record HttpAnswer(long StatusCode, string Error, TransportResult Result, byte[] Body, byte[] Sent)
{
    /// <summary>Nobody was there to talk to, so whatever else is meant for this server fails too.</summary>
    public bool FoundNoServer { get; init; }

    public string Text => Decode(Body);

    /// <summary>UTF-8, unless a byte-order mark says otherwise.</summary>
    public static string Decode(byte[] bytes)
    {
        using var reader = new StreamReader(new MemoryStream(bytes), Encoding.UTF8, detectEncodingFromByteOrderMarks: true);
        return reader.ReadToEnd();
    }
}
