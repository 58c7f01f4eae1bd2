using Quarl.Audio.Filters;

namespace Quarl.Audio.Synthesis;

/// <summary>Makes a note of a sound: it swells, fades, and ends when it can no longer be heard.</summary>
public sealed class ADSREnvelope : ReshapingFilter, IADSR
{
    private readonly AdsrCurve curve;

    /// <summary>A note that is held until it is released. All times are in seconds.</summary>
    public ADSREnvelope(
        IQuarlStream stream, double timeToPeak, double timeToSustain, double sustainAmplitude, double sustainDecayTime, double releaseDecayTime)
        : this(stream, timeToPeak, timeToSustain, double.PositiveInfinity, sustainAmplitude, sustainDecayTime, releaseDecayTime) { }

    /// <summary>A note that is released after <paramref name="timeToRelease"/> of being held.</summary>
    public ADSREnvelope(
        IQuarlStream stream, double timeToPeak, double timeToSustain, double timeToRelease, double sustainAmplitude,
        double sustainDecayTime, double releaseDecayTime) : base(stream, TransformRMSBehavior.Passthrough) =>
        curve = new(stream.SamplingRate, timeToPeak, timeToSustain, timeToRelease, sustainAmplitude, sustainDecayTime, releaseDecayTime);

    /// <summary>How long the note is heard if nobody lets it go.</summary>
    public override int ChannelSamples => Math.Min(stream.ChannelSamples, curve.Length);

    public override int Read(float[] data, int offset, int count)
    {
        if (curve.IsOver) return 0;
        var read = stream.Read(data, offset, count);
        for (var i = 0; i < read; i += Channels)
        {
            var level = (float)curve.Next();
            foreach (ref var sample in data.AsSpan(offset + i, Channels)) sample *= level;
            if (curve.IsOver) return i + Channels;
        }

        return read;
    }

    public void TriggerRelease(bool immediate = false) => curve.TriggerRelease(immediate);

    public override void Reset() => Seek(0);

    public override void Seek(int position)
    {
        position = Math.Clamp(position, 0, ChannelSamples);
        stream.Seek(position);
        curve.Seek(position);
    }
}
