using Quarl.Host;
using Quarl.Mathematics;

namespace Quarl.Audio.Synthesis;

/// <summary>
/// Sounds whose spectrum is a ripple: the level in dB follows a sine both along the logarithm of frequency and in time,
/// so that crests drift up or down.
/// </summary>
public abstract class RippleClip(double duration) : MemoryClip(1, FramesOf(duration))
{
    /// <summary>Where the crests drift.</summary>
    public enum RippleDirection { Up, Down, MAX }

    /// <summary>The sign of the spectral rate; 0, for a ripple that stands still, when there is no direction.</summary>
    protected static int Sign(RippleDirection direction)
    {
        switch (direction)
        {
            case RippleDirection.Up: return 1;
            case RippleDirection.Down: return -1;
            default:
                Log.Error($"Unexpected RippleDirection: {direction}");
                return 0;
        }
    }

    /// <summary>
    /// The tones that make one carrier's level swing by ±<paramref name="depth"/> dB, loudest where
    /// 2π · <paramref name="rate"/> · t + <paramref name="phase"/> is 0: the carrier times e^(x cos θ), whose side bands
    /// are Bessel functions of x.
    /// </summary>
    protected static IEnumerable<ComplexCarrierTone> Modulate(ComplexCarrierTone carrier, double depth, double rate, double phase, int orders)
    {
        var swing = depth * Math.Log(10) / 20;
        for (var order = -orders; order <= orders; order++)
        {
            var weight = Bessel.Bessi(Math.Abs(order), swing);
            yield return new(carrier.Frequency + order * rate, carrier.Amplitude.Rotation(order * phase) * weight);
        }
    }
}
