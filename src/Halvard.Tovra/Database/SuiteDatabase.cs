using System.Text.Json.Nodes;

namespace Halvard.Tovra;

/// <summary>A study's database for the games, where it has one. Without an address nothing is sent there, nor asked.</summary>
internal static class SuiteDatabase
{
    public static bool IsSet => false;

    /// <param name="path">Below the study's own place, as "participants/mia".</param>
    /// <returns>What the database answered; the record is null where there is none.</returns>
    public static Task<(bool Answered, JsonObject? Record)> ReadAsync(string path) => Task.FromResult((false, (JsonObject?)null));

    /// <summary>Puts members into a record. Those that aren't named stay.</summary>
    /// <returns>Whether the database has taken them.</returns>
    public static Task<bool> UpdateAsync(string path, JsonObject members) => Task.FromResult(false);
}
