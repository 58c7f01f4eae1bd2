namespace Quarl.Audio.Envelopes;

/// <summary>A control curve that rises from -1 to 1 in a straight line and rests before and after.</summary>
public sealed class LinearEnvelope : QuarlEnvelopeStream
{
    private readonly int start;
    private readonly int end;

    /// <summary>Rises over its whole length, in seconds.</summary>
    public LinearEnvelope(double duration) : base(SamplesOf(duration)) => end = Samples;

    /// <summary>Rises between two times, in seconds, and never ends.</summary>
    public LinearEnvelope(double growthStartTime, double growthEndTime) : base(IQuarlStream.Endless)
    {
        start = SamplesOf(growthStartTime);
        end = SamplesOf(growthEndTime);
    }

    protected override double ValueAt(int position) =>
        position < start ? -1 : position >= end ? 1 : 2.0 * (position - start) / (end - start) - 1;
}
