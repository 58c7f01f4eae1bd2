/*
 * Listens to the static Log.Written event and keeps entries raised in the async flow that created
 * it, where isMine is true; Dispose ends the subscription.
 */
using Quarl.Host;

namespace Quarl.Parameters.Tests;

/// <summary>What the calling test logs; tests beside it go unheard.</summary>
internal sealed class LogCapture : IDisposable
{
    private readonly AsyncLocal<bool> isMine = new() { Value = true };
    private readonly List<LogEntry> entries = [];

    public LogCapture() => Log.Written += Keep;

    public IReadOnlyList<string> Messages => [.. entries.Select(entry => entry.Message)];

    public void Dispose() => Log.Written -= Keep;

    private void Keep(LogEntry entry)
    {
        if (isMine.Value) entries.Add(entry);
    }
}
