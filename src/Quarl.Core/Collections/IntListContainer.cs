using System.Text.Json;
using System.Text.Json.Nodes;
using Quarl.Extensions;

namespace Quarl.DataStructures;

/// <summary>A list of integers that compares by its values and is stored as a JSON array of numbers.</summary>
public class IntListContainer
{
    protected List<int> list = [];

    public IntListContainer() { }

    public IntListContainer(IEnumerable<int>? list) => this.list = [.. list ?? []];

    public IntListContainer(JsonArray? json)
    {
        if (json is not null) Deserialize(json);
    }

    public int this[int i]
    {
        get => list[i];
        set => list[i] = value;
    }

    public int Count => list.Count;

    public JsonArray JsonArray => list.IntListToJsonArray();

    public IntListContainer Clone => new(list);

    public int RandomValue => list.RandomValue();

    public void Add(int element) => list.Add(element);

    public void RemoveAt(int index) => list.RemoveAt(index);

    /// <summary>Removes the first copy of an element.</summary>
    public bool Remove(int element) => list.Remove(element);

    /// <summary>Removes one copy of each of the other's elements. True when every one was found.</summary>
    public bool Remove(IntListContainer lw)
    {
        var foundAll = true;
        foreach (var element in lw.list.ToArray()) foundAll &= list.Remove(element);
        return foundAll;
    }

    /// <summary>Removes every element for which the condition holds.</summary>
    internal void RemoveAll(Predicate<int> condition) => list.RemoveAll(condition);

    public bool Contains(int item) => list.Contains(item);

    /// <summary>True for a container of the same type, or a plain list, with the same values in the same order.</summary>
    public override bool Equals(object? obj) => obj switch
    {
        IntListContainer other when other.GetType() == GetType() => list.ListsEquivalent(other.list),
        List<int> other => list.ListsEquivalent(other),
        _ => false,
    };

    public override int GetHashCode() => list.GetSequenceHashCode();

    public void PrintSelf() => list.PrintSelf();

    protected void Deserialize(JsonArray array) => list = array.JsonArrayToList(json =>
        json?.GetValueKind() == JsonValueKind.Number && json.ToNumber() == json.ToInteger()
            ? json.ToInteger()
            : throw new ArgumentException("Json array must be composed of only integers"));
}
