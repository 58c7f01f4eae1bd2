namespace Quarl.Scripting;

/// <summary>
/// The time that a script has for being compiled, which happens on the main thread: constants are worked out there, and a short
/// script can ask for endless ones.
/// </summary>
internal static class CompileTime
{
    [ThreadStatic] private static CancellationTokenSource? limit;

    public static T Limit<T>(TimeSpan budget, Func<T> compile)
    {
        using var time = limit = new(budget);
        try
        {
            return compile();
        }
        finally
        {
            limit = null;
        }
    }

    /// <summary>Fails at the place that the compiler has reached when its time is up.</summary>
    public static void EnsureLeft(TextPosition position)
    {
        if (limit is { IsCancellationRequested: true }) throw new ScriptParsingException(position, "The script takes too long to read.");
    }
}
