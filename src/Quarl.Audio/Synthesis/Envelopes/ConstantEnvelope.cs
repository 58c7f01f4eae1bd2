namespace Quarl.Audio.Envelopes;

/// <summary>The same value throughout; endless unless it is given a length.</summary>
public sealed class ConstantEnvelope(double value, int samples) : QuarlEnvelopeStream(samples)
{
    public ConstantEnvelope(double value) : this(value, IQuarlStream.Endless)
    {
    }

    public ConstantEnvelope(double value, double duration) : this(value, SamplesOf(duration))
    {
    }

    protected override double ValueAt(int position) => value;
}
