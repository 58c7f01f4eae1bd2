/*
 * Tests DepletableBag, which draws at random, and DepletableList, which draws in order. Drawn
 * values stay stored and can be made available again, so the tests keep apart Count, the available
 * values, and TotalCount, all stored ones. Behaviour common to both kinds is tested through
 * IDepletable with the sources from Both.
 */
using Quarl.DataStructures.Generic;

namespace Quarl.Core.Tests;

public class DepletableTests
{
    private static List<T> Draw<T>(IDepletable<T> source, int count) => [.. Enumerable.Range(0, count).Select(_ => source.PopNext())];

    [Fact]
    public void A_bag_gives_every_value_once_and_then_nothing_until_it_is_reset()
    {
        var bag = new DepletableBag<int>(Enumerable.Range(1, 9));

        Assert.Equal(Enumerable.Range(1, 9), Draw(bag, 9).Order());
        Assert.False(bag.TryPopNext(out _));
        // An exhausted bag gives the default value. The values begin at 1, so 0 can't be a drawn
        // one.
        Assert.Equal(0, bag.PopNext());
        Assert.Equal((0, 9), (bag.Count, bag.TotalCount));
        // Enumeration covers drawn values too, although Count is 0.
        Assert.Equal(Enumerable.Range(1, 9), bag.Where(_ => true).Order());
        bag.Reset();
        Assert.Equal(9, bag.Count);
    }

    [Fact]
    public void A_refilling_bag_goes_on_and_an_empty_one_has_nothing_to_refill_from()
    {
        var bag = new DepletableBag<int>([1, 2, 3], autoRefill: true);

        Assert.Equal([1, 2, 3], Draw(bag, 3).Order());
        // Taking the last value doesn't refill the bag yet. The next draw does, and leaves 2 of 3.
        Assert.Equal((0, 3), (bag.Count, bag.TotalCount));
        Assert.InRange(bag.PopNext(), 1, 3);
        Assert.Equal(2, bag.Count);
        Assert.Throws<ArgumentOutOfRangeException>(() => new DepletableBag<int> { AutoRefill = true }.PopNext());
    }

    [Fact]
    public void A_seeded_bag_repeats_its_draws_and_keeps_the_documented_order_of_storage()
    {
        var bag = new DepletableBag<char>("abcde", autoRefill: false, new Random(3));
        var twin = new DepletableBag<char>("abcde", autoRefill: false, new Random(3));
        Assert.Equal(Draw(bag, 3), Draw(twin, 3));

        // What is drawn changes places with the last value that is still available.
        var storage = "abcde".ToList();
        // The same seed, asked for the same ranges, repeats the bag's three draws. If index 2 is
        // drawn from abcde, c and e change places: abedc, with the first four still available.
        var random = new Random(3);
        for (var available = 5; available > 2; available--)
        {
            var drawn = random.Next(0, available);
            (storage[drawn], storage[available - 1]) = (storage[available - 1], storage[drawn]);
        }
        Assert.Equal(storage, bag);
    }

    [Fact]
    public void Single_values_leave_the_bag_and_come_back()
    {
        // NaN doesn't equal itself under ==, yet it must be found here.
        var bag = new DepletableBag<double>([1, double.NaN, 2, 1]);

        Assert.True(bag.DepleteValue(double.NaN));
        Assert.False(bag.DepleteValue(double.NaN));
        Assert.Equal((false, true), (bag.Contains(double.NaN), bag.ContainsAnywhere(double.NaN)));
        Assert.True(bag.DepleteAllValue(1));
        Assert.Equal([2], bag.GetAvailable());
        bag.Add(3);
        Assert.Equal([2, 3], bag.GetAvailable());
        // Both ones become available again, while NaN stays depleted.
        Assert.True(bag.ReplenishAllValue(1));
        Assert.Equal([1, 1, 2, 3], bag.GetAvailable().Order());
        // Removing a depleted value lowers only TotalCount, from 5 to 4. Removing the available 2
        // lowers both counts.
        Assert.True(bag.Remove(double.NaN));
        Assert.Equal((4, 4), (bag.Count, bag.TotalCount));
        Assert.True(bag.Remove(2));
        Assert.Equal((3, 3), (bag.Count, bag.TotalCount));
    }

    [Fact]
    public void A_list_gives_its_values_in_order()
    {
        var list = new DepletableList<char>("abcd");

        Assert.True(list.DepleteValue('c'));
        Assert.Equal(3, list.Count);
        Assert.Equal(['a', 'b', 'd'], Draw(list, 3));
        Assert.False(list.TryPopNext(out _));
        Assert.True(list.ReplenishValue('b'));
        Assert.Equal(['b'], list.GetAvailable());
        Assert.Equal('b', list.PopNext());
        // All four values are used up here, and with refilling switched on Count already shows 4
        // before the next draw.
        list.AutoRefill = true;
        Assert.Equal(4, list.Count);
        Assert.Equal('a', list.PopNext());
        // The removed value lies before the reading position. The position has to move back with
        // the rest, or 'b' would be skipped.
        Assert.True(list.Remove('a'));
        Assert.Equal('b', list.PopNext());
    }

    /// <summary>
    /// Builds new, empty sources at each access, so the tests that fill them don't affect one
    /// another.
    /// </summary>
    public static TheoryData<IDepletable<int>> Both => [new DepletableBag<int>(), new DepletableList<int>()];

    [Theory, MemberData(nameof(Both), DisableDiscoveryEnumeration = true)]
    public void Copies_hold_what_the_counts_count_as_far_as_there_is_room(IDepletable<int> source)
    {
        for (var i = 1; i <= 4; i++) source.Add(i);
        source.DepleteValue(2);

        int[] Copy(Action<int[], int> copy, int length, int start)
        {
            var target = new int[length];
            copy(target, start);
            return target;
        }
        Assert.Equal(source.GetAvailable(), Copy(source.CopyTo, source.Count, 0));
        // There are three available values for four places, and the depleted 2 must not fill the
        // last one.
        Assert.DoesNotContain(2, Copy(source.CopyTo, 4, 0));
        // From index 1 there is room for two of the four values. The copy stops there without an
        // exception and leaves index 0 alone.
        Assert.Equal([0, .. source.Take(2)], Copy(source.CopyAllTo, 3, 1));
        Assert.Throws<ArgumentOutOfRangeException>(() => source.CopyTo(new int[4], 5));
        Assert.Throws<ArgumentOutOfRangeException>(() => source.CopyAllTo(new int[4], -1));
    }

    [Theory, MemberData(nameof(Both), DisableDiscoveryEnumeration = true)]
    public void A_draw_ends_a_running_enumeration(IDepletable<int> source)
    {
        for (var i = 1; i <= 4; i++) source.Add(i);
        // The draw changes the source, so the next step of the loop throws. Four values make sure
        // that there is a next step.
        Assert.Throws<InvalidOperationException>(() =>
        {
            foreach (var _ in source) source.PopNext();
        });
    }
}
