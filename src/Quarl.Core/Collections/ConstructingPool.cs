/*
 * Keeps reusable items in two hash sets, one for those on hand and one for those in use, and calls
 * the constructor function when a checkout finds nothing to reuse. Checkouts end in HandOut, which
 * moves the item and then runs onCheckOut; CheckIn, CheckInAll and Release bring items back and
 * run onCheckIn. The sets use the default equality of T, so an item's hash must not change while
 * the pool holds it.
 */
using System.Collections;
using System.Diagnostics.CodeAnalysis;
using Quarl.Host;

namespace Quarl.DataStructures.Generic;

/// <summary>A pool that builds an item whenever none is available. It never disposes of one.</summary>
public sealed class ConstructingPool<T>(Func<T> itemConstructor) : IPool<T>
{
    public delegate void ItemModifier(T item);

    private readonly HashSet<T> available = [];
    private readonly HashSet<T> checkedOut = [];

    /// <summary>Runs once on every item that the pool builds.</summary>
    public ItemModifier? onCreate;

    /// <summary>Prepares an item for use, such as by showing it.</summary>
    public ItemModifier? onCheckOut;

    /// <summary>Puts an item away, such as by hiding it.</summary>
    public ItemModifier? onCheckIn;

    /// <summary>
    /// Equal values collapse into one entry, and onCreate does not run for these items.
    /// </summary>
    public ConstructingPool(IEnumerable<T> values, Func<T> itemConstructor) : this(itemConstructor) => available.UnionWith(values);

    public IEnumerable<T> Available => available;

    public IEnumerable<T> CheckedOut => checkedOut;

    /// <summary>The number of available items.</summary>
    public int Count => available.Count;

    public int TotalCount => available.Count + checkedOut.Count;

    bool ICollection<T>.IsReadOnly => false;

    /// <summary>Builds items until this many are available.</summary>
    public void Populate(int itemCount)
    {
        // Items in use don't count: with 2 available and 5 requested, three are built however many
        // are checked out.
        for (var missing = itemCount - available.Count; missing > 0; missing--) available.Add(NewItem());
    }

    public T CheckOut() => TryCheckOut(out var value) ? value : CheckOutNew();

    public T CheckOut(Func<T, bool> predicate) => TryCheckOut(predicate, out var value) ? value : CheckOutNew();

    public bool TryCheckOut([MaybeNullWhen(false)] out T value)
    {
        if (available.Count == 0)
        {
            value = default;
            return false;
        }
        value = available.First();
        HandOut(value);
        return true;
    }

    /// <summary>Hands out an available item that satisfies the predicate. The type's default value never does.</summary>
    public bool TryCheckOut(Func<T, bool> predicate, [MaybeNullWhen(false)] out T value)
    {
        value = available.FirstOrDefault(predicate);
        // For a value type a failed search yields the default, such as 0 for int, which looks the
        // same as a match on 0, so both count as failure. CheckOut then builds an item without
        // testing it against the predicate.
        if (value is null || EqualityComparer<T>.Default.Equals(value, default)) return false;
        HandOut(value);
        return true;
    }

    public void CheckIn(T value)
    {
        // The hook runs before the item moves, so an exception from it skips the move. Release
        // moves the item first.
        onCheckIn?.Invoke(value);
        MarkedCheckedIn(value);
    }

    public void CheckInAll()
    {
        if (onCheckIn is not null)
        {
            // A hook must not check items out here, because adding to the set during its
            // enumeration makes the loop throw.
            foreach (var item in checkedOut) onCheckIn(item);
        }
        available.UnionWith(checkedOut);
        checkedOut.Clear();
    }

    void IPoolRelease<T>.Release(T value)
    {
        if (!checkedOut.Contains(value))
        {
            Log.Error($"Released an Item that wasn't CheckedOut: {value}");
            return;
        }
        MarkedCheckedIn(value);
        onCheckIn?.Invoke(value);
    }

    public void MarkedCheckedOut(T value)
    {
        available.Remove(value);
        checkedOut.Add(value);
    }

    public void MarkedCheckedIn(T value)
    {
        // Removing an absent item does nothing, so items new to the pool are accepted too.
        checkedOut.Remove(value);
        available.Add(value);
    }

    /// <summary>
    /// The filter runs lazily over the live set, so copy the result before a loop that checks items
    /// in.
    /// </summary>
    public IEnumerable<T> GetAvailable(Func<T, bool> predicate) => available.Where(predicate);

    public IEnumerable<T> GetCheckedOut(Func<T, bool> predicate) => checkedOut.Where(predicate);

    public bool AvailableContains(T value) => available.Contains(value);

    public bool CheckedOutContains(T value) => checkedOut.Contains(value);

    public bool ContainsAnywhere(T value) => available.Contains(value) || checkedOut.Contains(value);

    public void CopyAllTo(T[] array, int arrayIndex)
    {
        available.CopyTo(array, arrayIndex);
        // With 3 available, 2 checked out and arrayIndex 1, the available items fill slots 1 to 3
        // and these fill 4 and 5. Too short an array throws.
        checkedOut.CopyTo(array, arrayIndex + available.Count);
    }

    void ICollection<T>.Add(T item)
    {
        MarkedCheckedIn(item);
        onCheckIn?.Invoke(item);
    }

    void ICollection<T>.Clear()
    {
        available.Clear();
        checkedOut.Clear();
    }

    bool ICollection<T>.Contains(T item) => available.Contains(item);

    void ICollection<T>.CopyTo(T[] array, int arrayIndex) => available.CopyTo(array, arrayIndex);

    /// <summary>
    /// No hook runs, and a later Release of the removed item only logs an error.
    /// </summary>
    bool ICollection<T>.Remove(T item) => available.Remove(item) || checkedOut.Remove(item);

    public IEnumerator<T> GetEnumerator() => available.GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    private T NewItem()
    {
        var item = itemConstructor();
        onCreate?.Invoke(item);
        return item;
    }

    private T CheckOutNew()
    {
        var item = NewItem();
        HandOut(item);
        return item;
    }

    private void HandOut(T item)
    {
        // The item moves first, so onCheckOut already sees it as checked out.
        MarkedCheckedOut(item);
        onCheckOut?.Invoke(item);
    }
}
