namespace Quarl.Audio;

/// <summary>A level that is wanted at one ear, with the RMS that gives it there as far as the calibration knows.</summary>
internal readonly record struct EarLevel(string Ear, double Level, string Unit, double RMS)
{
    /// <summary>The RMS of a sine that takes up the whole range of samples.</summary>
    private static readonly double FullScale = Math.Sqrt(0.5);

    /// <summary>
    /// The RMS, if it is known at all. Nothing may be heard otherwise, since nobody can say how loud it would be. An ear that
    /// is off has a level of -∞ dB.
    /// </summary>
    public double Known => double.IsFinite(RMS) && (RMS > 0 || double.IsNegativeInfinity(Level))
        ? RMS
        : throw new StreamCompositionException(double.IsFinite(Level)
            ? $"Unable to play {Level} {Unit}: the calibration has no level for the {Ear} ear. Calibrate the headphones again."
            : $"The sound has no known level: it would be {Level} {Unit} at the {Ear} ear.");

    /// <summary>By how many dB the level is more than the headphones reach; not above 0 where they reach it.</summary>
    public double Excess => Decibels.FromFactor(RMS / FullScale);

    /// <summary>The RMS, if the headphones reach it. More would be clipped, and logged as if it were true.</summary>
    public double Playable => Known <= FullScale ? RMS : throw new StreamCompositionException(
        $"Unable to play {Level} {Unit}: the headphones reach {Level - Excess:0.0} {Unit} at the {Ear} ear.", Excess);
}
