/*
 * Checks how version texts are parsed, compared and matched, and how logs of old versions are
 * upgraded with them. A version has up to four numbers, and the number 65535 doubles as the star
 * of a pattern. Upgrade steps use these comparisons to decide whether they apply, and the last
 * test chains several steps through the static registry of LogUpgradeUtility.
 */
using System.Text.Json.Nodes;
using Quarl.Utility;

namespace Quarl.Core.Tests;

public class VersionTests
{
    [Theory]
    [InlineData("1.2", "1.2", 2)]
    [InlineData("1.2.3.4.5", "1.2.3.4", 4)]
    [InlineData("1.x", "0.0.0.0", 4)]
    [InlineData("70000", "0.0.0.0", 4)]
    [InlineData("1..2", "0.0.0.0", 4)]
    [InlineData(null, "0.0.0.0", 4)]
    [InlineData("65535.1", "*.1", 2)]
    public void Texts_become_versions(string? text, string printed, int length)
    {
        var version = new ApplicationVersion(text);
        Assert.Equal((printed, length), (version.ToString(), version.Length));
    }

    [Fact]
    public void Versions_compare_number_by_number()
    {
        string[] ascending = ["0", "1", "1.9", "1.10", "1.65535.65535.65535", "2.0"];
        var versions = Array.ConvertAll(ascending, text => new ApplicationVersion(text));

        for (var i = 1; i < versions.Length; i++)
        {
            Assert.True(versions[i] > versions[i - 1]);
            Assert.False(versions[i] <= versions[i - 1]);
        }
        // Missing numbers count as zero and the length is ignored, so the hash code must ignore it
        // too for both to be found under one key.
        Assert.True(new ApplicationVersion("1.2") == new ApplicationVersion("1.2.0.0"));
        Assert.Equal(new ApplicationVersion("1.2").GetHashCode(), new ApplicationVersion("1.2.0.0").GetHashCode());
        Assert.True(default(ApplicationVersion).IsNull);
    }

    /// <summary>
    /// A star in the upper bound is 65535, so 1.65534.9 is inside and 1.65535 is not. In the lower
    /// bound a star lets in the smallest version, 1 itself.
    /// </summary>
    [Theory]
    [InlineData("1.0", "1.*", "1.0", true), InlineData("1.0", "1.*", "1.65534.9", true), InlineData("1.0", "1.*", "1.65535", false)]
    [InlineData("1.*", "1.2", "1", true), InlineData("1.0", "1.2", "1.2.0.1", false)]
    public void Ranges_leave_out_their_upper_bound(string lowest, string highest, string version, bool matches) =>
        Assert.Equal(matches, new LogUpgradeRangeStep(lowest, highest, "2", null, null).MatchesConstraints(version));

    /// <summary>
    /// Numbers after the end of the pattern are free, but those inside it count: 1.*.3 refuses 1.2,
    /// whose third number is zero.
    /// </summary>
    [Theory]
    [InlineData("1.*", "1.7.3", true), InlineData("1.2", "1.2.7.9", true)]
    [InlineData("1.*.3", "1.2", false), InlineData("*.2", "9.2", true)]
    public void Patterns_leave_the_rest_free(string pattern, string version, bool matches) =>
        Assert.Equal(matches, new ApplicationVersion(version).MatchesPattern(pattern));

    [Theory]
    [InlineData("1.2.3.4.5"), InlineData("1.a"), InlineData(""), InlineData("-1")]
    public void Bad_patterns_and_bounds_fail(string text)
    {
        // Unlike the constructor of a version, patterns and bounds throw on a bad text.
        var pattern = Assert.Throws<ArgumentException>(() => ApplicationVersion.Max.MatchesPattern(text));
        Assert.Equal($"Bad version parsing: {text}", pattern.Message);
        Assert.Throws<ArgumentException>(() => new LogUpgradeRangeStep(text, "2", "3", null, null));
        // Equal bounds leave no version between them, as the upper one is excluded, and such a
        // range is refused.
        Assert.Throws<ArgumentException>(() => new LogUpgradeRangeStep("2", "2", "3", null, null).MatchesConstraints("2"));
    }

    [Fact]
    public void An_old_log_passes_through_all_steps_at_once()
    {
        var metaData = new JsonObject { ["version"] = "1.4", ["game_name"] = "old" };
        // With no step registered there is no helper and the data stays as it was.
        Assert.Null(LogUpgradeUtility.UpgradeMetaData("/logs/anna_1.quarl", metaData));
        Assert.Equal("1.4", (string?)metaData["version"]);

        LogUpgradeUtility.RegisterUpgrader(new LogUpgradeRangeStep(
            "1.0", "1.*", "2.0", (name, data) => data["game_name"] = $"{name} {data["version"]}", null));
        LogUpgradeUtility.RegisterUpgrader(new LogUpgradePatternStep("2.*", "3.0", null, (_, labels, data) => data[0] = labels[0]));
        // This step also fits 1.4, but the one registered first is taken, so 9.0 never appears.
        LogUpgradeUtility.RegisterUpgrader(new LogUpgradePatternStep("1.*", "9.0", null, null));
        try
        {
            var helper = LogUpgradeUtility.UpgradeMetaData("/logs/anna_1.quarl", metaData);
            // The name holds 1.4 because a step's callback runs before the new version is written.
            Assert.Equal("""{"version":"3.0","game_name":"anna_1 1.4"}""", metaData.ToJsonString());
            string[] row = ["x"];
            helper!.Apply(["label"], row);
            Assert.Equal(["label"], row);
        }
        finally
        {
            // The registry is static, so steps left in it would also apply to logs in other tests.
            LogUpgradeUtility.Clear();
        }
    }
}
