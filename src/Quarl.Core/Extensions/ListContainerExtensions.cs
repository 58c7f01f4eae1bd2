/*
 * Turns lists of containers into nested JSON arrays and back, one inner array for each container
 * in the same order, and trims integer containers by value.
 */
using System.Text.Json.Nodes;
using Quarl.DataStructures;
using Quarl.Utility;

namespace Quarl.Extensions;

public static class IntListContainerExtensions
{
    /// <summary>
    /// The bound itself stays: with 3, a 2 goes and a 3 is kept.
    /// </summary>
    public static void RemoveValuesBelowValue(this IntListContainer container, int value) =>
        container.RemoveAll(element => element < value);

    public static void RemoveValuesAboveValue(this IntListContainer container, int value) =>
        container.RemoveAll(element => element > value);

    /// <summary>A container for each array; whatever isn't one gives an empty container.</summary>
    public static List<IntListContainer> JsonArrayToIntListContainerList(this JsonArray jsons) =>
        jsons.JsonArrayToList(json => new IntListContainer(json as JsonArray));

    public static JsonArray IntListContainerListToJsonArray(this IEnumerable<IntListContainer> list) =>
        list.ConvertToJsonArray(container => container.JsonArray);
}

public static class EnumListContainerExtensions
{
    public static JsonArray EnumListContainerListToJsonArray<TEnum>(this IEnumerable<EnumListContainer<TEnum>> enumList)
        where TEnum : struct, Enum => enumList.ConvertToJsonArray(container => container.JsonArray);

    /// <summary>
    /// Stricter than the integer counterpart: AsArray throws on an element of another kind, and a
    /// null element throws too, so one such entry fails the whole list.
    /// </summary>
    public static List<EnumListContainer<TEnum>> JsonArrayToEnumListContainerList<TEnum>(
        this JsonArray arr, EnumSerialization serialization)
        where TEnum : struct, Enum => arr.JsonArrayToList(json => new EnumListContainer<TEnum>(json!.AsArray(), serialization));
}
