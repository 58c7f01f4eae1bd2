/*
 * Decodes one track chunk into events with absolute times. Read sums the time differences and
 * remembers the last status, while ReadEvent decides how many data bytes follow. Every read
 * shortens the same remaining span, so the calls must come in the order of the bytes.
 */
using Quarl.Host;

namespace Quarl.Audio.Midi;

/// <summary>Reads the events of a track.</summary>
internal ref struct MidiTrackReader(ReadOnlySpan<byte> chunk)
{
    private ReadOnlySpan<byte> rest = chunk;

    public List<MidiEvent> Read()
    {
        var events = new List<MidiEvent>();
        var (time, status) = (0, (byte)0);
        while (rest.Length > 0)
        {
            // Overflow throws instead of wrapping to a negative time; MidiFile.Load reports it as
            // a failed file.
            time = checked(time + ReadQuantity());
            // An event of the same kind as the one before needs not repeat its status.
            if (rest.Length > 0 && rest[0] >= 0x80) status = ReadByte();
            if (ReadEvent(time, status) is { } read) events.Add(read);
        }

        return events;
    }

    private MidiEvent? ReadEvent(int time, byte status)
    {
        switch (status)
        {
            case MidiEvent.Meta:
                var type = ReadByte();
                return new(time, status, ReadBytes(ReadQuantity()), type);
            case MidiEvent.Exclusive or MidiEvent.Escape:
                return new(time, status, ReadBytes(ReadQuantity()));
            case >= 0x80 and < MidiEvent.Exclusive:
                return new(time, status, ReadBytes((status & 0xF0) is MidiEvent.Program or MidiEvent.ChannelPressure ? 1 : 2));
            // Also reached when a track starts without a status, since that begins as 0. Building
            // the message consumes one byte.
            default:
                Log.Info($"Found Code 0x{status:X2} event.  Skipping values: 0x{ReadByte():X2}");
                return null;
        }
    }

    private int ReadQuantity()
    {
        // The bytes 0x81 0x48 give 1 << 7 | 72 = 200. Four bytes hold 28 bits, so the result is
        // never negative.
        var value = 0;
        for (var i = 0; i < 4; i++)
        {
            var next = ReadByte();
            value = value << 7 | next & 0x7F;
            if (next < 0x80) return value;
        }

        throw new InvalidDataException("Parsing Error!  Variable quantity consumed more than 4 bytes");
    }

    private byte ReadByte() => ReadBytes(1)[0];

    private byte[] ReadBytes(int count)
    {
        if (count > rest.Length) throw new InvalidDataException("The track ends within an event.");
        var bytes = rest[..count].ToArray();
        rest = rest[count..];
        return bytes;
    }
}
