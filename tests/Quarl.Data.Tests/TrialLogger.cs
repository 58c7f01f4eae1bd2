using System.Text.Json.Nodes;
using Quarl.IO.Logging;

namespace Quarl.Data.Tests;

/// <summary>A delimited log with three columns, of which the second has a value with another meaning.</summary>
internal sealed class TrialLogger(bool pushToServer) : Logger("Brisel", "2.6.6", "alice", "", "", 2, null, pushToServer, "|")
{
    protected override string Name => "Trial";

    protected override JsonObject ConstructColumnMapping() => new() { ["default"] = new JsonArray("first", "second", "third") };

    protected override JsonObject ConstructValueMapping() => new() { ["second"] = new JsonObject { ["7"] = "seven" } };
}
