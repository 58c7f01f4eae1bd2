using Quarl.Mathematics;

namespace Quarl.Audio.Spatialization;

/// <summary>
/// What the ears of a rigid sphere hear: the delay of the way around it, and its shadow, which takes the high
/// frequencies. Both follow Brown and Duda (1998).
/// </summary>
internal static class SphericalHead
{
    private const int Taps = 256;
    private const double SamplingRate = IQuarlStream.StandardRate;

    /// <summary>Metres, and metres a second.</summary>
    private const double Radius = 0.0875;
    private const double SpeedOfSound = 343;

    /// <summary>Seconds from the beginning of the impulse response to the sound's arrival at the middle of the head.</summary>
    private const double Lead = 32 / SamplingRate;

    /// <summary>Where the impulse response begins to fade out towards the highest frequency, so that it doesn't ring.</summary>
    private const double BandEdge = 18000;

    /// <summary>The impulse responses of both ears to a sound from an azimuth in degrees, positive to the right.</summary>
    public static InterlacingAudioClip ImpulseResponse(double azimuth) => new(Ear(Math.Abs(azimuth + 90)), Ear(Math.Abs(azimuth - 90)));

    /// <param name="incidence">Degrees between the ear and the sound.</param>
    private static float[] Ear(double incidence)
    {
        var angle = incidence * GeneralMath.dDeg2Rad;
        var detour = Radius / SpeedOfSound * (incidence < 90 ? -Math.Cos(angle) : angle - Math.PI / 2);

        // High frequencies gain up to 6 dB at the ear that faces the sound; most are lost at 150 degrees.
        var brightness = 1.05 + 0.95 * Math.Cos(angle * 180 / 150);
        var corner = SpeedOfSound / (Math.PI * Radius);

        var spectrum = new Complex64[Taps];
        for (var bin = 0; bin < Taps / 2; bin++)
        {
            var frequency = bin * SamplingRate / Taps;
            var shadow = new Complex64(1, brightness * frequency / corner) / new Complex64(1, frequency / corner);
            var fade = Math.Cos(Math.PI / 2 * GeneralMath.InverseLerp(BandEdge, SamplingRate / 2, frequency));
            spectrum[bin] = shadow.Rotation(-2 * Math.PI * frequency * (Lead + detour)) * ((bin == 0 ? 1.0 : 2.0) / Taps * fade);
        }

        Fourier.Inverse(spectrum);
        return Array.ConvertAll(spectrum, sample => (float)sample.Real);
    }
}
