/*
 * Checks the fixed-size ring buffer, which reads from newest to oldest and drops the oldest value
 * when full. Filled adds its values oldest first, so expected lists appear in reverse. The tests
 * also cover its use as a delay line, removal after wrapping round, and resizing.
 */
using Quarl.DataStructures.Generic;

namespace Quarl.Core.Tests;

public class RingBufferTests
{
    private static RingBuffer<int> Filled(int size, params int[] oldestFirst)
    {
        var buffer = new RingBuffer<int>(size);
        buffer.AddRange(oldestFirst);
        return buffer;
    }

    [Fact]
    public void The_newest_values_stay_and_read_newest_first()
    {
        var buffer = Filled(3, 1, 2, 3, 4, 5);

        Assert.Equal([5, 4, 3], buffer);
        Assert.Equal((5, 3, 4), (buffer.Head, buffer.Tail, buffer[1]));
        Assert.Throws<IndexOutOfRangeException>(() => buffer[3]);
        Assert.Equal(3, buffer.PopBack());
        Assert.Equal(5, buffer.Pop());
        Assert.Equal(4, buffer.Pop());
        Assert.Throws<IndexOutOfRangeException>(() => buffer.Tail);
        buffer.Add(6);
        Assert.Equal([6], buffer);
    }

    [Fact]
    public void A_sequence_is_read_newest_first_and_only_once()
    {
        var walks = 0;
        IEnumerable<int> Source()
        {
            walks++;
            for (var i = 1; i <= 5; i++) yield return i;
        }

        var buffer = new RingBuffer<int>(Source(), 3);
        // The constructor takes a sequence as newest first and keeps its beginning, whereas
        // AddRange below adds value by value and keeps the end.
        Assert.Equal([1, 2, 3], buffer);
        buffer.Add(9);
        Assert.Equal([9, 1, 2], buffer);
        buffer.AddRange(Source());
        Assert.Equal([5, 4, 3], buffer);
        Assert.Equal(5, new RingBuffer<int>(Source()).Size);
        // One walk for each of the two constructors and one for AddRange.
        Assert.Equal(3, walks);
        Assert.Throws<ArgumentException>("bufferSize", () => new RingBuffer<int>([]));
    }

    [Fact]
    public void Zeroed_to_its_size_it_delays_by_its_size()
    {
        var line = new RingBuffer<int>(3);
        line.ZeroOut();
        int Delay(int sample)
        {
            // The oldest value must be read before Push overwrites it. With three zeros in the
            // line, sample 1 comes out at the fourth call.
            var delayed = line.Tail;
            line.Push(sample);
            return delayed;
        }

        Assert.Equal([0, 0, 0, 1, 2, 3, 4], Enumerable.Range(1, 7).Select(Delay));
        Assert.Throws<ArgumentException>("count", () => line.ZeroOut(4));
    }

    [Theory]
    [InlineData(0), InlineData(1), InlineData(2), InlineData(3), InlineData(4)]
    public void A_removed_value_leaves_the_others_in_their_order(int index)
    {
        // Seven values in five places make the buffer wrap, so removal is tried across the seam
        // too. It reads 6, 5, 4, 3, 2.
        var buffer = Filled(5, 0, 1, 2, 3, 4, 5, 6);
        var expected = buffer.ToList();
        expected.RemoveAt(index);

        buffer.RemoveAt(index);
        Assert.Equal(expected, buffer);
        buffer.AddRange([7, 8]);
        // Four values are left after the removal; two more make six, so the oldest drops out.
        Assert.Equal([8, 7, .. expected.Take(3)], buffer);
    }

    [Fact]
    public void Searches_find_the_newest_match()
    {
        var buffer = Filled(4, 1, 7, 7, 3);

        Assert.Equal((1, 2), (buffer.GetIndex(7), buffer.CountElement(7)));
        Assert.True(buffer.Remove(7));
        Assert.Equal([3, 7, 1], buffer);
        Assert.Equal(-1, buffer.GetIndex(0));
    }

    [Fact]
    public void A_new_size_keeps_the_newest()
    {
        var buffer = Filled(3, 2, 3, 4, 5);

        buffer.Resize(2);
        Assert.Equal([5, 4], buffer);
        buffer.Resize(5);
        buffer.Add(6);
        Assert.Equal([6, 5, 4], buffer);
        var copy = new int[3];
        buffer.CopyTo(copy, 1);
        // Just two places are free from index 1 on, so the oldest value is left out and nothing is
        // thrown.
        Assert.Equal([0, 6, 5], copy);
        Assert.Throws<ArgumentException>("bufferSize", () => buffer.Resize(0));
    }
}
