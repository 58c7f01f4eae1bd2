using Quarl.Audio.Filters;
using Quarl.Host;

namespace Quarl.Audio.Synthesis;

/// <summary>The notes that sound now, each under a key until it ends. Silence when there are none.</summary>
public sealed class ActiveNoteStream : QuarlFilter
{
    private readonly List<Note> notes = [];
    private readonly float[] block = new float[512];

    /// <param name="Key">Null for a note that gave its key to another and is fading.</param>
    /// <param name="Stream">Mono.</param>
    private sealed record Note(int? Key, IQuarlStream Stream);

    public override int Channels => 1;

    public override int ChannelSamples => IQuarlStream.Endless;

    public override float SamplingRate => IQuarlStream.StandardRate;

    public override IEnumerable<IQuarlStream> InternalStreams => notes.Select(note => note.Stream);

    /// <summary>Begins a note. One that has the same key fades at once.</summary>
    public void AddStream(int key, IQuarlStream? stream)
    {
        if (stream is null)
        {
            Log.Info("Added null stream");
            return;
        }

        if (Find(key) is var index and >= 0)
        {
            (notes[index].Stream as IADSR)?.TriggerRelease(immediate: true);
            notes[index] = notes[index] with { Key = null };
        }

        notes.Add(new(key, stream));
    }

    public bool RemoveStream(int key) => RemoveAt(Find(key));

    public bool RemoveStream(IQuarlStream stream) => RemoveAt(notes.FindIndex(note => note.Key is not null && note.Stream == stream));

    /// <summary>Lets a note go; one that can't fade ends at once. False when there is none under the key.</summary>
    public bool Release(int key, bool immediate = false)
    {
        var index = Find(key);
        if (index < 0) return false;
        if (notes[index].Stream is IADSR note) note.TriggerRelease(immediate);
        else notes.RemoveAt(index);
        return true;
    }

    /// <summary>Ends all notes at once.</summary>
    public void Clear() => notes.Clear();

    public override int Read(float[] data, int offset, int count)
    {
        Array.Clear(data, offset, count);
        for (var i = notes.Count - 1; i >= 0; i--)
        {
            if (!Add(notes[i].Stream, data.AsSpan(offset, count))) notes.RemoveAt(i);
        }

        return count;
    }

    public override void Reset() => Seek(0);

    public override void Seek(int position)
    {
        foreach (var note in notes.Where(note => note.Key is not null)) note.Stream.Seek(position);
    }

    public override IReadOnlyList<double> GetChannelRMS() => [Math.Sqrt(0.5)];

    public override IReadOnlyList<PresentationConstraints?> GetPresentationConstraints() => [null];

    /// <summary>Adds the next samples of a note, and tells whether it goes on.</summary>
    private bool Add(IQuarlStream note, Span<float> sum)
    {
        while (sum.Length > 0)
        {
            var read = note.Read(block, 0, Math.Min(block.Length, sum.Length));
            if (read == 0) return false;
            for (var i = 0; i < read; i++) sum[i] += block[i];
            sum = sum[read..];
        }

        return true;
    }

    private int Find(int key) => notes.FindIndex(note => note.Key == key);

    private bool RemoveAt(int index)
    {
        if (index >= 0) notes.RemoveAt(index);
        return index >= 0;
    }
}
