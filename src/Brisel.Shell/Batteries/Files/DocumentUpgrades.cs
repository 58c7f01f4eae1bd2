using System.Text.Json.Nodes;

namespace Brisel.Shell;

/// <summary>Brings documents of older versions of the app up to date, version by version.</summary>
/// <param name="steps">The first leads from version 1 to 2, and so on. Documents without a version are as old as can be.</param>
internal sealed class DocumentUpgrades(params Action<JsonObject>[] steps)
{
    public const string VersionKey = "Version";

    /// <summary>The version that documents have now.</summary>
    public int Version => steps.Length + 1;

    /// <returns>Whether the document was an older one.</returns>
    public bool Apply(JsonObject data)
    {
        var version = data[VersionKey].ToInteger();
        if (version >= Version) return false;
        foreach (var step in steps.Skip(version - 1)) step(data);
        data[VersionKey] = Version;
        return true;
    }
}
