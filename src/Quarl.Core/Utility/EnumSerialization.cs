namespace Quarl.Utility;

/// <summary>Finds the members of enumerations by their names, as far as they were registered.</summary>
public sealed class EnumSerialization
{
    private readonly Dictionary<Type, Dictionary<string, int>> values = [];

    /// <summary>Registers one member. False when its name was there.</summary>
    public bool AddEnumToDic(Enum value)
    {
        if (!values.TryGetValue(value.GetType(), out var members)) values.Add(value.GetType(), members = []);
        return members.TryAdd(value.ToString(), Convert.ToInt32(value));
    }

    /// <summary>The member of that name, which must be registered.</summary>
    public T StringToEnum<T>(string str) where T : struct, Enum => (T)Enum.ToObject(typeof(T), values[typeof(T)][str]);
}
