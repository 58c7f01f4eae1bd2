namespace Quarl.Audio.Synthesis;

/// <summary>An endless wave that starts at its trough; the duty cycle is the share of the period in which it rises.</summary>
public sealed class TriangleWave(double amplitude, double frequency, double phase = 0, double dutyCycle = 0.5)
    : TwoPartWave(frequency, phase, dutyCycle, (-amplitude, amplitude), (amplitude, -amplitude))
{
    /// <summary>The carrier gives the frequency, the amplitude and the starting phase.</summary>
    public TriangleWave(ComplexCarrierTone carrierTone, double dutyCycle = 0.5)
        : this(carrierTone.Amplitude.Magnitude, carrierTone.Frequency, carrierTone.Amplitude.Phase, dutyCycle)
    {
    }
}
