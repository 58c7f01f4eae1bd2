namespace Quarl.Parameters;

/// <summary>One entry of a dropdown: the stored number and the name shown.</summary>
public readonly record struct ValueNamePair(int Value, string Name)
{
    public ValueNamePair(Enum value, string name) : this(Convert.ToInt32(value), name) { }
}
