/*
 * Reverses the bytes of integers on their way in or out. BinaryReader and BinaryWriter are
 * little-endian on every platform, so the reversal needs no check of the machine.
 */
using System.Buffers.Binary;

namespace Quarl.Utility;

/// <summary>Reads integers that come most significant byte first.</summary>
public static class BinaryReaderExt
{
    /// <summary>
    /// The bytes 01 02 are read as 0x0201 and reversed to 0x0102, which is 258.
    /// </summary>
    public static short ReadNetInt16(this BinaryReader reader) => BinaryPrimitives.ReverseEndianness(reader.ReadInt16());

    public static int ReadNetInt32(this BinaryReader reader) => BinaryPrimitives.ReverseEndianness(reader.ReadInt32());

    public static long ReadNetInt64(this BinaryReader reader) => BinaryPrimitives.ReverseEndianness(reader.ReadInt64());
}

/// <summary>Writes integers most significant byte first.</summary>
public static class BinaryWriterExt
{
    /// <summary>
    /// The argument's type picks the width: a short takes 2 bytes, an int 4, a long 8.
    /// </summary>
    public static void WriteNet(this BinaryWriter writer, short value) => writer.Write(BinaryPrimitives.ReverseEndianness(value));

    public static void WriteNet(this BinaryWriter writer, int value) => writer.Write(BinaryPrimitives.ReverseEndianness(value));

    public static void WriteNet(this BinaryWriter writer, long value) => writer.Write(BinaryPrimitives.ReverseEndianness(value));
}
