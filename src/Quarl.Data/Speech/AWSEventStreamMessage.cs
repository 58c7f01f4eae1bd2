using System.Buffers.Binary;

namespace Quarl.Web;

/// <summary>
/// One message of the event-stream encoding: lengths with a checksum, headers, payload, and a checksum of it all. Numbers
/// stand most significant byte first.
/// </summary>
public sealed class AWSEventStreamMessage
{
    /// <summary>Total length, length of the headers, checksum of both.</summary>
    internal const int PreludeLength = 12;
    private const int ChecksumLength = 4;

    /// <summary>What is not header or payload; no message is shorter.</summary>
    internal const int FrameLength = PreludeLength + ChecksumLength;

    public AWSEventStreamMessage(IEnumerable<AWSEventStreamHeader> headers, ArraySegment<byte> payload)
    {
        Headers = headers.ToDictionary(header => header.Name, StringComparer.Ordinal);
        Payload = payload;
    }

    /// <summary>Reads one whole message.</summary>
    public AWSEventStreamMessage(byte[] buffer, int offset, int length)
    {
        ReadOnlySpan<byte> message = buffer.AsSpan(offset, length);
        var total = BinaryPrimitives.ReadInt32BigEndian(message);
        if (total != length)
        {
            throw new InvalidDataException(
                $"EventStreamMessage data is not the correct length. Got {length} bytes, expected {total} bytes.");
        }

        var headersLength = BinaryPrimitives.ReadInt32BigEndian(message[4..]);
        if (headersLength < 0 || headersLength > total - FrameLength)
        {
            throw new EndOfStreamException($"EventStreamMessage headers of {headersLength} bytes don't fit into {total} bytes.");
        }

        Headers = new(StringComparer.Ordinal);
        for (var read = 0; read < headersLength;)
        {
            var header = new AWSEventStreamHeader(buffer, offset + PreludeLength + read, headersLength - read, out var bytesRead);
            Headers[header.Name] = header;
            read += bytesRead;
        }

        var payloadLength = total - headersLength - FrameLength;
        if (payloadLength > 0) Payload = message.Slice(PreludeLength + headersLength, payloadLength).ToArray();
    }

    public Dictionary<string, AWSEventStreamHeader> Headers { get; }

    /// <summary>The content; without an array when there is none.</summary>
    public ArraySegment<byte> Payload { get; }

    public byte[] ToByteArray()
    {
        IEnumerable<AWSEventStreamHeader> sorted = Headers.Values.OrderBy(header => header.Name, StringComparer.Ordinal);
        byte[] headers = [.. sorted.SelectMany(header => header.ToByteArray())];
        var message = new byte[FrameLength + headers.Length + Payload.Count];
        BinaryPrimitives.WriteInt32BigEndian(message, message.Length);
        BinaryPrimitives.WriteInt32BigEndian(message.AsSpan(4), headers.Length);
        WriteChecksum(message, 8);
        headers.CopyTo(message, PreludeLength);
        Payload.AsSpan().CopyTo(message.AsSpan(PreludeLength + headers.Length));
        WriteChecksum(message, message.Length - ChecksumLength);
        return message;
    }

    /// <summary>Writes the CRC-32 (IEEE 802.3) of everything before it.</summary>
    private static void WriteChecksum(Span<byte> message, int position)
    {
        var checksum = uint.MaxValue;
        foreach (var next in message[..position])
        {
            checksum ^= next;
            for (var bit = 0; bit < 8; bit++) checksum = (checksum >> 1) ^ (0xEDB88320 & (0 - (checksum & 1)));
        }

        BinaryPrimitives.WriteUInt32BigEndian(message[position..], ~checksum);
    }
}
