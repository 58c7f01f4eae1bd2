namespace Quarl.IO;

public static class StreamExtensions
{
    public static long GetRemaining(this Stream stream) => stream.Length - stream.Position;

    public static byte[] ReadRemainder(this Stream stream)
    {
        var remainder = new byte[stream.GetRemaining()];
        stream.ReadExactly(remainder);
        return remainder;
    }

    /// <summary>Calls the parser, which moves the stream on, until the stream ends.</summary>
    public static IEnumerable<T> ParseAll<T>(this Stream stream, Func<Stream, T> parser)
    {
        while (stream.Position < stream.Length) yield return parser(stream);
    }
}
