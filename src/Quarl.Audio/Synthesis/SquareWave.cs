namespace Quarl.Audio.Synthesis;

/// <summary>An endless wave of two levels; the duty cycle is the first one's share of the period.</summary>
public sealed class SquareWave(double firstAmplitude, double secondAmplitude, double frequency, double phase = 0, double dutyCycle = 0.5)
    : TwoPartWave(frequency, phase, dutyCycle, (firstAmplitude, firstAmplitude), (secondAmplitude, secondAmplitude))
{
    public SquareWave(double amplitude, double frequency, double phase = 0, double dutyCycle = 0.5)
        : this(amplitude, -amplitude, frequency, phase, dutyCycle)
    {
    }

    /// <summary>The carrier gives the frequency, the starting phase and a factor for both levels.</summary>
    public SquareWave(double firstAmplitude, double secondAmplitude, ComplexCarrierTone carrier, double dutyCycle = 0.5)
        : this(
            firstAmplitude * carrier.Amplitude.Magnitude, secondAmplitude * carrier.Amplitude.Magnitude,
            carrier.Frequency, carrier.Amplitude.Phase, dutyCycle)
    {
    }
}
