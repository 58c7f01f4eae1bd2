namespace Quarl.Audio.Envelopes;

/// <summary>A whole Blackman-Harris window, kept in a table: spectra are taken of one frame after another.</summary>
public sealed class BlackmanHarrisEnvelope(int samples) : QuarlEnvelopeStream(samples)
{
    private readonly float[] table = new float[samples];

    public BlackmanHarrisEnvelope(double duration) : this(SamplesOf(duration))
    {
    }

    protected override void _Initialize()
    {
        for (var i = 0; i < table.Length; i++)
        {
            var angle = 2 * Math.PI * i / Math.Max(1, table.Length - 1);
            table[i] = (float)(0.35875 - 0.48829 * Math.Cos(angle) + 0.14128 * Math.Cos(2 * angle) - 0.01168 * Math.Cos(3 * angle));
        }

        if (table.Length % 2 == 1) table[table.Length / 2] = 1;
    }

    protected override double ValueAt(int position) => table[position];
}
