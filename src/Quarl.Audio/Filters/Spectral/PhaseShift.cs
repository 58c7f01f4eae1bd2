using Quarl.Mathematics;

namespace Quarl.Audio.Filters;

internal static class PhaseShift
{
    /// <summary>
    /// What to multiply the spectrum of a real sound with, so that the real part of its inverse is the sound some samples
    /// later, round and round. Negative frequencies mirror the positive ones: twice the positive ones say as much.
    /// </summary>
    public static Complex64[] Phasors(int length, double samples)
    {
        if (length == 0) return [];
        var phasors = new Complex64[length];
        phasors[0] = 1;
        for (var k = 1; k < (length + 1) / 2; k++) phasors[k] = Complex64.FromPolarCoordinates(2, -2 * Math.PI * samples * k / length);
        if (length % 2 == 0) phasors[length / 2] = 1;
        return phasors;
    }
}
