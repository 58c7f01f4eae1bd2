namespace Quarl.Audio;

/// <summary>The arithmetic that both kinds of level share: from wanted levels to factors for a given sound.</summary>
internal static class ScalingFactors
{
    /// <summary>120 dB. A sound that needs more is made of rounding errors, and would become a noise.</summary>
    private const double MostGain = 1e6;

    public static void RequireSafe(double level, string unit, bool safetyLimit)
    {
        if (safetyLimit && level > Calibration.SafetyLimit)
        {
            throw new StreamCompositionException(
                $"Tried to exceed safety limit of {Calibration.SafetyLimit}{unit} without disengaging safety. Requested Level: {level} dB",
                level - Calibration.SafetyLimit);
        }
    }

    /// <summary>
    /// By how many dB a level is too much; not above 0 where it can be played. A sound may be for one ear alone, so the stronger earphone
    /// counts. What else a sound needs, such as room for its peaks, only its samples tell.
    /// </summary>
    public static double FindExcess(double level, bool safetyLimit, EarLevel left, EarLevel right) =>
        double.MaxNumber(FindExcess(level, safetyLimit), double.MinNumber(left.Excess, right.Excess));

    /// <summary>By how many dB a level is more than the limit, if that is in force.</summary>
    public static double FindExcess(double level, bool safetyLimit) => safetyLimit ? level - Calibration.SafetyLimit : double.NegativeInfinity;

    /// <summary>
    /// The factors that bring the louder channel of a stream to its level, and keep the channels' balance. A silent
    /// channel stays as it is, whatever the calibration knows of its ear.
    /// </summary>
    public static (double Left, double Right) For(IQuarlStream stream, EarLevel left, EarLevel right)
    {
        var rms = MeasureRMS(stream);
        var loudest = rms.Max();
        return (rms[0] == 0 ? 1 : Factor(left.Playable, loudest), rms[^1] == 0 ? 1 : Factor(right.Playable, loudest));
    }

    /// <summary>The factor that brings the louder channel of a stream to an RMS; 1 for silence.</summary>
    public static double For(IQuarlStream stream, double rms) => MeasureRMS(stream).Max() is > 0 and var loudest ? Factor(rms, loudest) : 1;

    /// <summary>The factor from one amplitude to another.</summary>
    public static double Factor(double wanted, double present) =>
        double.IsFinite(present) && wanted / present is >= -MostGain and <= MostGain and var factor
        ? factor
        : throw new StreamCompositionException($"Unable to bring a sound of {present} to {wanted}.");

    private static IReadOnlyList<double> MeasureRMS(IQuarlStream stream)
    {
        var rms = stream.GetChannelRMS();
        if (!rms.Any(double.IsNaN)) return rms;
        if (stream.ChannelSamples == IQuarlStream.Endless)
        {
            throw new StreamCompositionException("Unable to calculate the RMS of an infinite, unknowable stream.  Try truncating.");
        }

        rms = stream.CalculateRMS();
        return rms.Any(double.IsNaN) ? throw new StreamCompositionException("Unable to calculate the RMS of stream.") : rms;
    }
}
