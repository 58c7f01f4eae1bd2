using Quarl.Scripting;
using static Quarl.Audio.Audiometry.AudiometricCalibration;

namespace Brisel.Shell;

/// <summary>Converts between sound pressure and hearing level, as the calibrated transducer has it.</summary>
[ScriptingAccess]
public sealed class AudiometryAdapter
{
    public static bool IsCalibrationReady() => HasCalibrationProfile();

    public static double ConvertSPLToHL(double frequency, double levelSPL) => GetLevelHL(Source.Custom, frequency, levelSPL);

    public static double ConvertHLToSPL(double frequency, double levelHL) => GetLevelSPL(Source.Custom, frequency, levelHL);
}
