using System.Diagnostics.CodeAnalysis;
using System.Text.Json.Nodes;

namespace Quarl.Audio.Audiometry;

/// <summary>How loud each frequency of one kind of sound comes out.</summary>
public sealed class FrequencyCollection : FrequencyTable<LevelCollection>
{
    public FrequencyCollection() { }

    public FrequencyCollection(JsonArray json) : base(json, levels => new(levels)) { }

    public bool IsComplete() => Points.Exists(point => point.Levels.IsComplete());

    public bool TryGetLevelCollection(double frequency, [MaybeNullWhen(false)] out LevelCollection levels)
    {
        levels = Points.Find(point => point.Frequency == frequency)?.Levels;
        return levels is not null;
    }

    /// <summary>The RMS that gives a hearing level, in dB HL, at a frequency; NaN where nothing was measured.</summary>
    public double GetRMS(double frequency, double levelHL, AudioChannel channel) => GetRMS(frequency, _ => levelHL, channel);

    /// <summary>The RMS at a frequency, where each measured frequency that it is read off from has a hearing level of its own.</summary>
    internal double GetRMS(double frequency, Func<double, double> levelAt, AudioChannel channel) => FrequencyInterpolation.At(
        frequency, Points, point => point.Frequency, point => point.Levels.GetRMS(levelAt(point.Frequency), channel));

    public void SetCalibrationPoint(double frequency, double levelHL, AudioChannel channel, double rms) =>
        GetLevelCollection(frequency).SetCalibrationValue(levelHL, channel, rms);

    public void SetOscillatorCalibrationPoint(double frequency, double levelHL, AudioChannel channel, double attenuation) =>
        SetCalibrationPoint(frequency, levelHL, channel, AudiometricCalibration.ConvertOscillatorAttenuationToRMS(attenuation));
}
