using System.Collections;
using System.Diagnostics.CodeAnalysis;
using Quarl.Host;

namespace Quarl.DataStructures.Generic;

/// <summary>Values drawn in their order, each once, until the list is refilled.</summary>
/// <remarks>
/// With <see cref="AutoRefill"/>, whatever asks for the available values of an exhausted list begins a new pass, reading
/// <see cref="Count"/> included.
/// </remarks>
public sealed class DepletableList<T> : IDepletable<T>
{
    private readonly List<Entry> values = [];

    /// <summary>Where the next draw looks first. Everything before it is depleted.</summary>
    private int currentIndex;

    public DepletableList() { }

    public DepletableList(IEnumerable<T> values, bool autoRefill = false)
    {
        foreach (var value in values) this.values.Add(new Entry(value));
        AutoRefill = autoRefill;
    }

    public bool AutoRefill { get; set; }

    public int Count => Available().Count();

    public int TotalCount => values.Count;

    public bool IsReadOnly => false;

    public T PopNext()
    {
        if (!TryPopNext(out var value))
        {
            Log.Warning(values.Count == 0
                ? "List is empty and you tried to draw an element."
                : "List is depleted and you tried to draw an element.");
        }
        return value!;
    }

    public bool TryPopNext([MaybeNullWhen(false)] out T value)
    {
        AdvanceCurrentIndexPastDepleted();
        if (currentIndex == values.Count)
        {
            value = default;
            return false;
        }
        value = values[currentIndex].Value;
        Mark(currentIndex++, depleted: true);
        return true;
    }

    public void Reset()
    {
        currentIndex = 0;
        for (var i = 0; i < values.Count; i++) Mark(i, depleted: false);
    }

    public bool DepleteValue(T value)
    {
        var index = values.FindIndex(currentIndex, entry => !entry.Depleted && entry.Holds(value));
        if (index < 0) return false;
        Mark(index, depleted: true);
        return true;
    }

    public bool DepleteAllValue(T value) => Depletables.ToAll(DepleteValue, value);

    /// <summary>Takes back the last drawn copy of a value, which is then drawn next.</summary>
    public bool ReplenishValue(T value)
    {
        if (currentIndex == 0) return false;
        var index = values.FindLastIndex(currentIndex - 1, entry => entry.Holds(value));
        if (index < 0) return false;
        Mark(index, depleted: false);
        currentIndex = index;
        return true;
    }

    public bool ReplenishAllValue(T value) => Depletables.ToAll(ReplenishValue, value);

    /// <summary>Whether the value stands ahead in this pass, even if <see cref="DepleteValue"/> took it out of turn.</summary>
    public bool Contains(T value)
    {
        AdvanceCurrentIndexPastDepleted();
        return values.FindIndex(currentIndex, entry => entry.Holds(value)) >= 0;
    }

    public bool ContainsAnywhere(T value) => values.Exists(entry => entry.Holds(value));

    public List<T> GetAvailable() => [.. Available()];

    /// <summary>Copies the available values, as far as the array has room.</summary>
    public void CopyTo(T[] dest, int destIndex) => CopyFitting(GetAvailable(), dest, destIndex);

    public void CopyAllTo(T[] array, int arrayIndex) => CopyFitting([.. values.Select(entry => entry.Value)], array, arrayIndex);

    public void Add(T value)
    {
        AdvanceCurrentIndexPastDepleted();
        values.Add(new Entry(value));
    }

    /// <summary>Removes the first copy of a value for good, drawn or not.</summary>
    public bool Remove(T item)
    {
        var index = values.FindIndex(entry => entry.Holds(item));
        if (index < 0) return false;
        values.RemoveAt(index);
        if (index < currentIndex) currentIndex--;
        return true;
    }

    public void Clear()
    {
        values.Clear();
        currentIndex = 0;
    }

    /// <summary>Every value, drawn or not.</summary>
    public IEnumerator<T> GetEnumerator()
    {
        foreach (var entry in values) yield return entry.Value;
    }

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    private IEnumerable<T> Available()
    {
        AdvanceCurrentIndexPastDepleted();
        return values.Skip(currentIndex).Where(entry => !entry.Depleted).Select(entry => entry.Value);
    }

    /// <summary>Moves to the next value to draw, from the start again when a refill is due.</summary>
    private void AdvanceCurrentIndexPastDepleted()
    {
        while (currentIndex < values.Count && values[currentIndex].Depleted) currentIndex++;
        if (currentIndex == values.Count && AutoRefill) Reset();
    }

    private void Mark(int index, bool depleted) => values[index] = values[index] with { Depleted = depleted };

    private static void CopyFitting(List<T> source, T[] array, int arrayIndex) =>
        source.CopyTo(0, array, arrayIndex, Math.Min(source.Count, array.Length - arrayIndex));

    private readonly record struct Entry(T Value, bool Depleted = false)
    {
        public bool Holds(T value) => EqualityComparer<T>.Default.Equals(Value, value);
    }
}
