using Quarl.Mathematics;

namespace Quarl.Audio;

/// <summary>One sinusoid: frequency in Hz, linear amplitude, phase in radians.</summary>
public readonly record struct CarrierTone(float Frequency, float Amplitude, float Phase)
{
    public CarrierTone WithNewPhase(float newPhase) => this with { Phase = newPhase };

    /// <summary>The same tone further on in its cycle, its phase within [-π, π).</summary>
    public CarrierTone RotatePhase(float rotator) =>
        this with { Phase = GeneralMath.Repeat(Phase + rotator, -GeneralMath.fPI, GeneralMath.fPI) };
}

/// <summary>One sinusoid: frequency in Hz, and an amplitude whose argument is the phase.</summary>
public readonly record struct ComplexCarrierTone(double Frequency, Complex64 Amplitude)
{
    public ComplexCarrierTone(double frequency) : this(frequency, Complex64.One)
    {
    }

    public ComplexCarrierTone WithNewPhase(double newPhase) =>
        this with { Amplitude = Complex64.FromPolarCoordinates(Amplitude.Magnitude, newPhase) };

    public ComplexCarrierTone RotatePhase(double rotator) => this with { Amplitude = Amplitude.Rotation(rotator) };

    /// <summary>The tone as it will be some seconds later.</summary>
    public ComplexCarrierTone TimeShift(double deltaT) => RotatePhase(2 * Math.PI * Frequency * deltaT);
}

public static class CarrierToneExtensions
{
    /// <summary>The RMS of the tones' sum.</summary>
    public static double RootMeanSquare(this IEnumerable<ComplexCarrierTone> tones) =>
        Math.Sqrt(tones.Join().Sum(tone => tone.Amplitude.MagnitudeSquared) / 2);

    /// <summary>
    /// What sounds like these tones together, with one tone for each frequency: by their phases, louder or softer than they are.
    /// </summary>
    public static IEnumerable<ComplexCarrierTone> Join(this IEnumerable<ComplexCarrierTone> tones) =>
        tones.AggregateBy(tone => tone.Frequency, Complex64.Zero, (sum, tone) => sum + tone.Amplitude)
            .Select(joined => new ComplexCarrierTone(joined.Key, joined.Value));
}
