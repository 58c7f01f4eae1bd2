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

    /// <summary>
    /// Hands on what a calibration says. A level that comes to no amplitude must not be heard at all, since nobody knows
    /// how loud it would be.
    /// </summary>
    public static (double Left, double Right) RequireFinite((double Left, double Right) amplitudes) =>
        // The filters multiply floats.
        float.IsFinite((float)amplitudes.Left) && float.IsFinite((float)amplitudes.Right)
            ? amplitudes
            : throw new StreamCompositionException(
                $"The sound has no known level: its amplitudes would be {amplitudes.Left} (left) and {amplitudes.Right} (right).");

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

    /// <summary>The factors that bring a sound of this RMS to the amplitudes. Silence is left as it is.</summary>
    public static (double Left, double Right) For(double rms, (double Left, double Right) amplitudes) =>
        rms == 0 ? (1, 1) : RequireFinite((amplitudes.Left / rms, amplitudes.Right / rms));
}
