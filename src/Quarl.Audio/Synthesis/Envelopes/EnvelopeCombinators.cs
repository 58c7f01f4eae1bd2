/*
 * Joins several envelopes into one, either at the same time or in a row. The combinator's Read
 * starts from a neutral value and folds one stream after another into it through Combine; the
 * adder and the multiplier supply only that operation and its neutral value. The concatenator
 * leaves the reading to a SourceSequence and keeps a position of its own beside it, so the two
 * have to move together.
 */
namespace Quarl.Audio.Envelopes;

/// <summary>Combines envelopes value by value. It says that it is as long as the longest, but ends with the shortest.</summary>
public abstract class EnvelopeCombinator : QuarlEnvelopeFilter
{
    private readonly float[] block = new float[512];

    private protected EnvelopeCombinator(IEnumerable<IQuarlEnvelopeStream> streams) : base(streams) { }

    public override int Samples => streams.Count == 0 ? 0 : streams.Max(stream => stream.Samples);

    /// <summary>The value that changes nothing.</summary>
    protected abstract float Neutral { get; }

    protected abstract void Combine(Span<float> values, ReadOnlySpan<float> others);

    public override bool HasMoreSamples() => streams.TrueForAll(stream => stream.HasMoreSamples());

    public override int Read(float[] data, int offset, int count)
    {
        var values = data.AsSpan(offset, count);
        values.Fill(Neutral);
        var shortest = count;
        // A stream can only shorten the result. With a count of 1000 and streams that give 1000
        // and 300 values, shortest falls to 300, and a third stream is asked for no more than
        // that.
        foreach (var stream in streams)
        {
            var done = 0;
            while (done < shortest && stream.Read(block, 0, Math.Min(block.Length, shortest - done)) is > 0 and var read)
            {
                Combine(values.Slice(done, read), block.AsSpan(0, read));
                done += read;
            }

            shortest = done;
        }

        // Past the shortest stream lie neutral values or half-combined ones, which must not pass
        // for output.
        values[shortest..].Clear();
        return shortest;
    }
}

public sealed class EnvelopeAdder(IEnumerable<IQuarlEnvelopeStream> streams) : EnvelopeCombinator(streams)
{
    public EnvelopeAdder(params IQuarlEnvelopeStream[] streams) : this(streams.AsEnumerable()) { }

    protected override float Neutral => 0;

    protected override void Combine(Span<float> values, ReadOnlySpan<float> others)
    {
        for (var i = 0; i < values.Length; i++) values[i] += others[i];
    }
}

public sealed class EnvelopeMultiplier(IEnumerable<IQuarlEnvelopeStream> streams) : EnvelopeCombinator(streams)
{
    public EnvelopeMultiplier(params IQuarlEnvelopeStream[] streams) : this(streams.AsEnumerable()) { }

    protected override float Neutral => 1;

    protected override void Combine(Span<float> values, ReadOnlySpan<float> others)
    {
        for (var i = 0; i < values.Length; i++) values[i] *= others[i];
    }
}

/// <summary>Envelopes one after the other.</summary>
public sealed class EnvelopeConcatenator : QuarlEnvelopeFilter
{
    private readonly SourceSequence<IQuarlEnvelopeStream, float> sequence;
    private int position;

    /// <summary>
    /// The base constructor has already filled its list, so the sequence is built on that and the
    /// parameter is not enumerated a second time.
    /// </summary>
    public EnvelopeConcatenator(IEnumerable<IQuarlEnvelopeStream> streams) : base(streams) =>
        sequence = new(this.streams, stream => stream.Samples);

    public EnvelopeConcatenator(params IQuarlEnvelopeStream[] streams) : this(streams.AsEnumerable()) { }

    /// <summary>
    /// Added up as long, since a sum of int lengths throws when it overflows, as endless parts
    /// could make it do.
    /// </summary>
    public override int Samples => IQuarlStream.Length(streams.Sum(stream => (long)stream.Samples));

    public override bool HasMoreSamples() => position < Samples;

    public override int Read(float[] data, int offset, int count)
    {
        var read = sequence.Read(data, offset, count);
        position += read;
        return read;
    }

    /// <summary>
    /// Goes through Seek so that the position and the sequence return to the start together.
    /// </summary>
    public override void Reset() => Seek(0);

    public override void Seek(int position)
    {
        this.position = position;
        sequence.Seek(position);
    }
}
