using System.Runtime.CompilerServices;

namespace Quarl.Host;

/// <summary>State that belongs to the running host: several hosts in one process each have their own.</summary>
public sealed class PerHost<T>(Func<T> create) where T : class
{
    private readonly ConditionalWeakTable<FrameClock, T> values = [];

    public T Value
    {
        get => values.GetValue(Time.Clock, _ => create());
        set => values.AddOrUpdate(Time.Clock, value);
    }
}
