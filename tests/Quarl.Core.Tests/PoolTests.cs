/*
 * Checks when pools build items, hand them out and take them back. The callbacks write to a shared
 * list of calls, so the tests can compare the order of events as well as the items.
 */
using Quarl.DataStructures.Generic;

namespace Quarl.Core.Tests;

public class PoolTests
{
    private readonly List<string> calls = [];

    private ConstructingPool<string> Pool()
    {
        // Captured by the factory, so the number in a name tells how many items had been built by
        // then.
        var built = 0;
        return new ConstructingPool<string>(() => $"item {++built}")
        {
            onCreate = item => calls.Add($"create {item}"),
            onCheckOut = item => calls.Add($"out {item}"),
            onCheckIn = item => calls.Add($"in {item}"),
        };
    }

    [Fact]
    public void An_item_is_built_once_and_used_again()
    {
        var pool = Pool();

        Assert.False(pool.TryCheckOut(out _));
        var item = pool.CheckOut();
        pool.CheckIn(item);
        Assert.Same(item, pool.CheckOut());
        Assert.Equal(["create item 1", "out item 1", "in item 1", "out item 1"], calls);
        pool.Populate(2);
        pool.CheckInAll();
        Assert.Equal((3, 3), (pool.Count, pool.TotalCount));
        // No pooled item fits the condition, so a fourth is built.
        Assert.Equal("item 4", pool.CheckOut(candidate => candidate.Length > 9 || candidate == "item 4"));
    }

    [Fact]
    public void Only_what_is_checked_out_can_be_released()
    {
        var pool = Pool();
        var item = pool.CheckOut();
        IPoolRelease<string> release = pool;

        release.Release(item);
        // Releasing twice, or releasing a stranger, is ignored without a callback.
        release.Release(item);
        release.Release("stranger");
        Assert.Equal(["create item 1", "out item 1", "in item 1"], calls);
        Assert.Equal([item], pool.Available);
    }

    [Fact]
    public void A_meta_pool_keeps_items_of_different_kinds_apart()
    {
        // OnCreate adds to the list that the factory counts, so the items end in 0, 1 and 2.
        var pools = new MetaPool<string, int>(length => new string('x', length) + calls.Count) { OnCreate = calls.Add };
        var (three, five, other) = (pools.CheckOut(3), pools.CheckOut(5), pools.CheckOut(3));

        pools.OnCheckIn = calls.Add;
        pools.CheckIn(other);
        pools.CheckIn(five);
        Assert.Equal(["xxx0", "xxxxx1", "xxx2", "xxx2", "xxxxx1"], calls);
        Assert.Same(other, pools.CheckOut(3));
        // Unlike Release, CheckIn throws for an item that is already back.
        Assert.Throws<ArgumentException>("value", () => pools.CheckIn(five));
        pools.GetPoolRelease(3).Release(three);
        Assert.Equal(three, calls[^1]);
    }
}
