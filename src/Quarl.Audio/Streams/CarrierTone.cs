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

    /// <summary>Whether the sampling rate can carry it.</summary>
    internal bool CanSound => frequency > 0 && frequency <= FrequencyDomain.SamplingRate / 2;

    public ComplexCarrierTone WithNewPhase(double newPhase) =>
        this with { amplitude = Complex64.FromPolarCoordinates(amplitude.Magnitude, newPhase) };

    public ComplexCarrierTone RotatePhase(double rotator) => this with { amplitude = amplitude.Rotation(rotator) };

    /// <summary>The tone as it will be some seconds later.</summary>
    public ComplexCarrierTone TimeShift(double deltaT) => RotatePhase(2 * Math.PI * frequency * deltaT);
}

public static class CarrierToneExtensions
{
    /// <summary>The RMS of the tones' sum over a long time.</summary>
    public static double RootMeanSquare(this IEnumerable<ComplexCarrierTone> tones) =>
        Math.Sqrt(tones.Join().Sum(tone => tone.amplitude.MagnitudeSquared) / 2);

    /// <summary>
    /// The same sum in tones that differ in frequency, so that it has the sum of their powers: neighbours of one frequency become one
    /// tone, as strong as their phases have it. Tones that the sampling rate can't carry are left out.
    /// </summary>
    public static IEnumerable<ComplexCarrierTone> Join(this IEnumerable<ComplexCarrierTone> tones)
    {
        ComplexCarrierTone? last = null;
        foreach (var tone in tones)
        {
            if (!tone.CanSound) continue;
            if (last is { } same && same.frequency == tone.frequency)
            {
                last = same with { amplitude = same.amplitude + tone.amplitude };
                continue;
            }

            if (last is { } finished) yield return finished;
            last = tone;
        }

        if (last is { } rest) yield return rest;
    }
}
