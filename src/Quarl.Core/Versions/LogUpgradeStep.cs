using System.Text.Json.Nodes;
using Quarl.Extensions;

namespace Quarl.Utility;

/// <summary>Edits the metadata of an old log in place.</summary>
public delegate void QuarlMetaDataEditor(string logName, JsonObject metaData);

/// <summary>Rewrites one row of an old log in place.</summary>
public delegate void QuarlRemapper(string logName, string[] columnLabels, string[] data);

/// <summary>
/// Brings logs of certain versions up to <paramref name="outputVersion"/>, or leaves the version alone when that is the
/// null version.
/// </summary>
public abstract class LogUpgradeStep(ApplicationVersion outputVersion, QuarlMetaDataEditor? metaDataEditor, QuarlRemapper? remapper)
{
    public abstract bool MatchesConstraints(ApplicationVersion version);

    public void TestAndApply(JsonObject metaData, QuarlRemapHelper remapperHelper)
    {
        if (!MatchesConstraints(metaData["version"].ToText())) return;
        metaDataEditor?.Invoke(remapperHelper.logName, metaData);
        if (!outputVersion.IsNull) metaData["version"] = outputVersion.ToString();
        if (remapper is not null) remapperHelper.Add(remapper);
    }
}

/// <summary>Upgrades logs from the lowest version up to, but without, the highest. Either may hold wildcards.</summary>
public sealed class LogUpgradeRangeStep(
    string lowestVersion, string highestVersion, string? outputVersion, QuarlMetaDataEditor? metaDataEditor, QuarlRemapper? remapper)
    : LogUpgradeStep(outputVersion, metaDataEditor, remapper)
{
    private readonly ApplicationVersion lowestVersion = ApplicationVersion.BuildFromWild(lowestVersion, upperBound: false);
    private readonly ApplicationVersion highestVersion = ApplicationVersion.BuildFromWild(highestVersion, upperBound: true);

    public override bool MatchesConstraints(ApplicationVersion version) => version.Between(lowestVersion, highestVersion);
}

/// <summary>Upgrades logs whose version matches a pattern such as 1.2.*</summary>
public sealed class LogUpgradePatternStep(
    string upgradePattern, string? outputVersion, QuarlMetaDataEditor? metaDataEditor, QuarlRemapper? remapper)
    : LogUpgradeStep(outputVersion, metaDataEditor, remapper)
{
    public override bool MatchesConstraints(ApplicationVersion version) => version.MatchesPattern(upgradePattern);
}
