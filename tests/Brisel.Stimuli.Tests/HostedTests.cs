using Quarl.Host;

namespace Brisel.Tests;

/// <summary>Tests that need settings, and get those of a new device.</summary>
public abstract class HostedTests : IDisposable
{
    protected HeadlessHost Host { get; } = new();

    public void Dispose()
    {
        Host.Dispose();
        GC.SuppressFinalize(this);
    }
}
