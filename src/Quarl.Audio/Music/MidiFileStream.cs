/*
 * Turns the events of all tracks into one mono sound. The constructor merges them into a score
 * sorted by time, with ticks already converted to sample positions under the tempo in force. Read
 * then alternates between executing the events that are due and rendering the active notes up to
 * the next event. The index into the score, the position, the notes and the programs move
 * together, so going back means Reset and playing again from the start.
 */
using Quarl.Audio.Synthesis;

namespace Quarl.Audio.Midi;

/// <summary>Plays a musical file on instruments of the program's own. It ends with the last event.</summary>
public sealed class MidiFileStream : SynthStream
{
    /// <summary>Microseconds of a quarter note in a file that doesn't say: 120 beats a minute.</summary>
    private const int StandardTempo = 500_000;

    /// <summary>An organ, for channels that name no instrument.</summary>
    private const int StandardProgram = 19;

    private readonly (int Position, int Track, MidiEvent Event)[] score;
    private readonly ActiveNoteStream notes = new();
    private readonly Dictionary<int, int> programs = [];
    private int next;
    private int position;

    public MidiFileStream(MidiFile file)
    {
        var (time, tick, tempo) = (0.0, 0, StandardTempo);
        // The sort is stable, so simultaneous events keep their track order. PositionOf relies on
        // being called in order of time, because it carries time, tick and tempo from one event to
        // the next.
        score =
        [
            .. file.Tracks.Index().SelectMany(track => track.Item, (track, played) => (Track: track.Index, Event: played))
                .OrderBy(played => played.Event.Time).Select(played => (PositionOf(played.Event), played.Track, played.Event)),
        ];

        int PositionOf(MidiEvent played)
        {
            // The ticks before an event still follow the old tempo. With a division of 480 and the
            // standard tempo, 480 ticks add 0.5 seconds.
            time += (played.Time - tick) * file.SecondsPerTick(tempo);
            (tick, tempo) = (played.Time, played.Tempo ?? tempo);
            return int.CreateSaturating(time * SamplingRate);
        }
    }

    public override int Channels => 1;

    public override int ChannelSamples => score.Length == 0 ? 0 : score[^1].Position;

    public override int TotalSamples => ChannelSamples;

    public override int Read(float[] data, int offset, int count)
    {
        var read = 0;
        while (read < count)
        {
            while (next < score.Length && score[next].Position <= position) Execute(score[next].Track, score[next++].Event);
            if (next == score.Length) break;
            // Everything due has been executed, so the next event lies ahead and this is above
            // zero.
            var part = Math.Min(count - read, score[next].Position - position);
            notes.Read(data, offset + read, part);
            position += part;
            read += part;
        }

        return read;
    }

    public override void Reset()
    {
        (next, position) = (0, 0);
        notes.Clear();
        programs.Clear();
    }

    /// <summary>Plays up to there: what sounds at a moment depends on all that came before.</summary>
    public override void Seek(int position)
    {
        if (position < this.position) Reset();
        var unheard = new float[Math.Clamp(position - this.position, 0, ChannelSamples)];
        Read(unheard, 0, unheard.Length);
    }

    public override IReadOnlyList<double> GetChannelRMS() => [Math.Sqrt(0.5)];

    private void Execute(int track, MidiEvent played)
    {
        switch (played.Kind)
        {
            case MidiEvent.Program:
                programs[played.Channel] = played.Data[0];
                break;
            // A NoteOn with velocity 0 falls through to the release below.
            case MidiEvent.NoteOn when played.Data[1] > 0:
                var program = programs.GetValueOrDefault(played.Channel, StandardProgram);
                notes.AddStream(KeyOf(track, played), InstrumentLookup.GetNote(played.Channel, program, played.Data[0], played.Data[1]));
                break;
            case MidiEvent.NoteOn or MidiEvent.NoteOff:
                notes.Release(KeyOf(track, played));
                break;
        }
    }

    /// <summary>
    /// Track 1, channel 2 and note 60 give 65536 + 512 + 60 = 66108, so equal notes of different
    /// tracks or channels are released separately.
    /// </summary>
    private static int KeyOf(int track, MidiEvent note) => track << 16 | note.Channel << 8 | note.Data[0];
}
