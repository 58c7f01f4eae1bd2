using System.Collections;
using System.Diagnostics.CodeAnalysis;
using Quarl.Host;

namespace Quarl.DataStructures.Generic;

/// <summary>Values drawn at random, each once, until the bag is refilled.</summary>
/// <remarks>The available values come first in storage, so a draw is one swap. With a seeded generator the draws repeat.</remarks>
public sealed class DepletableBag<T> : IDepletable<T>
{
    private readonly List<T> values;
    private readonly Random? randomizer;
    private int availableCount;

    /// <summary>An empty bag that draws with the given generator, or the shared one.</summary>
    public DepletableBag(Random? randomizer = null)
    {
        values = [];
        this.randomizer = randomizer;
    }

    public DepletableBag(IEnumerable<T> values, bool autoRefill = false, Random? randomizer = null)
    {
        this.values = [.. values];
        availableCount = this.values.Count;
        AutoRefill = autoRefill;
        this.randomizer = randomizer;
    }

    public bool AutoRefill { get; set; }

    public int Count => availableCount;

    public int TotalCount => values.Count;

    public bool IsReadOnly => false;

    public T PopNext()
    {
        if (!TryPopNext(out var value)) Log.Warning("Bag is empty and you tried to pull out an element.");
        return value!;
    }

    public bool TryPopNext([MaybeNullWhen(false)] out T value)
    {
        if (availableCount == 0)
        {
            if (!AutoRefill)
            {
                value = default;
                return false;
            }
            Reset();
        }
        var drawn = (randomizer ?? Chance.Shared).Next(0, availableCount);
        value = values[drawn];
        Deplete(drawn);
        return true;
    }

    public void Reset() => availableCount = values.Count;

    public bool DepleteValue(T value)
    {
        var index = values.IndexOf(value, 0, availableCount);
        if (index < 0) return false;
        Deplete(index);
        return true;
    }

    public bool DepleteAllValue(T value) => Depletables.ToAll(DepleteValue, value);

    public bool ReplenishValue(T value)
    {
        var index = values.IndexOf(value, availableCount);
        if (index < 0) return false;
        Swap(index, availableCount++);
        return true;
    }

    public bool ReplenishAllValue(T value) => Depletables.ToAll(ReplenishValue, value);

    /// <summary>Whether the value can still be drawn.</summary>
    public bool Contains(T value) => values.IndexOf(value, 0, availableCount) >= 0;

    public bool ContainsAnywhere(T value) => values.Contains(value);

    public List<T> GetAvailable() => values.GetRange(0, availableCount);

    /// <summary>Copies the available values, as far as the array has room.</summary>
    public void CopyTo(T[] dest, int destIndex) => values.CopyTo(0, dest, destIndex, Math.Min(availableCount, dest.Length - destIndex));

    public void CopyAllTo(T[] array, int arrayIndex) =>
        values.CopyTo(0, array, arrayIndex, Math.Min(values.Count, array.Length - arrayIndex));

    public void Add(T value)
    {
        values.Add(value);
        Swap(availableCount++, values.Count - 1);
    }

    /// <summary>Removes one copy of a value for good, an available one if there is any.</summary>
    public bool Remove(T item)
    {
        var index = values.IndexOf(item);
        if (index < 0) return false;
        values.RemoveAt(index);
        if (index < availableCount) availableCount--;
        return true;
    }

    public void Clear()
    {
        values.Clear();
        availableCount = 0;
    }

    /// <summary>Every value, drawn or not.</summary>
    public IEnumerator<T> GetEnumerator() => values.GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    private void Deplete(int index) => Swap(index, --availableCount);

    private void Swap(int one, int other) => (values[one], values[other]) = (values[other], values[one]);
}
