using System.Text.Json.Nodes;
using Quarl.Extensions;
using Quarl.Utility;

namespace Quarl.DataStructures;

/// <summary>A list of enumeration values, held as integers and stored as a JSON array of their names.</summary>
public class EnumListContainer<TEnum> : IntListContainer where TEnum : struct, Enum
{
    public EnumListContainer() { }

    public EnumListContainer(IEnumerable<int>? list) : base(list) { }

    public EnumListContainer(IEnumerable<TEnum> list) => Set(list);

    /// <summary>Reads an array of integers.</summary>
    public EnumListContainer(JsonArray json) => Deserialize(json);

    /// <summary>Reads an array of names.</summary>
    public EnumListContainer(JsonArray json, EnumSerialization serialization) => Set(json.JsonArrayToEnumList<TEnum>(serialization));

    public new TEnum this[int i]
    {
        get => ToEnum(list[i]);
        set => list[i] = ToInt(value);
    }

    public new JsonArray JsonArray => list.ConvertAll(ToEnum).AnyListToStringJsonArray();

    public new EnumListContainer<TEnum> Clone => new(list);

    public new TEnum RandomValue => ToEnum(list.RandomValue());

    public void Add(TEnum element) => Add(ToInt(element));

    /// <summary>Removes the first copy of an element.</summary>
    public bool Remove(TEnum element) => Remove(ToInt(element));

    public void Set(IEnumerable<TEnum> list) => this.list = [.. list.Select(ToInt)];

    public bool Contains(TEnum item) => Contains(ToInt(item));

    public override bool Equals(object? obj) => obj is EnumListContainer<TEnum> && base.Equals(obj);

    public override int GetHashCode() => base.GetHashCode();

    public Type GetEnumType() => typeof(TEnum);

    private static int ToInt(TEnum value) => Convert.ToInt32(value);

    private static TEnum ToEnum(int value) => (TEnum)Enum.ToObject(typeof(TEnum), value);
}
