using Quarl.Host;

namespace Quarl.Audio.Audiometry;

/// <summary>What it takes to reach a hearing level. An index of -1 means the selected calibration.</summary>
public static partial class AudiometricCalibration
{
    /// <summary>The level, in dB HL, that the target RMS is taken to have without a calibration.</summary>
    public const double NominalHL = 110;

    // What headphones usually do: the levels, in dB SPL, of the target RMS and of the full oscillator.
    internal const double NominalSPL = 91, NominalOscillatorLevel = 130;

    public static double RMSToDB(double rms) => Decibels.FromFactor(rms);

    /// <summary>The RMS of a sine that is attenuated by so many dB from the full range.</summary>
    public static double ConvertOscillatorAttenuationToRMS(double attenuation) => Decibels.ToFactor(-attenuation) / Math.Sqrt(2);

    public static double ConvertOscillatorRMSToAttenuation(double rms) => -Decibels.FromFactor(rms * Math.Sqrt(2));

    /// <summary>The RMS that gives a hearing level; NaN where the calibration lacks the ear.</summary>
    public static double GetLevelRMS(
        double levelHL, CalibrationSet calibrationSet, double calibrationFrequency, AudioChannel channel,
        Source source = Source.Custom, int historicCalibrationIndex = -1) =>
        FindProfile(source, historicCalibrationIndex)?.GetRMS(calibrationSet, calibrationFrequency, levelHL, channel)
        ?? Calibration.TargetRms * Decibels.ToFactor(levelHL - NominalHL);

    /// <summary>The attenuation of the oscillator, in dB, that gives a hearing level; NaN where the calibration lacks the ear.</summary>
    public static double GetOscillatorAttenuation(
        double levelHL, double calibrationFrequency, AudioChannel channel, Source source = Source.Custom, int historicCalibrationIndex = -1) =>
        FindProfile(source, historicCalibrationIndex)?.GetOscillatorAttenuation(calibrationFrequency, levelHL, channel)
        ?? NominalOscillatorLevel - levelHL;

    /// <inheritdoc cref="CalibrationProfile.EstimateRMS"/>
    public static double EstimateRMS(
        Source calibrationSource, CalibrationSet calibrationSet, double frequency, double levelHL, AudioChannel channel,
        int historicCalibrationIndex = -1) =>
        ProfileToEstimate(calibrationSource, historicCalibrationIndex).EstimateRMS(calibrationSet, frequency, levelHL, channel);

    /// <inheritdoc cref="CalibrationProfile.EstimateOscillatorAttenuation"/>
    public static double EstimateOscillatorAttenuation(
        Source calibrationSource, double frequency, double levelHL, AudioChannel channel, int historicCalibrationIndex = -1) =>
        ProfileToEstimate(calibrationSource, historicCalibrationIndex).EstimateOscillatorAttenuation(frequency, levelHL, channel);

    /// <summary>From dB HL to dB SPL.</summary>
    public static double GetLevelSPL(Source calibrationSource, double frequency, double levelHL, int historicCalibrationIndex = -1) =>
        ProfileToConvert(calibrationSource, historicCalibrationIndex, nameof(GetLevelSPL)).TransducerProfile.GetSPL(frequency, levelHL);

    /// <summary>From dB SPL to dB HL.</summary>
    public static double GetLevelHL(Source calibrationSource, double frequency, double levelSPL, int historicCalibrationIndex = -1) =>
        ProfileToConvert(calibrationSource, historicCalibrationIndex, nameof(GetLevelHL)).TransducerProfile.GetHL(frequency, levelSPL);

    /// <summary>Says that nobody will hear what the caller goes on to build. Then the log needn't know by what its levels go.</summary>
    public static void GoUnheard() => IsUnheard.Value = true;

    internal static bool HasOnlyNominalLevels(Source source) => FindProfile(source, -1) is null;

    /// <summary>The calibration of a source; none where only the nominal levels are left.</summary>
    private static CalibrationProfile? FindProfile(Source source, int index)
    {
        switch (source)
        {
            case Source.Default: return null;
            case Source.Results when Current.Value.Results is { } measured: return measured;
            case Source.Results or Source.Custom:
                var profile = GetHistoricCalibrationProfile(index);
                if (profile is null) TellFallback(source);
                return profile;
            default:
                Log.Error($"Unexpected Source: {source}");
                return null;
        }
    }

    /// <summary>Once is enough: every sound of a battery would say it anew.</summary>
    private static void TellFallback(Source source)
    {
        if (IsUnheard.Value || Current.Value.FallbackTold) return;
        Current.Value.FallbackTold = true;
        Log.Error($"Fallback behavior with Audiometric Calibration for Source: {source}");
    }

    private static CalibrationProfile ProfileToEstimate(Source source, int index) => source switch
    {
        Source.Custom => GetHistoricCalibrationProfile(index)
            ?? throw new InvalidOperationException("Unable to EstimateRMS without calibration profile"),
        Source.Results or Source.Default => (source == Source.Results ? Current.Value.Results : null)
            ?? throw new InvalidOperationException("Unable to EstimateRMS with uninitialized calibration"),
        _ => throw new ArgumentOutOfRangeException(nameof(source), $"Unexpected CalibrationSource for EstimateRMS: {source}"),
    };

    private static CalibrationProfile ProfileToConvert(Source source, int index, string operation) => source switch
    {
        Source.Custom => GetHistoricCalibrationProfile(index)
            ?? throw new InvalidOperationException($"Unable to use {operation} without calibration profile"),
        Source.Results => Current.Value.Results
            ?? throw new InvalidOperationException($"Unable to use {operation} with uninitialized calibration"),
        _ => throw new ArgumentOutOfRangeException(nameof(source), $"Unexpected CalibrationSource for {operation}: {source}"),
    };
}
