namespace Quarl.Audio.Synthesis;

/// <summary>An endless wave that rises through the period and falls back at its end.</summary>
public sealed class SawtoothWave(double amplitude, double frequency) : PeriodicWave(frequency)
{
    protected override double ValueAt(double position) => amplitude * (2 * position / Period - 1);

    public override IReadOnlyList<double> GetChannelRMS() => [Math.Abs(amplitude) / Math.Sqrt(3)];
}
