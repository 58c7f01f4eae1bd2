namespace Quarl.Audio;

/// <summary>The calibration of the headphones for levels in dB SPL.</summary>
public static class Calibration
{
    /// <summary>Whose word on the headphones counts: the nominal values, the saved calibration, or the one just measured.</summary>
    public enum Source { Default, Custom, Results, MAX }
}
