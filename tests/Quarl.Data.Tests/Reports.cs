namespace Quarl.Data.Tests;

/// <summary>Everything that was reported, on the thread that reported it.</summary>
internal sealed class Reports<T> : List<T>, IProgress<T>
{
    public void Report(T value) => Add(value);
}
