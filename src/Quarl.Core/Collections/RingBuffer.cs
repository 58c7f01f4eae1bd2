using System.Collections;

namespace Quarl.DataStructures.Generic;

/// <summary>
/// The newest values up to a fixed number. Index 0 is the newest, the head; the oldest is the tail, which the next value
/// overwrites once the buffer is full.
/// </summary>
/// <remarks>
/// Zeroed to its full size it is a delay line: read <see cref="Tail"/>, then <see cref="Push"/> the new sample. Adding
/// allocates nothing.
/// </remarks>
public sealed class RingBuffer<T> : ICollection<T>
{
    private T[] values;
    private int availableCount;

    /// <summary>The slot of the newest value; -1 when there is none.</summary>
    private int headIndex = -1;

    public RingBuffer(int bufferSize) => values = new T[CheckSize(bufferSize)];

    /// <summary>Takes the first values of a sequence, which gives the newest first. By default all of them fit.</summary>
    public RingBuffer(IEnumerable<T> values, int bufferSize = -1)
    {
        ArgumentNullException.ThrowIfNull(values);
        T[] newest = [.. bufferSize == -1 ? values : values.Take(bufferSize)];
        this.values = new T[CheckSize(bufferSize == -1 ? newest.Length : bufferSize)];
        FillWith(newest);
    }

    /// <summary>How many values fit.</summary>
    public int Size => values.Length;

    public int Count => availableCount;

    public bool IsReadOnly => false;

    public T this[int index]
    {
        get => values[Slot(index)];
        set => values[Slot(index)] = value;
    }

    public T Head => this[0];

    public T Tail => this[availableCount - 1];

    public void Add(T newValue)
    {
        if (availableCount < values.Length) availableCount++;
        if (++headIndex == values.Length) headIndex = 0;
        values[headIndex] = newValue;
    }

    public void Push(T newValue) => Add(newValue);

    /// <summary>Adds the values in their order, so that the last becomes the head.</summary>
    public void AddRange(IEnumerable<T> newValues)
    {
        ArgumentNullException.ThrowIfNull(newValues);
        foreach (var value in newValues) Add(value);
    }

    /// <summary>Makes the buffer hold this many zeros; by default it is full of them.</summary>
    public void ZeroOut(int count = -1)
    {
        if (count == -1) count = Size;
        if (count < 0 || count > Size)
        {
            throw new ArgumentException($"Called ZeroOut on RingBuffer with invalid count: {count}.", nameof(count));
        }
        Clear();
        availableCount = count;
        headIndex = count - 1;
    }

    public void Clear()
    {
        availableCount = 0;
        headIndex = -1;
        Array.Clear(values);
    }

    /// <summary>The index of the newest value that compares as equal, or -1.</summary>
    public int GetIndex(T value)
    {
        for (var i = 0; i < availableCount; i++)
        {
            if (Matches(this[i], value)) return i;
        }
        return -1;
    }

    public bool Contains(T value) => GetIndex(value) >= 0;

    public int CountElement(T value) => this.Count(held => Matches(held, value));

    /// <summary>Removes the newest value that compares as equal.</summary>
    public bool Remove(T value)
    {
        var index = GetIndex(value);
        if (index < 0) return false;
        RemoveAt(index);
        return true;
    }

    public void RemoveAt(int index)
    {
        _ = Slot(index);
        // Whichever side is shorter moves up to close the gap.
        if (index < (availableCount + 1) / 2)
        {
            for (var i = index; i > 0; i--) this[i] = this[i - 1];
            values[headIndex] = default!;
            headIndex = (headIndex == 0 ? Size : headIndex) - 1;
        }
        else
        {
            for (var i = index; i < availableCount - 1; i++) this[i] = this[i + 1];
            this[availableCount - 1] = default!;
        }
        if (--availableCount == 0) headIndex = -1;
    }

    /// <summary>Takes the newest value out.</summary>
    public T Pop() => TakeAt(0);

    /// <summary>Takes the oldest value out.</summary>
    public T PopBack() => TakeAt(availableCount - 1);

    public T PeekHead() => Head;

    public T PeekTail() => Tail;

    /// <summary>Copies the values, newest first, as far as the array has room.</summary>
    public void CopyTo(T[] dest, int destIndex)
    {
        if (destIndex < 0 || destIndex > dest.Length) throw new IndexOutOfRangeException();
        var count = Math.Min(availableCount, dest.Length - destIndex);
        for (var i = 0; i < count; i++) dest[destIndex + i] = this[i];
    }

    /// <summary>Changes how many values fit, and keeps the newest.</summary>
    public void Resize(int bufferSize)
    {
        if (CheckSize(bufferSize) == Size) return;
        T[] newest = [.. this.Take(bufferSize)];
        values = new T[bufferSize];
        FillWith(newest);
    }

    public RingBufferEnum<T> GetRingEnumerator() => new(values, availableCount, headIndex);

    public IEnumerator<T> GetEnumerator() => GetRingEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetRingEnumerator();

    private static int CheckSize(int bufferSize) => bufferSize >= 1
        ? bufferSize
        : throw new ArgumentException($"Initialized a RingBuffer with size {bufferSize}.", nameof(bufferSize));

    private static bool Matches(T held, T value) => Comparer<T>.Default.Compare(held, value) == 0;

    private int Slot(int index)
    {
        if ((uint)index >= (uint)availableCount) throw new IndexOutOfRangeException();
        var slot = headIndex - index;
        return slot < 0 ? slot + values.Length : slot;
    }

    private T TakeAt(int index)
    {
        var value = this[index];
        RemoveAt(index);
        return value;
    }

    private void FillWith(T[] newestFirst)
    {
        Array.Reverse(newestFirst);
        newestFirst.CopyTo(values, 0);
        availableCount = newestFirst.Length;
        headIndex = availableCount - 1;
    }
}

/// <summary>
/// Walks the values that a <see cref="RingBuffer{T}"/> held when the walk was made, newest first. What is overwritten
/// meanwhile shows through.
/// </summary>
public sealed class RingBufferEnum<T>(T[] values, int availableCount, int headIndex) : IEnumerator<T>
{
    private int index = -1;
    private int visited;

    public int Size => values.Length;

    public T Current => values[index];

    object? IEnumerator.Current => Current;

    public bool MoveNext()
    {
        if (visited == availableCount) return false;
        index = visited++ == 0 ? headIndex : (index == 0 ? Size : index) - 1;
        return true;
    }

    public void Reset()
    {
        index = -1;
        visited = 0;
    }

    public void Dispose() { }
}
