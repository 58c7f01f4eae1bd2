using System.Text.Json.Nodes;

namespace Quarl.Audio.Audiometry;

/// <summary>
/// What the calibration prescribed for a hearing level, and which level each ear really got. What is missing is NaN. For
/// the oscillator, the attenuation in dB stands in the place of the RMS.
/// </summary>
public sealed class ValidationPoint(double attemptedLevelHL)
{
    public ValidationPoint(JsonNode json) : this(json.GetMeasured("AttemptedLevelHL"))
    {
        (LeftExpectedRMS, RightExpectedRMS) = (json.GetMeasured("LeftExpectedRMS"), json.GetMeasured("RightExpectedRMS"));
        (LeftLevelHL, RightLevelHL) = (json.GetMeasured("LeftLevelHL"), json.GetMeasured("RightLevelHL"));
    }

    public double AttemptedLevelHL => attemptedLevelHL;

    public double LeftExpectedRMS { get; set; } = double.NaN;

    public double RightExpectedRMS { get; set; } = double.NaN;

    public double LeftLevelHL { get; set; } = double.NaN;

    public double RightLevelHL { get; set; } = double.NaN;

    public JsonObject Serialize() => new JsonObject { ["AttemptedLevelHL"] = AttemptedLevelHL }
        .WithMeasured("LeftExpectedRMS", LeftExpectedRMS).WithMeasured("RightExpectedRMS", RightExpectedRMS)
        .WithMeasured("LeftLevelHL", LeftLevelHL).WithMeasured("RightLevelHL", RightLevelHL);
}

/// <summary>Checks of one sound, in the order of the levels.</summary>
public sealed class ValidationLevelCollection : ILevelTable
{
    public ValidationLevelCollection() => Points = [];

    public ValidationLevelCollection(JsonArray json) => Points = json.ReadPoints(point => new ValidationPoint(point));

    public List<ValidationPoint> Points { get; }

    /// <summary>The check of exactly this level; a new one if there was none.</summary>
    public ValidationPoint GetValidationPoint(double levelHL) =>
        Points.FindOrInsert(levelHL, point => point.AttemptedLevelHL, missing => new(missing));

    public void SetValidationValue(double levelHL, AudioChannel channel, double expectedRMS, double measuredLevelHL)
    {
        if (channel is not (AudioChannel.Left or AudioChannel.Right))
        {
            throw new ArgumentException($"Unexpected AudioChannel for Setting Validation {channel}");
        }

        var point = GetValidationPoint(levelHL);
        if (channel == AudioChannel.Left) (point.LeftExpectedRMS, point.LeftLevelHL) = (expectedRMS, measuredLevelHL);
        else (point.RightExpectedRMS, point.RightLevelHL) = (expectedRMS, measuredLevelHL);
    }

    public JsonArray Serialize() => Points.ConvertToJsonArray(point => point.Serialize());
}

/// <summary>Checks of one kind of sound.</summary>
public sealed class ValidationFrequencyCollection : FrequencyTable<ValidationLevelCollection>
{
    public ValidationFrequencyCollection() { }

    public ValidationFrequencyCollection(JsonArray json) : base(json, levels => new(levels)) { }

    public void SetValidationPoint(double frequency, double levelHL, AudioChannel channel, double expectedRMS, double measuredLevelHL) =>
        GetLevelCollection(frequency).SetValidationValue(levelHL, channel, expectedRMS, measuredLevelHL);
}
