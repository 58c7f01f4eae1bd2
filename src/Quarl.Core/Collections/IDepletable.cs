using System.Diagnostics.CodeAnalysis;

namespace Quarl.DataStructures.Generic;

/// <summary>
/// Values that are drawn one by one until none is left, and then all become available again: at random from a
/// <see cref="DepletableBag{T}"/>, in their order from a <see cref="DepletableList{T}"/>.
/// </summary>
/// <remarks>
/// <c>Count</c> and <c>CopyTo</c> cover what can still be drawn, and so does <c>ToList()</c>, which relies on them;
/// enumeration yields every value, drawn or not.
/// </remarks>
public interface IDepletable<T> : ICollection<T>
{
    /// <summary>Whether a draw begins anew when everything has been drawn.</summary>
    bool AutoRefill { get; set; }

    /// <summary>Draws a value, or warns and answers the default when none is available.</summary>
    T PopNext();

    bool TryPopNext([MaybeNullWhen(false)] out T value);

    /// <summary>Makes every value available.</summary>
    void Reset();

    /// <summary>Takes one available copy of a value out of the draw. False when there is none.</summary>
    bool DepleteValue(T value);

    /// <summary>Takes all available copies of a value out of the draw. False when there is none.</summary>
    bool DepleteAllValue(T value);

    /// <summary>Makes one depleted copy of a value available. False when there is none.</summary>
    bool ReplenishValue(T value);

    /// <summary>Makes all depleted copies of a value available. False when there is none.</summary>
    bool ReplenishAllValue(T value);

    List<T> GetAvailable();

    /// <summary>The number of values, drawn or not.</summary>
    int TotalCount { get; }

    bool ContainsAnywhere(T value);

    /// <summary>Copies every value, drawn or not, as far as the array has room.</summary>
    void CopyAllTo(T[] array, int arrayIndex);
}

internal static class Depletables
{
    /// <summary>Does the same to every copy of a value. False when there was none.</summary>
    public static bool ToAll<T>(Func<T, bool> change, T value)
    {
        var found = false;
        while (change(value)) found = true;
        return found;
    }
}
