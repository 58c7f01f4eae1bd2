using Quarl.Audio.Synthesis;
using Quarl.Mathematics;

namespace Quarl.Audio.AnalyticStreams;

/// <summary>Makes a note of an endless stream: it swells, fades, and ends when it can no longer be heard.</summary>
public sealed class AnalyticADSREnvelope : SimpleAnalyticFilter, IADSR
{
    private readonly AdsrCurve curve;

    /// <summary>A note that is held until it is released. All times are in seconds.</summary>
    public AnalyticADSREnvelope(
        IAnalyticStream stream, double timeToPeak, double timeToSustain, double sustainAmplitude, double sustainDecayTime,
        double releaseDecayTime)
        : this(stream, timeToPeak, timeToSustain, double.PositiveInfinity, sustainAmplitude, sustainDecayTime, releaseDecayTime) { }

    /// <summary>A note that is released after <paramref name="timeToRelease"/> of being held.</summary>
    public AnalyticADSREnvelope(
        IAnalyticStream stream, double timeToPeak, double timeToSustain, double timeToRelease, double sustainAmplitude,
        double sustainDecayTime, double releaseDecayTime) : base(stream) =>
        curve = new(stream.SamplingRate, timeToPeak, timeToSustain, timeToRelease, sustainAmplitude, sustainDecayTime, releaseDecayTime);

    public override int Read(Complex64[] data, int offset, int count)
    {
        if (curve.IsOver) return 0;
        var read = stream.Read(data, offset, count);
        for (var i = 0; i < read; i++)
        {
            data[offset + i] *= curve.Next();
            if (curve.IsOver) return i + 1;
        }

        return read;
    }

    public void TriggerRelease(bool immediate = false) => curve.TriggerRelease(immediate);

    public override void Reset()
    {
        stream.Reset();
        curve.Seek(0);
    }

    public override void Seek(int position)
    {
        position = Math.Clamp(position, 0, Samples);
        stream.Seek(position);
        curve.Seek(position);
    }
}
