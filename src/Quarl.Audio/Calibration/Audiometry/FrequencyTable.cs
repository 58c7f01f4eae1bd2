using System.Text.Json.Nodes;

namespace Quarl.Audio.Audiometry;

/// <summary>What was measured at one frequency, in Hz.</summary>
public sealed record FrequencyPoint<TLevels>(double Frequency, TLevels Levels);

/// <summary>Measurements in the order of their frequencies.</summary>
public abstract class FrequencyTable<TLevels> where TLevels : ILevelTable, new()
{
    protected FrequencyTable() => Points = [];

    protected FrequencyTable(JsonArray json, Func<JsonArray, TLevels> readLevels) => Points = json.ReadPoints(
        point => new FrequencyPoint<TLevels>(point.GetMeasured("Frequency"), readLevels(point.GetRequired<JsonArray>("Levels"))));

    public List<FrequencyPoint<TLevels>> Points { get; }

    /// <summary>The levels of exactly this frequency; new ones if there were none.</summary>
    public TLevels GetLevelCollection(double frequency) =>
        Points.FindOrInsert(frequency, point => point.Frequency, missing => new(missing, new())).Levels;

    public JsonArray Serialize() =>
        Points.ConvertToJsonArray(point => new JsonObject { ["Frequency"] = point.Frequency, ["Levels"] = point.Levels.Serialize() });
}

/// <summary>Measurements in the order of their levels.</summary>
public interface ILevelTable
{
    JsonArray Serialize();
}
