using System.Text.Json.Nodes;

namespace Halvard.Tovra;

/// <summary>What the settings of all games have.</summary>
public interface IGameStageInfo
{
    bool EnablePractice { get; }

    /// <summary>The name of a setting that is stored, but changes nothing.</summary>
    string? Unused => null;

    /// <summary>The settings as evaluations of sessions know them.</summary>
    JsonObject Describe();

    /// <summary>Where a session's record gets its trials: one list, or several by their names.</summary>
    JsonNode CreateDetails() => new JsonArray();
}
