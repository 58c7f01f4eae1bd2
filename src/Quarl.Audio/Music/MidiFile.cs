using System.Buffers.Binary;
using System.Diagnostics.CodeAnalysis;
using System.Text;
using Quarl.Host;
using Quarl.IO;

namespace Quarl.Audio.Midi;

/// <summary>A musical file: notes instead of samples.</summary>
/// <param name="Format">0 for a single track, 1 for tracks that are played together, 2 for independent ones.</param>
/// <param name="Division">
/// How long a tick is: so many make a quarter note. A negative one has the frames of a film in a second and the ticks in a frame.
/// </param>
/// <param name="Tracks">The events of each track, in the order of their times.</param>
public sealed record MidiFile(int Format, short Division, IReadOnlyList<IReadOnlyList<MidiEvent>> Tracks)
{
    /// <summary>Reads a file. When that can't be done, the log says why.</summary>
    public static bool Load(string path, [NotNullWhen(true)] out MidiFile? file)
    {
        try
        {
            file = Parse(File.ReadAllBytes(path));
            return true;
        }
        catch (Exception failure) when (failure is InvalidDataException or OverflowException or IOException or UnauthorizedAccessException)
        {
            Log.Error($"Error parsing Midi file \"{path}\"", failure);
            file = null;
            return false;
        }
    }

    /// <summary>Writes the file. Where one of that name exists, the new one gets a number, unless it may overwrite the old.</summary>
    public void Save(string path, bool overwrite = false) =>
        DurableFile.Replace(overwrite ? path : FilePath.NextAvailableFilePath(path), stream => stream.Write(ToBytes()));

    /// <param name="tempo">Microseconds of a quarter note. Ticks that count the frames of a film don't follow it.</param>
    public double SecondsPerTick(int tempo) => Division > 0
        ? tempo * 1e-6 / Division
        : 1.0 / (-(sbyte)(Division >> 8) * (Division & 0xFF));

    internal static MidiFile Parse(ReadOnlySpan<byte> bytes)
    {
        (int Format, short Division)? header = null;
        var tracks = new List<IReadOnlyList<MidiEvent>>();
        while (bytes.Length >= 8)
        {
            var name = Encoding.UTF8.GetString(bytes[..4]);
            var length = BinaryPrimitives.ReadUInt32BigEndian(bytes[4..]);
            if (length > bytes.Length - 8) throw new InvalidDataException($"The file ends within its chunk \"{name}\".");
            var chunk = bytes.Slice(8, (int)length);
            switch (name)
            {
                case "MThd":
                    header = ParseHeader(chunk);
                    tracks.Clear();
                    break;
                case "MTrk" when header is null:
                    throw new InvalidDataException("\"MThd\" chunk not found before \"MTrk\".");
                case "MTrk":
                    tracks.Add(new MidiTrackReader(chunk).Read());
                    break;
                default:
                    Log.Info($"Skipping unexpected Chunk in File: {name}.");
                    break;
            }

            bytes = bytes[(8 + chunk.Length)..];
        }

        if (header is not var (format, division)) throw new InvalidDataException("Finished parsing file without locating Header or Track chunks");
        return tracks.Count > 0
            ? new(format, division, tracks)
            : throw new InvalidDataException("Finished parsing file without locating Track chunks");
    }

    internal byte[] ToBytes()
    {
        List<byte> bytes = [.. "MThd"u8, 0, 0, 0, 6];
        WriteNumber(bytes, Format, 2);
        WriteNumber(bytes, Tracks.Count, 2);
        WriteNumber(bytes, Division, 2);
        foreach (var track in Tracks)
        {
            var chunk = WriteTrack(track);
            bytes.AddRange("MTrk"u8);
            WriteNumber(bytes, chunk.Count, 4);
            bytes.AddRange(chunk);
        }

        return [.. bytes];
    }

    private static (int Format, short Division) ParseHeader(ReadOnlySpan<byte> chunk)
    {
        if (chunk.Length < 6) throw new InvalidDataException("The header is too short.");
        var (format, division) = (BinaryPrimitives.ReadUInt16BigEndian(chunk), BinaryPrimitives.ReadInt16BigEndian(chunk[4..]));
        if (format > 2) throw new InvalidDataException($"Unexpected Format: {format}");
        return division == 0 || division < 0 && (division & 0xFF) == 0
            ? throw new InvalidDataException("The header doesn't say how long a tick is.")
            : (format, division);
    }

    private static List<byte> WriteTrack(IReadOnlyList<MidiEvent> track)
    {
        var bytes = new List<byte>();
        var (time, running) = (0, 0);
        foreach (var next in track)
        {
            WriteQuantity(bytes, next.Time - time);
            // Neighbours of the same kind and channel share their status.
            if (next.Status != running || next.Status >= MidiEvent.Exclusive) bytes.Add(next.Status);
            if (next.Status == MidiEvent.Meta) bytes.Add(next.MetaType);
            if (next.Status >= MidiEvent.Exclusive) WriteQuantity(bytes, next.Data.Length);
            bytes.AddRange(next.Data);
            (time, running) = (next.Time, next.Status);
        }

        return bytes;
    }

    private static void WriteNumber(List<byte> bytes, int value, int width)
    {
        for (var i = width - 1; i >= 0; i--) bytes.Add((byte)(value >> 8 * i));
    }

    /// <summary>Seven bits a byte, the highest first. All bytes but the last have their top bit set.</summary>
    internal static void WriteQuantity(List<byte> bytes, int value)
    {
        for (var shift = 21; shift > 0; shift -= 7)
        {
            if (value >> shift > 0) bytes.Add((byte)(value >> shift & 0x7F | 0x80));
        }

        bytes.Add((byte)(value & 0x7F));
    }
}
