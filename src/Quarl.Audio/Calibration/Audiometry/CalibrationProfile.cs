using System.Text.Json.Nodes;
using Quarl.Audio.Extensions;
using Quarl.Host;
using static Quarl.Audio.Audiometry.AudiometricCalibration;

namespace Quarl.Audio.Audiometry;

/// <summary>A measured calibration: which RMS gives which hearing level at each ear, for each kind of sound.</summary>
public sealed class CalibrationProfile : AudiometricRecord<FrequencyCollection, LevelCollection>
{
    internal const string DateKey = "CalibrationDate";

    /// <summary>The frequency, in Hz, that stands for a broadband noise.</summary>
    private const double BroadbandFrequency = 2000;

    public CalibrationProfile(TransducerProfile transducerProfile) : base(transducerProfile, DateKey) { }

    public CalibrationProfile(JsonObject json) : base(json, DateKey, frequencies => new(frequencies), levels => new(levels)) { }

    /// <summary>When the calibration began.</summary>
    public DateTimeOffset CalibrationDate => Date;

    /// <summary>The sound device with which it is measured. Its file doesn't tell; empty where nobody knows.</summary>
    public string Device { get; internal set; } = "";

    /// <summary>The kinds of sound without any level that was measured at both ears.</summary>
    public IEnumerable<string> Missing
    {
        get
        {
            if (Oscillator?.IsComplete() != true) yield return "oscillator tones";
            if (!PureTone.IsComplete()) yield return "pure tones";
            if (!Narrowband.IsComplete()) yield return "narrowband noise";
            if (!Broadband.IsComplete()) yield return "broadband noise";
        }
    }

    public bool IsComplete() => !Missing.Any();

    /// <summary>
    /// The RMS that gives a hearing level; NaN for what wasn't measured, and for what no headphones can have. A file that says so
    /// is damaged, and would turn a faint sound into a loud one.
    /// </summary>
    public double GetRMS(CalibrationSet calibrationSet, double frequency, double levelHL, AudioChannel channel)
    {
        var rms = FindRMS(calibrationSet, frequency, levelHL, channel);
        if (calibrationSet == CalibrationSet.Broadband) frequency = BroadbandFrequency;
        return IsPlausible(rms, frequency, levelHL) ? rms : double.NaN;
    }

    /// <summary>
    /// The best guess at the RMS while a calibration is still being made: from the same sound at the other ear, else
    /// from a sound of a smaller band, else from what headphones usually do.
    /// </summary>
    public double EstimateRMS(CalibrationSet calibrationSet, double frequency, double levelHL, AudioChannel channel)
    {
        while (true)
        {
            var rms = GetRMS(calibrationSet, frequency, levelHL, channel);
            if (double.IsNaN(rms)) rms = GetRMS(calibrationSet, frequency, levelHL, channel.Flip());
            if (!double.IsNaN(rms)) return rms;
            switch (calibrationSet)
            {
                case CalibrationSet.Broadband: (calibrationSet, frequency) = (CalibrationSet.Narrowband, BroadbandFrequency); break;
                case CalibrationSet.Narrowband: calibrationSet = CalibrationSet.PureTone; break;
                default: return Calibration.TargetRms * Decibels.ToFactor(TransducerProfile.GetSPL(frequency, levelHL) - NominalSPL);
            }
        }
    }

    /// <summary>The attenuation of the oscillator, in dB, that gives a hearing level; NaN as for <see cref="GetRMS"/>.</summary>
    public double GetOscillatorAttenuation(double frequency, double levelHL, AudioChannel channel)
    {
        var rms = Oscillator is null ? double.NaN : FindRMS(Oscillator, frequency, levelHL, channel);
        return IsPlausible(rms, frequency, levelHL) ? ConvertOscillatorRMSToAttenuation(rms) : double.NaN;
    }

    /// <inheritdoc cref="EstimateRMS"/>
    public double EstimateOscillatorAttenuation(double frequency, double levelHL, AudioChannel channel)
    {
        var attenuation = GetOscillatorAttenuation(frequency, levelHL, channel);
        if (double.IsNaN(attenuation)) attenuation = GetOscillatorAttenuation(frequency, levelHL, channel.Flip());
        return double.IsNaN(attenuation) ? NominalOscillatorLevel - TransducerProfile.GetSPL(frequency, levelHL) : attenuation;
    }

    /// <summary>Whether headphones can give the level at an RMS. They give none, -∞ dB, at 0.</summary>
    private bool IsPlausible(double rms, double frequency, double levelHL)
    {
        var levelSPL = TransducerProfile.RETSPLs.Count > 0 ? TransducerProfile.GetSPL(frequency, levelHL) : levelHL;
        return double.IsNegativeInfinity(levelHL) || Calibration.IsPlausible(levelSPL - Decibels.FromFactor(rms / Calibration.TargetRms));
    }

    private double FindRMS(CalibrationSet calibrationSet, double frequency, double levelHL, AudioChannel channel)
    {
        switch (calibrationSet)
        {
            case CalibrationSet.Broadband: return Broadband.GetRMS(levelHL, channel);
            case CalibrationSet.Narrowband: return FindRMS(Narrowband, frequency, levelHL, channel);
            case CalibrationSet.PureTone: return FindRMS(PureTone, frequency, levelHL, channel);
            default:
                Log.Error($"Unsupported CalibrationSet: {calibrationSet}");
                return FindRMS(PureTone, frequency, levelHL, channel);
        }
    }

    /// <summary>
    /// Where a frequency wasn't measured, its neighbours tell what gives the same sound pressure. The same hearing level would be up to
    /// 50 dB more or less: headphones change little from one frequency to the next, hearing a lot.
    /// </summary>
    private double FindRMS(FrequencyCollection measured, double frequency, double levelHL, AudioChannel channel) =>
        TransducerProfile.RETSPLs.Count == 0
            ? measured.GetRMS(frequency, levelHL, channel)
            : measured.GetRMS(
                frequency,
                other => other == frequency ? levelHL : TransducerProfile.GetHL(other, TransducerProfile.GetSPL(frequency, levelHL)),
                channel);
}
