/*
 * Sums its streams sample by sample through Mixing.Read, with one reused block as working room.
 * Combine insists on equal channel counts and sampling rates, since samples are added by index,
 * but lengths may differ.
 */
namespace Quarl.Audio.Filters;

/// <summary>Plays its streams at the same time.</summary>
public class StreamAdder : CombiningFilter
{
    private readonly float[] block = new float[512];

    public StreamAdder() { }

    public StreamAdder(params IQuarlStream[] streams) : base(streams) { }

    public StreamAdder(IEnumerable<IQuarlStream> streams) : base(streams) { }

    public bool RemoveStream(IQuarlStream stream)
    {
        var found = streams.Remove(stream);
        // Length and RMS may have depended on the removed stream; removing the last one brings
        // back the defaults for an empty list.
        UpdateStats();
        return found;
    }

    public override int Read(float[] data, int offset, int count)
    {
        Initialize();
        return Mixing.Read(streams, block, data, offset, count);
    }

    /// <summary>Sounds that have nothing to do with each other add by power.</summary>
    protected override IReadOnlyList<double> FindChannelRMS()
    {
        // Squares are summed per channel and the root taken at the end: RMS values of 0.3 and 0.4
        // give √(0.09 + 0.16) = 0.5.
        var power = new double[Channels];
        foreach (var rms in streams.Select(stream => stream.GetChannelRMS()))
        {
            for (var channel = 0; channel < power.Length; channel++) power[channel] += rms[channel] * rms[channel];
        }

        return Array.ConvertAll(power, Math.Sqrt);
    }

    /// <summary>
    /// The longest stream sets the length: 100 and 250 frames give 250.
    /// </summary>
    protected override (int Channels, float SamplingRate, int ChannelSamples) Combine() => (
        Common(stream => stream.Channels, "StreamAdder Channel Count Mismatch."),
        Common(stream => stream.SamplingRate, "StreamAdder requires all streams have the same samplingRate."),
        streams.Max(stream => stream.ChannelSamples));
}
