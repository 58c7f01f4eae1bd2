/*
 * Converts one header between a typed value and its bytes: name length, name in UTF-8, type code,
 * value. AWSEventStreamMessage calls the reading constructor in a loop, moving on by bytesRead,
 * and joins the results of ToByteArray when it writes. The type code decides how the value is
 * read, written and cast, so ValueType and the runtime type of Value must agree; the public
 * constructors see to that.
 */
using System.Buffers.Binary;
using System.Text;
using Quarl.Utility;

namespace Quarl.Web;

/// <summary>A named value of one of ten types, at the head of an event-stream message.</summary>
public sealed class AWSEventStreamHeader
{
    private static readonly DateTime UnixEpoch = DateTime.UnixEpoch;

    /// <summary>
    /// A flag travels in the type code alone, so no value bytes follow it.
    /// </summary>
    public AWSEventStreamHeader(string name, bool value) : this(name, value ? Type.BoolTrue : Type.BoolFalse, value)
    {
    }

    public AWSEventStreamHeader(string name, byte value) : this(name, Type.Byte, value)
    {
    }

    public AWSEventStreamHeader(string name, short value) : this(name, Type.Int16, value)
    {
    }

    public AWSEventStreamHeader(string name, int value) : this(name, Type.Int32, value)
    {
    }

    public AWSEventStreamHeader(string name, long value) : this(name, Type.Int64, value)
    {
    }

    /// <summary>
    /// The array is held, not copied, so later changes to it show in what is written. More than
    /// 32767 bytes throw an OverflowException on writing.
    /// </summary>
    public AWSEventStreamHeader(string name, byte[] value) : this(name, Type.ByteBuf, value)
    {
    }

    public AWSEventStreamHeader(string name, string value) : this(name, Type.String, value)
    {
    }

    /// <summary>
    /// Pass UTC: the epoch is subtracted without regard to the DateTime's kind, so a local time
    /// would be sent shifted by its offset.
    /// </summary>
    public AWSEventStreamHeader(string name, DateTime value) : this(name, Type.Timestamp, value)
    {
    }

    public AWSEventStreamHeader(string name, Guid value) : this(name, Type.UUID, value)
    {
    }

    /// <summary>Reads a header and tells how many bytes it takes.</summary>
    public AWSEventStreamHeader(byte[] bytes, int offset, int length, out int bytesRead)
    {
        // The stream covers just the given slice, so a header that claims more bytes than are left
        // throws instead of reading on into the payload.
        using var reader = new BinaryReader(new MemoryStream(bytes, offset, length));
        Name = Encoding.UTF8.GetString(ReadExactly(reader, reader.ReadByte()));
        ValueType = (Type)reader.ReadByte();
        // Each case boxes its own type, and the As properties must unbox exactly that: AsInt on an
        // Int16 header throws an InvalidCastException.
        Value = ValueType switch
        {
            Type.BoolTrue => true,
            Type.BoolFalse => false,
            Type.Byte => reader.ReadByte(),
            Type.Int16 => reader.ReadNetInt16(),
            Type.Int32 => reader.ReadNetInt32(),
            Type.Int64 => reader.ReadNetInt64(),
            Type.ByteBuf => ReadExactly(reader, reader.ReadNetInt16()),
            Type.String => Encoding.UTF8.GetString(ReadExactly(reader, reader.ReadNetInt16())),
            Type.Timestamp => UnixEpoch.AddMilliseconds(reader.ReadNetInt64()),
            Type.UUID => new Guid(ReadExactly(reader, 16)),
            _ => throw new InvalidDataException($"AWSEventStreamHeader type from network not supported: {(byte)ValueType}"),
        };
        // Counted from offset, not from the start of the array. A one-letter name with an Int32
        // takes 1 + 1 + 1 + 4 = 7 bytes.
        bytesRead = (int)reader.BaseStream.Position;
    }

    private AWSEventStreamHeader(string name, Type valueType, object value) => (Name, ValueType, Value) = (name, valueType, value);

    /// <summary>
    /// The numbers, from 0 on, are the codes that travel, so the order must stay as it is.
    /// </summary>
    public enum Type : byte
    {
        BoolTrue,
        BoolFalse,
        Byte,
        Int16,
        Int32,
        Int64,
        ByteBuf,
        String,
        Timestamp,
        UUID,
    }

    public string Name { get; }

    public Type ValueType { get; }

    public object Value { get; }

    /// <summary>
    /// False for a header of another type, where the casts below throw; AsBytes and AsString give
    /// null there.
    /// </summary>
    public bool AsBool => ValueType == Type.BoolTrue;

    public byte AsByte => (byte)Value;

    public short AsShort => (short)Value;

    public int AsInt => (int)Value;

    public long AsLong => (long)Value;

    public byte[]? AsBytes => Value as byte[];

    public string? AsString => Value as string;

    public DateTime AsTimestamp => (DateTime)Value;

    /// <summary>
    /// May have a fraction of a millisecond, which ValueBytes cuts off.
    /// </summary>
    public double AsEpochTimestamp => (AsTimestamp - UnixEpoch).TotalMilliseconds;

    public Guid AsGUID => (Guid)Value;

    /// <summary>The value as it travels.</summary>
    public byte[] ValueBytes => ValueType switch
    {
        Type.Byte => [AsByte],
        Type.Int16 => NetworkOrder(AsShort, 2),
        Type.Int32 => NetworkOrder(AsInt, 4),
        Type.Int64 => NetworkOrder(AsLong, 8),
        Type.ByteBuf => [.. NetworkOrder(checked((short)AsBytes!.Length), 2), .. AsBytes],
        Type.String when Encoding.UTF8.GetBytes(AsString!) is var text => [.. NetworkOrder(checked((short)text.Length), 2), .. text],
        Type.Timestamp => NetworkOrder((long)AsEpochTimestamp, 8),
        Type.UUID => AsGUID.ToByteArray(),
        _ => [],
    };

    /// <summary>
    /// Includes the two length bytes of a string or byte array: "event" gives 7.
    /// </summary>
    public int ValueSize => ValueBytes.Length;

    public int NetworkSize => ToByteArray().Length;

    public byte[] ToByteArray()
    {
        var name = Encoding.UTF8.GetBytes(Name);
        // A name of more than 255 UTF-8 bytes throws an OverflowException. ":event-type" with
        // "AudioEvent" gives 1 + 11 + 1 + 2 + 10 = 25 bytes.
        return [checked((byte)name.Length), .. name, (byte)ValueType, .. ValueBytes];
    }

    private static byte[] NetworkOrder(long value, int size)
    {
        var bytes = new byte[sizeof(long)];
        BinaryPrimitives.WriteInt64BigEndian(bytes, value);
        // The low bytes stand last in big-endian order: 258 in two bytes is 1, 2.
        return bytes[^size..];
    }

    private static byte[] ReadExactly(BinaryReader reader, int count)
    {
        // A count of 0 gives an empty array; a stream that ends too early throws an
        // EndOfStreamException.
        var bytes = new byte[count];
        reader.BaseStream.ReadExactly(bytes);
        return bytes;
    }
}
