using System.Diagnostics.CodeAnalysis;
using System.Text.Json.Nodes;

namespace Quarl.Audio.Audiometry;

/// <summary>The RMS that gave each ear one hearing level.</summary>
public sealed class CalibrationPoint(double levelHL)
{
    public CalibrationPoint(JsonNode json) : this(json.GetMeasured("LevelHL")) =>
        (LeftRMS, RightRMS) = (json.GetMeasured("LeftRMS"), json.GetMeasured("RightRMS"));

    public double LevelHL => levelHL;

    /// <summary>NaN while it isn't measured.</summary>
    public double LeftRMS { get; set; } = double.NaN;

    /// <inheritdoc cref="LeftRMS"/>
    public double RightRMS { get; set; } = double.NaN;

    public bool IsComplete() => double.IsFinite(LeftRMS) && double.IsFinite(RightRMS);

    public double GetRMS(AudioChannel channel) => channel switch
    {
        AudioChannel.Left => LeftRMS,
        AudioChannel.Right => RightRMS,
        _ => throw new ArgumentException($"Unexpected AudioChannel for GetRMS: {channel}"),
    };

    public JsonObject Serialize() =>
        new JsonObject { ["LevelHL"] = LevelHL }.WithMeasured("LeftRMS", LeftRMS).WithMeasured("RightRMS", RightRMS);
}

/// <summary>How loud one sound comes out, in the order of the hearing levels.</summary>
public sealed class LevelCollection : ILevelTable
{
    public LevelCollection() => Points = [];

    public LevelCollection(JsonArray json) => Points = json.ReadPoints(point => new CalibrationPoint(point));

    public List<CalibrationPoint> Points { get; }

    public bool IsComplete() => Points.Exists(point => point.IsComplete());

    /// <summary>The point of exactly this level; a new one if there was none.</summary>
    public CalibrationPoint GetCalibrationPoint(double levelHL) =>
        Points.FindOrInsert(levelHL, point => point.LevelHL, missing => new(missing));

    public bool TryGetCalibrationPoint(double levelHL, [MaybeNullWhen(false)] out CalibrationPoint point)
    {
        point = Points.Find(other => other.LevelHL == levelHL);
        return point is not null;
    }

    public void SetCalibrationValue(double levelHL, AudioChannel channel, double rms)
    {
        switch (channel)
        {
            case AudioChannel.Left: GetCalibrationPoint(levelHL).LeftRMS = rms; break;
            case AudioChannel.Right: GetCalibrationPoint(levelHL).RightRMS = rms; break;
            default: throw new ArgumentException($"Unexpected AudioChannel for Setting Calibration {channel}");
        }
    }

    /// <summary>
    /// The RMS that gives a hearing level; NaN for an ear that wasn't measured. Between two points it is read off the
    /// line through them, in dB; beyond them, one dB more takes one dB more.
    /// </summary>
    public double GetRMS(double levelHL, AudioChannel channel)
    {
        (double Level, double RMS)[] measured =
            [.. Points.Select(point => (point.LevelHL, point.GetRMS(channel))).Where(point => !double.IsNaN(point.Item2))];
        if (measured.Length == 0 || double.IsNaN(levelHL)) return double.NaN;

        var upper = Array.FindIndex(measured, point => point.Level > levelHL);
        var lower = measured[upper < 0 ? ^1 : Math.Max(0, upper - 1)];
        if (upper <= 0 || lower.Level == levelHL) return lower.RMS * Decibels.ToFactor(levelHL - lower.Level);
        var share = (levelHL - lower.Level) / (measured[upper].Level - lower.Level);
        return Math.Pow(lower.RMS, 1 - share) * Math.Pow(measured[upper].RMS, share);
    }

    public JsonArray Serialize() => Points.ConvertToJsonArray(point => point.Serialize());
}
