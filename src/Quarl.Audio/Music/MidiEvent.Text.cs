/*
 * Renders an event as one line of text for people to read. Describe starts with EventName, which
 * picks a name by kind, controller number or meta type, then adds the delta, the status and the
 * data in hexadecimal. The name tables are read by position, so their order carries meaning.
 */
using System.Text;

namespace Quarl.Audio.Midi;

public sealed partial record MidiEvent
{
    /// <summary>
    /// The position is the controller number: 0 to 31 end in _MSB, 32 to 63 in _LSB, and
    /// SustainPedal is 64. The table must keep its 128 entries, since an entry added or lost shifts
    /// the names after it.
    /// </summary>
    private static readonly string[] Controllers =
    [
        .. AddEnding("_MSB"), .. AddEnding("_LSB"),
        "SustainPedal", "PortamentoToggle", "Sostenuto", "SoftPedal", "LegatoFootswitch", "Hold_02",
        .. Number("SoundController_", 0x01, 0x0A), .. Number("GeneralPurposeController_", 0x05, 0x08), "PortamentoControl",
        .. Number("Undefined_", 0x1A, 0x1F), .. Number("Effects_", 0x01, 0x05).Select(name => name + "_Depth"),
        "DataIncrement", "DataDecrement", "NonRegisteredParameterNumber_LSB", "NonRegisteredParameterNumber_MSB",
        "RegisteredParameterNumber_LSB", "RegisteredParameterNumber_MSB", .. Number("Undefined_", 0x20, 0x31),
        "AllSoundOff", "ResetAll", "LocalControl", "AllNotesOff", "OmniModeOff", "OmniModeOn", "MonoModeOn", "PolyModeOn",
    ];

    private static readonly string[] Texts = ["Text", "CopyrightNotice", "SeqTrackName", "InstrumentName", "Lyric", "Marker", "CuePoint"];

    private bool IsText => Status == Meta && MetaType is > 0 and <= 7;

    /// <summary>
    /// The arm for meta type 0x00 must stay ahead of the one up to 7, which would otherwise read
    /// Texts at -1.
    /// </summary>
    public string EventName => Kind switch
    {
        NoteOff => "Note(NoteOff)",
        NoteOn => "Note(NoteOn)",
        Pressure => "Note(Pressure)",
        Controller => $"Control({Controllers[Data[0] & 0x7F]})",
        Program => "ProgramEvent",
        ChannelPressure => "ChannelPressure",
        PitchBend => "PitchBendEvent",
        Exclusive => "Sysex(Standard)",
        Escape => "Sysex(Escape)",
        _ => MetaType switch
        {
            0x00 => "SequenceNumberEvent",
            <= 7 => $"{Texts[MetaType - 1]}MetaEvent",
            0x20 => "ChannelPrefix",
            EndOfTrack => "EndOfTrackEvent",
            SetTempo => "SetTempoEvent",
            0x54 => "SMTPEOffsetEvent",
            TimeSignature => "TimeSignatureEvent",
            KeySignature => "KeySignatureEvent",
            0x7F => "SequencerSpecificEvent",
            _ => $"UnknownMetaEvent (0x{MetaType:X2})",
        },
    };

    /// <summary>The event as a line of text: its name, and its bytes as the file has them.</summary>
    /// <param name="delta">The ticks since the event before.</param>
    public string Describe(int delta)
    {
        var line = $"{EventName,-25} 0x{Quantity(delta),-8} 0x{Status:X2}";
        if (Status == Meta) line += $" 0x{MetaType:X2}";
        // The second data byte comes first here, so 00 40 reads as 0x4000. This must precede the
        // next test, which would list the bytes in stored order.
        if (Kind == PitchBend) return $"{line} 0x{Data[1]:X2}{Data[0]:X2}";
        if (Status < Exclusive) return line + string.Concat(Data.Select(part => $" 0x{part:X2}"));
        line += $" (0x{Quantity(Data.Length)})";
        // Empty data gets no 0x after its length.
        return IsText ? $"{line} {Encoding.UTF8.GetString(Data)}" : Data.Length > 0 ? $"{line} 0x{Convert.ToHexString(Data)}" : line;
    }

    /// <summary>
    /// Shows a number as the bytes that MidiFile.WriteQuantity appends for it, not as its plain
    /// hexadecimal value.
    /// </summary>
    private static string Quantity(int value)
    {
        var bytes = new List<byte>();
        MidiFile.WriteQuantity(bytes, value);
        return Convert.ToHexString([.. bytes]);
    }

    /// <summary>The first 32 controllers come twice: for the upper half of a value, and for the lower.</summary>
    private static IEnumerable<string> AddEnding(string ending) =>
        ((IEnumerable<string>)[
            "BankSelect", "Modulation", "BreathController", "Undefined_01", "FootController", "PortamentoTime", "DataEntry", "ChannelVolume",
            "Balance", "Undefined_02", "Pan", "ExpressionController", "EffectControl_01", "EffectControl_02", "Undefined_03", "Undefined_04",
            .. Number("GeneralPurposeController_", 0x01, 0x04), .. Number("Undefined_", 0x05, 0x10),
        ]).Select(name => name + ending);

    /// <summary>
    /// Both ends are included and numbers are hexadecimal: 0x05 to 0x10 gives twelve names, ending
    /// in 0F and 10.
    /// </summary>
    private static IEnumerable<string> Number(string name, int first, int last) =>
        Enumerable.Range(first, last - first + 1).Select(number => $"{name}{number:X2}");
}
