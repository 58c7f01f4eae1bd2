namespace Quarl.Audio.Envelopes;

/// <summary>A control curve that rises along a hyperbolic tangent, from -tanh(limit) to tanh(limit).</summary>
public sealed class SigmoidEnvelope(double duration, double tanhLimit = 1) : QuarlEnvelopeStream(SamplesOf(duration))
{
    protected override double ValueAt(int position) => Math.Tanh(tanhLimit * (position / (Samples * 0.5) - 1));
}
