/*
 * Builds small MIDI files as byte arrays, parses them and checks the sound, the events, the bytes
 * written back and the reasons for refusal. File puts a header and tracks together, with Number
 * and Delta writing lengths, tempos and times into them. The shared Note uses running status: its
 * second event has no status byte, and its velocity of 0 ends the note. Expected durations are in
 * frames at 44100 a second, so changing a tempo or a tick count means working them out anew.
 */
using Quarl.Audio.Midi;

namespace Quarl.Audio.Tests;

public class MidiTests
{
    /// <summary>A quarter note of 480 ticks; for film, 24 frames a second of 20 ticks each.</summary>
    private static readonly byte[] Beats = [0x01, 0xE0], Film = [0xE8, 0x14];

    /// <summary>One note of 440 Hz on an instrument with a square wave, as long as 480 ticks, and a rest as long as that.</summary>
    private static readonly byte[] Note =
        [0, 0xC0, 80, 0, 0x90, 57, 127, .. Delta(480), 57, 0, .. Delta(480), 0xFF, 0x2F, 0];

    /// <summary>How long the note is and how long all of it, in frames.</summary>
    [Theory]
    [InlineData("no tempo", 22050, 44100)]
    [InlineData("200 beats a minute", 13230, 26460)]
    [InlineData("slower after the note", 22050, 66150)]
    [InlineData("film", 44100, 88200)]
    [InlineData("film offset", 22050, 44100)]
    [InlineData("unknown event", 33075, 55125)]
    public void Notes_sound_for_their_time(string kind, int note, int all)
    {
        // Without a tempo a quarter lasts half a second, 22050 frames. 300,000 microseconds make
        // it 0.3 seconds, 13230 frames. A tempo of one second that begins at tick 480 stretches
        // only the rest: 22050 + 44100 = 66150. Film has 24 * 20 = 480 ticks a second, so the note
        // takes 44100 frames.
        byte[] first = kind switch
        {
            "200 beats a minute" => [0, 0xFF, 0x51, 3, .. Number(300_000)],
            "slower after the note" => [.. Delta(480), 0xFF, 0x51, 3, .. Number(1_000_000)],
            "film offset" => [0, 0xFF, 0x54, 5, 1, 0, 0, 0, 0],
            _ => [],
        };
        // Nobody knows what it means, but the time before it passes.
        byte[] second = kind == "unknown event" ? [.. Delta(240), 0xF4, 1, .. Note] : Note;

        // The tempo stands in the first track and the note in the second, so a tempo has to hold
        // for all tracks.
        var sound = new MidiFileStream(MidiFile.Parse(File(kind == "film" ? Film : Beats, first, second))).Cache().Samples;

        Assert.Equal(all, sound.Length);
        // It fades within a few hundredths of a second.
        Assert.InRange(Array.FindLastIndex(sound, sample => Math.Abs(sample) > 0.1), note, note + 10000);
        // Counts the changes of sign in the last quarter second of the note: 440 Hz make 110
        // periods there, thus 220 changes, give or take one at the edges.
        var from = note - 11025;
        Assert.InRange(Enumerable.Range(from, 11025).Count(i => sound[i] < 0 != sound[i + 1] < 0), 219, 221);
    }

    [Fact]
    public void Every_instrument_and_every_drum_sounds()
    {
        // The lower bound catches instruments that stay silent. On channel 9 the note picks a
        // drum, and keys just outside 35 to 81 give null, not a sound.
        for (var program = 0; program < 128; program++) Assert.InRange(Peak(0, program, 60), 0.01, 3);
        for (var key = 35; key <= 81; key++) Assert.InRange(Peak(9, 0, key), 0.01, 6);
        Assert.Null(InstrumentLookup.GetNote(9, 0, 34, 100));
        Assert.Null(InstrumentLookup.GetNote(9, 0, 82, 100));

        static float Peak(int channel, int program, int note) =>
            InstrumentLookup.GetNote(channel, program, note, 100)!.Truncate(8820).SafeCache().Samples.Max(Math.Abs);
    }

    [Fact]
    public void Files_come_back_as_they_were_written()
    {
        var file = File(Beats, [0, 0xFF, 0x03, 5, .. "Piano"u8], Note);
        var read = MidiFile.Parse(file);
        Assert.Equal("Piano"u8, read.Tracks[0][0].Data);
        // Every byte must return, including the running status in Note, so the writer may not add
        // status bytes that were left out.
        Assert.Equal(file, read.ToBytes());
    }

    [Fact]
    public void A_track_tells_its_name_its_measure_and_its_key()
    {
        var track = MidiFile.Parse(File(Beats, [
            0, 0xFF, 0x03, 5, .. "Piano"u8, 0, 0xFF, 0x58, 4, 6, 3, 36, 8, 0, 0xFF, 0x59, 2, 0xFD, 1, 0, 0xB0, 7, 100,
            .. Delta(480), 0xFF, 0x58, 4, 3, 2, 24, 8, 0, 0xE1, 0, 0x40, 0, 0xFF, 0x2F, 0,
        ])).Tracks[0];

        // The denominator is stored as a power of two: 6 and 3 mean 6/8. The byte 0xFD is -3 when
        // read with its sign. The later 3/4 doesn't matter here, as the first signature counts.
        Assert.Equal(("Piano", new(6, 8), new(-3, false)), (track.GetName(), track.GetTimeSignature(), track.GetKeySignature()));
        // Events carry their absolute time, so the difference to the predecessor gives back the
        // delta; the first event has none and counts from 0. The 480 ticks appear as 0x8360, the
        // two bytes from Delta.
        Assert.Equal(
            [
                "SeqTrackNameMetaEvent     0x00       0xFF 0x03 (0x05) Piano",
                "TimeSignatureEvent        0x00       0xFF 0x58 (0x04) 0x06032408",
                "KeySignatureEvent         0x00       0xFF 0x59 (0x02) 0xFD01",
                "Control(ChannelVolume_MSB) 0x00       0xB0 0x07 0x64",
                "TimeSignatureEvent        0x8360     0xFF 0x58 (0x04) 0x03021808",
                "PitchBendEvent            0x00       0xE1 0x4000",
                "EndOfTrackEvent           0x00       0xFF 0x2F (0x00)",
            ],
            track.Select((played, place) => played.Describe(played.Time - (place > 0 ? track[place - 1].Time : 0))));
    }

    /// <summary>Lengths that promise more than there is cost no memory.</summary>
    [Theory]
    [InlineData("event", "The track ends within an event.")]
    [InlineData("chunk", "The file ends within its chunk \"MTrk\".")]
    [InlineData("quantity", "Parsing Error!  Variable quantity consumed more than 4 bytes")]
    [InlineData("format", "Unexpected Format: 3")]
    [InlineData("division", "The header doesn't say how long a tick is.")]
    [InlineData("no tracks", "Finished parsing file without locating Track chunks")]
    [InlineData("no header", "\"MThd\" chunk not found before \"MTrk\".")]
    public void Damaged_files_are_refused(string damage, string reason)
    {
        var file = damage switch
        {
            "event" => File(Beats, [0, 0xF0, 0xFF, 0xFF, 0xFF, 0x7F, 1, 2]),
            "quantity" => File(Beats, [0x81, 0x80, 0x80, 0x80, 0, 0x90, 60, 60]),
            "division" => File([0, 0], Note),
            "no tracks" => File(Beats),
            _ => File(Beats, Note),
        };
        // The header takes 14 bytes and "MTrk" four more, so byte 18 is the highest of the track's
        // length, which now announces about two billion bytes. Byte 9 is the low half of the
        // format, and cutting 14 bytes removes the header.
        if (damage == "chunk") file[18] = 0x7F;
        if (damage == "format") file[9] = 3;
        if (damage == "no header") file = file[14..];

        var before = GC.GetAllocatedBytesForCurrentThread();
        Assert.Equal(reason, Assert.Throws<InvalidDataException>(() => MidiFile.Parse(file)).Message);
        // Less than a mebibyte may be allocated, the exception included, so a length has to be
        // checked against the remaining bytes before memory is reserved for it.
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 1 << 20);
    }

    /// <summary>
    /// The header promises 6 bytes: format 1, the number of tracks and the division, which
    /// therefore must have exactly two bytes. Only the low byte of the count is written, enough for
    /// 255 tracks.
    /// </summary>
    private static byte[] File(byte[] division, params byte[][] tracks) =>
    [
        .. "MThd"u8, 0, 0, 0, 6, 0, 1, 0, (byte)tracks.Length, .. division,
        .. tracks.SelectMany(track => (byte[])[.. "MTrk"u8, 0, .. Number(track.Length), .. track]),
    ];

    /// <summary>
    /// Three bytes, highest first: 300,000 becomes 04 93 E0. Larger numbers than 0xFFFFFF lose
    /// their upper bits.
    /// </summary>
    private static byte[] Number(int value) => [(byte)(value >> 16), (byte)(value >> 8), (byte)value];

    /// <summary>
    /// Seven bits to a byte, with the high bit set where another follows: 480 becomes 83 60. It
    /// always writes two bytes, which suffices up to 16383.
    /// </summary>
    private static byte[] Delta(int ticks) => [(byte)(0x80 | ticks >> 7), (byte)(ticks & 0x7F)];
}
