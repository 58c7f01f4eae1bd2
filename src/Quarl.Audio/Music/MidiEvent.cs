using System.Buffers.Binary;

namespace Quarl.Audio.Midi;

/// <summary>What happens at a moment of a track.</summary>
/// <param name="Time">Ticks from the beginning.</param>
/// <param name="Status">What kind of event it is; events of a channel have the channel in the lower half.</param>
/// <param name="Data">What the kind needs to know.</param>
/// <param name="MetaType">Which of the <see cref="Meta"/> events it is.</param>
public sealed partial record MidiEvent(int Time, byte Status, byte[] Data, byte MetaType = 0)
{
    public const byte NoteOff = 0x80, NoteOn = 0x90, Pressure = 0xA0, Controller = 0xB0, Program = 0xC0, ChannelPressure = 0xD0, PitchBend = 0xE0;

    /// <summary>Data of a device's own.</summary>
    public const byte Exclusive = 0xF0, Escape = 0xF7;

    /// <summary>Says something about the music, and isn't heard.</summary>
    public const byte Meta = 0xFF;

    public const byte TrackName = 0x03, EndOfTrack = 0x2F, SetTempo = 0x51, TimeSignature = 0x58, KeySignature = 0x59;

    /// <summary>The status without the channel.</summary>
    public int Kind => Status < Exclusive ? Status & 0xF0 : Status;

    public int Channel => Status & 0x0F;

    /// <summary>The microseconds that a quarter note takes from here on; null where that doesn't change.</summary>
    public int? Tempo => Status == Meta && MetaType == SetTempo && Data.Length == 3
        ? BinaryPrimitives.ReadUInt16BigEndian(Data) << 8 | Data[2]
        : null;
}
