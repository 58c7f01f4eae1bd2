using Quarl.Mathematics;

namespace Quarl.Audio;

/// <summary>One sinusoid: frequency in Hz, linear amplitude, phase in radians.</summary>
public readonly record struct CarrierTone(float frequency, float amplitude, float phase)
{
    public CarrierTone WithNewPhase(float newPhase) => this with { phase = newPhase };

    /// <summary>The same tone further on in its cycle, its phase within [-π, π).</summary>
    public CarrierTone RotatePhase(float rotator) =>
        this with { phase = GeneralMath.Repeat(phase + rotator, -GeneralMath.fPI, GeneralMath.fPI) };
}

/// <summary>One sinusoid: frequency in Hz, and an amplitude whose argument is the phase.</summary>
public readonly record struct ComplexCarrierTone(double frequency, Complex64 amplitude)
{
    public ComplexCarrierTone(double frequency) : this(frequency, Complex64.One)
    {
    }

    public ComplexCarrierTone WithNewPhase(double newPhase) =>
        this with { amplitude = Complex64.FromPolarCoordinates(amplitude.Magnitude, newPhase) };

    public ComplexCarrierTone RotatePhase(double rotator) => this with { amplitude = amplitude.Rotation(rotator) };

    /// <summary>The tone as it will be some seconds later.</summary>
    public ComplexCarrierTone TimeShift(double deltaT) => RotatePhase(2 * Math.PI * frequency * deltaT);
}

public static class CarrierToneExtensions
{
    /// <summary>The RMS of the tones' sum. Those of the same frequency make one tone, louder or softer by their phases.</summary>
    public static double RootMeanSquare(this IEnumerable<ComplexCarrierTone> tones) => Math.Sqrt(tones
        .GroupBy(tone => tone.frequency, tone => tone.amplitude)
        .Sum(same => same.Aggregate((sum, amplitude) => sum + amplitude).MagnitudeSquared) / 2);
}
