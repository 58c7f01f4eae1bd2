using System.Runtime.CompilerServices;
using Quarl.Host;

namespace Quarl.Utility;

/// <summary>
/// Holds what is static for an app, but of which each engine in the process has its own, so that several can run side by
/// side in tests.
/// </summary>
public sealed class PerEngine<T> where T : class
{
    private readonly ConditionalWeakTable<FrameClock, T> values = [];

    /// <summary>The value that belongs to the engine under the calling code.</summary>
    public T? Value
    {
        get => values.TryGetValue(Time.Clock, out var value) ? value : null;
        set
        {
            if (value is null) values.Remove(Time.Clock);
            else values.AddOrUpdate(Time.Clock, value);
        }
    }
}

/// <summary>The way to the engine for code that has no component at hand.</summary>
public static class RunningEngine
{
    private static readonly PerEngine<Engine> engine = new();

    /// <summary>The engine under the calling code. Whoever makes an engine sets it, on the engine's own thread.</summary>
    public static Engine Current
    {
        get => engine.Value ?? throw new InvalidOperationException("RunningEngine.Current was not set for this engine.");
        set => engine.Value = value;
    }
}
