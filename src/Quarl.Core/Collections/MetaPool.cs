namespace Quarl.DataStructures.Generic;

/// <summary>One pool for each argument with which items are built. Its hooks are those of all its pools.</summary>
public sealed class MetaPool<T, TArg>(Func<TArg, T> itemConstructor) where TArg : notnull
{
    public delegate void PoolModifier(ConstructingPool<T> pool);

    private readonly Dictionary<TArg, ConstructingPool<T>> pools = [];

    /// <summary>Runs on every new pool before its first use.</summary>
    public PoolModifier? onPoolCreate;

    public ConstructingPool<T>.ItemModifier? OnCreate
    {
        get;
        set
        {
            field = value;
            foreach (var pool in pools.Values) pool.onCreate = value;
        }
    }

    public ConstructingPool<T>.ItemModifier? OnCheckOut
    {
        get;
        set
        {
            field = value;
            foreach (var pool in pools.Values) pool.onCheckOut = value;
        }
    }

    public ConstructingPool<T>.ItemModifier? OnCheckIn
    {
        get;
        set
        {
            field = value;
            foreach (var pool in pools.Values) pool.onCheckIn = value;
        }
    }

    public T CheckOut(TArg poolArgument) => PoolFor(poolArgument).CheckOut();

    public IPoolRelease<T> GetPoolRelease(TArg poolArgument) => PoolFor(poolArgument);

    /// <summary>Gives an item back to the pool that it came from.</summary>
    public void CheckIn(T value)
    {
        var owner = pools.Values.FirstOrDefault(pool => pool.CheckedOutContains(value))
            ?? throw new ArgumentException($"The value {value} does not seem to belong to this MetaPool.", nameof(value));
        owner.CheckIn(value);
    }

    /// <summary>Gives an item to the pool of an argument, wherever it comes from.</summary>
    public void CheckIn(T value, TArg poolArgument) => PoolFor(poolArgument).CheckIn(value);

    private ConstructingPool<T> PoolFor(TArg poolArgument)
    {
        if (pools.TryGetValue(poolArgument, out var pool)) return pool;
        pool = new ConstructingPool<T>(() => itemConstructor(poolArgument))
        {
            onCreate = OnCreate,
            onCheckOut = OnCheckOut,
            onCheckIn = OnCheckIn,
        };
        onPoolCreate?.Invoke(pool);
        pools.Add(poolArgument, pool);
        return pool;
    }
}
