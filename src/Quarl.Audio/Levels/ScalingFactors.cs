namespace Quarl.Audio;

/// <summary>The arithmetic that both kinds of level share: from wanted amplitudes to factors for a given sound.</summary>
internal static class ScalingFactors
{
    /// <summary>Levels above this need the caller's explicit consent, in dB SPL as in dB HL.</summary>
    public const double SafetyLimit = 90;

    public static void RequireSafe(double level, string unit, bool safetyLimit)
    {
        if (safetyLimit && level > SafetyLimit)
        {
            throw new StreamCompositionException(
                $"Tried to exceed safety limit of 90{unit} without disengaging safety. Requested Level: {level} dB");
        }
    }

    /// <summary>The factors that bring the louder channel of a stream to the amplitudes, and keep the channels' balance.</summary>
    public static (double Left, double Right) For(IQuarlStream stream, (double Left, double Right) amplitudes)
    {
        var rms = stream.GetChannelRMS();
        if (rms.Any(double.IsNaN))
        {
            if (stream.ChannelSamples == IQuarlStream.Endless)
            {
                throw new StreamCompositionException("Unable to calculate the RMS of an infinite, unknowable stream.  Try truncating.");
            }

            rms = stream.CalculateRMS();
            if (rms.All(double.IsNaN)) throw new StreamCompositionException("Unable to calculate the RMS of stream.");
        }

        return For(rms.Where(value => !double.IsNaN(value)).Max(), amplitudes);
    }

    /// <summary>
    /// The factors that bring a sound of this RMS to the amplitudes. Silence keeps a factor of 1; any other sound that
    /// can't be levelled must not be heard at all, since nobody knows how loud it would be.
    /// </summary>
    public static (double Left, double Right) For(double rms, (double Left, double Right) amplitudes)
    {
        RequireFinite(amplitudes.Left, amplitudes);
        RequireFinite(amplitudes.Right, amplitudes);
        if (rms == 0) return (1, 1);
        var factors = (Left: amplitudes.Left / rms, Right: amplitudes.Right / rms);
        RequireFinite(factors.Left, amplitudes);
        RequireFinite(factors.Right, amplitudes);
        return factors;
    }

    private static void RequireFinite(double value, (double Left, double Right) amplitudes)
    {
        // The filters multiply floats, so a factor has to be finite as a float.
        if (!float.IsFinite((float)value))
        {
            throw new StreamCompositionException(
                $"The sound has no known level: amplitudes of {amplitudes.Left} (left) and {amplitudes.Right} (right) were asked for.");
        }
    }
}
