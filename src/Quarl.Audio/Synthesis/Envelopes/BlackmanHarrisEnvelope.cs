namespace Quarl.Audio.Envelopes;

/// <summary>A whole Blackman-Harris window, kept in a table: spectra are taken of one frame after another.</summary>
public sealed class BlackmanHarrisEnvelope(int samples) : QuarlEnvelopeStream(samples)
{
    private readonly float[] table = new float[samples];

    public BlackmanHarrisEnvelope(double duration) : this(SamplesOf(duration))
    {
    }

    protected override void OnInitialize()
    {
        for (var i = 0; i < table.Length; i++)
        {
            var angle = 2 * Math.PI * i / Math.Max(1, table.Length - 1);
            table[i] = (float)Windowing.BlackmanHarrisAt(angle);
        }

        if (table.Length % 2 == 1) table[table.Length / 2] = 1;
    }

    protected override double ValueAt(int position) => table[position];
}
