/*
 * Checks how AlgorithmAccuracy moves the n-back level after a block, from its hits, misses and
 * false alarms and the share passed along with them.
 */
using Quarl.Host;

namespace Brisel.Tasks.Cognitive.Tests;

public sealed class AlgorithmAccuracyTests : IDisposable
{
    private readonly HeadlessHost host = new();

    public void Dispose() => host.Dispose();

    [Theory]
    [InlineData(17, 3, 1, 3)]
    [InlineData(16, 4, 1, 2)]
    [InlineData(14, 6, 1, 1)]
    [InlineData(0, 0, 1, 2)]
    [InlineData(20, 0, 0.5, 3)]
    [InlineData(20, 0, 0.45, 2)]
    public void The_level_follows_the_share_of_right_answers(int hits, int errors, double share, int level)
    {
        var levels = new AlgorithmAccuracy("Test", lowest: 1, highest: 3);
        levels.EndBlock(new(0) { Hits = 20 });
        levels.EndBlock(new(1) { Hits = hits, Misses = errors / 2, FalseAlarms = errors - errors / 2 }, share);
        // The first block, 20 hits without an error, has already led to level 2, so the highest
        // stays 2 even when the second block drops to 1.
        Assert.Equal((level, Math.Max(2, level)), (levels.Level, levels.HighestLevel));
    }
}
