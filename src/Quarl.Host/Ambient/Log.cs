namespace Quarl.Host;

public enum LogLevel { Info, Warning, Error }

/// <summary>One line of the host's log.</summary>
public sealed record LogEntry(LogLevel Level, string Message, Exception? Exception)
{
    public override string ToString() => Exception is null ? $"{Level}: {Message}" : $"{Level}: {Message}\n{Exception}";
}

/// <summary>
/// The host's log. Lines go to standard error and to whoever listens; any thread may write, except the one that
/// fills the sound buffer.
/// </summary>
public static class Log
{
    /// <summary>Raised for each line, on the thread that wrote it.</summary>
    public static event Action<LogEntry>? Written;

    public static void Info(string message) => Write(new(LogLevel.Info, message, null));

    public static void Warning(string message, Exception? exception = null) => Write(new(LogLevel.Warning, message, exception));

    public static void Error(string message, Exception? exception = null) => Write(new(LogLevel.Error, message, exception));

    private static void Write(LogEntry entry)
    {
        Console.Error.WriteLine(entry);
        Written?.Invoke(entry);
    }
}
