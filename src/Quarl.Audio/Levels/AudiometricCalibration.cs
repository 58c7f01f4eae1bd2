namespace Quarl.Audio.Audiometry;

/// <summary>The calibration of the headphones for hearing levels, in dB HL.</summary>
public static class AudiometricCalibration
{
    /// <summary>Whose word on the headphones counts: the nominal values, the selected calibration, or the one just being measured.</summary>
    public enum Source { Default, Custom, Results, MAX }

    /// <summary>The kinds of sound that are calibrated apart from each other.</summary>
    public enum CalibrationSet { PureTone, Narrowband, Broadband, MAX }
}
