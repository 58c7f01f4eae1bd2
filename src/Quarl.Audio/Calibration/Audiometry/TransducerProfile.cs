using System.Text.Json.Nodes;

namespace Quarl.Audio.Audiometry;

/// <summary>The sound pressure, in dB SPL, that is 0 dB HL at one frequency.</summary>
public sealed record RETSPLEntry(double Frequency, double RETSPL);

/// <summary>A model of headphones with its reference thresholds, which lead from hearing levels to sound pressure levels and back.</summary>
public sealed class TransducerProfile
{
    private const int CurrentVersion = 1;

    public TransducerProfile(string name = "", params IEnumerable<RETSPLEntry> entries) => (Name, RETSPLs) = (name, [.. entries]);

    public TransducerProfile(JsonNode json)
    {
        Name = json.GetRequired<JsonValue>("Name").ToString();
        Version = json.GetRequired<JsonValue>("Version").ToInteger();
        RETSPLs = json.GetRequired<JsonArray>("RETSPLs")
            .ReadPoints(entry => new RETSPLEntry(entry.GetMeasured("Frequency"), entry.GetMeasured("RETSPL")));
    }

    public string Name { get; set; }

    public int Version { get; set; } = CurrentVersion;

    /// <summary>In the order of their frequencies.</summary>
    public List<RETSPLEntry> RETSPLs { get; set; }

    /// <summary>Where the table is kept, if it has a file of its own.</summary>
    internal string FilePath { get; set; } = "";

    public double GetRETSPL(double frequency) => RETSPLs.Count > 0
        ? FrequencyInterpolation.At(frequency, RETSPLs, entry => entry.Frequency, entry => entry.RETSPL)
        : throw new InvalidOperationException($"The headphones \"{Name}\" have no reference thresholds.");

    public double GetSPL(double frequency, double levelHL) => GetRETSPL(frequency) + levelHL;

    public double GetHL(double frequency, double levelSPL) => levelSPL - GetRETSPL(frequency);

    public JsonObject Serialize() => new()
    {
        ["Name"] = Name,
        ["Version"] = CurrentVersion,
        ["RETSPLs"] = RETSPLs.ConvertToJsonArray(entry => new JsonObject { ["Frequency"] = entry.Frequency, ["RETSPL"] = entry.RETSPL }),
    };
}
