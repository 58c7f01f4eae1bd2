using System.Diagnostics.CodeAnalysis;

namespace Quarl.DataStructures.Generic;

/// <summary>All that a borrower of a pooled item needs: a way to give it back.</summary>
public interface IPoolRelease<in T>
{
    /// <summary>Gives back an item that is checked out. Any other is an error in the log and changes nothing.</summary>
    void Release(T value);
}

/// <summary>
/// Items that are used again instead of built anew. As a collection, a pool is that of its available items, but
/// <c>Remove</c> and <c>Clear</c> also reach those that are checked out.
/// </summary>
public interface IPool<T> : ICollection<T>, IPoolRelease<T>
{
    /// <summary>Hands out an available item, or a new one when there is none.</summary>
    T CheckOut();

    T CheckOut(Func<T, bool> predicate);

    /// <summary>Hands out an available item, and never builds one.</summary>
    bool TryCheckOut([MaybeNullWhen(false)] out T value);

    bool TryCheckOut(Func<T, bool> predicate, [MaybeNullWhen(false)] out T value);

    /// <summary>Makes an item available, wherever it comes from.</summary>
    void CheckIn(T value);

    void CheckInAll();

    /// <summary>Notes that an item is in use without preparing it.</summary>
    void MarkedCheckedOut(T value);

    /// <summary>Notes that an item is available without putting it away.</summary>
    void MarkedCheckedIn(T value);

    IEnumerable<T> Available { get; }

    IEnumerable<T> GetAvailable(Func<T, bool> predicate);

    IEnumerable<T> CheckedOut { get; }

    IEnumerable<T> GetCheckedOut(Func<T, bool> predicate);

    bool AvailableContains(T value);

    bool CheckedOutContains(T value);

    int TotalCount { get; }

    bool ContainsAnywhere(T value);

    /// <summary>Copies the available items, then those that are checked out.</summary>
    void CopyAllTo(T[] array, int arrayIndex);
}
