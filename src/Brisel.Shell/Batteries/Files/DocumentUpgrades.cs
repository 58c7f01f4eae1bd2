using System.Text.Json.Nodes;

namespace Brisel.Shell;

/// <summary>Brings documents of older versions of the app up to date, version by version.</summary>
/// <param name="steps">The first leads from version 1 to 2, and so on. Documents without a version are as old as can be.</param>
internal sealed class DocumentUpgrades(params Action<JsonObject>[] steps)
{
    public const string VersionKey = "Version";

    /// <summary>The version that documents have now.</summary>
    public int Version => steps.Length + 1;

    /// <summary>Mends what this version has stored otherwise for a while. Its number stays: other installations know it.</summary>
    public Action<JsonObject>? Correct { get; init; }

    /// <returns>Whether the document was an older one.</returns>
    public bool Apply(JsonObject data)
    {
        var version = data[VersionKey].ToInteger();
        var isOld = version < Version;
        foreach (var step in steps.Skip(version - 1)) step(data);
        if (isOld) data[VersionKey] = Version;
        Correct?.Invoke(data);
        return isOld;
    }
}
